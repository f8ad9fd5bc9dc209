// Health, shield, buffs and death: the same for people here and elsewhere and for bots. The server decides.

#include "engine/data/random.h"
#include "engine/time/delayed_call.h"
#include "game/common/common_utils.h"
#include "game/data/match_records.h"
#include "game/data/match_result_records.h"
#include "game/data/remote_config_manager.h"
#include "game/data/weapon_kinds.h"
#include "game/match/gameplay.h"
#include "game/match/player_in_gameplay.h"
#include "game/match/tell.h"
#include "game/net/network_manager.h"
#include "game/player/local_player_controller.h"
#include "game/player/player_body.h"
#include "game/player/player_buffs.h"
#include "game/weapons/character_weapon_in_gameplay.h"
#include "game/weapons/effect_controller.h"
#include "game/weapons/wing.h"
#include "rules/skills.h"

// ---- A life begins

void IPlayerInGameplay::BeginLife() {
    // Undoes what ShowDeath left: the limp body, the hidden hands and the effects object that was
    // switched off. MaxHp has to be set before, as health starts from it.
    LifeState = PlayerLifeState::Alive;
    Hp = static_cast<float>(MaxHp);
    ShieldHp = 0;
    MaxShieldHp = -1;
    IsTransferring = false;
    shotCounter = 0;
    playerAvatar->Ragdoll()->SetRagdoll(false);
    ShowHands(true);
    SetFlyState(FlyState::Idle);
    if (HasWing) wing->PlayIdle();
    animationController->ClearDeath();
    animationController->SetFalling(false);
    SetSolid(true);
    playerEffects->HideAll();
    playerEffects->object->SetActive(true);
    StartSpawnProtection();
}

void IPlayerInGameplay::StartSpawnProtection() {
    // Ends a protection that still runs, together with its planned call, which would otherwise cut
    // the new one short.
    EndSpawnProtection();
    // Has to come before ShowProtection, which does nothing for a player who is not immortal.
    IsImmortal = true;
    ShowProtection(1);
    // Divided as a float, so that 2500 gives 2.5 seconds and not 2.
    const float seconds = static_cast<float>(RemoteConfigManager::Config->IT) / 1000;
    CallAfter(seconds, {Ref(this), &IPlayerInGameplay::EndSpawnProtection});
}

// The glow is drawn over the body as one more material.
void IPlayerInGameplay::ShowProtection(float opacity) {
    if (!IsImmortal) return;
    // Made at the first need and kept: the search below and HideProtection find the glow by this
    // same material.
    if (!protection) protection = Share(*Material::Load("materials/protection.material"));
    protection->Set("_Alpha", opacity);
    for (const auto& renderer : renderers) {
        if (!renderer) continue;
        auto materials = renderer->Materials();
        // A renderer that has the glow already takes just the new alpha; a second copy would be
        // drawn on top of the first.
        if (std::ranges::find(materials, protection) != materials.end()) continue;
        materials.push_back(protection);
        renderer->SetMaterials(std::move(materials));
    }
}

void IPlayerInGameplay::EndSpawnProtection() {
    // The timer, a hit, death and the result all end up here. The flag lets the first of them
    // through, and the others change nothing.
    if (!std::exchange(IsImmortal, false)) return;
    CancelCalls({Ref(this), &IPlayerInGameplay::EndSpawnProtection});
    HideProtection();
}

// Leaves IsImmortal as it is, so that SetOpacity can take the glow off for a moment and put it
// back.
void IPlayerInGameplay::HideProtection() {
    for (const auto& renderer : renderers) {
        if (!renderer) continue;
        auto materials = renderer->Materials();
        std::erase(materials, protection);
        renderer->SetMaterials(std::move(materials));
    }
}

// ---- Hits

