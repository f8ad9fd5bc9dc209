// The first matches of a new player, step by step.

#include "engine/data/format.h"
#include "engine/time/delayed_call.h"
#include "engine/time/time.h"
#include "game/core/app_state.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/core/user_setting_manager.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/hud_rules.h"
#include "game/hud/radial_selection.h"
#include "game/hud/skill_button.h"
#include "game/hud/weapon_controls.h"
#include "game/match/gameplay.h"
#include "game/offline/tutorial_controller.h"
#include "game/player/camera_follow_player.h"
#include "game/player/local_player_controller.h"
#include "game/texts/tutorial.h"
#include "game/ui/ui_manager.h"

namespace {

constexpr float longestTip = 2;  // seconds that a control is shown when nobody uses it
// Seconds between the end of a tip that was followed and the next step.
constexpr float closingSeconds = 1;

/// Its hand comes from the side where there is room for it.
void PutSignRound(const Ref<Object>& control, const Ref<Object>& sign) {
    constexpr float margin = 46;
    constexpr Vec2 handReach{146, 134};  // to the right and down
    const Rect room = control->Get<RectTransform>()->ScreenRect();
    // Screen pixels are turned into canvas units, in which the margin and the hand's reach are
    // given.
    const Vec2 centre = room.Center() * UiManager::uiScale;
    // At a scale of 1, a control of 100 by 80 gets a sign of 146 by 126.
    sign->Get<RectTransform>()->size =
        Vec2{room.width, room.height} * UiManager::uiScale + Vec2{margin, margin};
    sign->SetPosition(control->Position());
    // The hand reaches to the right and down, and is mirrored where it would leave the canvas. On
    // a canvas 1920 wide, a centre at 1800 flips it to the left, since 1946 is too far; a centre
    // lower than 134 flips it upwards.
    sign->SetLocalScale({centre.x + handReach.x > CanvasSize().x ? -1.f : 1.f,  //
                         centre.y < handReach.y ? -1.f : 1.f, 1});
}

}  // namespace

bool TutorialController::HasWheel() {
    return UserSettingManager::Current->SwitchItemType == UserSettingData::SwitchItemType_Circle;
}

bool TutorialController::IsFirstMatch() { return UserSettingManager::Current->CountFinishMatch < 1; }

void TutorialController::OnStartNewGame() {
    isRunning = true;
    localPlayer = Gameplay::Current->LocalPlayer;
    if (IsFirstMatch()) {
        countdownTime = 3;
        timeCountdown->object->SetActive(true);
        title->SetActive(true);
    } else {
        // Whoever has finished a match before skips the countdown and the lessons on moving, and
        // starts with the tips for fighting.
        GoTo(TutorialStep::Fight);
        ShowIngamePanel();
    }
    AlignTipsToControls();
    FillTips();
    GameEventHub::Register(GameEvent::Local_Player_Die, {this, &TutorialController::OnLocalPlayerDie});
    GameEventHub::Register(GameEvent::Layout_Element_Changed,
                           {this, &TutorialController::AlignTipsToControls});
    GameEventHub::Register(GameEvent::Language_Changed, {this, &TutorialController::WriteFightTips});
}

void TutorialController::ShowIngamePanel() {
    skipIngame->SetActive(true);
    tutorialIngame->SetActive(true);
}

void TutorialController::Click_HideIngame() {
    // RunStep does nothing at this step. Delayed calls that still wait check the step first, so
    // they cannot bring the lessons back.
    GoTo(TutorialStep::Skipped);
    skipIngame->SetActive(false);
    tutorialIngame->SetActive(false);
    auto& settings = *UserSettingManager::Current;
    settings.IsTutorialLobbyAutoMatchDone = settings.IsTutorialIngameDone = true;
}

void TutorialController::Update() {
    GiveWayToDialogs();
    // Done each frame, even while the lessons pause, so that the highlight follows a control that
    // moves.
    if (pointedAt) PutHighlight(pointedAt->ScreenRect().Center());
    // While the player cannot act, or a popup is open, the steps and their clocks stand still.
    const bool isSeen = CanPlayerAct() && !GamePopup::GetTop();
    if (!isRunning || !isSeen) return;
    RunStep();
    constexpr float end = 5;
    // The clock stops growing once it has passed the end.
    if (tutorialClock <= end) tutorialClock += Time::Delta();
}

