// How the samples of another device become movement.

#include "engine/time/time.h"
#include "game/common/common_utils.h"
#include "game/match/gameplay.h"
#include "game/player/player_body.h"
#include "game/remote/remote_player_controller.h"
#include "game/weapons/wing.h"

// ---- From one sample to the next

constexpr float latest = 0.5f;  // who is farther behind catches up at once
constexpr double outage = 1;    // seconds; who rests tells of himself twice in one

// What he does is shown a moment later, so that it goes on smoothly until his next message. When something
// has been left to show each time that one came, the moment is too long: a message that was late, or a clock
// that was set, makes it longer, and here it shrinks again.
void RemotePlayerController::KeepUp() {
    constexpr float share = 0.2f;       // of what is spare, with each message: nobody sees him hurry
    constexpr float forgotten = 0.03f;  // seconds of a bad moment, with each message
    const double shown = PlaybackClock + Time::RealNow() - SegmentStartTime;
    const double known = MoveSamples.empty() ? segmentSyncTime : MoveSamples.back().SyncTime;
    const auto left = static_cast<float>(known - shown);
    spareTime = left > latest ? left : std::min(spareTime + forgotten, left);
    if (spareTime <= 0) return;
    PlaybackClock += spareTime * share;
    spareTime -= spareTime * share;
}

