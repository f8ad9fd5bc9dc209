/*
 * Shows tutorials over the menus: a dark background with a hole around a control, a text beside it
 * and an effect on top. PointAt finds the control's place on the screen and hands it to
 * ShowHighlight, which keeps a callback until the highlight is clicked. Showing a tutorial also
 * remembers the popup then on top, so that a different one opening later makes the tutorial give
 * way. Skipping hides the overlay and marks the tutorial as done in the user settings, whereas
 * giving way leaves it undone.
 */
#include "game/offline/tutorial_controller.h"

#include "engine/data/text.h"
#include "engine/log/log.h"
#include "engine/sound/audio_source.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/core/user_setting_manager.h"
#include "game/hud/radial_selection.h"
#include "game/hud/skill_button.h"
#include "game/player/local_player_controller.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/ui_manager.h"

RECORD(TutorialVoiceData, languageType, titleStartGame, changeWeapons, fire, knife, hv_skill1, hv_skill2,
       hv_skill3, hv_skillOther, pt_skill1, pt_skill2, pt_skill3, pt_skillOther, st_skill1, st_skill2,
       st_skill3, st_skillOther)
COMPONENT(TutorialController, tutorialIngame, skipIngame, title, timeCountdown, swipeToMove, swipeToAim, spin,
          jump, reload, changeWeapon, tabChangeWeapon, titleChangeWeapon, radianSelect, tabFireSnipper,
          tabFirePistolKnife, titleFireOrKnife, tabFireSmgRpg, tabForKnife, tabFireRight_Assassin,
          textFireOrKnife, tabSkill1, tabSkill2_Gunner, tabSkill2_Guardian_Assassin, tabSkill3_Gunner,
          tabSkill3_Guardian_Assassin, titleSkills, textSkills, skillButtons, joystickMove, buttonFireLeft,
          buttonFireRight, buttonspin, buttonjump, buttonReload, weaponBar, audioSource, voiceDatas,
          Click_HideIngame, ClickShowTutorial, tutorialOutgame, bg, highlight, imageHighlight,
          imagesHighlight, effects, vfxQuare, vfxCircle, vfxArrow, vfxQuareWpSkin, vfxVarnokRoad,
          tooltipRectTransform, positionText, tooltipRectTransformPositions, skipLobbyAutoMatch,
          skipLobbyInventory, skipInventory, skipEnhance, skipRepairWeapon, skipVarnokRoad, skipWpSkin,
          vfxLobbyVarnokRoad, Click_Highlight, Click_HideLobbyAutomatch, Click_HideLobbyInventory,
          Click_HideInventory, Click_HideEnhance, Click_HideRepairWeapon, Click_HideLobbyWeaponExpired,
          Click_HideWpkin, Click_HideVarnokRoad)

void TutorialController::OnCreated() {
    Instance = this;
    isLobbyTutorialAllowed = true;
    isLobbyVarnokRoadHintShown = false;
}

void TutorialController::OnDestroyed() {
    isOutgameTutorialShowing = isLobbyVarnokRoadHintShown = false;
    const auto& settings = *UserSettingManager::Current;
    // One unfinished tutorial of these four is enough to allow lobby tutorials again. Those for
    // enhancing and weapon skins have no say in it.
    if (!settings.IsTutorialLobbyAutoMatchDone || !settings.IsTutorialVarnokRoadDone ||
        !settings.IsTutorialInventoryDone || !settings.IsTutorialWeaponExpireDone)
        isLobbyTutorialAllowed = true;
    // The hub knows these listeners by this object, and would call into a destroyed one if they
    // stayed.
    GameEventHub::Unregister(GameEvent::Local_Player_Die, {this, &TutorialController::OnLocalPlayerDie});
    GameEventHub::Unregister(GameEvent::Layout_Element_Changed,
                             {this, &TutorialController::AlignTipsToControls});
    GameEventHub::Unregister(GameEvent::Language_Changed, {this, &TutorialController::WriteFightTips});
}

// ---- The highlight

