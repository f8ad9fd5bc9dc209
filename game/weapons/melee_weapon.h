#pragma once

#include "engine/time/task.h"
#include "game/weapons/character_weapon_in_gameplay.h"
#include "game/weapons/smooth_weapon_trail.h"

struct Hit;

/// Strikes all who stand before its owner, one frame after the blow has begun. It needs no ammunition.
class MeleeWeapon : public CharacterWeaponInGameplay {
public:
    void Initialize(const Ref<IPlayerInGameplay>& owner, const Shared<ItemRecord>& item, int index) override;
    WeaponShot ShootLocal(int freeShot) override;
    WeaponShot ShootBot(int freeShot, Vec3 /*target*/) override { return ShootLocal(freeShot); }
    Shared<SoundData> ReplayRemoteShot(const Ref<Object>& firePoint, std::span<const Vec3> directions,
                                       int bulletId) override;
    /// It leaves a trail for a moment, with every blow and while a skill uses it.
    void PlaySlash();
    /// Whether a blow would meet him, or his shield.
    bool Reaches(const Ref<IPlayerInGameplay>& player) const;

protected:
    virtual bool IsKnife() const = 0;

    Vec3 AttackOrigin() const;
    /// The shield that stands between.
    Hit FindCover(Vec3 target) const;
    void TellHit(const IPlayerInGameplay& victim, HitKind kind) const;

private:
    void Update() override;
    Task<> StrikeAsync();
    bool Reaches(Vec3 target, bool isAimedAt) const;
    void StrikePlayers() const;
    void StrikeMachines() const;
    void PrepareEffect(const Hit& hit) const;

    Ref<SmoothWeaponTrail> slash;
    double slashEnd = 0;
    float attackRange = 0;
};
