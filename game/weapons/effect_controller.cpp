/*
 * Shows the short-lived effects of fights, skills and water with copies from a pool. SpawnFx
 * places and activates a copy, DespawnAfter notes when it ends, and Update gives it back then.
 * Hits on objects, players and heal machines go through SpawnHit, which shrinks them near the
 * camera. Two things differ: the original of the ultimate explosion is loaded in the background
 * from OnCreated on, and prepared melee hits wait in reserve until a later call shows or drops
 * them.
 */
#include "game/weapons/effect_controller.h"

#include <numbers>

#include "engine/draw/camera.h"
#include "engine/time/time.h"
#include "game/core/addressable_manager.h"
#include "game/core/pool_manager.h"
#include "game/core/sound_manager.h"
#include "game/weapons/explosion_ults.h"

COMPONENT(EffectController, bulletHitObjectFx, bulletHitWaterFx, bulletHitPlayerFx1, bulletHitPlayerFx2,
          healByGuardianFx, guardianPushBackFx, healByMachineHealFx, healByItemFx, shootMachineHealFx,
          latentStartFx, latentEndFx, rpgFireFx, hammerSlashFx1, hammerSlashFx2, fireFinishFx,
          meleeHammerHitPlayer, meleeKnifeHitPlayer, ExplosionInWater, finishTransferInWater, jumpInWater,
          jumpUpWater, dieInWater, Explosion_UltsReference)

namespace {
constexpr Vec3 forward{0, 0, 1}, up{0, 1, 0};
}

void EffectController::OnCreated() {
    Instance = this;
    LoadEffectAsync();
}

Task<> EffectController::LoadEffectAsync() {
    const auto loading = AddressableManager::LoadAssetAsync(Explosion_UltsReference);
    // Until the loading is done the original is empty, and PlayUltimateExplosion shows nothing and
    // plays no sound.
    ultimateExplosion = co_await loading;
}

// ---- Effects come from the pool and go back to it

Ref<Object> EffectController::SpawnFx(const Ref<Object>& original, Vec3 position, Vec3 facing,
                                      const Ref<Object>& parent) {
    const auto effect = PoolManager::Get(original);
    effect->name = original->name;  // so that it is found under it again
    effect->SetPosition(position);
    effect->SetRotation(Look(facing));
    effect->SetActive(true);
    // Attached last and in place, because the position and facing above are meant in the world,
    // not relative to the parent.
    if (parent) effect->SetParentInPlace(parent);
    return effect;
}

void EffectController::DespawnAfter(const Ref<Object>& effect, float seconds) {
    shown.push_back({effect, Time::Now() + seconds});
}

void EffectController::Update() {
    // An effect that no longer exists is just struck from the list; one whose time is up goes back
    // to the pool first.
    std::erase_if(shown, [](const Shown& one) {
        if (one.effect && Time::Now() < one.end) return false;
        if (one.effect) PoolManager::Return(one.effect);
        return true;
    });
}

// ---- Shots

float EffectController::ShareBeforeEye(Vec3 place) {
    constexpr float enough = 3;  // metres that the view is high there
    const auto camera = Camera::Main();
    if (!camera) return 1;
    const float angle = camera->fieldOfView * std::numbers::pi_v<float> / 180;
    // The height of the view at that distance. With a field of view of 60 degrees and a distance
    // of 1.3 it is 2 * 0.577 * 1.3 = 1.5 metres, so the effect gets half its size; from about 2.6
    // metres on it has its full size.
    const float height = 2 * std::tan(angle / 2) * Length(place - camera->object->Position());
    return std::min(height / enough, 1.f);
}

Ref<Object> EffectController::SpawnHit(const Ref<Object>& original, Vec3 position, Vec3 direction,
                                       const Ref<Object>& parent) {
    const auto effect = SpawnFx(original, position, direction, parent);
    // Set on every spawn, as a copy from the pool may still have the scale of its last hit.
    effect->SetLocalScale(Vec3{1, 1, 1} * ShareBeforeEye(position));
    return effect;
}

void EffectController::PlayBulletHitObject(Vec3 position, Vec3 direction, const Ref<Object>& parent) {
    DespawnAfter(SpawnHit(bulletHitObjectFx, position, direction, parent), 5);
}

void EffectController::PlayBulletHitWater(Vec3 position, const Ref<Object>& parent) {
    // Faces up instead of along the shot, so it takes no direction from the caller.
    Play(bulletHitWaterFx, position, up, parent, 5);
}

void EffectController::PlayBulletHitPlayer(Vec3 position, Vec3 direction, bool isTeammate,
                                           const Ref<Object>& parent) {
    const auto& original = isTeammate ? bulletHitPlayerFx2 : bulletHitPlayerFx1;
    DespawnAfter(SpawnHit(original, position, direction, parent), isTeammate ? 1 : 2);
}

void EffectController::PlayShootMachineHeal(Vec3 position, Vec3 direction, const Ref<Object>& parent) {
    DespawnAfter(SpawnHit(shootMachineHealFx, position, direction, parent), 3);
}

