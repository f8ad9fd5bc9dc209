#pragma once

#include <array>

#include "engine/time/task.h"
#include "game/data/sound_data.h"

/// Shows what flashes, splashes and bursts in a match. Each effect is a template that runs by itself, taken
/// from a pool for as long as it lasts.
class EffectController : public Component {
public:
    static inline Ref<EffectController> Instance;  // none outside a match

    /// How much of its size a flash may have there: right before the eye, as in a scope, it would hide whom
    /// the player shoots at.
    static float ShareBeforeEye(Vec3 place);

    // Shots. The direction leads away from what was hit.
    void PlayBulletHitObject(Vec3 position, Vec3 direction, const Ref<Object>& parent = nullptr);
    void PlayBulletHitWater(Vec3 position, const Ref<Object>& parent = nullptr);
    void PlayBulletHitPlayer(Vec3 position, Vec3 direction, bool isTeammate,
                             const Ref<Object>& parent = nullptr);
    void PlayShootMachineHeal(Vec3 position, Vec3 direction, const Ref<Object>& parent = nullptr);
    void PlayRpgFire(Vec3 position, Vec3 direction);
    void PlayUltimateExplosion(const Ref<Object>& target, float radius, const Ref<Object>& parent = nullptr,
                               SoundId sound = SoundId::bullet_explosion);
    void PlayExplosionInWater(Vec3 position, const Ref<Object>& parent = nullptr);

    // A melee weapon finds its hits before the animation reaches them: it prepares their effects, and the
    // animation shows all that wait.
    void PlayMeleeHitPlayer(Vec3 position, Vec3 direction, bool isKnife, bool isPrepared,
                            const Ref<Object>& parent = nullptr);
    /// At once, for those who are told of it when it has hit.
    void PlayBlow(Vec3 position, Vec3 direction, bool isKnife);
    void PlayHammerSlash1(const Ref<Object>& parent, Vec3 position);
    void PlayHammerSlash2(const Ref<Object>& parent, Vec3 position);

    // Skills and items
    void PlayHealByMachineHeal(Vec3 position, const Ref<Object>& parent);
    void PlayHealByGuardian(Vec3 position, const Ref<Object>& parent);
    void PlayHealByItem(Vec3 position, float seconds, const Ref<Object>& parent);
    void PlayGuardianPushBack(Vec3 position, const Ref<Object>& parent);
    void PlayLatentFx(Vec3 position, bool starts);
    void PlayFireFinish(Vec3 position);

    // Water
    void PlayFinishTransferInWater(Vec3 position);
    void PlayJumpInWater(Vec3 position);
    void PlayJumpUpWater(Vec3 position);
    void PlayDieInWater(Vec3 position);

private:
    void OnCreated() override;
    void Update() override;

    Task<> LoadEffectAsync();
    /// Without a parent it stays where it was in the tree.
    Ref<Object> SpawnFx(const Ref<Object>& original, Vec3 position, Vec3 facing, const Ref<Object>& parent);
    Ref<Object> SpawnHit(const Ref<Object>& original, Vec3 position, Vec3 direction,
                         const Ref<Object>& parent);
    void DespawnAfter(const Ref<Object>& effect, float seconds);
    void Play(const Ref<Object>& original, Vec3 position, Vec3 facing, const Ref<Object>& parent,
              float seconds) {
        DespawnAfter(SpawnFx(original, position, facing, parent), seconds);
    }

    Ref<Object> bulletHitObjectFx, bulletHitWaterFx, bulletHitPlayerFx1, bulletHitPlayerFx2;
    Ref<Object> healByGuardianFx, guardianPushBackFx, healByMachineHealFx, healByItemFx, shootMachineHealFx;
    Ref<Object> latentStartFx, latentEndFx, rpgFireFx, hammerSlashFx1, hammerSlashFx2, fireFinishFx;
    Ref<Object> meleeHammerHitPlayer, meleeKnifeHitPlayer;
    Ref<Object> ExplosionInWater, finishTransferInWater, jumpInWater, jumpUpWater, dieInWater;

    std::string Explosion_UltsReference;
    Ref<Object> ultimateExplosion;  // none until it is loaded

    struct Shown {
        Ref<Object> effect;
        double end;
    };
    std::vector<Shown> shown;
    std::array<std::vector<double>, 2> preparedMeleeHits;  // since when they wait: of hammers and of knives
};
