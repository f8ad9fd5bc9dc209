// Where a bot goes: over the ground by its agent, and through the air as characters do.
#include "engine/data/random.h"
#include "engine/time/delayed_call.h"
#include "engine/time/time.h"
#include "game/bots/bot_controller.h"
#include "game/data/remote_config_manager.h"
#include "game/match/gameplay_controller.h"
#include "game/weapons/character_weapon_in_gameplay.h"

namespace {

constexpr Vec3 up{0, 1, 0};
constexpr float strafeDistance_Mid = 8;

Vec3 PointAlongPath(const std::vector<Vec3>& path, float distance) {
    for (std::size_t i = 1; i < path.size(); ++i) {
        const float length = Length(path[i] - path[i - 1]);
        if (distance <= length) return Mix(path[i - 1], path[i], length > 0 ? distance / length : 1);
        distance -= length;
    }
    return path.back();
}

}  // namespace

// ---- On the ground

void BotController::SetDestination(Vec3 point) {
    constexpr float farthest = 100;
    if (IsFlying()) return;
    const auto place = Navigation::FindNearest(point, farthest);
    if (!place) return;
    botAgent->SetDestination(*place);
    if (!CurrentTarget) return;
    const float distance = Length(*place - CurrentTarget->Position);
    ApproachSign = static_cast<float>((distance < CurrentTarget->FlatDistance) -
                                      (distance > CurrentTarget->FlatDistance));
}

/// Only this part of the way.
void BotController::MoveAlongPath(Vec3 point, float fraction) {
    const auto path = botAgent->FindPath(point);
    if (!path.empty()) SetDestination(PointAlongPath(path, Navigation::LengthOf(path) * fraction));
}

void BotController::RestoreRunSpeed() {
    botAgent->speed = PlayerData->RS;
    botAgent->acceleration = 15;
}

void BotController::UpdateMoveAnimation() {
    const Vec3 velocity = botAgent->Velocity();
    isMoving = botAgent->HasPath() && Length(velocity) >= 0.005f;
    if (!isMoving) return animationController->SetMoving(false, 0, 0, 1);
    const Vec3 way = Unit(Level(Inverse(object->Rotation()) * velocity));
    animationController->SetMoving(true, way.x, way.z, botAgent->speed / std::max(PlayerData->RS, 1.f));
}

void BotController::PlayFootstepSound() {
    if (isMoving && !IsFlying() && !IsSpinning) PlayStep(RemoteConfigManager::Config->OPRSV);
}

// ---- In a fight: the next step when the last one is done

void BotController::MidStrafeStep() {
    if (!CurrentTarget || botAgent->HasPath()) return;
    hostileTimer = botConfig.HT;
    if (WeaponRange < CurrentTarget->FlatDistance) return MoveAlongPath(CurrentTarget->Position, 0.2f);
    ChooseStrafe(strafeDistance_Mid - 0.25f, strafeDistance_Mid * 2);
}

void BotController::CloseStrafeStep() {
    if (!CurrentTarget || botAgent->HasPath()) return;
    hostileTimer = botConfig.HT;
    if (strafeDistance_Close < CurrentTarget->FlatDistance)
        return MoveAlongPath(CurrentTarget->Position, 0.75f);
    ChooseStrafe(strafeDistance_Close * 0.75f, strafeDistance_Close);
}

void BotController::ChooseStrafe(float least, float most) {
    if (SpinDelay) return;
    const bool stands = Length(botAgent->Velocity()) < 0.1f;
    const float change = StrafeSide == 0 ? 0.5f : stands ? 1 : 0.8f;
    const float side = StrafeSide == 0 ? 1 : StrafeSide;
    StrafeSide = Random::Between(0.f, 1.f) < change ? -side : side;
    const float distance = Random::Between(least, most);
    if (CloseCombatMode || KeepDistance <= Length(CurrentTarget->Position - object->Position())) {
        SideStrafe(distance, Random::Between(0.f, 35.f), StrafeSide);
    } else {
        BackAway(distance, Random::Between(0.f, 45.f));
    }
}

// Towards a distant target and away from a near one, but only to where it stays in sight.
void BotController::SideStrafe(float distance, float angle, float side) {
    const Vec3 here = object->Position(), target = CurrentTarget->Position;
    const float usual = CloseCombatMode ? strafeDistance_Close : strafeDistance_Mid;
    const bool isNear = Length(target - here) < usual;
    const Vec3 way =
        Turn(up, isNear == (side > 0) ? -angle : angle) * (object->Rotation() * Vec3{side, 0, 0});
    const Vec3 start = CenterPosition();
    const Hit wall = Physics::CastRay(start, way, distance, {.layers = groundLayer});
    const Vec3 place = wall ? wall.point : start + way * distance;
    if (!Physics::CastLine(place, target, {.layers = groundLayer})) SetDestination(place);
}