void TutorialController::ShowHighlight(Vec3 position, Vec2 size, const std::string& tooltip,
                                       int tooltipPosition, const Callback<>& onClick, int shape) {
    // Tested before anything changes, so a wrong place leaves what is now on the screen as it was.
    if (tooltipPosition < 0 || tooltipPosition >= std::ssize(tooltipRectTransformPositions))
        return LogError(Join("a tutorial has no place ", std::to_string(tooltipPosition), " for its text"));
    ShowOverlay({});
    // Must precede the next line: once the index is overwritten, the old frame can no longer be
    // found and would stay visible.
    tooltipRectTransformPositions[tooltipPositionIndex]->object->SetActive(false);
    tooltipPositionIndex = tooltipPosition;

    bg->object->SetActive(true);
    highlight->object->SetActive(true);
    // Takes three quarters of the length and rounds to whole steps of uiScale. At a scale of 2, a
    // length of 100 gives 75, then 37.5 steps, rounded to 38, and so 76.
    const auto edge = [](float length) {  // of the picture of the hole, which ends between two pixels
        return std::round(length * 0.75f / UiManager::uiScale) * UiManager::uiScale;
    };
    const Vec2 outer{edge(size.x), edge(size.y)};
    // Undoes the three quarters, apart from the rounding: a size of 200 at scale 1 gives an outer
    // of 150 and 200 again here. The hole below then gets -50 on all four sides.
    highlight->size = effects->size = outer * (4 / 3.f);
    // A highlight at a bare position belongs to no control. PointAt sets this again after its
    // call.
    pointedAt = nullptr;
    PutHighlight({position.x, position.y});
    bg->SetHole(highlight, {outer.x / -3, outer.y / -3, outer.x / -3, outer.y / -3});
    ShowEffect(shape);

    const auto& frame = tooltipRectTransformPositions[tooltipPosition];
    frame->object->SetActive(true);
    // The text takes over the whole layout of the chosen frame, so a new place for texts needs
    // just another frame in the list.
    positionText->anchorMin = frame->anchorMin;
    positionText->anchorMax = frame->anchorMax;
    positionText->pivot = frame->pivot;
    positionText->anchoredPosition = frame->anchoredPosition;
    positionText->size = frame->size;
    tooltipRectTransform->fontSize = 30;
    tooltipRectTransform->text = tooltip;
    onHighlightClick = onClick;
}

void TutorialController::PointAt(const Ref<Object>& control, Vec2 size, TextKey tooltip, int tooltipPosition,
                                 const Callback<>& onClick, int shape) {
    const auto rect = control->Get<RectTransform>();
    const Vec2 center = rect->ScreenRect().Center();
    ShowHighlight({center.x, center.y, 0}, size, LocalizeSystem::GetText(tooltip), tooltipPosition, onClick,
                  shape);
    // Has to follow ShowHighlight, which clears it.
    pointedAt = rect;
}

void TutorialController::PutHighlight(Vec2 center) {
    // Hole and effect move together and land on whole pixels: a center of 100.5 becomes 101 for
    // both.
    for (const auto& part : {highlight, effects})
        part->object->SetPosition({std::round(center.x), std::round(center.y), 0});
}

void TutorialController::ShowEffect(int shape) {
    struct Look {
        Ref<Object> effect;
        std::size_t picture;
        float handX = 0;  // beside the word on the control
    };
    // The shape is the index into this table. Shapes 2 to 4 share the arrow and differ in picture
    // and hand: shape 3 shows picture 3 with the hand at 100.
    const Look looks[] = {{vfxQuare, 0},      {vfxCircle, 1},     {vfxArrow, 2, 160}, {vfxArrow, 3, 100},
                          {vfxArrow, 4, 136}, {vfxVarnokRoad, 0}, {vfxQuareWpSkin, 0}};
    if (shape < 0 || shape >= std::ssize(looks)) return;
    const auto& [shown, picture, handX] = looks[shape];
    // Set for all shapes, so that a hand moved by an earlier arrow does not keep its place.
    vfxArrow->Get<RectTransform>()->anchoredPosition.x = handX;
    for (const auto& effect : {vfxQuare, vfxCircle, vfxArrow, vfxQuareWpSkin})
        effect->SetActive(effect == shown);
    // Shape 0 leaves this effect as it is, where the other shapes switch it on or off.
    if (shape != 0) vfxVarnokRoad->SetActive(vfxVarnokRoad == shown);
    if (shape == 1) vfxCircle->SetLocalScale({30, 30, 0});
    // If the list has no such picture, the former one stays.
    if (picture < imagesHighlight.size()) imageHighlight->sprite = imagesHighlight[picture];
}

