/*
 * Moves a bot with two drivers that take turns: the navigation agent on the ground and the flight
 * in the air. Fly hands over to the flight and Land hands back. Ways on the ground go through
 * SetDestination, which refuses them in the air and during a roll. The strafes leave StrafeSide,
 * NearWall and ApproachSign behind, from which the dodges take their kind and direction. BeginLife
 * starts DodgeRoutine, which runs beside the orders of the brain.
 */
#include "game/bots/bot_movement.h"

#include "engine/data/random.h"
#include "engine/time/delayed_call.h"
#include "engine/time/time.h"
#include "game/bots/bot_brain.h"
#include "game/bots/bot_controller.h"
#include "game/bots/bot_weapons.h"
#include "game/match/gameplay.h"
#include "game/net/network_manager.h"

COMPONENT(BotMovement, groundLayer, HidableLayers, hideSensitivity)

namespace {

constexpr Vec3 up{0, 1, 0};
constexpr float farthest = 100;  // from a place to the ground
constexpr float strafeDistance_Mid = 8;

// Uses up the distance piece by piece: with pieces of 3 and 5 metres, 4 metres leave 1 for the
// second, a fifth of it. A distance beyond the end gives the last point. The path must not be
// empty.
Vec3 PointAlongPath(const std::vector<Vec3>& path, float distance) {
    for (std::size_t i = 1; i < path.size(); ++i) {
        const float length = Length(path[i] - path[i - 1]);
        if (distance <= length) return Mix(path[i - 1], path[i], length > 0 ? distance / length : 1);
        distance -= length;
    }
    return path.back();
}

}  // namespace

void BotMovement::OnCreated() {
    bot = object->Get<BotController>();
    brain = object->Get<BotBrain>();
    weapons = object->Get<BotWeapons>();
    botAgent = object->Get<NavigationAgent>();
    flight = object->Get<CharacterMovement>();
    flight->SetEnabled(false);
    flight->foundGround.Add({this, &BotMovement::Land});
}

void BotMovement::BeginLife(Vec3 position) {
    flight->SetEnabled(false);
    pushedBackType = PushBackType::None;
    // The last life may have ended in a roll, before SpinRoutine could clear these.
    SpinDelay = bot->IsSpinning = false;
    botAgent->SetEnabled(true);
    // The agent must be enabled before it is moved. If it finds no ground there, the object is
    // placed directly. Land falls back on SpawnPosition.
    if (!botAgent->Warp(position)) object->SetPosition(position);
    SpawnPosition = object->Position();
    RestoreRunSpeed();
    DodgeRoutine();
}

void BotMovement::EndLife() {
    ShowBeside({});
    StopRoutines(this);
    // This also drops a RestoreRunSpeed still waiting from a dash.
    CancelCalls(this);
    botAgent->SetEnabled(false);
}

void BotMovement::Watch() {
    const auto& animation = bot->Animation();
    animation->SetGrounded(!IsFlying() && !IsOnLink());
    if (IsFlying()) WatchAirborne();
    constexpr float descent = 8;  // metres a second
    // Brings the body back to its object bit by bit: from 4 metres above, it takes half a second.
    if (!(shownBeside == Vec3())) ShowBeside(Toward(shownBeside, {}, descent * Time::Delta()));
    const Vec3 velocity = botAgent->Velocity();
    isMoving = HasPath() && Length(velocity) >= 0.005f;
    if (isMoving) lastStep = Time::Now();
    constexpr double turn = 0.1;  // from one way to the next it does not stand
    if (Time::Now() - lastStep > turn) animation->SetMoving(false, 0, 0, 1);
    if (!isMoving) return;
    // Turned into the bot's own directions, x is sideways and z is ahead, as the animation needs
    // them.
    const Vec3 way = Unit(Level(Inverse(object->Rotation()) * velocity));
    // The animation's pace is a share of the run speed: 2.5 at a run speed of 5 gives 0.5. The
    // lower limit of 1 avoids a division by zero.
    animation->SetMoving(true, way.x, way.z, Speed() / std::max(bot->PlayerData->RS, 1.f));
}

void BotMovement::RestoreRunSpeed() {
    botAgent->speed = bot->PlayerData->RS;
    botAgent->acceleration = 15;
}

// ---- On the ground

/// A roll leads where it is seen to lead.
void BotMovement::SetDestination(Vec3 point) {
    if (IsFlying() || bot->IsSpinning) return;
    const auto place = Navigation::FindNearest(point, farthest);
    if (!place) return;
    botAgent->SetDestination(*place);
    const auto& target = brain->Target();
    if (!target) return;
    const float distance = Length(*place - target->Position);
    // Gives 1 if the goal is nearer to the target than the bot is, -1 if it is farther and 0 if
    // equal. With the target 10 metres away, a goal 7 metres from it gives 1. SpinRoutine rolls
    // forwards or backwards by it.
    ApproachSign = static_cast<float>((distance < target->FlatDistance) - (distance > target->FlatDistance));
}

