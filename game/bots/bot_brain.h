#pragma once

#include "engine/time/task.h"
#include "game/bots/bot_tuning.h"
#include "game/bots/player_detector.h"

class BotMovement;
class BotWeapons;

ENUM(BotState, Patrol, Fighting, Chase_Enemy, Escape)

/// What a bot wants: it patrols until it sees an enemy, fights it, looks for one that it has lost, and hides
/// when it is badly hurt.
class BotBrain : public Component {
public:
    /// Once, when it knows its weapons.
    void Tune();
    void BeginLife();
    /// Each frame of its life.
    void Think();

    /// What it has just seen may change its mind.
    void OnEnemiesScanned();
    void OnHurt();
    /// Snipers go there after a shot.
    void MoveToNextGuardPoint();

    BotState State() const { return currentState; }
    bool IsSniper() const { return tuning.playStyle == BotPlayStyle::Sniper; }
    const BotTuning& Tuning() const { return tuning; }
    const std::optional<PerceivedEnemy>& Target() const { return CurrentTarget; }

private:
    void OnCreated() override;

    void TakeTarget();
    void Watch();
    void Act();
    void PatrolStep();
    void PickNextPatrolPoint();
    void SniperGuardStep();
    void CheckArrival();
    void FightStep();
    Task<> ChaseStep();
    void CheckEscapeOnDamage();
    void EscapeStep();
    void GiveEscapeUp();
    Task<> StuckWatch();
    void LeaveOldSpot();
    void OnLanded() { WanderTimer = 0.01f; }

    Ref<BotController> bot;
    Ref<BotMovement> movement;
    Ref<BotWeapons> weapons;
    Ref<PlayerDetector> playerDetector;

    BotTuning tuning;
    BotState currentState = BotState::Patrol;
    std::optional<PerceivedEnemy> CurrentTarget;
    Vec3 lastSeen;           // where a chase leads
    double watchEnd = 0;     // until then it looks there
    float hostileTimer = 0;  // it looks for an enemy that it has lost
    bool ChaseBusy = false;

    Vec3 spot;  // where it was last
    double spotTime = 0;

    // On patrol
    bool AllowWandering = true, IsPatrolling = false;
    float WanderTimer = 0, stuckTime = 0;
    Ref<Object> patrolPos;
    std::vector<Ref<Object>> GuardArea;
    int GuardPointIndex = 0;

    // In flight from an enemy
    bool EscapeRequested = false;
    bool escaping = false;  // it knows where to
    int escapeChance = 0;   // left in this life
    float recoverTime_current = 0;
};