void TutorialController::Click_Highlight() {
    // The frame is hidden before the callback runs. Afterwards the index may already belong to the
    // next highlight, whose frame would vanish instead.
    tooltipRectTransformPositions[tooltipPositionIndex]->object->SetActive(false);
    // A copy is called because showing the next highlight assigns onHighlightClick, which would
    // replace the callback while it runs.
    const auto click = onHighlightClick;  // it may show the next one
    click();
}

// ---- The overlay

void TutorialController::ShowOverlay(const Ref<Object>& skipButton) {
    if (skipButton) skipButton->SetActive(true);
    tutorialOutgame->SetActive(true);
    isOutgameTutorialShowing = true;
    explained = GamePopup::GetTop();
}

void TutorialController::GiveWayToDialogs() {
    const auto top = GamePopup::GetTop();
    // The popup that was on top at the start is the one being explained, so it does not count. If
    // A was open then, the tutorial stays over A and goes when B covers it.
    if (!top || top == explained) return;
    if (isLobbyVarnokRoadHintShown) HideLobbyVarnokRoadHint();
    if (isOutgameTutorialShowing) HideTutorials();
}

void TutorialController::HideOverlay(const Ref<Object>& skipButton) {
    if (skipButton) skipButton->SetActive(false);
    tutorialOutgame->SetActive(false);
    isOutgameTutorialShowing = false;
    ForgetHighlight();
}

/// The next tutorial begins without the control of this one.
void TutorialController::ForgetHighlight() {
    bg->object->SetActive(false);
    highlight->object->SetActive(false);
    tooltipRectTransformPositions[tooltipPositionIndex]->object->SetActive(false);
    tooltipRectTransform->text.clear();
    onHighlightClick = {};
    for (const auto& effect : {vfxQuare, vfxCircle, vfxArrow, vfxQuareWpSkin, vfxVarnokRoad})
        effect->SetActive(false);
}

void TutorialController::HideTutorials() {
    // Which tutorial is showing is not recorded, so the skip buttons of all are hidden. No setting
    // is touched.
    for (const auto& button : {skipLobbyAutoMatch, skipLobbyInventory, skipInventory, skipEnhance,
                               skipRepairWeapon, skipVarnokRoad, skipWpSkin})
        button->SetActive(false);
    HideOverlay();
}

void TutorialController::ShowCircleHint() {
    // Comes first because it switches off all effects, the circle included.
    HideOverlay();
    vfxCircle->SetActive(true);
}

void TutorialController::ShowLobbyVarnokRoadHint() {
    vfxLobbyVarnokRoad->SetActive(true);
    explained = GamePopup::GetTop();
    // The hint has its own flag since it does not use the overlay. GiveWayToDialogs can thus hide
    // either without the other.
    isLobbyVarnokRoadHintShown = true;
}

// ---- Skipping

void TutorialController::Skip(const Ref<Object>& skipButton, bool UserSettingData::*done) {
    // The button may be empty, as for the lobby's expired weapon, which has none to hide.
    HideOverlay(skipButton);
    UserSettingManager::Current.get()->*done = true;
}

void TutorialController::Click_HideLobbyAutomatch() {
    Skip(skipLobbyAutoMatch, &UserSettingData::IsTutorialLobbyAutoMatchDone);
}

void TutorialController::Click_HideLobbyInventory() {
    // Shares its setting with the inventory's own tutorial below, so skipping one marks both as
    // done.
    Skip(skipLobbyInventory, &UserSettingData::IsTutorialInventoryDone);
}

void TutorialController::Click_HideInventory() {
    Skip(skipInventory, &UserSettingData::IsTutorialInventoryDone);
}

void TutorialController::Click_HideEnhance() { Skip(skipEnhance, &UserSettingData::IsTutorialEnhanceDone); }

void TutorialController::Click_HideRepairWeapon() {
    Skip(skipRepairWeapon, &UserSettingData::IsTutorialWeaponExpireDone);
}

void TutorialController::Click_HideLobbyWeaponExpired() {
    // Sets the same flag as skipping the repair tutorial, so either one settles both.
    Skip({}, &UserSettingData::IsTutorialWeaponExpireDone);
}

void TutorialController::Click_HideWpkin() { Skip(skipWpSkin, &UserSettingData::IsTutorialWpSkin); }

void TutorialController::Click_HideVarnokRoad() {
    Skip(skipVarnokRoad, &UserSettingData::IsTutorialVarnokRoadDone);
}
