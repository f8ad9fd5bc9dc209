// How the samples of another device become movement.

#include "engine/time/time.h"
#include "game/common/common_utils.h"
#include "game/match/gameplay_controller.h"
#include "game/player/player_body.h"
#include "game/remote/remote_player_controller.h"
#include "game/weapons/wing.h"

// ---- From one sample to the next

void RemotePlayerController::AdvancePlayback() {
    constexpr float latest = 0.5f;  // who is farther behind catches up at once
    while (!MoveSamples.empty()) {
        const auto& head = MoveSamples.front();
        const double way = head.SyncTime - PlaybackClock;
        const bool isDue = way <= 0 || GameplayController::MatchClock - head.SyncTime >= latest;
        const double share = isDue ? 1 : (Time::Now() - SegmentStartTime) / way;
        if (share >= 1) {
            ReachHead();
            continue;
        }
        toldPosition = Mix(SegmentStartPosition, head.StandPosition, static_cast<float>(share));
        const float yaw = SegmentStartRotation.y;
        ApplyRotation({0, yaw + TurnBetween(yaw, head.Rotation.y) * static_cast<float>(share), 0});
        object->SetPosition(toldPosition);
        return;
    }
}

void RemotePlayerController::ReachHead() {
    const auto head = std::move(MoveSamples.front());
    MoveSamples.pop_front();
    Reach(head);
    body->aimPoint->SetPosition(head.AimPosition);
    ApplySampleAction(head);

    const double now = Time::Now();
    PlaybackClock += now - SegmentStartTime;  // so that lateness does not add up
    SegmentStartTime = now;
    ApplyHeadVelocity();
}

void RemotePlayerController::Reach(const SyncOtherPlayerData& sample) {
    SegmentStartPosition = toldPosition = sample.StandPosition;
    SegmentStartRotation = sample.Rotation;
    segmentSyncTime = sample.SyncTime;
    object->SetPosition(toldPosition);
    ApplyRotation(sample.Rotation);
}

void RemotePlayerController::ApplyHeadVelocity() {
    if (!GameplayController::IsPlaying()) return SkipHead();
    if (!MoveSamples.empty()) {
        const auto& head = MoveSamples.front();
        CurrentVelocityText = head.Velocity;
        const auto seconds = static_cast<float>(head.SyncTime - segmentSyncTime);
        toldVelocity = seconds > 0 ? (head.StandPosition - SegmentStartPosition) * (1 / seconds) : Vec3();
    }
    if (CurrentVelocityText.empty()) {
        StopRunning();
    } else if (!MoveSamples.empty()) {
        Run(CommonUtils::ParseStringToVector3(
            CurrentVelocityText, PositionParseSite::RemotePlayerControllerUpdateCurrentMoveData));
    }
    ShowRipple();
}

/// Nobody acts before the match and after it.
void RemotePlayerController::SkipHead() {
    if (MoveSamples.empty()) return;
    Reach(MoveSamples.front());
    SegmentStartTime = Time::Now();
    PlaybackClock = segmentSyncTime;
    MoveSamples.pop_front();
}

void RemotePlayerController::Run(Vec3 velocity) {
    if (Dot(velocity, velocity) <= 0.001f) return;
    IsMovingByVelocity = IsRunAnimating = true;
    const Vec3 way = Unit(Inverse(object->Rotation()) * velocity);
    const float usual = PlayerData->RS > 0 ? PlayerData->RS : 1;
    animationController->SetMoving(true, way.x, way.z, RunSpeed / usual);
}

void RemotePlayerController::StopRunning() {
    if (MoveSamples.empty()) toldVelocity = {};
    IsMovingByVelocity = IsRunAnimating = false;
    animationController->SetMoving(false, 0, 0, 1);
}

void RemotePlayerController::ApplyRotation(Vec3 eulerAngles) {
    const Vec3 change = eulerAngles - AppliedRotation;
    if (Dot(change, change) < 1e-10f) return;
    AppliedRotation = eulerAngles;
    object->SetRotation(FromAngles({0, eulerAngles.y, 0}));
}

// Samples come unevenly. He goes on as he has moved and is back in his place within a moment, so that nobody
// sees him stop and jump.
void RemotePlayerController::Glide() {
    constexpr float seconds = 0.25f, turnSeconds = 0.05f;
    constexpr float farthest = 10;  // as a dash leads
    constexpr float climb = 8;      // metres a second, out of the ground
    if (!physicsBody->IsKinematic()) return;
    const float frame = Time::Delta();
    const Vec3 step = toldPosition - std::exchange(lastToldPosition, toldPosition);
    drift = (drift + toldVelocity * frame - step) * std::exp(-frame / seconds);
    drift.y = std::max(drift.y, std::min({groundHeight - toldPosition.y, 0.f, drift.y + climb * frame}));
    if (Length(drift) > farthest) drift = {};
    object->SetPosition(toldPosition + drift);

    const float yaw = AppliedRotation.y;
    const float turn = TurnBetween(std::exchange(lastToldYaw, yaw), yaw);
    yawDrift = (yawDrift - turn) * std::exp(-frame / turnSeconds);
    object->SetRotation(FromAngles({0, yaw + yawDrift, 0}));
}

// ---- The ground

void RemotePlayerController::CheckGround() {
    const auto& capsule = *body->moveCollider;
    const float radius = 0.9f * capsule.radius;
    const Hit ground = Physics::CastSphere(CenterPosition(), radius, {0, -1, 0}, 200,
                                           {.layers = groundLayerMask, .except = object});
    groundHeight = ground ? ground.point.y : object->Position().y;
    const bool isNear = ground && ground.distance + radius - capsule.height / 2 <= groundMaxDistance;
    if (LifeState != PlayerLifeState::Alive) {
        IsGrounded = isNear;
        return;
    }
    if (!isNear) {
        IsGrounded = false;
    } else if (CurrentFlyState == FlyState::Idle) {
        if (!std::exchange(IsGrounded, true)) Land();
        ShowHands(true);
    }
    animationController->SetGrounded(IsGrounded);
}

void RemotePlayerController::Land() {
    if (HasWing) wing->PlayOnGround();
    PlaySound(SoundId::player_jump);
    if (!IsLatent || !IsEnemy()) PlayJumpDust();
}
