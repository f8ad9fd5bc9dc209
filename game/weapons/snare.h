#pragma once

#include "engine/draw/outline.h"
#include "engine/physics/physics.h"
#include "game/match/player_in_gameplay.h"
#include "game/weapons/arc.h"
#include "rules/skills.h"

using SnarePlacedNews = struct Respond47;

/// A trap that a player throws. It sticks to what it meets, arms itself, and explodes when an enemy comes
/// near. The device of its owner decides; the others follow what the server tells.
class Snare : public Component {
public:
    /// Throws it from where it is, in the direction that it faces.
    void Initialize(const Ref<IPlayerInGameplay>& owner, int snareId);

    // An armed one explodes.
    void Deactivate();  // its owner throws another one
    void OnHitByBullet() { Deactivate(); }
    /// The server tells that the snare with this number has exploded.
    bool HasId(std::int64_t id);

    void ApplyServerPosition(const SnarePlacedNews& landed);
    Vec3 HpBarPosition() const { return pointShowHpBar->Position(); }

    bool IsActive = false;  // armed
    std::string OwnerName;
    int TeamId = 0;

private:
    void OnCreated() override;
    void OnDisabled() override;
    void Update() override;
    void StartArc(Vec3 velocity);
    void Fly();
    void Drop();
    void Land(const Hit& ground);
    bool LiesAlready() const;
    void LieOn(Vec3 up);
    void Arm();
    void HideFromFar();
    void LookForEnemies();
    void Explode();

    float flySpeed = 30;
    float gravity = 20;
    std::vector<Ref<MeshRenderer>> snareRenderers;
    Ref<Outline> highlightEffect;
    Ref<Object> pointShowHpBar;
    Ref<Object> boxCollider, warningEffect;  // while it is armed
    float particle_explosionRadius = 3;
    float damageRadius = snareReach;

    Shared<Material> material;  // of this one alone
    Ref<IPlayerInGameplay> owner;
    int snareId = 0;
    bool isOwnerLocal = false, isEnemy = false;
    bool isStopped = true, isFalling = false;
    Vec3 throwPosition;
    Arc arc;
    double launchTime = 0;
};
