#pragma once

#include "engine/physics/collider.h"
#include "game/data/protocol_enumerations.h"

class BotBrain;
class BotController;

/// Where a bot looks, what it holds and how well it shoots.
class BotWeapons : public Component {
public:
    /// Once, when it has its weapons and knows how good it is.
    void Read();
    /// With its main weapon in hand.
    void BeginLife();

    // ---- Its aim follows the target, so that who moves is harder to hit.
    void FaceTarget(Vec3 target);
    void LookAhead();
    /// In the air only its body turns, which else would stay bent.
    void TurnToAim();

    // ---- What it holds
    float Range() const { return WeaponRange; }
    float KeepDistance() const { return keepDistance; }
    float CloseStrafeDistance() const { return strafeDistance_Close; }
    bool IsInCloseCombat() const { return CloseCombatMode; }
    bool IsHoldingShield() const { return CloseWeaponIsShield && CurrentWeaponIndex == CloseWeaponIndex; }
    void UpdateCloseCombat();
    /// If it has one.
    void RaiseShield();

    // ---- How it shoots
    /// False when a wall or a friend stands before the target.
    bool TryFire();
    void StopShooting();

private:
    void OnCreated() override;

    void TurnTo(Vec3 point);
    void MoveAim(Vec3 point, float speed);
    Vec3 FindLongestView() const;
    void SelectRangedWeapon(bool usesMain);
    void ChangeWeapon(int index);
    void TakeInHand(int index, bool isSkipAnimationChangeWeapon);
    bool HasClearShot(Vec3 target) const;
    void Shoot();
    void DrawAimFollowSpeed();
    Vec3 AimWithError() const;

    // Set in the template
    Ref<Object> aimVisualize;  // what it aims at
    LayerMask groundLayer = 1;

    Ref<BotController> bot;
    Ref<BotBrain> brain;

    int MainWeaponIndex = 0, CloseWeaponIndex = 0, CurrentWeaponIndex = 0;
    bool CloseWeaponIsShield = false;
    float distanceRangeClose = 3, strafeDistance_Close = 2;

    bool CloseCombatMode = false;
    float WeaponRange = 8, keepDistance = 6;
    double weaponReadyTime = 0;  // after a change
    float AimFollowSpeed = 5;
    Vec3 aim;
    Vec3 lookout;  // where a sniper who stands looks
};
