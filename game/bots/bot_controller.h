#pragma once

#include <optional>

#include "engine/data/any.h"
#include "engine/draw/outline.h"
#include "engine/navigation/navigation_agent.h"
#include "engine/physics/character_movement.h"
#include "engine/time/routine.h"
#include "game/bots/player_detector.h"
#include "game/data/bot_level_data.h"
#include "game/match/player_in_gameplay.h"
#include "game/player/player_avatar_controller.h"
#include "game/player/player_effects.h"

ENUM(BotState, Patrol, Fighting, Chase_Enemy, Escape)
ENUM(BotPlayStyle, Basic, Sniper)

/// A player that the program moves. It walks by the map's navigation; in jumps and when something throws it,
/// it flies as characters do. The server decides about its health, as it does for people. Each topic has a
/// source file of its own.
class BotController : public Component, public IPlayerInGameplay {
public:
    Ref<BotController> AsBot() override { return this; }
    int PlayerKind() const override { return KindBot; }
    Ref<Object> RootTransform() const override { return object; }
    Vec3 HpBarPosition() const override { return pointShowHpBar->Position(); }
    Ref<Object> DamageTextPoint() const override { return pointShowDamage; }

    // ---- Its life
    Task<> SpawnAsync(std::string nickname, Vec3 position, Vec3 eulerAngles) override;
    void Respawn(const std::string& nickname, Vec3 position, Vec3 eulerAngles) override;
    int DeathCount = 0;

    bool TakeHit(const Respond37& hit, const Ref<IPlayerInGameplay>& attacker, bool fromEnemy) override;
    bool TakeFallDamage(int hp) override;
    void Heal(int sourceKey, int itemId, float hp, bool flag) override;
    void HealByMachine(int hp) override;
    void HealBySkill(int hp) override;
    void ApplyBuff(BuffType type, float value) override;

    void PushBackByShockWave(int flag, Vec3 origin, float level) override;
    void PushBackByTransfer(Vec3 origin) override;
    void PushBackByExplosion(Vec3 origin, bool shakeCamera) override;

    void PlayFootstepSound() override;
    void ReloadWeapon(int weaponId, float reloadTime) override;

    /// What it has just seen may change its mind.
    void OnEnemiesScanned();
    BotState State() const { return currentState; }

private:
    void OnCreated() override;
    void OnEnabled() override;
    void Update() override;

    // ---- Life
    void TakePlayerData();
    void BeginLife(Vec3 position, Vec3 eulerAngles);
    void Die(bool isShot, const Ref<CharacterWeaponInGameplay>& killerWeapon, Vec3 hitPosition);
    void HideDeadBody();
    Task<> RespawnCountdown();
    void OnGameplayOver();
    void SetHp(float hp);
    void LoseShield();
    void ShowHands(bool visible);

    // ---- What it wants
    void ApplyLevelConfig();
    void ChoosePlayStyle();
    void Think();
    void Fight();
    void TakeTarget();
    void PatrolStep();
    void PickNextPatrolPoint();
    void SniperGuardStep();
    void MoveToNextGuardPoint();
    void EscapeStep();
    void GiveEscapeUp();
    void CheckEscapeOnDamage();
    void CheckArrival();
    Task<> ChaseStep();
    Task<> StuckWatch();

    // ---- Where it goes
    bool IsFlying() const { return movement->IsEnabled(); }
    void SetDestination(Vec3 point);
    void MoveAlongPath(Vec3 point, float fraction);
    void MidStrafeStep();
    void CloseStrafeStep();
    void ChooseStrafe(float least, float most);
    void SideStrafe(float distance, float angle, float side);
    void BackAway(float distance, float angle);
    void FindHidingSpot(Vec3 threat);
    std::optional<Vec3> HiddenSide(Vec3 near, Vec3 threat) const;
    void Fly(Vec3 velocity);
    void Land();
    void Jump();
    void RestoreRunSpeed();
    void UpdateMoveAnimation();

    // ---- Where it looks and shoots
    void FaceTarget();
    void LookAhead();
    void TurnTo(Vec3 point);
    void MoveAim(Vec3 point, float speed);
    void UpdateCloseCombat();
    void SelectRangedWeapon(bool usesMain);
    void ChangeWeapon(int index);
    void TakeInHand(int index, bool isSkipAnimationChangeWeapon);
    void ReadWeapons();
    void TryFire();
    void Shoot();
    Vec3 AimWithError() const;
    void StopShooting();

    // ---- What it does besides
    Routine DodgeRoutine();
    void Spin(bool isVertical);
    Task<> SpinRoutine(bool isVertical);
    std::optional<Vec3> FindFreePoint(Vec3 direction, float distance) const;
    void DashToPoint(Vec3 point);
    Routine ShowFor(float seconds, Ref<Object> effect);
    Routine PoisonRoutine();
    Routine GallopRoutine(float seconds);
    Routine ShieldRoutine();

    // Set in the template
    Ref<PlayerAvatarController> playerAvatar;
    Ref<NavigationAgent> botAgent;
    Ref<CharacterMovement> movement;  // on while it flies
    Ref<PlayerDetector> playerDetector;
    Ref<Outline> highlightEffect;
    Ref<Object> centerPoint, firePoint, pointShowHpBar, pointShowDamage;
    Ref<Object> aimVisualize;  // what it aims at
    Ref<PlayerEffects> playerEffects;
    LayerMask bodyLayerMask = 1, groundLayer = 1, HidableLayers = 1;
    float hideSensitivity = 0;
    float pushBackAngle = 75, explosionPushBackAngle = 75;
    Vec2 explosionForceRange{4, 8};  // farthest and nearest

    // What it wants
    BotLevelData botConfig;
    BotState currentState = BotState::Patrol;
    BotPlayStyle playStyle = BotPlayStyle::Basic;
    std::optional<PerceivedEnemy> CurrentTarget;
    Vec3 lastSeen;           // where a chase leads
    float hostileTimer = 0;  // it looks for an enemy that it has lost
    bool AllowWandering = true, IsPatrolling = false;
    float WanderTimer = 0, stuckTime = 0;
    Ref<Object> patrolPos;
    std::vector<Ref<Object>> GuardArea;
    int GuardPointIndex = 0;
    bool EscapeRequested = false, escaping = false;
    int escapeChance = 0;
    float recoverTime_current = 0;
    bool ChaseBusy = false;

    // Where it goes
    float StrafeSide = 0;    // 1: it went to the right
    float ApproachSign = 0;  // 1: towards its target
    bool NearWall = false;
    bool SpinDelay = false;
    bool isMoving = false;
    PushBackType pushedBackType = PushBackType::None;
    Vec3 SpawnPosition;

    // Weapons
    int MainWeaponIndex = 0, CloseWeaponIndex = 0, CurrentWeaponIndex = 0;
    float WeaponRange = 8, KeepDistance = 6;
    float distanceRangeClose = 3, strafeDistance_Close = 2;
    bool CloseCombatMode = false, CloseWeaponIsShield = false;
    double weaponReadyTime = 0;  // after a change
    int ShotCounter = 0;
    float AimFollowSpeed = 5;
    Vec3 aim_;
};
