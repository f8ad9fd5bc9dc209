/*
 * Lets the player recolour a weapon skin and shift, resize and turn its pattern. Colours go
 * straight to the bound preview; the pattern's values are written into skinMaterial, which
 * ShowPaint then hands to that preview. Size and turn come from the strip or from the fingers, and
 * both ways end in SetSize or SetRotation; after a finger change PlaceStrip brings the strip in
 * line if it shows that value. BindPreview or SetMaterial has to supply the material first. The
 * same two setters drive the first-time guide, which ends once IsTutorialWpSkin is set.
 */
#include "game/characters/weapon_skins/weapon_skin_color.h"

#include <numbers>

#include "engine/input/touches.h"
#include "engine/time/delayed_call.h"
#include "engine/time/time.h"
#include "game/core/localize_system.h"
#include "game/core/user_setting_manager.h"
#include "game/offline/tutorial_controller.h"
#include "game/texts/tutorial.h"
#include "game/texts/weapon_skin.h"

COMPONENT(WeaponSkinColor, picker, colorSlotR, colorSlotG, colorSlotB, zoomMinMax, rotateMinMax, rotateSpeed,
          editSkinTexture, actionNameText, strip, sliderContent, sliderContentSize, editButtons,
          editButtonPosition, editButtonMoveTime, buttonBackgrounds, buttonBackgroundColors,
          scaleWpSkinButton, tutorialMoveSkin, tutorialHandMove, tutHandRotateScale)

namespace {

constexpr double moveHintPause = 30, moveHintLength = 6;
constexpr float pixelsOfATile = 500;

bool IsTutorialDone() { return UserSettingManager::Current->IsTutorialWpSkin; }

void PointAt(const Ref<Object>& target, float size, TextKey text, int tooltipPosition,
             const Callback<>& onClick, int shape) {
    TutorialController::Instance->PointAt(target, {size, size}, text, tooltipPosition, onClick, shape);
}

}  // namespace

void WeaponSkinColor::OnCreated() {
    if (!selectedColorImage) selectedColorImage = colorSlotR->Swatch();
}

// The picker is listened to only while this is enabled, and only if a preview was bound
// beforehand. The strip starts with the size, and the buttons go there without travel time.
void WeaponSkinColor::OnEnabled() {
    if (itemPreview) {
        colorSlotR->Click_Select();
        picker->onColorChanged.Add({this, &WeaponSkinColor::OnPickerColorChanged});
        selectedColorImage->color = picker->CurrentColor();
    }
    DelayMoveHint();
    editSkinTexture->SetActive(true);
    SwitchEditAction(EditType::Scale, 0);
}

void WeaponSkinColor::OnDisabled() {
    picker->onColorChanged.Remove({this, &WeaponSkinColor::OnPickerColorChanged});
    if (editSkinTexture) editSkinTexture->SetActive(false);
}

// Flips the hint whenever its deadline has passed: 6 seconds visible, 30 hidden, and so on.
// PanSkin starts the 30 seconds anew through DelayMoveHint.
void WeaponSkinColor::Update() {
    if (Time::Now() <= nextMoveHintTime) return;
    const bool show = !tutorialMoveSkin->IsSwitchedOn();
    tutorialMoveSkin->SetActive(show);
    nextMoveHintTime = Time::Now() + (show ? moveHintLength : moveHintPause);
}

void WeaponSkinColor::DelayMoveHint() {
    tutorialMoveSkin->SetActive(false);
    nextMoveHintTime = Time::Now() + moveHintPause;
}

void WeaponSkinColor::BindPreview(const Ref<ItemPreview>& preview) {
    itemPreview = preview;
    SetMaterial(preview->weaponSkin);
}

// The material is kept even if it is null or lacks _Offset_Skin, but then tiling, offset and
// rotation stay as they were.
void WeaponSkinColor::SetMaterial(const Shared<Material>& material) {
    skinMaterial = material;
    if (!skinMaterial || !skinMaterial->Has("_Offset_Skin")) return;
    const auto read = [&](const char* property) {
        const Vec4 value = material->GetVec4(property);
        return Vec2{value.x, value.y};
    };
    tiling = read("_Tiling_Skin");
    offset = read("_Offset_Skin");
    rotation = material->GetFloat("_Rotation");
    // On an inactive object the strip can wait, since OnEnabled places it through
    // SwitchEditAction.
    if (object->IsActive()) PlaceStrip();
}

// ---- Colours

void WeaponSkinColor::SetSlotColors(Color r, Color g, Color b) {
    colorSlotR->SetColor(baseColorR = r);
    colorSlotG->SetColor(baseColorG = g);
    colorSlotB->SetColor(baseColorB = b);
    picker->SetCurrentColor(r);
}

