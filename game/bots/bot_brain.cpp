// What a bot wants: it patrols until it sees an enemy, fights it, looks for one that it has lost, and hides
// when it is badly hurt.
#include "engine/data/random.h"
#include "engine/time/time.h"
#include "game/bots/bot_controller.h"
#include "game/bots/patrol_setup.h"
#include "game/data/remote_config_manager.h"
#include "game/match/gameplay_controller.h"
#include "game/match/map_info.h"
#include "game/net/network_manager.h"

namespace {

constexpr float patience = 1.5f;  // near the end of a way that others may block

bool Chance(float probability) { return Random::Between(0.f, 1.f) < probability; }

}  // namespace

// ---- Its character

void BotController::ApplyLevelConfig() {
    // The better the player, the better the bots.
    const auto& profiles = RemoteConfigManager::Config->BLD;
    const int band = (NetworkManager::PlayerData->CurrentCharacterLevel - 1) / 5;
    if (!profiles.empty()) botConfig = profiles[std::clamp<int>(band, 0, std::ssize(profiles) - 1)];
    if (botConfig.NM) {
        strafeDistance_Close *= 0.4f;
        botConfig.ARMN *= 2;
        botConfig.ARMX += 2;
        botConfig.ES *= 2;
    }
    AimFollowSpeed = Random::Between(botConfig.ASMN, botConfig.ASMX);
    ChoosePlayStyle();
}

void BotController::ChoosePlayStyle() {
    if (botConfig.NM || PlayerData->CID != static_cast<int>(ClassType::Assassin)) return;
    botConfig.ES /= 10;
    if (!Chance(0.9f) || !PatrolSetup::Instance) return;
    botConfig.HT = 0.5f;
    GuardArea = PatrolSetup::Instance->GetSniperGuardPoints(TeamId);
    if (!GuardArea.empty()) playStyle = BotPlayStyle::Sniper;
}

// ---- Each frame

void BotController::Update() {
    if (GameplayController::State != GameplayState::Playing) return;
    if (LifeState != PlayerLifeState::Alive) return botAgent->ResetPath();
    animationController->SetGrounded(!IsFlying());
    if (IsFlying() && MapInfo::Instance && object->Position().y <= MapInfo::Instance->minHeight) Land();
    UseHealMachinesInRange();
    if (botAgent->IsOnMesh()) Think();
}

void BotController::Think() {
    UpdateMoveAnimation();
    if (currentState != BotState::Fighting) hostileTimer = std::max(hostileTimer - Time::Delta(), 0.f);
    if (CurrentTarget && CurrentTarget->Hp <= 0) currentState = BotState::Patrol;
    TakeTarget();
    switch (currentState) {
        case BotState::Patrol:
            playStyle == BotPlayStyle::Sniper ? SniperGuardStep() : PatrolStep();
            CheckArrival();
            break;
        case BotState::Fighting:
            Fight();
            break;
        case BotState::Chase_Enemy:
            if (playStyle == BotPlayStyle::Sniper) {
                SniperGuardStep();
                CheckArrival();
            } else if (!ChaseBusy && !AllowWandering) {
                ChaseStep();
            }
            break;
        case BotState::Escape:
            EscapeStep();
            if (CloseWeaponIsShield) ChangeWeapon(CloseWeaponIndex);
            break;
    }
    const bool holdsShield = CloseWeaponIsShield && CurrentWeaponIndex == CloseWeaponIndex;
    CurrentTarget && (holdsShield || currentState == BotState::Fighting) ? FaceTarget() : LookAhead();
}

void BotController::TakeTarget() {
    const auto* best = playerDetector->FindBestEnemy();
    CurrentTarget = best ? std::optional(*best) : std::nullopt;
    if (best) lastSeen = best->Position;
}

