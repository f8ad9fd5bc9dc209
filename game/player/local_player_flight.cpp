/*
 * Carries the hero through a winged flight. StartFly leads into Fly_Up, or straight into
 * Fly_Forward; FlyDown and EndFly turn that into a glide, and touching the ground folds the wing
 * to Idle. Steer, called each frame, ends the climb and the flight when their time is up and
 * returns the way to go. Blows are kept apart in wingLockState: a locked hero stays in Fly_Forward
 * but falls, until a timer lets him fly on. ReadWing has to come first, as it sets the speeds and
 * times.
 */
#include "game/player/local_player_flight.h"

#include "engine/data/lookup.h"
#include "engine/time/delayed_call.h"
#include "engine/time/time.h"
#include "game/data/remote_config_manager.h"
#include "game/hud/gameplay_ui.h"
#include "game/match/gameplay.h"
#include "game/match/tell.h"
#include "game/player/local_player_controller.h"
#include "game/player/move_reporter.h"
#include "game/weapons/wing.h"

COMPONENT(LocalPlayerFlight, groundLayerMask, bodyLocalPositionWhenFly, flyRotateDirection,
          flyRotateLerpSpeed, flyRotateAnglesMinMax)

void LocalPlayerFlight::OnCreated() {
    hero = object->Get<LocalPlayerController>();
    reporter = object->Get<MoveReporter>();
}

void LocalPlayerFlight::ReadWing() {
    hero->HasWing = false;
    if (!hero->wing) return;
    const auto& parameters = hero->wing->Item->ParameterWing;
    const auto value = [&](WingParamKey key) { return Lookup(parameters, key); };
    flyUpVelocity = {0, value(WingParamKey::Fly_Up_Speed_Y), value(WingParamKey::Fly_Up_Speed_Z)};
    timeToReachMaxHeight = value(WingParamKey::Time_To_Reach_Max_Height);
    // The fastest of the five speeds counts, whichever key holds it.
    flyForwardSpeed =
        std::max({value(WingParamKey::Fly_Forward_Speed), value(WingParamKey::Fly_Forward_Speed_1),
                  value(WingParamKey::Fly_Forward_Speed_2), value(WingParamKey::Fly_Forward_Speed_3),
                  value(WingParamKey::Fly_Forward_Speed_4)});

    // Without these two it only hangs on the back.
    hero->HasWing =
        parameters.contains(WingParamKey::Countdown_Time) && parameters.contains(WingParamKey::Cooldown_Time);
    if (!hero->HasWing) return;
    const float flight = value(WingParamKey::Countdown_Time);
    Tell(&GameplayUi::SetCooldownTimes, flight, value(WingParamKey::Cooldown_Time));
    // Measured from the start of the climb: a climb of 1 second and a flight of 10 give 11.
    maxFlyDuration = timeToReachMaxHeight + flight;
}

/// Or will be in a moment: without a climb it would skim the ground for all of its flight.
bool LocalPlayerFlight::IsAtGround() const {
    constexpr float near = 0.5f;
    // The ray starts at the middle of the body. With a height of 1.8 it is 1.4 long and finds
    // ground up to 0.5 below the feet.
    return hero->IsGrounded() ||
           Physics::CastRay(hero->CenterPosition(), {0, -1, 0}, hero->BodyHeight() / 2 + near,
                            {.layers = groundLayerMask, .except = object});
}

void LocalPlayerFlight::StartFly() {
    // Who is rising from a jump still climbs. For one who sinks, the start is dated back by the
    // climb, so with a climb of 1 second and a limit of 11 he has 10 left.
    if (hero->Velocity().y <= 0 && !IsAtGround()) {  // the climb counts as done
        flyStartTime = Time::Now() - timeToReachMaxHeight;
        return StartFlyForward();
    }
    flyStartTime = Time::Now();
    hero->wing->PlayFlyUp();
    // The climb goes up and forward at once, so the limit is the length of both: 3 up and 4
    // forward need 5.
    hero->SetMaxFlySpeed(Length(flyUpVelocity));
    hero->SetMode(MovementMode::Flying);
    hero->SetFlyState(FlyState::Fly_Up);
    reporter->RecordAction(SyncSpecialKey::Position_Wing_Fly_Up, Urgency::SentNow);
}

void LocalPlayerFlight::StartFlyForward() {
    FlyOn();
    // Who still aims by the fire button falls until he has shot.
    const bool aims = hero->IsFireHeld() && Gameplay::Current->CurrentZoomMode == ZoomMode::Zoom_Snap_Shoot;
    if (!aims) Tell(&GameplayUi::SetZoomNone);
    PlayerEffects::Show(hero->playerEffects->flyFx, true);
}

