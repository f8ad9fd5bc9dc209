/*
 * Runs a bot's decisions as a state machine. Think runs the step for the current state each frame
 * and then settles where the bot looks; OnEnemiesScanned picks the state from the detector's
 * findings, the hostile timer and EscapeRequested. The steps steer through the movement component
 * and ask it whether a path is left before they give the next order. AllowWandering lets a new
 * patrol point be picked, and IsPatrolling says that the bot is under way to one. Tune has to run
 * before BeginLife, which takes the number of escapes from the tuning.
 */
#include "game/bots/bot_brain.h"

#include "engine/data/random.h"
#include "engine/time/time.h"
#include "game/bots/bot_controller.h"
#include "game/bots/bot_movement.h"
#include "game/bots/bot_weapons.h"
#include "game/bots/patrol_setup.h"
#include "game/net/network_manager.h"

COMPONENT(BotBrain)

namespace {

constexpr float patience = 1.5f;  // near the end of a way that others may block

bool Chance(float probability) { return Random::Between(0.f, 1.f) < probability; }

}  // namespace

void BotBrain::OnCreated() {
    bot = object->Get<BotController>();
    movement = object->Get<BotMovement>();
    weapons = object->Get<BotWeapons>();
    playerDetector = object->Get<PlayerDetector>();
    movement->landed.Add({this, &BotBrain::OnLanded});
}

// The class comes from the bot's own PlayerData, which must be set by then. A sniper without guard
// points becomes a Basic bot, so IsSniper is false from there on. StuckWatch never returns: a
// second call would start another loop beside the first.
void BotBrain::Tune() {
    tuning = {BotTuning::LevelFor(NetworkManager::PlayerData->CurrentCharacterLevel),
              static_cast<ClassType>(bot->PlayerData->CID)};
    if (!IsSniper()) return;
    if (PatrolSetup::Instance) GuardArea = PatrolSetup::Instance->GetSniperGuardPoints(bot->TeamId);
    if (GuardArea.empty()) {
        tuning.playStyle = BotPlayStyle::Basic;
    } else {
        StuckWatch();
    }
}

void BotBrain::BeginLife() {
    CurrentTarget.reset();
    watchEnd = 0;
    EscapeRequested = escaping = ChaseBusy = false;
    escapeChance = tuning.EscapesPerLife;
    // Time spent dead must not count towards the six seconds in LeaveOldSpot.
    spotTime = Time::Now();
}

// ---- Each frame

void BotBrain::Think() {
    // FightStep fills this timer; it runs down only outside a fight, and a chase can be chosen as
    // long as some of it is left.
    if (currentState != BotState::Fighting) hostileTimer = std::max(hostileTimer - Time::Delta(), 0.f);
    if (CurrentTarget && CurrentTarget->Hp <= 0) currentState = BotState::Patrol;
    Act();
    LeaveOldSpot();
    Watch();
}

/// It does not turn to and fro while an enemy comes and goes behind a fence.
void BotBrain::Watch() {
    constexpr double attention = 1.6;
    const bool isFacing = currentState == BotState::Fighting || weapons->IsHoldingShield();
    // Each frame of facing a target moves the end 1.6 seconds ahead, so the bot goes on looking at
    // lastSeen for that long after losing it. A flight without a raised shield ends this at once.
    if (CurrentTarget && isFacing) watchEnd = Time::Now() + attention;
    if (currentState == BotState::Escape && !isFacing) watchEnd = 0;
    Time::Now() <= watchEnd ? weapons->FaceTarget(lastSeen) : weapons->LookAhead();
}

void BotBrain::Act() {
    switch (currentState) {
        case BotState::Patrol:
            IsSniper() ? SniperGuardStep() : PatrolStep();
            CheckArrival();
            break;
        case BotState::Fighting:
            FightStep();
            break;
        case BotState::Chase_Enemy:
            if (IsSniper()) {
                SniperGuardStep();
                CheckArrival();
            } else if (!ChaseBusy && !AllowWandering && !bot->IsSpinning) {
                ChaseStep();
            }
            break;
        case BotState::Escape:
            EscapeStep();
            if (currentState == BotState::Escape) weapons->RaiseShield();  // it may have turned back
            break;
    }
}

