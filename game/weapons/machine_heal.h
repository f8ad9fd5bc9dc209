#pragma once

#include "engine/draw/outline.h"
#include "engine/physics/physics.h"
#include "engine/sound/audio_source.h"
#include "game/match/player_in_gameplay.h"
#include "game/weapons/arc.h"

using MachineHealPlacedNews = struct Respond46;
using MachineHealedNews = struct Respond48;

/// A machine that a player throws. Where it lands it heals the players of its team, and the others shoot at
/// it: both take from the same health. The server counts; this shows.
class MachineHeal : public Component {
public:
    /// Throws it from where it is, in the direction that it faces.
    void Initialize(const Ref<IPlayerInGameplay>& owner, int skillLevel, int machineId);
    /// It falls over and disappears.
    void ResetModel();

    // What the server tells
    void ApplyServerPosition(const MachineHealPlacedNews& landed);
    void ApplyDamage(const std::string& hp, const Ref<IPlayerInGameplay>& shooter);
    void ApplyHealResult(const Ref<IPlayerInGameplay>& healed, const MachineHealedNews& result);

    // A player asks it for health at most once a second.
    void MarkHealRequest();
    bool CanRequestHeal() const;

    Vec3 HpBarPosition() const { return pointShowHpBar->Position(); }
    Vec3 CenterPosition() const { return centerPoint->Position(); }

    bool IsActive = false;  // it stands and can be used
    std::string OwnerName;
    int TeamId = 0;
    int Hp = 0;
    int MaxHp = 8000;

private:
    void FixedUpdate() override;
    void Update() override;
    void StartArc(Vec3 from, Vec3 direction);
    void Fly();
    void Land(const Hit& ground);
    bool StandsAlready() const;
    void Bounce(const Hit& wall);
    bool IsFlat(const Hit& ground) const;
    void BecomeSolidWhenFree();
    void Hum();
    void SetHp(int hp);
    void ReturnToPool();

    Ref<AudioSource> audioSource;
    Vec2 flySpeed{3, 9};  // the slowest and the fastest
    float gravity = 20;
    float maxSlopeAngle = 45;  // degrees; where it stands
    float speedDecreaseAfterCollision = 0.5f;
    Ref<Object> model, ball;  // standing and thrown
    Ref<Object> halo;         // turns above it
    Ref<Outline> highlightEffect;
    Ref<Object> centerPoint, pointShowHpBar, pointShowDamage;
    Ref<CapsuleCollider> capsuleCollider;
    Ref<Object> healEffect;

    Ref<IPlayerInGameplay> owner;
    int machineId = 0;
    bool isOwnerLocal = false;
    bool isStopped = true;
    Arc arc;
    float currentSpeed = 0;
    double launchTime = 0;
    double lastHealRequestTime = -1, lastActiveSoundTime = -1;
};