void TutorialController::RunStep() {
    switch (step) {
        case TutorialStep::Countdown:
            return CountDown();
        case TutorialStep::Move:
            return ExplainMove();
        case TutorialStep::Aim:
            return ExplainAim();
        case TutorialStep::Spin_And_Jump:
            return ExplainSpinAndJump();
        case TutorialStep::Fight:
            return RunFightTips();
        case TutorialStep::Reload:
            return ExplainReload();
        case TutorialStep::Change_Weapon:
            return ExplainChangeWeapon();
        case TutorialStep::Weapon_Wheel:
            return ExplainWheel();
        case TutorialStep::Skipped:
        case TutorialStep::Finished:
            return;
    }
}

void TutorialController::CountDown() {
    countdownTime -= Time::Delta();
    if (!SceneState::IsChangingScene) SayOnce(&TutorialVoiceData::titleStartGame);
    if (countdownTime > 0) {
        // Rounded up, so that 2.1 seconds left show as 3, and 0 is never shown.
        timeCountdown->text =
            Format(LocalizeSystem::GetText(StringKey::Hold_on), static_cast<int>(std::ceil(countdownTime)));
        return;
    }
    title->SetActive(false);
    isVoicePlaying = false;
    GoTo(TutorialStep::Move);
}

// ---- Walking, looking, and the two buttons for the legs. Nobody is shown what he does already.

void TutorialController::ExplainMove() {
    ShowIngamePanel();
    // Who already walks never sees the sign, and goes on to aiming in the same frame.
    if (moveTip == Showing::Not_Yet && !Gameplay::Current->IsMoving) {
        moveTip = Showing::Now;
        swipeToMove->SetActive(true);
    } else if (Gameplay::Current->IsMoving) {
        swipeToMove->SetActive(false);
        GoTo(TutorialStep::Aim);
    }
}

void TutorialController::ExplainAim() {
    if (aimTip == Showing::Not_Yet && !Gameplay::Current->IsRotating) {
        aimTip = Showing::Now;
        swipeToAim->SetActive(true);
    } else if (aimTip != Showing::Closing && Gameplay::Current->IsRotating) {
        // This runs every frame while he turns the view. Closing makes sure that the call below is
        // planned only once, also for a player who turned before the sign was shown.
        aimTip = Showing::Closing;
        swipeToAim->SetActive(false);
        CallAfter(2, {this, [this] {
                          // He may have skipped the tutorial during the two seconds.
                          if (step == TutorialStep::Aim) GoTo(TutorialStep::Spin_And_Jump);
                      }});
    }
}

void TutorialController::ExplainSpinAndJump() {
    // The two signs take turns: the spin sign is not handled while the jump sign is up, and the
    // jump sign waits for the spin sign. Only the jump tip leads on to Fight, so the step can end
    // without the spin sign having been shown, as when he was spinning at the start.
    if (!IsUp(jumpTip))
        Guide(spinTip, spin, localPlayer->IsSpinning, {this, [this] { spinTip = Showing::Over; }});
    if (IsUp(spinTip)) return;
    Guide(jumpTip, jump, localPlayer->isJumping, {this, [this] {
                                                      jumpTip = Showing::Over;
                                                      if (step == TutorialStep::Spin_And_Jump)
                                                          GoTo(TutorialStep::Fight);
                                                  }});
}

void TutorialController::Guide(Showing& tip, const Ref<Object>& sign, bool isUsed, const Callback<>& onOver) {
    // While the control is in use, a tip that has not been shown yet simply waits.
    if (tip == Showing::Not_Yet && !isUsed) {
        tip = Showing::Now;
        stepTimer = 0;
        sign->SetActive(true);
    } else if (tip == Showing::Now) {
        stepTimer += Time::Delta();
        // The sign stays until the control is used or longestTip has passed.
        if (!isUsed && stepTimer <= longestTip) return;
        // Set before the callback, so that the next frames do not close the tip again. The
        // callback is what marks it as over.
        tip = Showing::Closing;
        sign->SetActive(false);
        // A control used after 0.5 seconds leads on at 1.5; an unused one leads on as soon as its
        // 2 seconds are over.
        isUsed ? CallAfter(closingSeconds, onOver) : onOver();
    }
}

// ---- The weapons, once the magazine runs low

void TutorialController::ExplainReload() {
    const bool isReloading = localPlayer->CurrentWeapon && localPlayer->CurrentWeapon->IsReloading;
    if (reloadTip == Showing::Not_Yet) {
        // The tip waits for a moment when a reload makes sense, and the step stays here until
        // then.
        if (isReloading || !IsMagazineLow() || !localPlayer->CanReload()) return;
        reloadTip = Showing::Now;
        stepTimer = 0;
        reload->SetActive(true);
    }
    if (reloadTip != Showing::Now) return;
    stepTimer += Time::Delta();
    if (stepTimer <= longestTip && !isReloading) return;
    // Also keeps the next frames from planning the step below a second time.
    reloadTip = Showing::Over;
    reload->SetActive(false);
    CallAfter(closingSeconds, {this, [this] {
                                   if (step == TutorialStep::Reload) GoTo(TutorialStep::Change_Weapon);
                               }});
}