bool IPlayerInGameplay::TakeHit(const PlayerHitNews& hit, const Ref<IPlayerInGameplay>& attacker,
                                bool fromEnemy) {
    // The news bring the health that remains, not the loss. If it differs from Hp, the blow went
    // through to the body; if it is the same, the shield took it.
    if (!CanDie()) return false;
    if (Hp != static_cast<float>(hit.HP)) {
        if (hit.HP < MaxHp) EndSpawnProtection();
        SetHp(static_cast<float>(hit.HP));
        // Health has changed, so nothing can be left of a shield that was up.
        if (MaxShieldHp > 0) {
            ShieldHp = 0;
            LoseShield();
        }
    } else if (fromEnemy) {
        // With 20 points of shield, a blow of 15 leaves 5; the next one brings it to -10 and the
        // shield is lost.
        ShieldHp -= static_cast<float>(hit.D);
        if (ShieldHp <= 0) LoseShield();
    }
    if (Hp > 0) return false;
    LifeState = PlayerLifeState::Die_By_Shoot;
    // The order has to follow the Kind constants: remote 0, local 1, bot 2. A new kind needs its
    // own entry, or the index runs past the end.
    static constexpr PositionParseSite sites[] = {
        PositionParseSite::RemotePlayerControllerTakeDamageFromBullet,
        PositionParseSite::LocalPlayerControllerTakeDamageFromBullet,
        PositionParseSite::BotControllerTakeDamageFromBullet};  // by PlayerKind
    // LifeState is set by now, since ShowDeath picks the animation by it. Without a reported
    // position the blow counts as coming from the middle of the body.
    Die(WeaponBehind(hit, attacker),
        hit.SP.empty() ? CenterPosition() : CommonUtils::ParseStringToVector3(hit.SP, sites[PlayerKind()]));
    return true;
}

// Takes the health that is left, not the damage. CompleteReconnect's CatchUp passes -1 to kill:
// SetHp makes it 0. With no weapon given, FallByBlast declines and the death is an animated one.
bool IPlayerInGameplay::TakeFallDamage(int hp) {
    if (!CanDie()) return false;
    SetHp(static_cast<float>(hp));
    ShowHp();
    if (Hp > 0) return false;
    LifeState = PlayerLifeState::Die_By_Falling;
    Die(nullptr, {});
    return true;
}

void IPlayerInGameplay::SetHp(float hp) {
    // Health above the maximum raises the maximum: 120 with a MaxHp of 100 makes both 120.
    // Negative health becomes 0.
    MaxHp = std::max(MaxHp, static_cast<int>(hp));
    Hp = std::max(hp, 0.f);
    // Exactly half is not half dead: at 50 of 100 the effect goes out.
    if (!IsHalfDead()) PlayerEffects::Show(playerEffects->tenacityFx, false);
}

void IPlayerInGameplay::LoseShield() {
    MaxShieldHp = -1;
    buffs->End(BuffType::Buff_Shield);
}

// ---- Death

void IPlayerInGameplay::EndLife() {
    // Drops what was planned for this player, so it has to run before ShowDeath, which plans the
    // hiding of the body.
    CancelCalls(Ref(this).As<Component>());
    buffs->EndAll();
    EndSpawnProtection();
    SetSolid(false);
    IsTransferring = false;
}

bool IPlayerInGameplay::ShowDeath(const Ref<CharacterWeaponInGameplay>& killerWeapon, Vec3 hitPosition) {
    ShowHands(false);
    playerEffects->object->SetActive(false);
    StopFlight();
    if (!IsLocal()) {  // whose countdown brings its own
        static const SoundData death{.maxDistanceCanHear = 30, .audioClipDefault = "sounds/death.ogg"};
        PlayClip(death, death.audioClipDefault, death.volumeDefault);
    }
    // A body thrown by a blast stays where it lies: the call that hides it is planned below, for
    // animated deaths alone.
    if (FallByBlast(killerWeapon, hitPosition)) return false;

    CallAfter(2, {Ref(this), &IPlayerInGameplay::HideDeadBody});
    const bool isShot = LifeState == PlayerLifeState::Die_By_Shoot;
    animationController->PlayDeath(isShot ? 0 : -1, static_cast<float>(Random::Between(1, 14)));
    if (CurrentEnvironment == EnvironmentType::Water) {
        // The splash belongs on the surface, not at the sunken body: at (4, -2, 7) with the
        // surface at 0.5 it plays at (4, 0.5, 7).
        const Vec3 place = RootTransform()->Position();
        Tell(&EffectController::PlayDieInWater, Vec3{place.x, waterSurface.y, place.z});
    }
    return true;
}

void IPlayerInGameplay::HideDeadBody() {
    // The call comes two seconds after death. Whoever lives again by then must not vanish.
    if (LifeState != PlayerLifeState::Alive) RootTransform()->SetActive(false);
}

