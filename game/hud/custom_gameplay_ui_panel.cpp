/*
 * Lets the player arrange the match controls on screen and stores the result as a layout. Show
 * places the controls from the saved layout, or the designed one, and remembers that state as
 * text; comparing against it later tells whether anything changed. Touches go to the drag
 * component of the control below the finger, whose event comes back to OnSelectedElementMoved for
 * snapping, while the sliders write straight to the selected control. Each regular way out passes
 * through Leave, which clears the remembered state so that OnDestroyed does not save again.
 */
#include "game/hud/custom_gameplay_ui_panel.h"

#include "engine/data/format.h"
#include "engine/data/json.h"
#include "engine/input/touches.h"
#include "game/core/app_state.h"
#include "game/core/localize_system.h"
#include "game/core/sound_manager.h"
#include "game/core/user_setting_manager.h"
#include "game/data/game_data.h"
#include "game/hud/hud_layout.h"
#include "game/net/network_manager.h"
#include "game/texts/confirm_popup.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/ui_manager.h"

COMPONENT(CustomGameplayUiPanel, gameplayUiElements, layout3fingerWheel, scaleText, opacityText, scaleSlider,
          opacitySlider, editOpacity, wings, lineX, lineY, gameplayItemsSelectType1, gameplayItemsSelectType2,
          skillIcons, snapCheckDistance, snapRange, Click_SelectUiElement, OnSliderScaleChangeValue,
          OnSliderOpacityChangeValue, Click_SaveAndUse, Click_ResetAll, Click_ExitCustomLayout)

void CustomGameplayUiPanel::OnCreated() {
    // Parsed once and kept, as it serves both a player without a saved layout and the reset.
    designed = FromJson<UserSettingData>(layout3fingerWheel).GameplayUiElementData;
    for (const auto& element : gameplayUiElements) {
        element->object->Get<DragDropUiComponent>()->positionChangedEvent.Add(
            {this, &CustomGameplayUiPanel::OnSelectedElementMoved});
    }
}

void CustomGameplayUiPanel::Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool) {
    GamePopup::Show(hidePrevious, std::move(data), std::move(onClosed), false);
    const auto& settings = *UserSettingManager::Current;
    PlaceAll(settings.GameplayUiElementData.empty() ? designed : settings.GameplayUiElementData);
    // Read back from the placed controls and not from the settings, because PlaceAll may shift
    // positions and leaves out names it does not know. Otherwise an untouched layout could count
    // as changed.
    layoutBefore = ToJson(Layout());
    ShowSkills();
    const bool hasBar = settings.SwitchItemType != UserSettingData::SwitchItemType_Circle;
    gameplayItemsSelectType1->SetActive(!hasBar);
    gameplayItemsSelectType2->SetActive(hasBar);
    // Needs at least one control in the list. From here on there is a selection, which
    // ShowSelection relies on.
    Click_SelectUiElement(gameplayUiElements.front()->object->Get<RectTransform>());
}

void CustomGameplayUiPanel::OnEnabled() {
    IsOpen = true;
    Touches::allowsSeveral = false;  // one finger drags
}

void CustomGameplayUiPanel::OnDisabled() {
    IsOpen = false;
    // Dragging needed a single finger, but a match needs several at once, so they are allowed
    // again only when the panel closes in the gameplay scene.
    Touches::allowsSeveral = SceneState::CurrentSceneType == SceneType::Gameplay;
}

// A match that begins or ends takes the open panel away. What was arranged so far is used.
void CustomGameplayUiPanel::OnDestroyed() {
    // False after Leave, so neither a saved nor a discarded layout is written here.
    if (!IsChanged()) return;
    UserSettingManager::Current->LayoutType = UserSettingData::LayoutType_CustomLayout;
    UserSettingManager::SaveLayout(Layout());
}

bool CustomGameplayUiPanel::IsChanged() const {
    // An empty layoutBefore means that the panel was never shown or has been left, and then
    // nothing counts as changed.
    return !layoutBefore.empty() && ToJson(Layout()) != layoutBefore;
}

std::vector<GameplayUiElementData> CustomGameplayUiPanel::Layout() const {
    std::vector<GameplayUiElementData> layout;
    for (const auto& element : gameplayUiElements) layout.push_back(element->Data());
    return layout;
}

