#include <numbers>

#include "engine/time/delayed_call.h"
#include "engine/time/time.h"
#include "game/data/match_records.h"
#include "game/data/remote_config_manager.h"
#include "game/data/weapon_kinds.h"
#include "game/hud/gameplay_ui.h"
#include "game/match/gameplay.h"
#include "game/match/tell.h"
#include "game/net/network_manager.h"
#include "game/player/camera_follow_player.h"
#include "game/player/local_player_controller.h"
#include "game/player/move_reporter.h"
#include "game/weapons/wing.h"

// ---- Input

void LocalPlayerController::SetMoveInput(float x, float y) {
    moveInput = {x, 0, y};
    if (!IsSpinning && !IsSpurting && !IsTransferLocked) NoteHeading();
}

void LocalPlayerController::StopMoveInput() {
    animationController->SetMoving(false, 0, 0, 1);
    moveInput = direction = {};
    if (IsGrounded()) moveVelocity = {};
}

void LocalPlayerController::MarkMoveStart() { reporter->MarkMoveStart(); }

void LocalPlayerController::NoteHeading() {
    const bool isStill = moveInput == Vec3();
    const int leftwards =
        isStill ? 0
                : static_cast<int>(std::atan2(-moveInput.x, moveInput.z) * 180 / std::numbers::pi_v<float>);
    moveInputAngleStep = std::abs(leftwards) <= 45   ? 0
                         : std::abs(leftwards) > 135 ? -180
                         : leftwards > 0             ? 90
                                                     : -90;
}

// ---- How fast it goes now

float LocalPlayerController::WantedSpeed() const {
    const float dash = skills->DashSpeed();
    const float speed = dash >= 0 ? dash : IsSpinning ? SpinSpeed() : RunSpeed();
    return speed * SpeedScale;
}

// A frame that lasts longer than the roll does not lead farther; who holds the stick runs on in it.
float LocalPlayerController::SpinSpeed() const {
    const float share = std::clamp(spinLeft / Time::Delta(), 0.f, 1.f);
    return Mix(RunSpeed() * Length(moveInput), static_cast<float>(PlayerData->RO), share);
}

float LocalPlayerController::RunSpeed() const {
    constexpr float inFlight = 0.25f;
    const float walkSpeed = PlayerData->RS * skills->Haste();
    const float speed = gallopSpeed >= 0                    ? gallopSpeed
                        : CurrentFlyState != FlyState::Idle ? walkSpeed * inFlight
                                                            : walkSpeed;
    if (!IsFireHeld()) return moveInputAngleStep == 0 ? speed * runForwards : speed;
    const auto& config = *RemoteConfigManager::Config;
    const auto weapon = CurrentWeapon ? CurrentWeapon->subItemType : SubItemType::None;
    return speed * config.*KindOf(weapon).walkShare;
}

// Legs go as the hero does: he stands before a wall, and steps aside where he slides along it.
void LocalPlayerController::ShowMoving() {
    constexpr float slowest = 0.5f;
    const float usual = PlayerData->RS > 0 ? PlayerData->RS : 1;
    const Vec3 way = Inverse(object->Rotation()) * Level(Velocity());
    const float speed = Length(way);
    animationController->SetMoving(speed > slowest, way.x, way.z, speed / usual);
}

// ---- Each frame

// He stands on a step at once, but is seen to get there.
void LocalPlayerController::GlideOverSteps() {
    constexpr float seconds = 0.05f, highest = 0.5f, walkable = 0.6f;
    const Vec3 place = object->Position();
    const auto before = std::exchange(stoodAt, IsGrounded() ? std::optional(place) : std::nullopt);
    if (before && stoodAt) {
        const Hit ground = Physics::CastRay(place + Vec3{0, highest, 0}, {0, -1, 0}, 2 * highest,
                                            {.layers = groundLayerMask, .except = object});
        const Vec3 slope = ground.normal.y > walkable ? ground.normal : Vec3{0, 1, 0};
        const float rise = Dot(place - *before, slope) / slope.y;
        if (std::abs(rise) < highest) lookLift -= rise;
    }
    lookLift = Follow(lookLift, 0, lookLiftSpeed, seconds, Time::Delta());
    if (animationController)
        animationController->object->SetLocalPosition(flight->BodyPlace() + Vec3{0, lookLift, 0});
}

