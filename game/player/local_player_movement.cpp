#include <numbers>

#include "engine/time/delayed_call.h"
#include "engine/time/time.h"
#include "game/data/remote_config_manager.h"
#include "game/hud/gameplay_ui.h"
#include "game/match/reconnect_popup.h"
#include "game/match/tell.h"
#include "game/net/network_manager.h"
#include "game/player/camera_follow_player.h"
#include "game/player/local_player_controller.h"
#include "game/weapons/wing.h"

// ---- Input

void LocalPlayerController::SetMoveInput(float x, float y) {
    moveInput = {x, 0, y};
    if (IsSpinning || IsSpurting || IsTransferLocked) return;
    const float leftwards = x == 0 && y == 0 ? 0 : std::atan2(-x, y) * 180 / std::numbers::pi_v<float>;
    const int angle = static_cast<int>(leftwards);
    moveInputAngleStep = std::abs(angle) <= 45 ? 0 : std::abs(angle) > 135 ? -180 : angle > 0 ? 90 : -90;

    const auto& config = *RemoteConfigManager::Config;
    float speed = gallopSpeed >= 0                    ? gallopSpeed
                  : CurrentFlyState != FlyState::Idle ? walkSpeed * 0.25f
                                                      : walkSpeed;
    if (IsFireHeld()) {
        const auto weapon = CurrentWeapon ? CurrentWeapon->subItemType : SubItemType::None;
        speed *= weapon == SubItemType::Knife    ? config.SRWRASK
                 : weapon == SubItemType::Shield ? config.SRWRASS
                                                 : config.SRWRASD;
    } else if (moveInputAngleStep == 0) {
        speed *= 1.2f;
    }
    SetMaxWalkSpeed(speed * SpeedScale);
    if (IsGrounded()) ShowMoving();
}

void LocalPlayerController::StopMoveInput() {
    animationController->SetMoving(false, 0, 0, 1);
    moveInput = {};
    if (IsGrounded()) moveVelocity = {};
}

void LocalPlayerController::ShowMoving() {
    const float usual = PlayerData->RS > 0 ? PlayerData->RS : 1;
    animationController->SetMoving(true, moveInput.x, moveInput.z, MaxWalkSpeed() / usual);
}

// ---- Each frame

void LocalPlayerController::UpdateGroundState() {
    const float height = object->Position().y;
    if (IsFalling()) {
        fallStartHeight = std::max(fallStartHeight, height);
        if (Velocity().y < 0) {
            const Hit ground = Physics::CastSphere(CenterPosition(), moveCollider->radius * 0.9f, {0, -1, 0},
                                                   200, {.layers = groundLayerMask, .except = object});
            if (ground && ground.distance - centerPoint->LocalPosition().y >= maxSafeHeight) {
                animationController->SetFalling(true);
                ShowHands(false);
            }
        }
    } else {
        fallStartHeight = height;
        animationController->SetFalling(false);
        if (CurrentFlyState == FlyState::Idle) ShowHands(true);
    }
    animationController->SetGrounded(IsGrounded());
    if (IsGrounded() && std::exchange(landingNoticePending, false)) Tell(&GameplayUi::StartHudRoutine2);
}

void LocalPlayerController::Move() {
    if (IsSpurting || IsTransferLocked) {
        direction = isHoldingStill ? Vec3() : object->Forward();
        return RecordMoveSample();
    }
    if (IsSpinning) {
        const float toTheRight = static_cast<float>(-spinDirectionAngle);
        direction = object->Rotation() * (Turn({0, 1, 0}, toTheRight) * Vec3{0, 0, 1});
        return RecordMoveSample();
    }
    if (CurrentFlyState != FlyState::Idle) {
        SteerFlight();
    } else {
        if (!IsGrounded() && !IsFalling()) SetMode(MovementMode::Falling);
        // An explosion lets go of the player where it no longer rises.
        if (pushBackType == PushBackType::Explosion && Velocity().y < 0) pushBackType = PushBackType::None;
        moveVelocity = WorldInput();
    }
    if (IsFireHeld()) StartFire(false);
    direction = ReconnectPopup::IsReconnecting ? Vec3() : moveVelocity;
    pushBackType == PushBackType::Explosion ? RecordMoveSample() : NoteMotion();
}

void LocalPlayerController::NoteMotion() {
    const bool moves = Dot(Velocity(), Velocity()) > 0.001f;
    if (moves && isMoving) return RecordMoveSample();
    if (moves == isMoving) return;
    isMoving = moves;
    if (!moves) moveInputAngleStep = 0;
    RecordMoveSample(moves ? Sample::Kept : Sample::SentNow);
    UpdateWaterRipple();
}

// ---- Jumps and falls

void LocalPlayerController::Jump() {
    if (!IsGrounded() || isJumping) return;
    isJumping = true;
    jumpStartTime = Time::Now();
    animationController->PlayJump();
    PressJump();
    RecordMoveSample(Sample::Kept);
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
    ShowHands(true);
    animationController->SetFalling(false);
}