/// Those that the layout does not name stay as they are.
void CustomGameplayUiPanel::PlaceAll(const std::vector<GameplayUiElementData>& layout) {
    const bool hasBar = UserSettingManager::Current->SwitchItemType != UserSettingData::SwitchItemType_Circle;
    // Each entry is copied, since its position is replaced for the bar or the wheel while the
    // saved settings must stay as they are.
    for (auto data : layout) {
        const auto element = std::ranges::find(gameplayUiElements, data.name,
                                               [](const auto& each) { return each->object->name; });
        if (element == gameplayUiElements.end()) continue;
        data.anchoredPosition = HudLayout::PlaceOf(data, hasBar);
        (*element)->Take(data);
    }
    // Last, because the wings take their place from a control that the loop may just have moved.
    HudLayout::PutBeside(wings);
}

void CustomGameplayUiPanel::ShowSkills() {
    const auto playerClass = GameData::ClassDatas.find(NetworkManager::PlayerData->CID);
    if (playerClass == GameData::ClassDatas.end()) return;
    auto icon = skillIcons.begin();
    // Passive and unknown skills use up no icon, so the active ones fill the icons from the first
    // without gaps. Skills beyond the last icon are left out.
    for (const int id : playerClass->second->skillIds) {
        const auto skill = GameData::SkillData.find(id);
        if (icon == skillIcons.end()) return;
        if (skill == GameData::SkillData.end() || !skill->second->IsActive) continue;
        (*icon++)->sprite = Texture::Load(skill->second->SkillIcon);
    }
}

// ---- The chosen control

void CustomGameplayUiPanel::Click_SelectUiElement(const Ref<RectTransform>& transformSelected) {
    SoundManager::PlaySfx(SoundId::click_button);
    // The old control loses its mark before selectedElement is replaced, or two would stay marked.
    if (selectedElement) selectedElement->Select(false);
    selectedElement = transformSelected->object->Get<GameplayUiElement>();
    ShowSelection();
}

void CustomGameplayUiPanel::OnDragBegin(const Touch& touch) {
    // Uses the point where the finger went down, as it may have left the control by the time the
    // drag is recognised. Where controls overlap, the first active one in the list wins.
    const auto below = std::ranges::find_if(gameplayUiElements, [&](const auto& element) {
        return element->object->IsActive() &&
               element->object->template Get<RectTransform>()->ScreenRect().Contains(touch.start);
    });
    draggedBelow = below == gameplayUiElements.end() ? nullptr : (*below)->object->Get<DragDropUiComponent>();
    // The component has missed the press, which went to the button above, so it is given one at
    // the starting point before any movement.
    if (draggedBelow) draggedBelow->OnPointerDown({.position = touch.start});
}

void CustomGameplayUiPanel::OnDrag(const Touch& touch) {
    if (draggedBelow) draggedBelow->OnDrag(touch);
}

void CustomGameplayUiPanel::OnDragEnd(const Touch& touch) {
    if (draggedBelow) draggedBelow->OnPointerUp(touch);
}

// Brings the sliders and their texts in line with the selected control, which must be set. Called
// after a selection and after a reset, as both can change the values behind them.
void CustomGameplayUiPanel::ShowSelection() {
    const auto data = selectedElement->Data();
    selectedElement->Select(true);
    const auto show = [](const Ref<Text>& text, const Ref<Slider>& slider, float share) {
        const auto percent = std::lround(share * 100);
        text->text = Format("{0}%", percent);
        // Set silently, or the slider would report the rounded percentage and write it back: a
        // scale of 0.856 would become 0.86 merely by being selected.
        slider->SetValueSilently(static_cast<float>(percent));
    };
    show(scaleText, scaleSlider, data.scale);
    editOpacity->SetActive(selectedElement->isCanChangeOpacity);
    if (selectedElement->isCanChangeOpacity) show(opacityText, opacitySlider, data.opacity);
    HideLines();
}

void CustomGameplayUiPanel::OnSliderScaleChangeValue(float percent) {
    // A slider may report a value before any control has been chosen.
    if (!selectedElement) return;
    selectedElement->SetScale(percent / 100);
    scaleText->text = Format("{0}%", std::lround(percent));
}

void CustomGameplayUiPanel::OnSliderOpacityChangeValue(float percent) {
    if (!selectedElement) return;
    selectedElement->object->Get<CanvasGroup>()->alpha = percent / 100;
    opacityText->text = Format("{0}%", std::lround(percent));
}