void BotController::BackAway(float distance, float angle) {
    const Vec3 start = CenterPosition();
    const Vec3 way = Turn(up, -angle) * -object->Forward();
    const float missing = std::abs(KeepDistance - Length(CurrentTarget->Position - object->Position()));
    const Hit wall = Physics::CastRay(start, way, distance, {.layers = groundLayer});
    NearWall = NearWall || (wall && wall.distance < 1);
    SetDestination(wall ? wall.point : start + way * missing);
}

// ---- Hiding

// Behind one of the nearest things around it that stand between it and the threat.
void BotController::FindHidingSpot(Vec3 threat) {
    constexpr int directions = 24;
    constexpr float reach = 24;
    constexpr std::size_t most = 5;
    const auto away = [&](const Hit& hit) { return Length(hit.point - threat); };
    std::vector<Hit> covers;
    for (int i = 0; i < directions; ++i) {
        const Vec3 way = Turn(up, 360.f / directions * static_cast<float>(i)) * object->Forward();
        const Hit hit = Physics::CastRay(object->Position() + up, way, reach, {.layers = HidableLayers});
        if (hit && away(hit) >= botConfig.HMPD) covers.push_back(hit);
    }
    std::ranges::sort(covers, {}, away);
    covers.resize(std::min(covers.size(), most));
    std::optional<Vec3> best;
    for (const auto& cover : covers) {
        const Vec3 behind = cover.point - Unit(threat - cover.point) * 2;
        for (const Vec3 place : {cover.point, behind}) {
            if (const auto side = HiddenSide(place, threat)) best = side;
        }
    }
    if (best) SetDestination(*best);
}

/// An edge of the ground that faces away from the threat has something in front of it.
std::optional<Vec3> BotController::HiddenSide(Vec3 near, Vec3 threat) const {
    const auto place = Navigation::FindNearest(near, 10);
    const auto edge = place ? Navigation::FindNearestEdge(*place) : std::nullopt;
    if (!edge || Dot(edge->normal, Unit(threat - edge->point)) >= hideSensitivity) return std::nullopt;
    return edge->point;
}

// ---- In the air

void BotController::Fly(Vec3 velocity) {
    botAgent->SetEnabled(false);
    movement->SetEnabled(true);
    movement->direction = {};
    movement->Teleport(object->Position());
    movement->SetMode(MovementMode::Falling);
    movement->PauseGroundConstraint(0.1f);
    movement->Launch(velocity, true, true);
}

void BotController::Land() {
    movement->SetEnabled(false);
    if (LifeState != PlayerLifeState::Alive) return;
    pushedBackType = PushBackType::None;
    PlayerEffects::Show(playerEffects->pushBackFx, false);
    botAgent->SetEnabled(true);
    const auto ground = Navigation::FindNearest(object->Position(), 7);
    botAgent->Warp(ground ? *ground : SpawnPosition);
    WanderTimer = 0.01f;
}

void BotController::Jump() {
    const bool isAiming = currentState == BotState::Fighting && playStyle == BotPlayStyle::Sniper;
    if (IsFlying() || SpinDelay || LifeState != PlayerLifeState::Alive || isAiming) return;
    const Vec3 run = botAgent->Velocity();
    animationController->PlayJump();
    Fly({run.x, 6, run.z});
}

// ---- What throws it. Nothing else does before it has landed.

void BotController::PushBackByShockWave(int, Vec3 origin, float level) {
    if (pushedBackType != PushBackType::None || LifeState != PlayerLifeState::Alive) return;
    pushedBackType = PushBackType::Skill_Sock_wave;
    PlayerEffects::Restart(playerEffects->pushBackFx);
    Vec3 way = object->Position() - origin;
    if (Dot(way, way) <= 0.001f) way = -object->Forward();
    Fly(Away(way, pushBackAngle) * (5 + 0.75f * level));
}

void BotController::PushBackByTransfer(Vec3 origin) {
    if (pushedBackType != PushBackType::None || LifeState != PlayerLifeState::Alive) return;
    pushedBackType = PushBackType::Skill_Transfer;
    const auto& config = *RemoteConfigManager::Config;
    Fly(Away(CenterPosition() - origin, config.GTFA) * config.GTF);
}

void BotController::PushBackByExplosion(Vec3 origin, bool) {
    if (pushedBackType != PushBackType::None || LifeState != PlayerLifeState::Alive) return;
    pushedBackType = PushBackType::Explosion;
    const Vec3 way = CenterPosition() - origin;
    const float share = std::clamp(Length(way) / RemoteConfigManager::Config->BEPBR, 0.f, 1.f);
    Fly(Away(way, explosionPushBackAngle) * Mix(explosionForceRange.y, explosionForceRange.x, share));
}