void IPlayerInGameplay::PoseForResult() {
    EndSpawnProtection();
    buffs->EndAll();
    playerEffects->HideAll();
    StopFlight();
    ShowHands(false);
    // The result may not have arrived yet; then an empty one is used for the pose.
    const auto result = NetworkManager::Instance->MatchResultRespondData;
    animationController->PlayGameOver(TeamId, result ? *result : MatchResultNews());
}

Ref<CharacterWeaponInGameplay> IPlayerInGameplay::WeaponBehind(const PlayerHitNews& hit,
                                                               const Ref<IPlayerInGameplay>& attacker) {
    if (!attacker) return nullptr;
    for (const auto& weapon : attacker->Weapons) {
        const auto& item = weapon->Item;
        // The news may name either number of the item. The first match in slot order wins; weapons
        // without an item are passed over, so FallByBlast may read the item unchecked.
        if (item && (item->SIID == hit.SI || item->ResourceAssetId == hit.SI)) return weapon;
    }
    return nullptr;
}

bool IPlayerInGameplay::FallByBlast(const Ref<CharacterWeaponInGameplay>& killerWeapon, Vec3 from) const {
    if (!killerWeapon || KindOf(killerWeapon->subItemType).attack != Attack::Blast) return false;
    const float radius = killerWeapon->Item->DR;
    // The push fades with distance: a radius of 5 and a distance of 3 give 2. Beyond the radius it
    // is 0, and the body just goes limp.
    const float force = std::max(radius - Length(CenterPosition() - from), 0.f);
    const auto& ragdoll = playerAvatar->Ragdoll();
    ragdoll->SetRagdoll(true);
    ragdoll->AddExplosionForce(force, from, radius, 0.5f);
    return true;
}

// ---- Heals

void IPlayerInGameplay::Heal(int sourceKey, int itemId, float hp, bool flag) {
    // The dead stay dead, even if a heal arrives late. The hp given is the new total, not an
    // amount to add.
    if (LifeState != PlayerLifeState::Alive) return;
    ShowItemHeal(sourceKey, flag);
    SetHp(hp);
    ShowHp();
    if (itemId != antidote) return;
    buffs->End(BuffType::Debuff_Poison);
    buffs->End(BuffType::Debuff_Weaken_Point);
}

void IPlayerInGameplay::HealByMachine(int hp) {
    if (LifeState != PlayerLifeState::Alive) return;
    Tell(&EffectController::PlayHealByMachineHeal, RootTransform()->Position(),
         Ref<Object>(playerEffects->object));
    SetHp(static_cast<float>(hp));
    ShowHp();
}

void IPlayerInGameplay::HealBySkill(int hp) {
    if (LifeState != PlayerLifeState::Alive) return;
    Tell(&EffectController::PlayHealByGuardian, RootTransform()->Position(),
         Ref<Object>(playerEffects->object));
    PlaySound(SoundId::use_skill_heal);
    // Capped here because SetHp would raise the maximum instead: 130 with a MaxHp of 100 stays
    // 100.
    SetHp(static_cast<float>(std::min(hp, MaxHp)));
    ShowHp();
}

/// Medicine and food heal once a second for a while, but are swallowed once.
void IPlayerInGameplay::ShowItemHeal(int sourceKey, bool isFirst) const {
    const auto source = static_cast<SubItemType>(sourceKey);
    if (source == SubItemType::Region_Item) return;
    Tell(&EffectController::PlayHealByItem, RootTransform()->Position(), isFirst ? 5.f : 1.5f,
         Ref<Object>(playerEffects->object));
    // A first aid kit sounds at every heal, with another sound for the repeats; medicine and food
    // sound at the first one.
    if (source == SubItemType::First_Aid_Kit) {
        PlaySound(isFirst ? SoundId::use_item_first_aid_kit : SoundId::use_item_first_aid_kit_again);
    } else if (source == SubItemType::Medicine && isFirst) {
        PlaySound(SoundId::use_item_medicine);
    } else if (source == SubItemType::Food && isFirst) {
        PlaySound(SoundId::use_item_food);
    }
}

// ---- Buffs