void WeaponSkinColor::OnPickerColorChanged(Color color) {
    tutorialHandMove->SetActive(false);
    selectedColorImage->color = color;
    if (!itemPreview) return;
    itemPreview->SetColor("_R_Color_Skin", colorSlotR->GetColor());
    itemPreview->SetColor("_G_Color_Skin", colorSlotG->GetColor());
    itemPreview->SetColor("_B_Color_Skin", colorSlotB->GetColor());
}

// ---- Size and turn, by the strip below the weapon

void WeaponSkinColor::Click_ChangeActionEdit(int editType) {
    if (editType == static_cast<int>(currentEditType)) return;
    SwitchEditAction(static_cast<EditType>(editType), editButtonMoveTime);
    // Has to follow the switch, which hides the hand.
    tutHandRotateScale->SetActive(!IsTutorialDone());
}

void WeaponSkinColor::SwitchEditAction(EditType editType, float moveTime) {
    CancelCalls(this);  // hints for the other one
    tutHandRotateScale->SetActive(false);
    currentEditType = editType;
    MoveEditButtons(moveTime);
    PlaceStrip();
}

/// Shows the present value; the strip must not take that for a wish.
Task<> WeaponSkinColor::PlaceStrip() {
    // Every call takes a new number. If another call comes before the next frame, the earlier one
    // finds placing changed and gives up, so only the latest binds an action.
    const int own = ++placing;
    // StripSlider also reports moves made by code, in its LateUpdate, so no action is bound until
    // the next frame.
    stripAction = {};
    float share = 0;
    if (currentEditType == EditType::Scale) {
        if (skinMaterial && skinMaterial->Has("_Tiling_Skin")) {
            const Vec4 value = skinMaterial->GetVec4("_Tiling_Skin");
            tiling = {value.x, value.y};
        }
        const auto [least, most] = zoomMinMax;
        // Size 1 lies in the middle and each half has its own linear scale. With limits 0.25 and
        // 4, size 0.5 gives 0.25 / 0.75 * 0.5 = 0.17 and size 2 gives 0.5 + 1 / 6 = 0.67.
        // OnScaleStripMoved is the inverse, so change both together.
        share =
            tiling.x < 1 ? (tiling.x - least) / (1 - least) * 0.5f : 0.5f + (tiling.x - 1) / (2 * (most - 1));
        actionNameText->text = LocalizeSystem::GetText(StringKey::text_zoom_finger);
    } else if (currentEditType == EditType::Rotate) {
        if (skinMaterial && skinMaterial->Has("_Rotation")) rotation = skinMaterial->GetFloat("_Rotation");
        rotation = std::remainder(rotation, 360.f);  // fingers turn it further than the strip is long
        share = (rotation - rotateMinMax.x) / (rotateMinMax.y - rotateMinMax.x);
        actionNameText->text = LocalizeSystem::GetText(StringKey::text_rotate_finger);
    } else {
        co_return;
    }
    // A turn of 270 was wrapped to -90, whose share is 90 / 360 = 0.25; on a strip of 802 that
    // puts the content at -200.5.
    sliderContent->anchoredPosition.x = -share * sliderContentSize;
    co_await NextFrame();
    if (own != placing) co_return;
    stripAction = currentEditType == EditType::Scale ? Callback<>(this, &WeaponSkinColor::OnScaleStripMoved)
                                                     : Callback<>(this, &WeaponSkinColor::OnRotateStripMoved);
}

void WeaponSkinColor::MoveEditButtons(float moveTime) {
    // A move still under way would pull the buttons towards the former place.
    editButtonsTween.Kill();
    for (const auto& background : buttonBackgrounds) background->paint = buttonBackgroundColors.at(0);
    const auto chosen = static_cast<std::size_t>(currentEditType);
    if (chosen >= buttonBackgrounds.size()) return;
    // The chosen background gets its paint when the buttons arrive; until then all of them look
    // unchosen.
    const auto mark = [this, chosen] { buttonBackgrounds[chosen]->paint = buttonBackgroundColors.at(1); };
    const Vec2 place{editButtonPosition * static_cast<float>(chosen), editButtons->anchoredPosition.y};
    editButtonsTween = Tween::To(editButtons, &RectTransform::anchoredPosition, place,
                                 {.seconds = moveTime, .ease = Ease::OutExpo, .onEnd = {this, mark}});
}

void WeaponSkinColor::OnScaleStripMoved() {
    const float share = StripShare();
    const auto [least, most] = zoomMinMax;
    // Share 0.75 gives 1 + 0.5 * 3 = 2.5, share 0.25 gives 0.25 + 0.5 * 0.75 = 0.625. The clamps
    // keep the size within zoomMinMax even when the content lies beyond its ends.
    const float size = share >= 0.5f ? 1 + std::clamp(2 * share - 1, 0.f, 1.f) * (most - 1)
                                     : least + std::clamp(2 * share, 0.f, 1.f) * (1 - least);
    SetSize(size);
}

void WeaponSkinColor::OnRotateStripMoved() {
    SetRotation(Mix(rotateMinMax.x, rotateMinMax.y, std::clamp(StripShare(), 0.f, 1.f)));
}

