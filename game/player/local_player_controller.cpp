#include "game/player/local_player_controller.h"

#include "engine/time/delayed_call.h"
#include "engine/time/time.h"
#include "game/core/game_event_hub.h"
#include "game/data/remote_config_manager.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/skill_button.h"
#include "game/match/gameplay_controller.h"
#include "game/match/reconnect_popup.h"
#include "game/net/network_manager.h"
#include "game/player/camera_follow_player.h"
#include "game/player/player_buffs.h"

COMPONENT(LocalPlayerController, groundLayerMask, maxSafeHeight, spinDurationInMillisecond,
          explosionForceRange, explosionForceLimit, explosionPushBackAngle, pushBackAngle,
          bodyLocalPositionWhenFly, flyRotateDirection, flyRotateLerpSpeed, flyRotateAnglesMinMax,
          opacityLocalPlayer, leaveGuideToggle, indicatorParent, indicators)

void LocalPlayerController::OnCreated() {
    CharacterMovement::OnCreated();
    TakeBody();
    indicatorLocalPosition = indicatorParent ? indicatorParent->LocalPosition() : Vec3();
    jumped.Add({this, &LocalPlayerController::OnCharacterJumped});
    foundGround.Add({this, &LocalPlayerController::OnCharacterLanded});
}

void LocalPlayerController::OnStarted() {
    CharacterMovement::OnStarted();
    SetJumpImpulse(RemoteConfigManager::Config->JI);
    GameEventHub::Register(GameEvent::Gameplay_Over, {this, &LocalPlayerController::OnGameplayOver});
}

bool LocalPlayerController::IsPlaying() const {
    return GameplayController::IsPlaying() && LifeState == PlayerLifeState::Alive;
}

bool LocalPlayerController::IsFireHeld() const { return GameplayUi::FireButtonsHeld != 0; }

void LocalPlayerController::Update() {
    CharacterMovement::Update();
    if (!IsPlaying()) return;
    if (ReconnectPopup::IsReconnecting) StandStill();
    SetMaxWalkSpeed(WantedSpeed());
    UpdateGroundState();
    UseHealMachinesInRange();
    if (IsThrown()) {
        if (IsFalling()) return RecordMoveSample();
        specialKey = SyncSpecialKey::None;
        pushBackType = PushBackType::None;
        PlayerEffects::Show(playerEffects->pushBackFx, false);
    }
    Move();
}

void LocalPlayerController::FixedUpdate() {
    if (!IsPlaying() || ReconnectPopup::IsReconnecting) return;
    const double since = Time::Now() - lastSampleSendTime;
    if (!samples.IsEmpty()) {
        if (since >= RemoteConfigManager::Config->DTSMDTS) FlushMoveSamples();
    } else if (since >= RemoteConfigManager::Config->DTSMDTSWO) {
        RecordMoveSample(Sample::SentNow);
    }
    object->SetRotation(FromAngles(facingEulerAngles));
}

void LocalPlayerController::StandStill() {
    SetMaxWalkSpeed(0);
    direction = {};
    SetMode(MovementMode::Falling);
}

// Whatever it was doing, and what others have done to it.
void LocalPlayerController::StopAll() {
    CancelCalls(this);
    StopRoutines(this);
    buffs->EndAll();
    shotCounter = 0;
    gallopSpeed = dashSpeed = -1;
    IsSpinning = IsSpurting = IsTransferLocked = IsTransferring = IsDashing = false;
    isChangingWeapon = isJumping = isMoving = landingNoticePending = false;
    specialKey = SyncSpecialKey::None;
    pushBackType = PushBackType::None;
    wingLockState = WingLockState::Can_Lock;
    moveInput = moveVelocity = {};
    StandStill();
}

void LocalPlayerController::OnGameplayOver() {
    if (LifeState != PlayerLifeState::Alive) return;
    CancelCalls(this);  // a wing would carry it up again
    StandStill();
    PoseForResult();
}

bool LocalPlayerController::CanAct() const {
    return IsGrounded() && !isJumping && !IsSpinning && LifeState == PlayerLifeState::Alive &&
           specialKey == SyncSpecialKey::None && !IsDashing && SkillButton::IsWaitUseSkillRespond.empty();
}

// ---- What others hear of it

void LocalPlayerController::RecordMoveSample(Sample kind, std::string_view parts) {
    constexpr double leastInterval = 0.05;
    const double now = Time::Now();
    if (kind == Sample::Usual && !samples.IsEmpty() && now - lastSampleTime < leastInterval) return;
    std::string usual;
    if (specialKey == SyncSpecialKey::None) {
        const int slot = CurrentWeapon ? CurrentWeapon->WeaponIndex : 0;
        parts = usual = Join("&", std::to_string(slot), "&", IsLatent ? "True" : "False");
    }
    const auto camera = CameraFollowPlayer::Instance;
    samples.Add({
        .position = object->Position(),
        .facing = facingEulerAngles,
        .aimPoint = camera ? camera->aimPoint->Position() : Vec3(),
        .velocity = isMoving || isJumping ? std::optional(Velocity()) : std::nullopt,
        .matchClock = GameplayController::MatchClock,
        .deaths = deathCount,
        .team = TeamId,
        .key = static_cast<int>(specialKey),
        .parts = parts,
    });
    lastSampleTime = now;
    if (kind == Sample::SentNow && GameplayController::IsPlaying()) FlushMoveSamples();
}

void LocalPlayerController::RecordAction(SyncSpecialKey key, Sample kind, std::string_view parts) {
    const auto before = std::exchange(specialKey, key);
    RecordMoveSample(kind, parts);
    specialKey = before;
}

void LocalPlayerController::FlushMoveSamples() {
    lastSampleSendTime = Time::Now();
    NetworkManager::Instance->SendDataToServer(NetworkKey::MoveSamples, samples.Take(object->Position()),
                                               nullptr, 5, 1);
}

void LocalPlayerController::MarkMoveStart() { lastSampleSendTime = Time::Now(); }