void LocalPlayerController::PlayJumpDust() {
    if (CurrentEnvironment == EnvironmentType::Normal) PlayerEffects::Restart(playerEffects->jumpFx);
}

void LocalPlayerController::OnCharacterLanded() {
    if (!IsPlaying()) return;
    const float fall = fallStartHeight - object->Position().y;
    fallStartHeight = object->Position().y;
    if (fall > maxSafeHeight) {
        const float metres = std::min(std::nearbyint(fall), 255.f);  // it travels as a byte
        NetworkManager::Instance->SendDataToServer(
            NetworkKey::Fall, Request42{.H = static_cast<std::uint8_t>(metres)}, nullptr, 5, 1);
        PlaySound(SoundId::player_falling);
    }
    const bool flewOn =
        CurrentFlyState == FlyState::Fly_Forward && (IsFireHeld() || wingLockState > WingLockState::Can_Lock);
    if (flewOn || CurrentFlyState == FlyState::Fly_Down || CurrentFlyState == FlyState::Fly_End) {
        LandFromFlight();
    }
    animationController->SetFalling(false);
}

// ---- The spin

void LocalPlayerController::Spin() {
    if (!IsSpinning) SpinRoutine();
}

Routine LocalPlayerController::SpinRoutine() {
    IsSpinning = true;
    spinDirectionAngle = moveInputAngleStep;
    SetMaxWalkSpeed(spinSpeed * SpeedScale);
    PlaySound(SoundId::player_spin);
    animationController->SetSpinning(true, static_cast<float>(spinDirectionAngle));
    RecordAction(SyncSpecialKey::Position_Spin_Start, Sample::SentNow,
                 Join("&", std::to_string(spinDirectionAngle)));
    specialKey = SyncSpecialKey::Position_Spinning;

    co_await Seconds(spinDurationInMillisecond / 1000.0);

    animationController->SetSpinning(false, 0);
    specialKey = SyncSpecialKey::None;
    IsSpinning = false;
    RecordAction(SyncSpecialKey::Position_Spin_End, Sample::SentNow);
    SetRunSpeed();
    Tell(&GameplayUi::StartHudRoutine);
    if (GameplayUi::IsMoving && IsGrounded()) ShowMoving();
}

// ---- Where it looks

void LocalPlayerController::SetLookAngles(float /*pitch*/, float yaw, float /*roll*/) {
    yawStep = facingEulerAngles.y - yaw;
    facingEulerAngles.y = yaw;
    object->SetRotation(FromAngles(facingEulerAngles));
    const bool isDue = Time::Now() - lastSampleSendTime >= RemoteConfigManager::Config->DTSMDTSWO;
    if (isMoving || CameraFollowPlayer::IsRotating || isDue) RecordMoveSample();
}

void LocalPlayerController::FaceAimPoint(const Ref<Object>& aimPoint) {
    const auto& body = animationController->object;
    if (IsHoldingMeleeWeapon) {
        body->SetLocalRotation({});
    } else {
        const Vec3 aim = aimPoint->Position();
        body->LookAt({aim.x, body->Position().y, aim.z});
    }
    if (CurrentFlyState == FlyState::Fly_Forward && !IsFireHeld()) return Bank();
    bankAngle = 0;
}

void LocalPlayerController::FadeBefore(Vec3 eye) {
    if (IsImmortal) return;  // its glow lies over it
    constexpr float nearest = 0.8f, farthest = 1.6f;
    const float share = (Length(eye - FirePoint->Position()) - nearest) / (farthest - nearest);
    fade->SetOpacity(std::clamp(share, 0.15f, IsLatent ? opacityLocalPlayer : 1));
}

// ---- Around it

void LocalPlayerController::PlayFootstepSound() {
    if (!GameplayUi::IsMoving || !IsGrounded() || IsSpinning || IsSpurting || IsTransferLocked) return;
    PlayStep(RemoteConfigManager::Config->LPRSV);
}

void LocalPlayerController::OnEnterEnvironment(const Ref<EnvironmentInteraction>& zone) {
    SpeedScale = zone->Data.SpeedScale;
    CurrentEnvironment = zone->Data.EnviromentType;
    environmentSurfacePoint = zone->entryPoint;
    UpdateWaterRipple();
}

void LocalPlayerController::OnExitEnvironment(const Ref<EnvironmentInteraction>&) {
    SpeedScale = 1;
    CurrentEnvironment = EnvironmentType::Normal;
    environmentSurfacePoint = {};
    UpdateWaterRipple();
}

void LocalPlayerController::UpdateWaterRipple() {
    if (!moveInWater) return;
    const bool isInWater = CurrentEnvironment == EnvironmentType::Water;
    if (isInWater) {
        const Vec3 place = moveInWater->Position();
        moveInWater->SetPosition({place.x, environmentSurfacePoint.y, place.z});
    }
    moveInWater->SetActive(isInWater);
}

void LocalPlayerController::ShowHands(bool visible) {
    if (LeftHandPoint) LeftHandPoint->SetActive(visible);
    if (RightHandPoint) RightHandPoint->SetActive(visible);
}