// Also takes up a flight that shots or a blow have interrupted. It leaves flyStartTime alone, so
// the time lost meanwhile is not given back.
void LocalPlayerFlight::FlyOn() {
    hero->wing->PlayFlyForward();
    hero->SetMaxFlySpeed(flyForwardSpeed);
    hero->SetMode(MovementMode::Flying);
    hero->SetFlyState(FlyState::Fly_Forward);
    reporter->RecordAction(SyncSpecialKey::Position_Wing_Fly_Forward, Urgency::SentNow);
}

void LocalPlayerFlight::FlyDown() {
    // A climb is broken off for good, as ResumeFlyForward accepts only Fly_Down; forward flight
    // can be resumed.
    if (hero->CurrentFlyState == FlyState::Fly_Up) return EndFly();
    if (hero->CurrentFlyState == FlyState::Fly_Forward) Glide(FlyState::Fly_Down);
}

void LocalPlayerFlight::ResumeFlyForward() {
    if (hero->CurrentFlyState != FlyState::Fly_Down) return;
    PlayerEffects::Show(hero->playerEffects->flyFx, true);
    // Under a lock only the state changes and he keeps falling; ReleaseWingLock calls FlyOn later.
    IsLocked() ? hero->SetFlyState(FlyState::Fly_Forward) : FlyOn();
}

void LocalPlayerFlight::EndFly() {
    const auto state = hero->CurrentFlyState;
    // A hero already in Fly_End must not glide again, as that would stop his fall in mid-air once
    // more.
    const bool flies = state != FlyState::Idle && state != FlyState::Fly_End;
    if (hero->LifeState == PlayerLifeState::Alive && flies) Glide(FlyState::Fly_End);
}

void LocalPlayerFlight::Glide(FlyState state) {
    hero->wing->PlayIdle();
    PlayerEffects::Show(hero->playerEffects->flyFx, false);
    hero->SetMode(MovementMode::Falling);
    hero->SetVelocity({});
    hero->SetFlyState(state);
    reporter->RecordAction(SyncSpecialKey::Position_Wing_Idle, Urgency::SentNow);
}

void LocalPlayerFlight::StopWingFlight() {
    // The state stays Fly_Forward, by which FlyOnAfterShots knows that there is a flight to take
    // up.
    if (hero->CurrentFlyState != FlyState::Fly_Forward) return;
    hero->wing->PlayIdle();
    hero->SetMode(MovementMode::Falling);
}

void LocalPlayerFlight::FlyOnAfterShots() {
    if (hero->CurrentFlyState == FlyState::Fly_Forward && !IsLocked()) FlyOn();
}

Vec3 LocalPlayerFlight::Steer() {
    // Checked before the switch, so that a flight whose time is up already falls in this frame.
    // Time spent in Fly_Down counts too.
    if (hero->CurrentFlyState != FlyState::Fly_End && Time::Now() - flyStartTime > maxFlyDuration) EndFly();
    const bool speedsAhead = SpeedsAhead();
    const auto enter = [this](MovementMode mode) {
        if (hero->Mode() != mode) hero->SetMode(mode);
    };
    Vec3 way;
    switch (hero->CurrentFlyState) {
        case FlyState::Fly_Up: {
            const float room = 0.02f + hero->BodyHeight() / 2;
            const bool isDone = Time::Now() - flyStartTime > timeToReachMaxHeight;
            // A ceiling within 0.02 of the head ends the climb early. This frame still moves by
            // the climb's velocity; the next one steers forward.
            if (isDone || Physics::CastRay(hero->CenterPosition(), {0, 1, 0}, room,
                                           {.layers = groundLayerMask, .except = object}))
                StartFlyForward();
            way = object->Rotation() * flyUpVelocity;
            break;
        }
        case FlyState::Fly_Forward:
            if (IsLocked()) {
                // After a bullet the joystick may steer the fall. After a skill it may not, so it
                // cannot bend the throw.
                if (wingLockState == WingLockState::Lock_By_Bullet) way = hero->WorldInput();
                break;
            }
            if (speedsAhead) way = object->Forward();
            // While the fire button is held he falls and gets no way to go, and speeds ahead again
            // once it is released.
            enter(speedsAhead ? MovementMode::Flying : MovementMode::Falling);
            break;
        default:
            enter(MovementMode::Falling);
            way = hero->WorldInput();
    }
    return way;
}

bool LocalPlayerFlight::SpeedsAhead() const {
    return hero->CurrentFlyState == FlyState::Fly_Forward && !hero->IsFireHeld();
}