/// Behind a wall there is no ground: the nearest one may be where it stands.
bool BotMovement::LeadsAway(Vec3 place) const {
    const auto ground = Navigation::FindNearest(place, farthest);
    return ground && Length(*ground - object->Position()) >= 0.5f;
}

// The fraction is of the length of the route, not of the straight line: 0.2 of a route of 20
// metres leads 4 metres along it. Without a route the old destination stays.
void BotMovement::MoveAlongPath(Vec3 point, float fraction) {
    const auto path = botAgent->FindPath(point);
    if (!path.empty()) SetDestination(PointAlongPath(path, Navigation::LengthOf(path) * fraction));
}

// ---- In a fight

void BotMovement::MidStrafeStep(const PerceivedEnemy& target) {
    // Out of range it comes nearer by a fifth of the way and is asked again when that path is
    // done.
    if (weapons->Range() < target.FlatDistance) return MoveAlongPath(target.Position, 0.2f);
    ChooseStrafe(target, strafeDistance_Mid, strafeDistance_Mid - 0.25f, strafeDistance_Mid * 2);
}

void BotMovement::CloseStrafeStep(const PerceivedEnemy& target) {
    const float usual = weapons->CloseStrafeDistance();
    if (usual < target.FlatDistance) return MoveAlongPath(target.Position, 0.75f);
    ChooseStrafe(target, usual, usual * 0.75f, usual);
}

void BotMovement::ChooseStrafe(const PerceivedEnemy& target, float usual, float least, float most) {
    if (SpinDelay) return;
    const bool stands = Speed() < 0.1f;
    // The first side is a coin toss. A bot that stands changes sides, so that it does not try a
    // blocked way again; a moving one does so in 80 percent of cases.
    const float change = StrafeSide == 0 ? 0.5f : stands ? 1 : 0.8f;
    const float side = StrafeSide == 0 ? 1 : StrafeSide;
    StrafeSide = Random::Between(0.f, 1.f) < change ? -side : side;
    const float distance = Random::Between(least, most);
    const bool isFarEnough = weapons->KeepDistance() <= Length(target.Position - object->Position());
    // Only a bot outside close combat that is nearer than its weapon likes backs away.
    weapons->IsInCloseCombat() || isFarEnough ? SideStrafe(target, usual, distance)
                                              : BackAway(target, distance);
}

// Towards a distant target and away from a near one, but only to where it stays in sight. Who cannot, because
// he stands in a corner or looks through a slit, goes nearer.
void BotMovement::SideStrafe(const PerceivedEnemy& target, float usual, float distance) {
    const float angle = Random::Between(0.f, 35.f);
    const bool isNear = Length(target.Position - object->Position()) < usual;
    // The sign depends on the side as well, because the same turn leads nearer on one side and
    // farther away on the other.
    const Vec3 way =
        Turn(up, isNear == (StrafeSide > 0) ? -angle : angle) * (object->Rotation() * Vec3{StrafeSide, 0, 0});
    const Vec3 start = bot->CenterPosition();
    const Hit wall = Physics::CastRay(start, way, distance, {.layers = groundLayer});
    const Vec3 place = wall ? wall.point : start + way * distance;
    const bool losesSight = bool(Physics::CastLine(place, target.Position, {.layers = groundLayer}));
    losesSight || !LeadsAway(place) ? MoveAlongPath(target.Position, 0.2f) : SetDestination(place);
}

void BotMovement::BackAway(const PerceivedEnemy& target, float distance) {
    const Vec3 start = bot->CenterPosition();
    const Vec3 way = Turn(up, Random::Between(-45.f, 45.f)) * -object->Forward();
    // Only what is missing to the wanted distance: to keep 6 metres at 4 metres means 2 metres
    // back.
    const float missing = std::abs(weapons->KeepDistance() - Length(target.Position - object->Position()));
    const Hit wall = Physics::CastRay(start, way, distance, {.layers = groundLayer});
    // Stays set until the next Spin outside close combat; until then DodgeRoutine rolls in a fight
    // instead of jumping.
    NearWall = NearWall || (wall && wall.distance < 1);
    const Vec3 place = wall ? wall.point : start + way * missing;
    // SideStrafe does not come back here, so the two cannot call each other for ever.
    LeadsAway(place) ? SetDestination(place) : SideStrafe(target, strafeDistance_Mid, distance);
}

// ---- Hiding