// ---- Snapping

/// How far to go so that the centre, or else one of the edges, lies on the line. None: it is too far away.
static std::optional<float> WayToLine(float centre, float half, float line, float range) {
    for (const float goal : {line, line - half, line + half}) {
        if (std::abs(centre - goal) <= range) return goal - centre;
    }
    return std::nullopt;
}

ElementSnap CustomGameplayUiPanel::SnapTo(const Ref<GameplayUiElement>& element) const {
    const auto centre = selectedElement->Centre(), half = selectedElement->Size() * 0.5f,
               line = element->Centre();
    // The axes are judged apart, so a control can snap in one of them and stay free in the other,
    // where its move is 0.
    const auto x = WayToLine(centre.x, half.x, line.x, snapRange);
    const auto y = WayToLine(centre.y, half.y, line.y, snapRange);
    return {element, {x.value_or(0), y.value_or(0)}, x.has_value(), y.has_value()};
}

void CustomGameplayUiPanel::OnSelectedElementMoved() {
    // Before the check for a selection, since the wings must follow whatever has moved.
    HudLayout::PutBeside(wings);
    if (!selectedElement) return;
    ElementSnap nearest;
    // Starts at the greatest distance allowed and shrinks only with neighbours that offer a snap.
    // A closer one without a matching line therefore does not hide a farther one that has it.
    float least = snapCheckDistance;
    for (const auto& element : gameplayUiElements) {
        if (element == selectedElement || !element->object->IsActive()) continue;
        const float distance = Length(element->Centre() - selectedElement->Centre());
        if (distance > least) continue;
        const auto snap = SnapTo(element);
        if (!snap.isXSnapped && !snap.isYSnapped) continue;
        nearest = snap;
        least = distance;
    }
    // The lines of the previous movement go first, so that none stays once the control has left
    // its neighbour.
    HideLines();
    if (!nearest.element) return;
    // The lines pass through the neighbour's centre and are as long as the neighbour is high or
    // wide. Snapping in x therefore shows the upright one, 2 units wide.
    const auto show = [&](const Ref<RectTransform>& line, Vec2 size) {
        line->object->SetActive(true);
        line->anchoredPosition = nearest.element->Centre();
        line->size = size;
    };
    const auto size = nearest.element->Size();
    if (nearest.isXSnapped) show(lineX, {2, size.y});
    if (nearest.isYSnapped) show(lineY, {size.x, 2});
    const auto rect = selectedElement->object->Get<RectTransform>();
    rect->anchoredPosition = rect->anchoredPosition + nearest.move;
}

void CustomGameplayUiPanel::HideLines() {
    lineX->object->SetActive(false);
    lineY->object->SetActive(false);
}

// ---- The ways out

void CustomGameplayUiPanel::Click_SaveAndUse() {
    // Saved while the controls still hold the arrangement; Leave then closes without asking.
    UserSettingManager::SaveLayout(Layout());
    Leave();
}

void CustomGameplayUiPanel::Leave() {
    // Cleared before closing, because OnDestroyed would otherwise take the discarded changes for
    // an interrupted session and save them.
    layoutBefore.clear();
    Close(true);
}

void CustomGameplayUiPanel::Ask(TextKey question, Callback<> onConfirm) {
    const ConfirmPopupData data{.content = LocalizeSystem::GetText(question),
                                .onConfirm = std::move(onConfirm),
                                .showCancelButton = true};
    UiManager::Instance->ShowPopup<ConfirmPopup>({.data = data, .isHideLastPopup = false});
}

void CustomGameplayUiPanel::Click_ResetAll() {
    Ask(StringKey::Confirm_reset_all_custom_layout, {this, &CustomGameplayUiPanel::ResetAllConfirmed});
}

void CustomGameplayUiPanel::Click_ExitCustomLayout() {
    // Without changes there is nothing to lose, so no question is asked. Otherwise Leave runs only
    // once the player confirms.
    if (!IsChanged()) return Leave();
    Ask(StringKey::Confirm_exit_custom_layout, {this, &CustomGameplayUiPanel::Leave});
}

void CustomGameplayUiPanel::ResetAllConfirmed() {
    // Only the controls on screen change here. Nothing is stored yet, and layoutBefore stays, so
    // leaving afterwards still asks if the result differs from what was found.
    PlaceAll(designed);
    ShowSelection();
}