// Its pose lies down as fast.
Vec3 LocalPlayerFlight::BodyPlace() {
    const float seconds = hero->IsFireHeld() ? 0.1f : 0.2f;
    // Lying down takes 0.2 seconds, about 12 frames at 60 a second. Rising to shoot takes half as
    // long.
    lying = Toward(lying, SpeedsAhead(), Time::Delta() / seconds);
    return bodyLocalPositionWhenFly * lying;
}

void LocalPlayerFlight::Lean(float yawStep) {
    if (lying == 0) {
        bankAngle = 0;
        return;
    }
    // With the header's values a turn of 2 degrees asks for a bank of 40, and one of 4 degrees for
    // 80, which is held to 60. The next line goes 0.02 of the way, so from level the first call
    // banks by 0.8 degrees.
    const float wanted =
        std::clamp(yawStep * flyRotateDirection, -flyRotateAnglesMinMax, flyRotateAnglesMinMax);
    bankAngle = Mix(bankAngle, wanted, std::clamp(flyRotateLerpSpeed, 0.f, 1.f));
    const auto& body = hero->animationController->object;
    // Weighted by lying, so a body that is half upright takes only half of the bank.
    body->SetLocalRotation(Mix(body->LocalRotation(), FromAngles({0, 0, bankAngle}), lying));
    const auto& effect = hero->playerEffects->flyFx;
    if (effect) effect->SetLocalRotation(FromAngles({0, -bankAngle, 0}));
}

void LocalPlayerFlight::OnGround() {
    const auto state = hero->CurrentFlyState;
    // Forward flight may brush the ground without ending; it lands there only when firing or a
    // blow already makes him fall.
    const bool isHeldDown = hero->IsFireHeld() || IsLocked();
    const bool comesDown = state == FlyState::Fly_Down || state == FlyState::Fly_End;
    if (comesDown || (state == FlyState::Fly_Forward && isHeldDown)) Land();
}

void LocalPlayerFlight::Land() {
    FoldWing();
    reporter->RecordAction(SyncSpecialKey::Position_Wing_Idle, Urgency::SentNow);
    hero->PlaySound(SoundId::player_jump);
    hero->PlayJumpDust();
}

void LocalPlayerFlight::FoldWing() {
    // The cooldown starts below, and a second call must not start it anew.
    if (hero->CurrentFlyState == FlyState::Idle) return;
    hero->SetFlyState(FlyState::Idle);
    if (hero->Mode() == MovementMode::Flying) hero->SetMode(MovementMode::Falling);
    hero->wing->PlayOnGround();
    Tell(&GameplayUi::StartWingCooldown, -1.f);
    PlayerEffects::Show(hero->playerEffects->flyFx, false);
}

// ---- Blows

bool LocalPlayerFlight::KnockOut(WingLockState lock) {
    // The order of WingLockState matters: a blow must be stronger than the lock in force. A skill
    // overrides a bullet, but a second bullet does not prolong the first. Cannot_Lock is the
    // lowest value and so needs its own test.
    const bool isSafe = wingLockState == WingLockState::Cannot_Lock || wingLockState >= lock;
    if (hero->CurrentFlyState != FlyState::Fly_Forward || isSafe) return false;
    wingLockState = lock;
    hero->SetMode(MovementMode::Falling);
    hero->wing->PlayIdle();
    reporter->RecordAction(SyncSpecialKey::Position_Wing_Idle);
    ScheduleWingRelease();
    return true;
}

void LocalPlayerFlight::ScheduleWingRelease() {
    // Only one release may be pending, or the timer of an earlier blow would cut a later one
    // short.
    CancelCalls(this);
    CallAfter(RemoteConfigManager::Config->UFF, {this, &LocalPlayerFlight::ReleaseWingLock});
}

void LocalPlayerFlight::ReleaseWingLock() {
    PlayerEffects::Show(hero->playerEffects->pushBackFx, false);
    // The timer runs twice for each blow. With a delay of 0.5 seconds, the first run frees him at
    // 0.5 and makes him immune, and the second, at 1, lets him be struck again.
    if (wingLockState == WingLockState::Cannot_Lock) {
        wingLockState = WingLockState::Can_Lock;
        return;
    }
    wingLockState = WingLockState::Cannot_Lock;
    // Who has reached the ground meanwhile lands instead. Who is still firing is left to
    // FlyOnAfterShots.
    if (hero->CurrentFlyState == FlyState::Fly_Forward && !hero->IsFireHeld())
        hero->IsFalling() ? FlyOn() : Land();
    ScheduleWingRelease();
}

void LocalPlayerFlight::ForgetBlows() {
    CancelCalls(this);
    // With its timer cancelled, nothing else would lift a lock.
    wingLockState = WingLockState::Can_Lock;
}