void BotController::OnEnemiesScanned() {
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

void BotController::PatrolStep() {
    if (AllowWandering) return PickNextPatrolPoint();
    if (isMoving && IsPatrolling) return;
    WanderTimer -= Time::Delta();
    if (WanderTimer > 0) return;
    stuckTime = patience;
    AllowWandering = true;
    IsPatrolling = false;
    WanderTimer = 0.1f;
}

void BotController::PickNextPatrolPoint() {
    AllowWandering = false;
    if (std::exchange(IsPatrolling, true) || botAgent->IsOnLink() || !PatrolSetup::Instance) return;
    const auto& places = *PatrolSetup::Instance;
    patrolPos = patrolPos ? places.GetNextGlobalPoint(patrolPos) : places.GetRandomGlobalPoint();
    if (patrolPos) MoveAlongPath(patrolPos->Position(), Random::Between(0.7f, 1.f));
}

void BotController::CheckArrival() {
    if (botAgent->RemainingDistance() > 1 || !isMoving) {
        stuckTime = patience;
        return;
    }
    stuckTime -= Time::Delta();
    if (stuckTime > 0 || !IsPatrolling) return;
    stuckTime = patience;
    AllowWandering = true;
    IsPatrolling = false;
    if (playStyle == BotPlayStyle::Sniper) WanderTimer = 0;
}

void BotController::SniperGuardStep() {
    if (isMoving || botAgent->HasPath()) {
        WanderTimer = botConfig.GRPT;
        return;
    }
    WanderTimer -= Time::Delta();
    if (WanderTimer <= 0) MoveToNextGuardPoint();
}

// Back to the first point from all others.
void BotController::MoveToNextGuardPoint() {
    if (botAgent->HasPath() || GuardArea.empty()) return;
    const int count = static_cast<int>(GuardArea.size());
    GuardPointIndex = GuardPointIndex == 0 && count > 1 ? Random::Between(1, count) : 0;
    MoveAlongPath(GuardArea[GuardPointIndex]->Position(), Random::Between(0.9f, 1.f));
    AllowWandering = false;
    WanderTimer = botConfig.GRPT;
}

// ---- Fight

void BotController::Fight() {
    UpdateCloseCombat();
    if (std::exchange(IsPatrolling, false)) botAgent->ResetPath();
    const bool isSniper = playStyle == BotPlayStyle::Sniper;
    if (isSniper || (CurrentTarget && WeaponRange >= CurrentTarget->FlatDistance)) TryFire();
    if (CloseCombatMode) {
        CloseStrafeStep();
    } else if (!isSniper) {
        MidStrafeStep();
    }
}

Task<> BotController::ChaseStep() {
    ChaseBusy = true;
    MoveAlongPath(lastSeen, 0.6f);
    co_await Seconds(0.25f);
    ChaseBusy = false;
}

// ---- Escape

void BotController::CheckEscapeOnDamage() {
    const bool isWeak = Hp <= botConfig.EHP;
    const bool isNearDeath = Hp / static_cast<float>(MaxHp) * 100 <= botConfig.EHPP;
    if (!isWeak && !isNearDeath) return;
    if (!Chance(isWeak && isNearDeath ? 0.9f : 0.5f)) return;
    EscapeRequested = true;
    botAgent->ResetPath();
    OnEnemiesScanned();
}

void BotController::EscapeStep() {
    StopShooting();
    if (escapeChance < 1) return GiveEscapeUp();
    if (!isMoving && !botAgent->HasPath()) {
        recoverTime_current -= Time::fixedStep;
        if (recoverTime_current <= 0) {
            --escapeChance;
            recoverTime_current = botConfig.RT;
            return GiveEscapeUp();
        }
    } else {
        recoverTime_current = botConfig.RT;
    }
    const auto* threat = playerDetector->FindNearestEnemy();
    if (!threat) return;
    if (threat->FlatDistance < botConfig.HMPD) escaping = false;
    if (botAgent->HasPath() || std::exchange(escaping, true)) return;
    FindHidingSpot(threat->Position);
}

void BotController::GiveEscapeUp() {
    CurrentTarget.reset();
    EscapeRequested = escaping = false;
    OnEnemiesScanned();
}

// ---- A sniper that others hold up looks for another place

Task<> BotController::StuckWatch() {
    const auto isSlow = [this] {
        return LifeState == PlayerLifeState::Alive && botAgent->HasPath() && Length(botAgent->Velocity()) < 2;
    };
    for (;;) {
        co_await Seconds(0.8f);
        if (!isSlow()) continue;
        co_await Seconds(0.3f);
        if (!isSlow()) continue;
        botAgent->ResetPath();
        AllowWandering = true;
    }
}
