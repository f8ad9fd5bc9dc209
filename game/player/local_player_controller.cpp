/*
 * Drives the local hero frame by frame. Update starts a dash or roll, lets CharacterMovement do
 * its step, and then reads the ground and takes the joystick's wishes, while FixedUpdate sends
 * what the reporter has gathered and turns the object. StopAll and OnGameplayOver bring everything
 * to rest, and both end what the flight and skill components have begun.
 */
#include "game/player/local_player_controller.h"

#include "engine/time/delayed_call.h"
#include "engine/time/time.h"
#include "game/core/game_event_hub.h"
#include "game/data/remote_config_manager.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/skill_button.h"
#include "game/match/gameplay.h"
#include "game/net/network_manager.h"
#include "game/player/camera_follow_player.h"
#include "game/player/move_reporter.h"
#include "game/player/player_buffs.h"

COMPONENT(LocalPlayerController, groundLayerMask, maxSafeHeight, spinDurationInMillisecond,
          explosionForceRange, explosionForceLimit, explosionPushBackAngle, pushBackAngle)

void LocalPlayerController::OnCreated() {
    CharacterMovement::OnCreated();
    TakeBody();
    reporter = object->Get<MoveReporter>();
    flight = object->Get<LocalPlayerFlight>();
    weapons = object->Get<LocalPlayerWeapons>();
    skills = object->Get<LocalPlayerSkills>();
    indicators = object->GetBelow<AimIndicators>();
    jumped.Add({this, &LocalPlayerController::OnCharacterJumped});
    foundGround.Add({this, &LocalPlayerController::OnCharacterLanded});
}

void LocalPlayerController::OnStarted() {
    CharacterMovement::OnStarted();
    SetJumpImpulse(RemoteConfigManager::Config->JI);
    GameEventHub::Register(GameEvent::Gameplay_Over, {this, &LocalPlayerController::OnGameplayOver});
}

bool LocalPlayerController::IsPlaying() const {
    return Gameplay::Current->IsPlaying() && LifeState == PlayerLifeState::Alive;
}

bool LocalPlayerController::IsFireHeld() { return Gameplay::Current->FireButtonsHeld != 0; }

// The camera no longer turns the body: it would lie or cheer as much aslant as it flew.
static void StandUpright(const Ref<PlayerGameplayAnimationController>& animation) {
    constexpr float seconds = 0.05f;
    if (!animation) return;
    const auto& body = animation->object;
    // At 60 frames a second a frame covers 0.0167 of 0.05 seconds, so a third of the remaining
    // tilt goes. A frame of 0.05 seconds or longer is capped at 1 and sets the body upright at
    // once.
    body->SetLocalRotation(Mix(body->LocalRotation(), Quat(), std::min(Time::Delta() / seconds, 1.f)));
}

void LocalPlayerController::Update() {
    if (IsPlaying() && !IsThrown()) {
        if (IsSpurting || IsTransferLocked) Dash();
        if (IsSpinning) Roll();
    }
    CharacterMovement::Update();
    spinLeft -= Time::Delta();
    GlideOverSteps();
    // The base update above still runs for the dead and after the match, so a body in the air goes
    // on falling; speed, healing and input below are for the living.
    if (!IsPlaying()) return StandUpright(animationController);
    SetMaxWalkSpeed(WantedSpeed());
    UpdateGroundState();
    UseHealMachinesInRange();
    if (IsThrown()) {
        // While thrown through the air he only records samples, and the joystick has no say
        // because Move is skipped. The first frame in which he no longer falls clears the throw
        // and goes on to Move.
        if (IsFalling()) return reporter->RecordMoveSample();
        reporter->specialKey = SyncSpecialKey::None;
        pushBackType = PushBackType::None;
        PlayerEffects::Show(playerEffects->pushBackFx, false);
    }
    Move();
}

void LocalPlayerController::FixedUpdate() {
    if (!IsPlaying()) return;
    reporter->SendWhenDue();
    object->SetRotation(FromAngles(facingEulerAngles));
}

void LocalPlayerController::StandStill() {
    SetMaxWalkSpeed(0);
    direction = {};
    SetVelocity({0, Velocity().y, 0});  // a dash would carry it on for metres
    // The vertical speed is kept, so a fall is not braked. The mode also takes him out of Flying,
    // where he would hang in the air.
    SetMode(MovementMode::Falling);
}

// Whatever it was doing, and what others have done to it.
void LocalPlayerController::StopAll() {
    // Calls and routines go first, so that none of them can change again what is reset below.
    // Their own closing lines do not run, which is why their results are undone by hand here.
    CancelCalls(this);
    StopRoutines(this);
    buffs->EndAll();
    shotCounter = 0;
    gallopSpeed = -1;
    IsSpinning = isJumping = isMoving = fallsDeep = landingNoticePending = false;
    skills->Stop();
    weapons->EndWeaponChange();
    reporter->specialKey = SyncSpecialKey::None;
    pushBackType = PushBackType::None;
    flight->ForgetBlows();
    moveInput = moveVelocity = {};
    StandStill();
}

void LocalPlayerController::OnGameplayOver() {
    // A dead hero is left as he lies; Respawn calls this again if the match has ended meanwhile.
    if (LifeState != PlayerLifeState::Alive) return;
    CancelCalls(this);
    flight->ForgetBlows();  // it would fly on after them
    skills->Stop();         // else arrows rain on, and the end of a dash spoils the pose
    indicators->Reset();
    StandStill();
    SetLatent(false, false);  // now he is what one looks at
    PoseForResult();
}

bool LocalPlayerController::CanAct() const {
    return IsGrounded() && !isJumping && !IsSpinning && LifeState == PlayerLifeState::Alive &&
           reporter->specialKey == SyncSpecialKey::None && !IsDashing &&
           Gameplay::Current->IsWaitUseSkillRespond.empty();
}

bool LocalPlayerController::IsNotFlying() const {
    // Also true in Fly_Down and Fly_End, when he is still in the air but sinking.
    return CurrentFlyState != FlyState::Fly_Up && CurrentFlyState != FlyState::Fly_Forward;
}
