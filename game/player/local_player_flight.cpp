#include "engine/time/delayed_call.h"
#include "engine/time/time.h"
#include "game/data/remote_config_manager.h"
#include "game/hud/gameplay_ui.h"
#include "game/match/tell.h"
#include "game/player/local_player_controller.h"
#include "game/weapons/wing.h"

void LocalPlayerController::ReadWing() {
    HasWing = false;
    if (!wing) return;
    const auto& parameters = wing->Item->ParameterWing;
    const auto value = [&](WingParamKey key) {
        const auto found = parameters.find(key);
        return found == parameters.end() ? 0 : found->second;
    };
    flyUpVelocity = {0, value(WingParamKey::Fly_Up_Speed_Y), value(WingParamKey::Fly_Up_Speed_Z)};
    timeToReachMaxHeight = value(WingParamKey::Time_To_Reach_Max_Height);
    flyForwardSpeed =
        std::max({value(WingParamKey::Fly_Forward_Speed), value(WingParamKey::Fly_Forward_Speed_1),
                  value(WingParamKey::Fly_Forward_Speed_2), value(WingParamKey::Fly_Forward_Speed_3),
                  value(WingParamKey::Fly_Forward_Speed_4)});

    // Without these two it only hangs on the back.
    HasWing =
        parameters.contains(WingParamKey::Countdown_Time) && parameters.contains(WingParamKey::Cooldown_Time);
    if (!HasWing) return;
    const float flight = value(WingParamKey::Countdown_Time);
    Tell(&GameplayUi::SetCooldownTimes, flight, value(WingParamKey::Cooldown_Time));
    maxFlyDuration = timeToReachMaxHeight + flight;
}

void LocalPlayerController::StartFly() {
    if (!IsGrounded() && Velocity().y <= 0) {  // the climb counts as done
        flyStartTime = Time::Now() - timeToReachMaxHeight;
        return StartFlyForward();
    }
    flyStartTime = Time::Now();
    wing->PlayFlyUp();
    SetMaxFlySpeed(Length(flyUpVelocity));
    SetMode(MovementMode::Flying);
    SetFlyState(FlyState::Fly_Up);
    RecordAction(SyncSpecialKey::Position_Wing_Fly_Up, Sample::SentNow);
}

void LocalPlayerController::StartFlyForward() {
    FlyOn();
    Tell(&GameplayUi::SetZoomNone);
    PlayerEffects::Show(playerEffects->flyFx, true);
}

void LocalPlayerController::FlyOn() {
    wing->PlayFlyForward();
    SetMaxFlySpeed(flyForwardSpeed);
    SetMode(MovementMode::Flying);
    SetFlyState(FlyState::Fly_Forward);
    RecordAction(SyncSpecialKey::Position_Wing_Fly_Forward, Sample::SentNow);
}

void LocalPlayerController::FlyDown() {
    PlayerEffects::Show(playerEffects->flyFx, false);
    if (CurrentFlyState == FlyState::Fly_Up) return EndFly();
    if (CurrentFlyState == FlyState::Fly_Forward) Glide(FlyState::Fly_Down);
}

void LocalPlayerController::ResumeFlyForward() {
    if (CurrentFlyState != FlyState::Fly_Down) return;
    PlayerEffects::Show(playerEffects->flyFx, true);
    wingLockState < WingLockState::Lock_By_Bullet ? FlyOn() : SetFlyState(FlyState::Fly_Forward);
}

void LocalPlayerController::EndFly() {
    const bool flies = CurrentFlyState != FlyState::Idle && CurrentFlyState != FlyState::Fly_End;
    if (LifeState == PlayerLifeState::Alive && flies) Glide(FlyState::Fly_End);
}

void LocalPlayerController::Glide(FlyState state) {
    wing->PlayIdle();
    SetMode(MovementMode::Falling);
    SetVelocity({});
    SetFlyState(state);
    RecordAction(SyncSpecialKey::Position_Wing_Idle, Sample::SentNow);
}