void WeaponSkinColor::SetSize(float size) {
    tiling = {size, size};
    Lay("_Tiling_Skin", tiling);
    GoOnWithGuide();
}

void WeaponSkinColor::SetRotation(float degrees) {
    rotation = degrees;
    if (skinMaterial) skinMaterial->Set("_Rotation", rotation);
    ShowPaint();
    GoOnWithGuide();
}

void WeaponSkinColor::Lay(const char* property, Vec2 value) {
    if (skinMaterial) skinMaterial->Set(property, Vec4{value.x, value.y, 0, 0});
    ShowPaint();
}

void WeaponSkinColor::ShowPaint() const {
    if (itemPreview && skinMaterial) itemPreview->SetMaterial(skinMaterial);
}

// ---- Fingers on the weapon

void WeaponSkinColor::PanSkin(float dx, float dy) {
    DelayMoveHint();
    if (!itemPreview) return;
    const auto [u, v] = TurnPanDelta(dx, dy);
    // Apart from the preview's direction factor, 500 pixels shift the offset by 1 at tiling 1 and
    // by 2 at tiling 2. The vertical part is taken with the opposite sign.
    offset.x += u / pixelsOfATile * itemPreview->moveTextureDirection.x * tiling.x;
    offset.y += v / -pixelsOfATile * itemPreview->moveTextureDirection.y * tiling.y;
    Lay("_Offset_Skin", offset);
}

/// So that the pattern follows the finger however it is turned.
Vec2 WeaponSkinColor::TurnPanDelta(float dx, float dy) const {
    constexpr float least = 0.001f;
    if (std::abs(dx) <= least && std::abs(dy) <= least) return {};
    // A plain turn of the vector: with rotation 90 and direction 1, a drag of (10, 0) becomes (0,
    // 10). PanSkin has made sure that itemPreview is there.
    const float angle = rotation * static_cast<float>(itemPreview->rotationTextureDirection) *
                        std::numbers::pi_v<float> / 180;
    const float c = std::cos(angle), s = std::sin(angle);
    return {dx * c - dy * s, dx * s + dy * c};
}

void WeaponSkinColor::RotateSkin(float degreesDelta) {
    // The sum may pass 180 degrees here; PlaceStrip wraps it when the strip shows the turn.
    SetRotation(rotation + rotateSpeed * degreesDelta);
    if (currentEditType == EditType::Rotate) PlaceStrip();
}

void WeaponSkinColor::ScaleSkin(float factor) {
    // The factor is a divisor below, so zero and negative values are refused.
    if (factor <= 0) return;
    // Factor 2 takes tiling 1 to 0.5; at 0.25 it stays there, the lower limit.
    SetSize(std::clamp(tiling.x / factor, zoomMinMax.x, zoomMinMax.y));
    if (currentEditType == EditType::Scale) PlaceStrip();
}

// ---- The first time

/// The player has done what the hand asks for, by the strip or with two fingers.
void WeaponSkinColor::GoOnWithGuide() {
    tutHandRotateScale->SetActive(false);
    // Each further change drops the waiting hint and starts the wait again, so that it does not
    // appear amid a movement.
    CancelCalls(this);
    const float pause = currentEditType == EditType::Rotate ? 1 : 0;  // one turns it in several swipes
    if (!IsTutorialDone()) CallAfter(pause, {this, &WeaponSkinColor::ShowNextHint});
}

void WeaponSkinColor::ShowNextHint() {
    if (!object->IsActive() || IsTutorialDone() || !TutorialController::Instance) return;
    // With a finger still on the screen the hint is put off, not dropped.
    if (Touches::Count() > 0) return GoOnWithGuide();
    // The guide goes from the turn to the size and from there to the colours, so the current
    // action tells which button comes next.
    if (currentEditType == EditType::Rotate) {
        PointAt(scaleWpSkinButton, 150, StringKey::Click_choseScaleWp, 5,
                {this, &WeaponSkinColor::OnScaleButtonHintClicked}, 1);
    } else {
        PointAt(colorSlotR->object, 200, StringKey::Click_choseColorRbg, 0,
                {this, &WeaponSkinColor::OnColorSlotHintClicked}, 6);
    }
}

void WeaponSkinColor::OnScaleButtonHintClicked() {
    // The tutorial is not done yet, so this also brings back the hand, and the next change of size
    // leads on to the colour hint.
    Click_ChangeActionEdit(static_cast<int>(EditType::Scale));
    TutorialController::Instance->HideCircleHint();
}

void WeaponSkinColor::OnColorSlotHintClicked() {
    // Ends the guide: from now on GoOnWithGuide schedules no hint and a change of action no longer
    // shows the hand.
    UserSettingManager::Current->IsTutorialWpSkin = true;
    colorSlotR->Click_Select();
    tutorialHandMove->SetActive(true);
    TutorialController::Instance->HideCircleHint();
    TutorialController::Instance->HideSkipWpSkin();
}