/// Whoever has been on one spot for long is an easy target, or cannot get away by what he does. Only a sniper
/// holds his position in a fight.
void BotBrain::LeaveOldSpot() {
    constexpr float width = 0.5f;
    constexpr double longest = 6;
    const Vec3 here = bot->object->Position();
    const bool isOther = Length(here - spot) > width || (IsSniper() && CurrentTarget);
    if (!isOther && Time::Now() - spotTime < longest) return;
    spot = here;
    spotTime = Time::Now();
    if (isOther || !PatrolSetup::Instance) return;
    if (const auto place = PatrolSetup::Instance->GetRandomGlobalPoint())
        movement->MoveAlongPath(place->Position(), 0.3f);
}

void BotBrain::TakeTarget() {
    const auto* best = playerDetector->FindBestEnemy();
    CurrentTarget = best ? std::optional(*best) : std::nullopt;
    // Without an enemy the old place is kept, since ChaseStep goes there.
    if (best) lastSeen = best->Position;
}

// The order is the priority: a wanted escape beats a target, and a target beats a chase. If
// enemies are visible but none was chosen, and wandering is not allowed, the state stays as it is.
void BotBrain::OnEnemiesScanned() {
    TakeTarget();
    const bool seesNobody = playerDetector->VisibleEnemies.empty();
    if (EscapeRequested) {
        currentState = BotState::Escape;
    } else if (CurrentTarget) {
        currentState = BotState::Fighting;
    } else if (seesNobody && hostileTimer > 0 && !AllowWandering) {
        currentState = BotState::Chase_Enemy;
    } else if (seesNobody || AllowWandering) {
        currentState = BotState::Patrol;
    }
}

// ---- Patrol

void BotBrain::PatrolStep() {
    if (AllowWandering) return PickNextPatrolPoint();
    if (movement->IsMoving() && IsPatrolling) return;
    WanderTimer -= Time::Delta();
    if (WanderTimer > 0) return;
    stuckTime = patience;
    AllowWandering = true;
    IsPatrolling = false;
    WanderTimer = 0.1f;
}

void BotBrain::PickNextPatrolPoint() {
    AllowWandering = false;
    // IsPatrolling becomes true even if no path follows. A bot that then stands still gets past
    // the check in PatrolStep and tries again after WanderTimer.
    if (std::exchange(IsPatrolling, true) || movement->IsOnLink() || !PatrolSetup::Instance) return;
    const auto& places = *PatrolSetup::Instance;
    patrolPos = patrolPos ? places.GetNextGlobalPoint(patrolPos) : places.GetRandomGlobalPoint();
    if (patrolPos) movement->MoveAlongPath(patrolPos->Position(), Random::Between(0.7f, 1.f));
}

// Counts only while the bot still moves within the last metre. If others keep it from the exact
// point for 1.5 seconds, it counts as arrived.
void BotBrain::CheckArrival() {
    if (movement->RemainingDistance() > 1 || !movement->IsMoving()) {
        stuckTime = patience;
        return;
    }
    stuckTime -= Time::Delta();
    if (stuckTime > 0 || !IsPatrolling) return;
    stuckTime = patience;
    AllowWandering = true;
    IsPatrolling = false;
    if (IsSniper()) WanderTimer = 0;
}

void BotBrain::SniperGuardStep() {
    if (movement->IsMoving() || movement->HasPath()) {
        // Refilled all the way there, so the wait begins on arrival.
        WanderTimer = tuning.GuardWaitTime;
        return;
    }
    WanderTimer -= Time::Delta();
    if (WanderTimer <= 0) MoveToNextGuardPoint();
}

// Back to the first point from all others.
void BotBrain::MoveToNextGuardPoint() {
    if (movement->HasPath() || GuardArea.empty()) return;
    const int count = static_cast<int>(GuardArea.size());
    // With a single point there is no other to draw, and the index stays 0.
    GuardPointIndex = GuardPointIndex == 0 && count > 1 ? Random::Between(1, count) : 0;
    movement->MoveAlongPath(GuardArea[GuardPointIndex]->Position(), Random::Between(0.9f, 1.f));
    AllowWandering = false;
    WanderTimer = tuning.GuardWaitTime;
}