void LocalPlayerController::UpdateGroundState() {
    const float height = object->Position().y;
    if (IsFalling()) {
        fallStartHeight = std::max(fallStartHeight, height);
        if (!fallsDeep && Velocity().y < 0) {
            const Hit ground =
                Physics::CastSphere(CenterPosition(), body->moveCollider->radius * 0.9f, {0, -1, 0}, 200,
                                    {.layers = groundLayerMask, .except = object});
            fallsDeep = ground && ground.distance - CenterPoint->LocalPosition().y >= maxSafeHeight;
            if (fallsDeep) animationController->SetFalling(true);
        }
    } else {
        fallStartHeight = height;
        fallsDeep = false;
        animationController->SetFalling(false);
    }
    animationController->SetGrounded(IsGrounded());
    ShowHands(HoldsWeapon());
    if (IsGrounded() && std::exchange(landingNoticePending, false)) Tell(&GameplayUi::StartHudRoutine2);
}

// In flights and deep falls its arms are stretched out, and a weapon in them would stick in its chest.
bool LocalPlayerController::HoldsWeapon() const {
    if (IsFireHeld() || IsDashing) return true;
    if (CurrentFlyState == FlyState::Fly_Up) return flyUpAnimation == 0;
    if (CurrentFlyState != FlyState::Idle) return false;
    return !fallsDeep || weapons->IsLoadingOrChanging();
}

void LocalPlayerController::Move() {
    if (IsSpurting || IsTransferLocked || IsSpinning) {
        isMoving = true;  // also who stood before
        return reporter->RecordMoveSample();
    }
    const bool flies = CurrentFlyState != FlyState::Idle;
    // An explosion lets go of the player where it no longer rises, or its wing carries it.
    if (pushBackType == PushBackType::Explosion && (flies || Velocity().y <= 0))
        pushBackType = PushBackType::None;
    if (flies) {
        moveVelocity = flight->Steer();
    } else {
        if (!IsGrounded() && !IsFalling()) SetMode(MovementMode::Falling);
        moveVelocity = WorldInput();
        if (!(moveInput == Vec3())) NoteHeading();
        if (Gameplay::Current->IsMoving && IsGrounded()) ShowMoving();
    }
    if (IsFireHeld() || HasTap()) StartFire(false);
    direction = moveVelocity;
    pushBackType == PushBackType::Explosion ? reporter->RecordMoveSample() : NoteMotion();
}

// Straight ahead, neither gathering speed nor sliding on. Set before he moves: it is the speed of this frame.
void LocalPlayerController::Dash() {
    direction = object->Forward();
    SetMaxWalkSpeed(WantedSpeed());
    const Vec3 way = direction * MaxWalkSpeed();
    SetVelocity({way.x, Velocity().y, way.z});
}

void LocalPlayerController::Roll() {
    const float toTheRight = static_cast<float>(-spinDirectionAngle);
    direction = object->Rotation() * (Turn({0, 1, 0}, toTheRight) * Vec3{0, 0, 1});
    spinLeft < Time::Delta() ? LoseSpinSpeed() : SetMaxWalkSpeed(WantedSpeed());
}

void LocalPlayerController::NoteMotion() {
    const bool moves = Dot(Velocity(), Velocity()) > 0.001f;
    if (!moves) NoteHeading();  // who has run into a wall, or died on the run, comes to rest unnoticed
    if (moves && isMoving) return reporter->RecordMoveSample();
    if (moves == isMoving) return;
    isMoving = moves;
    reporter->RecordMoveSample(moves ? Urgency::Kept : Urgency::SentNow);
    ShowRipple();
}

// ---- Jumps and falls

void LocalPlayerController::Jump() {
    if (!IsGrounded() || isJumping) return;
    isJumping = true;
    jumpStartTime = Time::Now();
    animationController->PlayJump();
    PressJump();
    reporter->RecordMoveSample(Urgency::Kept);
    CallAfter(0.3f, {this, &LocalPlayerController::EndJump});
}

void LocalPlayerController::EndJump() {
    isJumping = false;
    ReleaseJump();
}

void LocalPlayerController::OnCharacterJumped() {
    if (LifeState == PlayerLifeState::None || CurrentFlyState != FlyState::Idle) return;
    if (HasWing) wing->PlayOnGround();
    PlaySound(SoundId::player_jump);
    PlayJumpDust();
}