void RemotePlayerController::AdvancePlayback() {
    while (!MoveSamples.empty()) {
        const auto& head = MoveSamples.front();
        const double way = head.SyncTime - PlaybackClock;
        const bool isOfWrongClock = head.SyncTime > MoveSamples.back().SyncTime;
        const bool isDue =
            way <= 0 || isOfWrongClock || Gameplay::Current->MatchClock - head.SyncTime >= latest;
        const double share = isDue ? 1 : (Time::RealNow() - SegmentStartTime) / way;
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

/// Whoever is called away or has lost his connection stands still, or he would run on the spot.
void RemotePlayerController::RestWhenSilent() {
    const bool wasSilent =
        std::exchange(isSilent, MoveSamples.empty() && Time::RealNow() - SegmentStartTime > outage);
    if (!isSilent || wasSilent) return;
    StopRunning();
    EndDeeds();
}

void RemotePlayerController::ReachHead() {
    const auto head = std::move(MoveSamples.front());
    MoveSamples.pop_front();
    const bool wasAway = head.SyncTime - segmentSyncTime > outage;
    Reach(head);
    if (wasAway) EndDeeds();
    body->aimPoint->SetPosition(head.AimPosition);
    ApplySampleAction(head);

    const double now = Time::RealNow();
    PlaybackClock += now - SegmentStartTime;  // so that lateness does not add up
    SegmentStartTime = now;
    ApplyHeadVelocity();
}

void RemotePlayerController::Reach(const SyncOtherPlayerData& sample) {
    const bool flies = CurrentFlyState != FlyState::Idle;
    if (flies || std::abs(sample.StandPosition.y - height) > 0.02f) {
        height = sample.StandPosition.y;
        heightSince = sample.SyncTime;
    }
    SegmentStartPosition = toldPosition = sample.StandPosition;
    SegmentStartRotation = sample.Rotation;
    segmentSyncTime = sample.SyncTime;
    object->SetPosition(toldPosition);
    ApplyRotation(sample.Rotation);
}

void RemotePlayerController::ApplyHeadVelocity() {
    if (!Gameplay::Current->IsPlaying()) return SkipHead();
    if (!MoveSamples.empty()) {
        const auto& head = MoveSamples.front();
        CurrentVelocityText = head.Velocity;
        const auto seconds = static_cast<float>(head.SyncTime - segmentSyncTime);
        toldVelocity = seconds > 0 ? (head.StandPosition - SegmentStartPosition) * (1 / seconds) : Vec3();
        toldTurning = seconds > 0 ? TurnBetween(SegmentStartRotation.y, head.Rotation.y) / seconds : 0;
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
    SegmentStartTime = Time::RealNow();
    PlaybackClock = segmentSyncTime;
    MoveSamples.pop_front();
}

// Whoever creeps along a wall or comes to rest stands, as on his own device.
void RemotePlayerController::Run(Vec3 velocity) {
    constexpr float slowest = 0.5f;
    IsMovingByVelocity = IsMovingByVelocity || Dot(velocity, velocity) > 0.001f;
    const Vec3 way = Inverse(object->Rotation()) * Level(velocity);
    const float speed = Length(way), usual = PlayerData->RS > 0 ? PlayerData->RS : 1;
    IsRunAnimating = speed > slowest;
    animationController->SetMoving(IsRunAnimating, way.x, way.z, speed / usual);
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

// Samples come unevenly. He goes on as he has moved and turned and is back in his place within a moment, so
// that nobody sees him stop and jump.
void RemotePlayerController::Glide() {
    constexpr float seconds = 0.25f;
    constexpr double lastTurn = 0.06;  // seconds; who stands tells no more once he has turned
    constexpr float farthest = 10;     // as a dash leads
    constexpr float climb = 8;         // metres a second, out of the ground
    if (!physicsBody->IsKinematic()) return;
    const float frame = Time::Delta(), rest = std::exp(-frame / seconds);
    const Vec3 step = toldPosition - std::exchange(lastToldPosition, toldPosition);
    drift = (drift + NextStep(frame) - step) * rest;
    drift.y = std::max(drift.y, std::min({groundHeight - toldPosition.y, 0.f, drift.y + climb * frame}));
    if (Length(drift) > farthest) drift = {};
    object->SetPosition(toldPosition + drift);

    const float yaw = AppliedRotation.y;
    const float turn = TurnBetween(std::exchange(lastToldYaw, yaw), yaw);
    const bool rests = MoveSamples.empty() && !IsMovingByVelocity;
    if (rests && Time::RealNow() - SegmentStartTime > lastTurn) toldTurning = 0;
    yawDrift = (yawDrift + toldTurning * frame - turn) * rest;
    object->SetRotation(FromAngles({0, yaw + yawDrift, 0}));
}

/// After the last sample nobody knows whether he goes on like this, but no wall lets him through, and a dash
/// leads only so far.
Vec3 RemotePlayerController::NextStep(float seconds) const {
    const Vec3 step = toldVelocity * seconds, place = toldPosition + drift;
    if (!MoveSamples.empty() || step == Vec3()) return step;
    float length = Length(step);
    if (IsDashing) length = std::clamp(dashLength - Length(place - dashStart), 0.f, length);
    const auto& capsule = *body->moveCollider;
    const Hit wall = Physics::CastSphere(place + Vec3{0, capsule.height / 2, 0}, 0.8f * capsule.radius, step,
                                         length, {.layers = groundLayerMask, .except = object});
    return Unit(step) * (wall ? wall.distance : length);
}

// ---- The ground

constexpr float leap = 2;          // metres a second, upwards: whoever is slower has stepped over an edge
constexpr float walkable = 0.64f;  // of the normal: 50 degrees

bool RemotePlayerController::FindGround() {
    const auto& capsule = *body->moveCollider;
    const float climb = LifeState == PlayerLifeState::Alive && !IsGrounded ? toldVelocity.y : 0;
    const bool isInAir = std::abs(climb) > 0.1f;  // and passes edges and steep rocks
    const float radius = (isInAir ? 0.2f : 0.9f) * capsule.radius;
    const Hit ground = Physics::CastSphere(CenterPosition(), radius, {0, -1, 0}, 200,
                                           {.layers = groundLayerMask, .except = object});
    groundHeight = ground ? ground.point.y : object->Position().y;
    const bool holds = ground && climb < leap && (ground.normal.y > walkable || (!isInAir && HasTop(ground)));
    return holds && ground.distance + radius - capsule.height / 2 <= groundMaxDistance;
}

/// What he touches is the corner of something that one can stand on, or stands beside his feet.
bool RemotePlayerController::HasTop(const Hit& ground) const {
    constexpr float step = 0.35f;
    const Vec3 behindCorner = ground.point - Unit(Level(ground.normal)) * 0.02f;
    return std::ranges::any_of(std::array{behindCorner, object->Position()}, [&](Vec3 place) {
        const Hit top = Physics::CastRay(place + Vec3{0, step, 0}, {0, -1, 0}, step + groundMaxDistance,
                                         {.layers = groundLayerMask, .except = object});
        return top && top.normal.y > walkable;
    });
}

/// Who neither rises nor falls stands on what is not below his middle: the edge of a step, or a machine.
bool RemotePlayerController::StaysAtHeight() const {
    constexpr double longerThanAtTheTopOfAJump = 0.2;
    return segmentSyncTime - heightSince > longerThanAtTheTopOfAJump;
}

void RemotePlayerController::CheckGround() {
    const bool isNear = FindGround() || StaysAtHeight();
    if (LifeState != PlayerLifeState::Alive) {
        IsGrounded = isNear;
        return;
    }
    if (isNear && mayHaveLanded) LeaveFlight();
    if (!isNear) {
        const bool leaps = std::exchange(IsGrounded, false) && toldVelocity.y > leap;
        if (leaps && !IsDashing && CurrentFlyState == FlyState::Idle) PlaySound(SoundId::player_jump);
    } else if (CurrentFlyState == FlyState::Idle && !std::exchange(IsGrounded, true)) {
        Land();
    }
    animationController->SetGrounded(IsGrounded);
}

void RemotePlayerController::Land() {
    if (HasWing) wing->PlayOnGround();
    if (std::exchange(hasFlown, false)) PlaySound(SoundId::player_jump);  // a jump was heard as it began
    if (!IsLatent || !IsEnemy()) PlayJumpDust();
}