/// A sniper that others hold up looks for another place.
Task<> BotBrain::StuckWatch() {
    const auto isSlow = [this] {
        return bot->LifeState == PlayerLifeState::Alive && movement->HasPath() && movement->Speed() < 2;
    };
    for (;;) {
        co_await Seconds(0.8f);
        if (!isSlow()) continue;
        // The second look 0.3 seconds later keeps a short slowdown, as in a bend, from counting as
        // being stuck.
        co_await Seconds(0.3f);
        if (!isSlow()) continue;
        movement->Stop();
        AllowWandering = true;
    }
}

// ---- Fight

void BotBrain::FightStep() {
    weapons->UpdateCloseCombat();
    // The exchange stops the patrol path just once; later paths in the fight are strafes and must
    // go on.
    if (std::exchange(IsPatrolling, false)) movement->Stop();
    if (!CurrentTarget) return;
    const bool isInReach = IsSniper() || weapons->Range() >= CurrentTarget->FlatDistance;
    const bool isHeldUp = isInReach && !weapons->TryFire();
    const bool isClose = weapons->IsInCloseCombat();
    if (IsSniper() && isHeldUp) MoveToNextGuardPoint();
    // A new strafe waits until the last one is done. A sniper strafes only in close combat.
    if (movement->HasPath() || (IsSniper() && !isClose)) return;
    hostileTimer = tuning.hostileTime;
    isClose ? movement->CloseStrafeStep(*CurrentTarget) : movement->MidStrafeStep(*CurrentTarget);
}

// Goes 60 percent of the remaining way, then may be asked again: from 10 metres it aims 6 ahead,
// from 5 metres 3. ChaseBusy keeps a second one from starting during the wait.
Task<> BotBrain::ChaseStep() {
    ChaseBusy = true;
    movement->MoveAlongPath(lastSeen, 0.6f);
    co_await Seconds(0.25f);
    ChaseBusy = false;
    // Nobody is there any more, and others may want to look, too.
    if (!movement->HasPath() && !movement->IsFlying()) hostileTimer = 0;
}

// ---- Escape

void BotBrain::OnHurt() {
    // This comes first because it may scan again and find a target, and then there is no step
    // back.
    CheckEscapeOnDamage();
    if (!CurrentTarget) movement->StepBack();
}

void BotBrain::CheckEscapeOnDamage() {
    const bool isWeak = bot->Hp <= tuning.EscapeHp;
    const bool isNearDeath = bot->Hp / static_cast<float>(bot->MaxHp) * 100 <= tuning.EscapeHpPercent;
    if (!isWeak && !isNearDeath) return;
    // Both limits reached give a chance of 90 percent, one alone 50. With 30 of 120 health the
    // share compared is 25 percent.
    if (!Chance(isWeak && isNearDeath ? 0.9f : 0.5f)) return;
    EscapeRequested = true;
    if (movement->Speed() > 0) recoverTime_current = tuning.RecoverTime;
    if (!bot->IsSpinning) movement->Stop();
    OnEnemiesScanned();
}

// The recovery time is refilled on the way and runs down only at rest. A known threat cuts the
// rest short: either a new hiding spot is found or the escape is given up.
void BotBrain::EscapeStep() {
    weapons->StopShooting();
    if (escapeChance < 1) {
        EscapeRequested = false;
        return OnEnemiesScanned();
    }
    if (movement->HasPath()) {
        recoverTime_current = tuning.RecoverTime;
    } else {
        recoverTime_current -= Time::Delta();
        if (recoverTime_current <= 0) return GiveEscapeUp();
    }
    const auto* threat = playerDetector->FindNearestEnemy();
    if (!threat || movement->HasPath()) return;
    const bool isNear = threat->FlatDistance < tuning.FleeReplanDistance;
    if (!std::exchange(escaping, true) || isNear)
        movement->FindHidingSpot(threat->Position, tuning.FleeReplanDistance);
    if (!movement->HasPath()) GiveEscapeUp();  // rather than stand there and be shot
}

void BotBrain::GiveEscapeUp() {
    --escapeChance;
    recoverTime_current = tuning.RecoverTime;
    // Must be cleared before the scan, which would otherwise choose Escape again.
    EscapeRequested = escaping = false;
    OnEnemiesScanned();
}