void IPlayerInGameplay::ApplyBuff(BuffType type, float value) {
    // What the value means depends on the type: points for a shield, the new health for tenacity,
    // and for gallop and latent it is handed on to the buffs.
    switch (type) {
        case BuffType::Debuff_Weaken_Point:
            return buffs->Begin(type, 3);
        case BuffType::Debuff_Poison:
            return buffs->Begin(type, 12);
        case BuffType::Buff_Gallop:
        case BuffType::Buff_Latent:
            return buffs->Begin(type, value);
        case BuffType::Buff_Shield:
            // Replaces what is left of an older shield instead of adding to it. Fractions are cut:
            // 40.7 gives 40.
            MaxShieldHp = static_cast<int>(value);
            ShieldHp = static_cast<float>(MaxShieldHp);
            return buffs->Begin(type, 10);
        case BuffType::Buff_Tenacity:
            SetHp(value);
            ShowHp();
            // Comes after SetHp, which may have put the effect out: with a MaxHp of 100, a value
            // of 30 shows it and 50 does not.
            return PlayerEffects::Show(playerEffects->tenacityFx, IsHalfDead());
        default:
            break;
    }
}

bool IPlayerInGameplay::HasBuff(BuffType type) const { return buffs->Has(type); }

void IPlayerInGameplay::ShowLatent(bool isLatent, float opacity, bool withEffect) {
    if (withEffect) {
        Tell(&EffectController::PlayLatentFx, CenterPosition(), isLatent);
        PlaySound(SoundId::use_skill_latent);
    }
    SetOpacity(opacity);
}

/// 0: in the line of sight, 1: beside it.
static float Clearance(Vec3 place, Vec3 eye, Vec3 shoulder) {
    constexpr float wide = 0.5f, narrow = 0.9f;  // metres
    const Vec3 way = shoulder - eye;
    // The nearest point on the line from eye to shoulder, 0 at the eye and 1 at the shoulder. The
    // lower bound avoids a division by zero when both coincide.
    const float along = std::clamp(Dot(place - eye, way) / std::max(Dot(way, way), 0.01f), 0.f, 1.f);
    // Up to 0.5 m from the line gives 0, from 0.9 m on 1, and 0.7 m gives 0.5.
    return std::clamp((Length(place - eye - way * along) - wide) / (narrow - wide), 0.f, 1.f);
}

void IPlayerInGameplay::ClearView(Vec3 eye, Vec3 shoulder) {
    // A latent player keeps the opacity that ShowLatent gave him; this would overwrite it.
    if (!body || IsLatent) return;
    const auto& hero = Gameplay::Current->LocalPlayer;
    const bool fights = Gameplay::Current->IsPlaying() && hero && hero->LifeState == PlayerLifeState::Alive;
    float opacity = 1;
    if (LifeState == PlayerLifeState::Alive && !IsImmortal) {
        const Vec3 place = CenterPosition();
        float least = 0.2f, share = Clearance(place, eye, shoulder);
        // A head beside the eye hides much of the fight, too, and that of a killer before a wall everything.
        const float near = fights ? 1.2f : 0.6f;
        // In a fight, a fire point 1.2 m from the eye or nearer gives 0, at 1.8 m at most 0.5, and
        // from 2.4 m on it sets no limit.
        share = std::clamp(Length(FirePoint->Position() - eye) / near - 1, 0.f, share);
        // One has to see whom one fights, above all before the hero. Only at the eye he would hide
        // everything.
        if (fights && TeamId != Gameplay::Current->LocalTeamId) {
            // An enemy 0.8 m from the eye keeps at least 0.4, from 1.2 m on 0.6.
            least = std::clamp(Length(place - eye) / 2, least, 0.6f);
            // Measured along the view beyond the shoulder: 0.25 m ahead gives at least 0.5, and
            // half a metre or more shows him fully.
            share = std::clamp(Dot(place - shoulder, Unit(shoulder - eye)) * 2, share, 1.f);
        }
        opacity = Mix(least, 1.f, share);
        // Before the hero of the last picture he would hang as a grid.
        if (Gameplay::Current->State == GameplayState::GameOver && share < 1) opacity = 0;
    }
    body->fade->SetOpacity(opacity);
    // The outline fades along, or it would still stand out around a body that is hardly seen.
    if (body->highlightEffect) body->highlightEffect->intensity = opacity;
}

void IPlayerInGameplay::SetOpacity(float opacity) {
    // The order matters: the glow comes off before the fade changes and goes back on last, with
    // the same opacity.
    if (IsImmortal) HideProtection();  // else the glow comes back with the looks that a hidden player had
    body->fade->SetOpacity(opacity);
    ShowProtection(opacity);
}