void LocalPlayerController::OnCharacterLanded() {
    if (!IsPlaying()) return;
    const float fall = fallStartHeight - object->Position().y;
    fallStartHeight = object->Position().y;
    if (fall > maxSafeHeight) {
        const float metres = std::min(std::nearbyint(fall), 255.f);  // it travels as a byte
        NetworkManager::Instance->SendDataToServer(
            NetworkKey::Fall, FallRequest{.H = static_cast<std::uint8_t>(metres)}, nullptr, 5, 1);
        PlaySound(SoundId::player_falling);
    }
    flight->OnGround();
}

// ---- The spin

void LocalPlayerController::Spin() {
    if (!IsSpinning) SpinRoutine();
}

Routine LocalPlayerController::SpinRoutine() {
    IsSpinning = true;
    spinDirectionAngle = moveInputAngleStep;
    PlaySound(SoundId::player_spin);
    animationController->SetSpinning(true, static_cast<float>(spinDirectionAngle));
    reporter->RecordAction(SyncSpecialKey::Position_Spin_Start, Urgency::SentNow,
                           Join("&", std::to_string(spinDirectionAngle)));
    reporter->specialKey = SyncSpecialKey::Position_Spinning;

    spinLeft = static_cast<float>(spinDurationInMillisecond) / 1000;
    co_await Until([this] { return spinLeft <= 0; });

    animationController->SetSpinning(false, 0);
    reporter->specialKey = SyncSpecialKey::None;
    IsSpinning = false;
    LoseSpinSpeed();
    reporter->RecordAction(SyncSpecialKey::Position_Spin_End, Urgency::SentNow);
    Tell(&GameplayUi::StartHudRoutine);
}

/// Or it would carry him through the air, farther than the server believes.
void LocalPlayerController::LoseSpinSpeed() {
    if (pushBackType != PushBackType::None) return;
    SetMaxWalkSpeed(WantedSpeed());
    const Vec3 level = Level(Velocity());
    if (Length(level) > MaxWalkSpeed()) SetVelocity(Unit(level) * MaxWalkSpeed() + Vec3{0, Velocity().y, 0});
}

// ---- Where it looks

void LocalPlayerController::SetLookAngles(float /*pitch*/, float yaw, float /*roll*/) {
    yawStep = facingEulerAngles.y - yaw;
    facingEulerAngles.y = yaw;
    object->SetRotation(FromAngles(facingEulerAngles));
    // Nothing is sent while the connection is made anew; all of it at once would be too much.
    if (!Gameplay::Current->IsPlaying()) return;
    constexpr float visible = 0.1f;  // degrees; he still turns when the thumb has left the screen
    if (isMoving || std::abs(yawStep) > visible || Gameplay::Current->IsRotating || reporter->IsLate())
        reporter->RecordMoveSample();
}

void LocalPlayerController::FaceAimPoint(const Ref<Object>& aimPoint) {
    const auto& body = animationController->object;
    if (IsHoldingMeleeWeapon) {
        body->SetLocalRotation({});
    } else {
        const Vec3 aim = aimPoint->Position();
        body->LookAt({aim.x, body->Position().y, aim.z});
    }
    flight->Lean(yawStep);
}

void LocalPlayerController::FadeBefore(Vec3 eye, float shoulder) {
    if (IsImmortal) return;  // its glow lies over it
    constexpr float nearest = 1.1f, farthest = 2.6f;
    const float distance = Length(eye - FirePoint->Position());
    const float share = (distance - nearest) / (farthest - nearest);
    const float least = std::clamp(distance - 0.5f, 0.f, 0.15f);  // nobody sees his own head from within
    const bool isAlive = LifeState == PlayerLifeState::Alive;  // else nobody aims past him, nor is he hidden
    const float beside = isAlive ? std::clamp((shoulder - 0.1f) / 0.5f, 0.65f, 1.f) : 1;
    const float most = isAlive ? skills->Opacity() : 1;
    body->fade->SetOpacity(std::clamp(std::min(share, beside), least, most));
}

// ---- Around it

void LocalPlayerController::PlayFootstepSound() {
    if (!Gameplay::Current->IsMoving || !IsGrounded() || IsSpinning || IsSpurting || IsTransferLocked) return;
    PlayStep(RemoteConfigManager::Config->LPRSV);
}

void LocalPlayerController::OnEnterEnvironment(const Ref<EnvironmentInteraction>& zone) { EnterZone(*zone); }

void LocalPlayerController::OnExitEnvironment(const Ref<EnvironmentInteraction>&) { LeaveZone(); }