void BotMovement::FindHidingSpot(Vec3 threat, float leastDistance) {
    // Looks for cover every 15 degrees around the bot, from a metre above its feet.
    constexpr int directions = 24;
    constexpr float reach = 24;
    constexpr std::size_t most = 5;
    const auto away = [&](const Hit& hit) { return Length(hit.point - threat); };
    std::vector<Hit> covers;
    for (int i = 0; i < directions; ++i) {
        const Vec3 way = Turn(up, 360.f / directions * static_cast<float>(i)) * object->Forward();
        const Hit hit = Physics::CastRay(object->Position() + up, way, reach, {.layers = HidableLayers});
        if (hit && away(hit) >= leastDistance) covers.push_back(hit);
    }
    // The five covers nearest to the threat remain, nearest first. Later finds replace earlier
    // ones below, so the farthest of the five that hides it wins, and for each cover the place two
    // metres behind it wins over the cover itself.
    std::ranges::sort(covers, {}, away);
    covers.resize(std::min(covers.size(), most));
    std::optional<Vec3> best;
    for (const auto& cover : covers) {
        const Vec3 behind = cover.point - Unit(threat - cover.point) * 2;
        for (const Vec3 place : {cover.point, behind}) {
            if (const auto side = HiddenSide(place, threat)) best = side;
        }
    }
    // If nothing was found no path is set, by which EscapeStep knows that it has to give up.
    if (best && LeadsAway(*best)) SetDestination(*best);
}

/// An edge of the ground that faces away from the threat has something in front of it.
std::optional<Vec3> BotMovement::HiddenSide(Vec3 near, Vec3 threat) const {
    const auto place = Navigation::FindNearest(near, 10);
    const auto edge = place ? Navigation::FindNearestEdge(*place) : std::nullopt;
    // The product is 1 for an edge that faces the threat and -1 for one that faces away; only
    // values below hideSensitivity count as hidden.
    if (!edge || Dot(edge->normal, Unit(threat - edge->point)) >= hideSensitivity) return std::nullopt;
    return edge->point;
}

// ---- In the air

bool BotMovement::CanBeThrown() const {
    // A jump does not set pushedBackType, so a jumping bot can still be thrown. A thrown one
    // cannot, until Land clears it.
    return pushedBackType == PushBackType::None && bot->LifeState == PlayerLifeState::Alive;
}

void BotMovement::Throw(PushBackType cause, Vec3 velocity) {
    pushedBackType = cause;
    Fly(velocity);
}

void BotMovement::Fly(Vec3 velocity) {
    // The agent goes first, or both drivers would move the object at once. The short pause of the
    // ground constraint lets it leave the ground before it can be caught there again.
    botAgent->SetEnabled(false);
    flight->SetEnabled(true);
    flight->direction = {};
    flight->Teleport(object->Position());
    flight->SetMode(MovementMode::Falling);
    flight->PauseGroundConstraint(0.1f);
    flight->Launch(velocity, true, true);
    airborneSince = Time::Now();
    airborneHeight = object->Position().y;
}

void BotMovement::Land() {
    flight->SetEnabled(false);
    // A dead bot stays where it fell, and its agent stays off.
    if (bot->LifeState != PlayerLifeState::Alive) return;
    pushedBackType = PushBackType::None;
    const Vec3 place = object->Position();
    botAgent->SetEnabled(true);
    constexpr float highestRoof = 12;
    if (const auto ground = Navigation::FindNearest(place, highestRoof)) {
        botAgent->Warp(*ground);
        // The object is on the ground now, so the difference shows the body where it landed: on a
        // crate 3 metres high it starts 3 metres up, and Watch lowers it.
        ShowBeside(place - object->Position());
    } else {
        const auto edge = Navigation::FindNearestEdge(place);
        // This may be far away, so the body goes there at once instead of gliding.
        botAgent->Warp(edge ? edge->point : SpawnPosition);
        ShowBeside({});
    }
    landed();
}

/// It may have landed on a crate or roof, where it cannot walk: it is seen to come down.
void BotMovement::ShowBeside(Vec3 way) {
    shownBeside = way;
    // The offset is meant in world directions, so the bot's own rotation is taken out first.
    bot->Animation()->object->SetLocalPosition(Inverse(object->Rotation()) * way);
}

/// Something too steep to stand on may hold it.
void BotMovement::WatchAirborne() {
    constexpr float patience = 3, rest = 0.01f;
    const float height = object->Position().y;
    // Each change of height starts the wait anew; after three seconds at the same height it counts
    // as landed.
    if (std::abs(height - airborneHeight) > rest) {
        airborneSince = Time::Now();
        airborneHeight = height;
    } else if (Time::Now() - airborneSince > patience) {
        Land();
    }
}