void EffectController::PlayRpgFire(Vec3 position, Vec3 direction) {
    Play(rpgFireFx, position, direction, nullptr, 1.5f);
}

void EffectController::PlayUltimateExplosion(const Ref<Object>& target, float radius,
                                             const Ref<Object>& parent, SoundId sound) {
    if (!ultimateExplosion) return;
    const auto blast = SpawnFx(ultimateExplosion, target->Position(), forward, parent);
    // SpawnFx gives the blast only the target's position; the radius reaches it here, so the
    // loaded original has to bear an Explosion_Ults.
    blast->Get<Explosion_Ults>()->PlaceBlast(target, radius);
    SoundManager::PlayOn(blast->Get<AudioSource>(), sound);
    DespawnAfter(blast, 3);
}

void EffectController::PlayExplosionInWater(Vec3 position, const Ref<Object>& parent) {
    Play(ExplosionInWater, position, up, parent, 5);
}

// ---- Melee weapons

void EffectController::PlayMeleeHitPlayer(Vec3 position, Vec3 direction, bool isKnife, bool isPrepared,
                                          const Ref<Object>& parent) {
    const auto& original = isKnife ? meleeKnifeHitPlayer : meleeHammerHitPlayer;
    // A blow takes two calls. The prepared one spawns the effect at the given place, puts it in
    // the pool's reserve and notes the time. The later one shows what is reserved and ignores its
    // own position, direction and parent; without a first call it shows nothing.
    if (isPrepared) {
        PoolManager::Reserve(SpawnHit(original, position, direction, parent));
        preparedMeleeHits[isKnife].push_back(Time::Now());
        return;
    }
    constexpr double longestBlow = 0.4;  // seconds; one that has waited longer was cut off
    // Each noted time stands for one reserved effect. One is taken out for every entry, even a
    // stale one, or the list and the reserve would drift apart. The index keeps hammer (0) and
    // knife (1) separate.
    for (const double since : preparedMeleeHits[isKnife]) {
        const auto effect = PoolManager::GetReserved(original);
        effect->name = original->name;
        // An effect prepared 0.3 seconds ago is shown for 2 seconds; one from 0.5 seconds ago goes
        // back unseen.
        if (Time::Now() - since > longestBlow) {
            PoolManager::Return(effect);
            continue;
        }
        effect->SetActive(true);
        DespawnAfter(effect, 2);
    }
    // The next blow must not ask for effects that have been taken out already.
    preparedMeleeHits[isKnife].clear();
}

void EffectController::PlayBlow(Vec3 position, Vec3 direction, bool isKnife) {
    const auto& original = isKnife ? meleeKnifeHitPlayer : meleeHammerHitPlayer;
    // Shown at once in a single call, without touching the prepared hits.
    DespawnAfter(SpawnHit(original, position, direction, nullptr), 2);
}

void EffectController::PlayHammerSlash1(const Ref<Object>& parent, Vec3 position) {
    // The parent is required here, though SpawnFx can do without one, because the slash takes its
    // facing from it.
    Play(hammerSlashFx1, position, parent->Forward(), parent, 1);
}

void EffectController::PlayHammerSlash2(const Ref<Object>& parent, Vec3 position) {
    Play(hammerSlashFx2, position, parent->Forward(), parent, 1);
}

// ---- Skills and items

void EffectController::PlayHealByMachineHeal(Vec3 position, const Ref<Object>& parent) {
    Play(healByMachineHealFx, position, forward, parent, 2.5f);
}

void EffectController::PlayHealByGuardian(Vec3 position, const Ref<Object>& parent) {
    Play(healByGuardianFx, position, forward, parent, 2.5f);
}

void EffectController::PlayHealByItem(Vec3 position, float seconds, const Ref<Object>& parent) {
    // The caller sets the time here, while the heals by machine and guardian last a fixed 2.5
    // seconds.
    Play(healByItemFx, position, forward, parent, seconds);
}

void EffectController::PlayGuardianPushBack(Vec3 position, const Ref<Object>& parent) {
    Play(guardianPushBackFx, position, forward, parent, 2.5f);
}

void EffectController::PlayLatentFx(Vec3 position, bool starts) {
    // Has no parent, so it stays where the skill began or ended while the player moves on.
    Play(starts ? latentStartFx : latentEndFx, position, forward, nullptr, 2);
}

void EffectController::PlayFireFinish(Vec3 position) { Play(fireFinishFx, position, forward, nullptr, 3); }

// ---- Water

void EffectController::PlayFinishTransferInWater(Vec3 position) {
    // Like the three effects below, this one has no parent: it stays at the spot for its 3 seconds
    // and does not follow the player.
    Play(finishTransferInWater, position, forward, nullptr, 3);
}
void EffectController::PlayJumpInWater(Vec3 position) { Play(jumpInWater, position, forward, nullptr, 3); }
void EffectController::PlayJumpUpWater(Vec3 position) { Play(jumpUpWater, position, forward, nullptr, 3); }
void EffectController::PlayDieInWater(Vec3 position) { Play(dieInWater, position, forward, nullptr, 3); }