/// A place of the bar is tapped. The wheel, which is not, has a tip of its own.
void TutorialController::ExplainChangeWeapon() {
    if (changeTip == Showing::Not_Yet) {
        changeTip = Showing::Now;
        stepTimer = 0;
        // Forgets earlier choices, so that only a weapon chosen after this tip began ends it.
        Gameplay::Current->IsWeaponChosenByHand = false;
    }
    // The clock starts when the magazine runs low and then goes on even if it is filled again.
    // Until it starts, only a choice or the wheel ends the tip.
    if (stepTimer > 0 || IsMagazineLow()) stepTimer += Time::Delta();
    const bool isOver = HasWheel() || HasChosenWeapon() || stepTimer > longestTip;
    // With the wheel in use the step is over in its first frame, and this sign is not shown.
    changeWeapon->SetActive(!isOver);
    if (isOver) GoTo(TutorialStep::Weapon_Wheel);
}

/// Unless the player has used it before.
void TutorialController::ExplainWheel() {
    // The step stays as it is, so a player who changes to the wheel later in the match still gets
    // the tip.
    if (wheelUsed || !HasWheel()) return;
    if (lastWheelTip == Showing::Not_Yet) {
        lastWheelTip = Showing::Now;
        Gameplay::Current->IsWeaponChosenByHand = false;
        tabChangeWeapon->SetActive(true);
        titleChangeWeapon->SetActive(true);
        SayOnce(&TutorialVoiceData::changeWeapons);
    }
    if (!HasChosenWeapon()) return;
    tabChangeWeapon->SetActive(false);
    titleChangeWeapon->SetActive(false);
    isVoicePlaying = false;
    GoTo(TutorialStep::Finished);
}

// ---- The player moves his controls, and dies

void TutorialController::AlignTipsToControls() {
    const bool usesThreeFingers =
        UserSettingManager::Current->LayoutType == UserSettingData::LayoutType_threeFinger;
    PutSignRound(buttonFireRight, tabFireSnipper);
    // The pistol and knife sign sits on the left fire button only in the layout for three fingers;
    // otherwise both fire signs share the right one.
    PutSignRound(usesThreeFingers ? buttonFireLeft : buttonFireRight, tabFirePistolKnife);
    // Skills are numbered from 1, their buttons from 0.
    for (int skill = 1; skill <= std::ssize(skillButtons); ++skill)
        PutSignRound(skillButtons[skill - 1]->object, TabOfSkill(skill));
    PutSignRound(radianSelect->object, tabChangeWeapon);
    const std::pair<Ref<Object>, Ref<Object>> controls[] = {{joystickMove, swipeToMove},
                                                            {buttonspin, spin},
                                                            {buttonjump, jump},
                                                            {buttonReload, reload},
                                                            {weaponBar, changeWeapon}};
    // Of these tips only the child named "Sign" is placed at the control.
    for (const auto& [control, tip] : controls) PutSignRound(control, tip->Find("Sign"));
    // This also runs when the layout changes, so a wheel tip that is up must go when the wheel is
    // no longer used.
    if (HasWheel()) return;
    tabChangeWeapon->SetActive(false);
    titleChangeWeapon->SetActive(false);
    isVoicePlaying = false;
}

/// What he was just told he will be told again.
void TutorialController::OnLocalPlayerDie() {
    for (const int place :
         {Skill_Tip_C, Skill_Tip_A, Skill_Tip_B, Fire_Tip, Pistol_Tip, Melee_Tip, Wheel_Tip}) {
        // The first tip found showing, in the order of this list, is closed, and the rest are left
        // alone.
        if (!fightTips[place].isShowing) continue;
        Close(fightTips[place]);
        break;
    }
    if (lastWheelTip == Showing::Now && step == TutorialStep::Weapon_Wheel) {
        // ExplainWheel then starts afresh, and again waits for a new choice of weapon.
        lastWheelTip = Showing::Not_Yet;
        tabChangeWeapon->SetActive(false);
        titleChangeWeapon->SetActive(false);
    }
    // ExplainChangeWeapon then sets its clock back to 0 and forgets earlier choices.
    if (changeTip == Showing::Now) changeTip = Showing::Not_Yet;
    if (reloadTip != Showing::Now) return;
    // ExplainReload shows the sign again once the magazine is low. A tip that is already over
    // stays over.
    reloadTip = Showing::Not_Yet;
    reload->SetActive(false);
}