void BotMovement::Jump() {
    const bool isAiming = brain->State() == BotState::Fighting && brain->IsSniper();
    if (!CanDodge() || isAiming) return;
    const Vec3 run = botAgent->Velocity();
    bot->Animation()->PlayJump();
    bot->PlaySound(SoundId::player_jump);
    // Keeps the speed of its run and adds 6 upwards.
    Fly({run.x, 6, run.z});
}

// ---- Dodging

// After the match they cheer or hang their heads.
bool BotMovement::CanDodge() const {
    return !IsFlying() && !IsOnLink() && !SpinDelay && bot->LifeState == PlayerLifeState::Alive &&
           Gameplay::Current->IsPlaying();
}

Routine BotMovement::DodgeRoutine() {
    float pause = 0;
    while (bot->LifeState == PlayerLifeState::Alive) {
        // The first pause is 0; later ones are drawn anew from the tuning. If the bot is in the
        // air when a pause ends, it waits the same pause again.
        co_await Seconds(pause);
        if (IsFlying()) {
            co_await NextFrame();
            continue;
        }
        pause = Random::Between(brain->Tuning().DodgeIntervalMin, brain->Tuning().DodgeIntervalMax);
        const float chance = Random::Between(0.f, 1.f);
        if (brain->State() == BotState::Fighting) {
            chance < 0.5f || NearWall ? Spin(false) : Jump();
        } else if (brain->State() != BotState::Patrol) {
            chance < 0.9f ? Spin(true) : Jump();
        }
    }
}

void BotMovement::Spin(bool isVertical) {
    if (weapons->IsInCloseCombat()) return;
    // Cleared even if no roll follows, so a wall rules out only one jump.
    NearWall = false;
    constexpr float sameHeight = 2;
    const auto& target = brain->Target();
    const bool isFar = target && std::abs(target->Position.y - object->Position().y) > sameHeight;
    if (!CanDodge() || isFar) return;
    SpinRoutine(isVertical || brain->State() == BotState::Chase_Enemy);
}

Task<> BotMovement::SpinRoutine(bool isVertical) {
    const auto state = brain->State();
    const bool isForward = ApproachSign >= 0 || state == BotState::Chase_Enemy;
    const Vec3 way =
        isVertical ? Vec3{0, 0, isForward ? 1.f : -1.f} : Vec3{StrafeSide >= 0 ? 1.f : -1.f, 0, 0};
    const int angle = isVertical ? (isForward ? 0 : -180) : (StrafeSide >= 0 ? -90 : 90);
    const auto place = FindFreePoint(object->Rotation() * way, 5);
    const auto target = brain->Target();
    if (!place || !target) co_return;
    const bool seesTarget = !Physics::CastLine(*place, target->Position, {.layers = groundLayer});
    if (state == BotState::Chase_Enemy || (state == BotState::Fighting && seesTarget)) {
        // Must come before IsSpinning is set, because SetDestination refuses during a roll.
        DashToPoint(*place);
        SpinDelay = bot->IsSpinning = true;
        bot->Animation()->SetSpinning(true, static_cast<float>(angle));
        bot->PlaySound(SoundId::player_spin);
        co_await Seconds(0.5f);
        bot->Animation()->SetSpinning(false, static_cast<float>(angle));
        bot->IsSpinning = false;
        // SpinDelay lasts 1.5 seconds in all, one longer than the roll, and blocks new dodges and
        // strafes.
        co_await Seconds(1);
        SpinDelay = false;
    }
    if (Random::Between(0.f, 1.f) <= 0.3f) Jump();
}

std::optional<Vec3> BotMovement::FindFreePoint(Vec3 direction, float distance) const {
    const Vec3 start = bot->CenterPosition();
    const Hit wall = Physics::CastRay(start, direction, distance, {.layers = groundLayer});
    if (!wall) return start + direction * distance;
    // A wall within a fifth of the way leaves no room: of 5 metres, less than 1 is refused, while
    // a wall at 3 metres gives that point.
    return wall.distance < distance * 0.2f ? std::nullopt : std::optional(wall.point);
}

/// On a short way it is slower, or it would roll on the spot at its end.
void BotMovement::DashToPoint(Vec3 point) {
    if (botAgent->IsOnLink()) return;
    constexpr float seconds = 0.5f;
    SetDestination(point);
    // Read after the destination is set, since it depends on the new way. With 2 metres left the
    // speed is 4, unless RO is lower.
    botAgent->speed =
        std::min<float>(NetworkManager::PlayerData->RO, botAgent->RemainingDistance() / seconds);
    botAgent->acceleration = 100;
    CallAfter(seconds, {this, &BotMovement::RestoreRunSpeed});
}