// Falls while it shoots and flies on afterwards.
void LocalPlayerController::StopWingFlight() {
    if (CurrentFlyState != FlyState::Fly_Forward) return;
    wing->PlayIdle();
    SetMode(MovementMode::Falling);
}

void LocalPlayerController::SteerFlight() {
    if (CurrentFlyState != FlyState::Fly_End && Time::Now() - flyStartTime > maxFlyDuration) EndFly();
    const bool isLocked = wingLockState >= WingLockState::Lock_By_Bullet;
    const bool speedsAhead = CurrentFlyState == FlyState::Fly_Forward && !IsFireHeld();
    const auto enter = [this](MovementMode mode) {
        if (Mode() != mode) SetMode(mode);
    };
    switch (CurrentFlyState) {
        case FlyState::Fly_Up: {
            const float room = 0.02f + BodyHeight() / 2;
            const bool isDone = Time::Now() - flyStartTime > timeToReachMaxHeight;
            if (isDone || Physics::CastRay(CenterPosition(), {0, 1, 0}, room,
                                           {.layers = groundLayerMask, .except = object})) {
                StartFlyForward();
            } else {
                moveVelocity = object->Rotation() * flyUpVelocity;
            }
            if (flyUpAnimation != 0) ShowHands(false);
            break;
        }
        case FlyState::Fly_Forward:
            if (isLocked) {
                moveVelocity = wingLockState == WingLockState::Lock_By_Skill ? Vec3() : WorldInput();
                break;
            }
            ShowHands(!speedsAhead);
            moveVelocity = speedsAhead ? object->Forward() : Vec3();
            enter(speedsAhead ? MovementMode::Flying : MovementMode::Falling);
            break;
        default:
            enter(MovementMode::Falling);
            moveVelocity = WorldInput();
    }
    animationController->object->SetLocalPosition(speedsAhead ? bodyLocalPositionWhenFly : Vec3());
}

// Turning leans the body against the turn, and the flight effect with it.
void LocalPlayerController::Bank() {
    const float wanted =
        std::clamp(yawStep * flyRotateDirection, -flyRotateAnglesMinMax, flyRotateAnglesMinMax);
    bankAngle = Mix(bankAngle, wanted, std::clamp(flyRotateLerpSpeed, 0.f, 1.f));
    const auto& body = animationController->object;
    body->SetLocalRotation(FromAngles({0, 0, bankAngle}));
    if (playerEffects->flyFx) playerEffects->flyFx->SetLocalRotation(FromAngles({0, -bankAngle, 0}));
}

void LocalPlayerController::LandFromFlight() {
    SetFlyState(FlyState::Idle);
    RecordAction(SyncSpecialKey::Position_Wing_Idle, Sample::SentNow);
    if (HasWing) wing->PlayOnGround();
    PlaySound(SoundId::player_jump);
    PlayJumpDust();
    Tell(&GameplayUi::StartWingCooldown, -1.f);
    PlayerEffects::Show(playerEffects->flyFx, false);
    animationController->SetFalling(false);
    ShowHands(true);
}

// ---- What knocks it out of forward flight. Half a second later it flies on, and for as long again nothing
// can do so.

void LocalPlayerController::KnockOutOfFlight(WingLockState lock) {
    wingLockState = lock;
    SetMode(MovementMode::Falling);
    wing->PlayIdle();
    RecordAction(SyncSpecialKey::Position_Wing_Idle);
    ScheduleWingRelease();
}

void LocalPlayerController::ScheduleWingRelease() {
    CancelCalls({this, &LocalPlayerController::ReleaseWingLock});
    CallAfter(RemoteConfigManager::Config->UFF, {this, &LocalPlayerController::ReleaseWingLock});
}

void LocalPlayerController::ReleaseWingLock() {
    PlayerEffects::Show(playerEffects->pushBackFx, false);
    if (wingLockState == WingLockState::Cannot_Lock) {
        wingLockState = WingLockState::Can_Lock;
        return;
    }
    wingLockState = WingLockState::Cannot_Lock;
    if (CurrentFlyState == FlyState::Fly_Forward && !IsFireHeld()) IsFalling() ? FlyOn() : LandFromFlight();
    ScheduleWingRelease();
}
