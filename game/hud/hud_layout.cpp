/*
 * Arranges the touch controls from the saved settings. Apply chooses the player's own layout or
 * the default, matches its elements to controls by object name, and sets place, scale and opacity.
 * What depends on other controls, the stick's touch area and the wings with their arrow, follows
 * afterwards. Update repeats all this whenever the size of the canvas changes.
 */
#include "game/hud/hud_layout.h"

#include "engine/data/json.h"
#include "engine/draw/screen.h"
#include "game/core/game_event_hub.h"
#include "game/core/user_setting_manager.h"
#include "game/hud/hud_rules.h"
#include "game/ui/ui_manager.h"

COMPONENT(HudLayout, elementRectTransforms, layout2fingerWheel, stick, stickArea, wings, wayToWings,
          gameplayItemsSelectType1, gameplayItemsSelectType2)

// A phone that is unfolded, or a window.
void HudLayout::Update() {
    if (CanvasSize() != canvas) Apply();
}

void HudLayout::Apply() {
    canvas = CanvasSize();
    auto& settings = *UserSettingManager::Current;
    // The built-in layout is read only while no default is stored, and before the loop below,
    // which may need it.
    if (settings.GameplayUiElementDefault.empty()) {
        settings.CopyLayoutAsDefault(FromJson<UserSettingData>(layout2fingerWheel));
    }
    const bool hasBar = settings.SwitchItemType != UserSettingData::SwitchItemType_Circle;
    gameplayItemsSelectType1->SetActive(hasBar);
    gameplayItemsSelectType2->SetActive(!hasBar);

    // A custom layout that was chosen but holds no elements falls back to the default.
    const bool isOwn = settings.LayoutType == UserSettingData::LayoutType_CustomLayout &&
                       !settings.GameplayUiElementData.empty();
    for (const auto& element : isOwn ? settings.GameplayUiElementData : settings.GameplayUiElementDefault) {
        const auto found = std::ranges::find(elementRectTransforms, element.name,
                                             [](const auto& rect) { return rect->object->name; });
        // Saved names without a control are skipped, and controls that the layout does not name
        // stay as they are.
        if (found == elementRectTransforms.end()) continue;
        const auto& rect = *found;
        Put(rect, PlaceOf(element, hasBar));
        rect->object->SetLocalScale(Vec3{1, 1, 1} * element.scale);
        auto group = rect->object->Get<CanvasGroup>();
        if (!group) group = rect->object->Add<CanvasGroup>();
        group->alpha = element.opacity;
    }
    // These measure where the stick and the buttons lie now, so they must come after the loop.
    PutStickArea();
    PutBeside(wings);
    wayToWings->object->SetLocalRotation(FromAngles({0, 0, PutBeside(wayToWings) ? 180.f : 0}));
    if (!settings.IsTutorialIngameDone) GameEventHub::Trigger(GameEvent::Layout_Element_Changed);
}

// The lower corner where the stick stands, and all of the stick.
void HudLayout::PutStickArea() const {
    constexpr float width = 0.42f, height = 0.62f;  // of the screen
    const Rect ground = stick->ScreenRect();
    const float left = ground.xMin / Screen::width, right = ground.XMax() / Screen::width;
    // True when the middle of the stick is past half the screen. A stick from 0.60 to 0.95 gives
    // an area from 0.58 to 1; one from 0.05 to 0.35 gives 0 to 0.42.
    const bool isOnTheRight = left + right > 1;
    stickArea->anchorMin.x = isOnTheRight ? std::min(left, 1 - width) : 0;
    stickArea->anchorMax = {isOnTheRight ? 1 : std::max(right, width),
                            std::max(ground.YMax() / Screen::height, height)};
}

bool HudLayout::PutBeside(const Ref<RectTransform>& part) {
    const float button = part->object->Parent()->Get<RectTransform>()->ScreenRect().Center().x;
    const bool isOnTheRight = button * 2 < Screen::width;
    // Only the sign changes with the side, so the distance survives repeated calls.
    const float aside = std::abs(part->anchoredPosition.x);
    part->anchoredPosition.x = isOnTheRight ? aside : -aside;
    return isOnTheRight;
}

void HudLayout::Put(const Ref<RectTransform>& control, Vec2 place) {
    control->anchoredPosition = place;
    // The centre can only be measured once the control is at its place. On a canvas 1000 wide, a
    // centre at 1040 is clamped to 1000, and the control moves back by 40.
    const Vec2 canvas = CanvasSize(), centre = control->ScreenRect().Center() * UiManager::uiScale;
    const Vec2 seen{std::clamp(centre.x, 0.0f, canvas.x), std::clamp(centre.y, 0.0f, canvas.y)};
    control->anchoredPosition = place + seen - centre;
}

/// Of what lies above the choice of weapons and moves with its height; none for all others.
static std::optional<Vec2> FixedPlaceOf(std::string_view name, bool hasBar) {
    struct Place {
        std::string_view name;
        Vec2 overWheel, overBar;
    };
    static constexpr Place places[] = {{"Information", {0, 90}, {0, 185}},
                                       {"Buffs And Debuffs", {0, 174}, {0, 262}}};
    const auto place = std::ranges::find(places, name, &Place::name);
    if (place == std::end(places)) return std::nullopt;
    return hasBar ? place->overBar : place->overWheel;
}

/// What the player has moved himself stays there.
Vec2 HudLayout::PlaceOf(const GameplayUiElementData& element, bool hasBar) {
    // A place that is fixed for either the bar or the wheel counts as not moved: "Information"
    // saved at 185 goes to 90 when the wheel is chosen. For other names FixedPlaceOf gives
    // nothing, which differs from every place, so the dereference below is not reached.
    const bool isMoved = element.anchoredPosition != FixedPlaceOf(element.name, true) &&
                         element.anchoredPosition != FixedPlaceOf(element.name, false);
    return isMoved ? element.anchoredPosition : *FixedPlaceOf(element.name, hasBar);
}
