// Health, shield, buffs and death: the same for people here and elsewhere and for bots. The server decides.

#include "engine/time/delayed_call.h"
#include "game/common/common_utils.h"
#include "game/data/remote_config_manager.h"
#include "game/match/player_in_gameplay.h"
#include "game/match/tell.h"
#include "game/player/player_avatar_controller.h"
#include "game/player/player_effects.h"
#include "game/player/ragdoll_controller.h"
#include "game/weapons/character_weapon_in_gameplay.h"
#include "game/weapons/effect_controller.h"

// ---- Just after it came into the match

void IPlayerInGameplay::StartSpawnProtection() {
    EndSpawnProtection();
    IsImmortal = true;
    ShowProtection(1);
    const float seconds = static_cast<float>(RemoteConfigManager::Config->IT) / 1000;
    CallAfter(seconds, {Ref(this), &IPlayerInGameplay::EndSpawnProtection});
}

// The glow is drawn over the body as one more material.
void IPlayerInGameplay::ShowProtection(float opacity) {
    if (!IsImmortal) return;
    if (!protection) protection = Share(*Material::Load("materials/protection.material"));
    protection->Set("_Alpha", opacity);
    for (const auto& renderer : renderers) {
        if (!renderer) continue;
        auto materials = renderer->Materials();
        if (std::ranges::find(materials, protection) != materials.end()) continue;
        materials.push_back(protection);
        renderer->SetMaterials(std::move(materials));
    }
}

void IPlayerInGameplay::EndSpawnProtection() {
    if (!std::exchange(IsImmortal, false)) return;
    CancelCalls({Ref(this), &IPlayerInGameplay::EndSpawnProtection});
    for (const auto& renderer : renderers) {
        if (!renderer) continue;
        auto materials = renderer->Materials();
        std::erase(materials, protection);
        renderer->SetMaterials(std::move(materials));
    }
}

// ---- Hits

bool IPlayerInGameplay::TakeHit(const Respond37& hit, const Ref<IPlayerInGameplay>& attacker,
                                bool fromEnemy) {
    if (LifeState != PlayerLifeState::Alive) return false;
    if (Hp != static_cast<float>(hit.HP)) {
        if (hit.HP < MaxHp) EndSpawnProtection();
        SetHp(static_cast<float>(hit.HP));
        if (MaxShieldHp > 0) {
            ShieldHp = 0;
            LoseShield();
        }
    } else if (fromEnemy) {
        ShieldHp -= static_cast<float>(hit.D);
        if (ShieldHp <= 0) LoseShield();
    }
    if (Hp > 0) return false;
    LifeState = PlayerLifeState::Die_By_Shoot;
    static constexpr PositionParseSite sites[] = {
        PositionParseSite::RemotePlayerControllerTakeDamageFromBullet,
        PositionParseSite::LocalPlayerControllerTakeDamageFromBullet,
        PositionParseSite::BotControllerTakeDamageFromBullet};  // by PlayerKind
    Die(WeaponBehind(hit, attacker),
        hit.SP.empty() ? CenterPosition() : CommonUtils::ParseStringToVector3(hit.SP, sites[PlayerKind()]));
    return true;
}

bool IPlayerInGameplay::TakeFallDamage(int hp) {
    if (LifeState != PlayerLifeState::Alive && LifeState != PlayerLifeState::Wait_To_Die) return false;
    SetHp(static_cast<float>(hp));
    ShowHp();
    if (Hp > 0) return false;
    LifeState = PlayerLifeState::Die_By_Falling;
    Die(nullptr, {});
    return true;
}

void IPlayerInGameplay::SetHp(float hp) {
    MaxHp = std::max(MaxHp, static_cast<int>(hp));
    Hp = std::max(hp, 0.f);
    if (!IsHalfDead()) PlayerEffects::Show(playerEffects->tenacityFx, false);
}

void IPlayerInGameplay::LoseShield() {
    MaxShieldHp = -1;
    PlayerEffects::Show(playerEffects->gunnerShieldFx, false);
    EndBuff(BuffType::Buff_Shield);
}

Ref<CharacterWeaponInGameplay> IPlayerInGameplay::WeaponBehind(const Respond37& hit,
                                                               const Ref<IPlayerInGameplay>& attacker) {
    if (!attacker) return nullptr;
    for (const auto& weapon : attacker->Weapons) {
        if (weapon->Item && weapon->Item->SIID == hit.SI) return weapon;
    }
    return nullptr;
}

bool IPlayerInGameplay::FallByBlast(const PlayerAvatarController& avatar,
                                    const Ref<CharacterWeaponInGameplay>& killerWeapon, Vec3 from) const {
    static constexpr SubItemType explosives[] = {SubItemType::Grenade, SubItemType::Rpg, SubItemType::Bow,
                                                 SubItemType::Grenade_Launcher};
    if (!killerWeapon || std::ranges::find(explosives, killerWeapon->subItemType) == std::end(explosives))
        return false;
    const float radius = killerWeapon->Item->DR;
    const float force = std::max(radius - Length(CenterPosition() - from), 0.f);
    avatar.Ragdoll()->SetRagdoll(true);
    avatar.Ragdoll()->AddExplosionForce(force, from, radius, 0.5f);
    return true;
}

// ---- Heals

void IPlayerInGameplay::Heal(int sourceKey, int itemId, float hp, bool flag) {
    if (LifeState != PlayerLifeState::Alive) return;
    ShowItemHeal(sourceKey, flag);
    SetHp(hp);
    ShowHp();
    constexpr int antidote = 93;
    if (itemId != antidote) return;
    Cure(BuffType::Debuff_Poison, playerEffects->poisonFx);
    Cure(BuffType::Debuff_Weaken_Point, playerEffects->weakenFx);
}

void IPlayerInGameplay::Cure(BuffType debuff, const Ref<Object>& effect) {
    PlayerEffects::Show(effect, false);
    EndBuff(debuff);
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
    SetHp(static_cast<float>(std::min(hp, MaxHp)));
    ShowHp();
}

void IPlayerInGameplay::ShowItemHeal(int sourceKey, bool isFirst) const {
    const auto source = static_cast<SubItemType>(sourceKey);
    if (source == SubItemType::Region_Item) return;
    Tell(&EffectController::PlayHealByItem, RootTransform()->Position(), 5.f,
         Ref<Object>(playerEffects->object));
    if (source == SubItemType::First_Aid_Kit) {
        PlaySound(isFirst ? SoundId::use_item_first_aid_kit : SoundId::use_item_first_aid_kit_again);
    } else if (source == SubItemType::Medicine) {
        PlaySound(SoundId::use_item_medicine);
    } else if (source == SubItemType::Food) {
        PlaySound(SoundId::use_item_food);
    }
}

// ---- Buffs

bool IPlayerInGameplay::HasBuff(BuffType type) const {
    const auto found = buffRoutines.find(type);
    return found != buffRoutines.end() && found->second.IsRunning();
}

void IPlayerInGameplay::EndBuff(BuffType type) {
    if (const auto found = buffRoutines.find(type); found != buffRoutines.end()) found->second.Stop();
}
