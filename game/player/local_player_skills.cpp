#include "engine/time/time.h"
#include "game/common/common_utils.h"
#include "game/core/game_event_hub.h"
#include "game/data/game_data.h"
#include "game/data/remote_config_manager.h"
#include "game/hud/gameplay_ui.h"
#include "game/match/gameplay_controller.h"
#include "game/match/tell.h"
#include "game/net/network_manager.h"
#include "game/player/local_player_controller.h"
#include "game/player/player_buffs.h"
#include "game/weapons/effect_controller.h"
#include "game/weapons/snare.h"
#include "game/weapons/weapon_knife.h"
#include "game/weapons/wing.h"
#include "rules/skills.h"

namespace {

std::string PartsOf(const SkillPlacement& placement) {
    std::string parts;
    for (const Vec3 v : placement) parts += "&" + CommonUtils::ParseVector3ToString(v);
    return parts;
}

}  // namespace

// ---- Rain of arrows

void LocalPlayerController::UseSkill(const Shared<Data5>& rainOfArrows) {
    const auto& levels = GameData::SkillData.at(rainOfArrows->SID)->LevelInfo;
    const auto& stats = levels.at(rainOfArrows->LV).Stats;
    const auto arrows = stats.find(SkillStatKey::Energy);
    RainOfArrowsRoutine(arrows == stats.end() ? 0 : static_cast<int>(arrows->second));
}

// Only the last arrow comes from the magazine.
Routine LocalPlayerController::RainOfArrowsRoutine(int arrows) {
    IsDashing = true;
    co_await Until([this] { return LifeState != PlayerLifeState::Alive || !CurrentWeapon->IsReloading; });
    for (; arrows > 0 && LifeState == PlayerLifeState::Alive; --arrows) {
        const bool isFree = arrows > 1;
        co_await Until([this, isFree] { return LifeState != PlayerLifeState::Alive || Shoot(isFree); });
        if (LifeState != PlayerLifeState::Alive) break;
        PlayShot();
        if (isFree) co_await Seconds(0.15);
    }
    IsDashing = false;
    if (LifeState != PlayerLifeState::Alive) co_return;
    if (const auto indicator = GetIndicator(BowIndicator)) indicator->SetActive(false);
    StopShooting();
}

// ---- Latent: nearly invisible

void LocalPlayerController::SetLatent(bool enable, bool playEffect) {
    ShowLatent(enable, enable ? opacityLocalPlayer : 1, playEffect);
    if (!enable) {
        playerEffects->object->SetActive(true);
        buffs->End(BuffType::Buff_Latent);
        GameEventHub::Trigger(GameEvent::Local_Player_Use_Skill_Latent_Done);
    }
    if (IsLatent == enable) return;
    if (enable) {
        ApplyBuff(BuffType::Buff_Latent, SkillStat(SkillType::Latent, SkillStatKey::Duration));
        reporter->RecordAction(SyncSpecialKey::Position_Assassin_Enable_Skill_Latent, Urgency::SentNow,
                               "&" + CommonUtils::FormatFloat(LatentRange));
    } else {
        reporter->RecordAction(SyncSpecialKey::Position_Assassin_Disable_Skill_Latent, Urgency::SentNow);
    }
    IsLatent = enable;
}

// ---- What is thrown

void LocalPlayerController::UseShockWaveSkill() {
    reporter->RecordAction(SyncSpecialKey::Position_Guardian_Use_Skill_PushBack);
    Tell(&EffectController::PlayGuardianPushBack, playerEffects->object->Position(),
         Ref<Object>(playerEffects->object));
    PlaySound(SoundId::use_skill_shock_wave);
}

Task<> LocalPlayerController::UseMachineHealSkill(int level) {
    const auto throwing = GameplayController::Instance->ThrowMachineHealAsync(this, level, ++machineCounter);
    const auto placement = co_await throwing;
    reporter->RecordAction(SyncSpecialKey::Position_Guardian_Use_Skill_MachineHeal, Urgency::Kept,
                           PartsOf(placement));
    PlaySound(SoundId::use_skill_machine_heal);
}

Task<> LocalPlayerController::UseSnareSkill() {
    if (IsLatent) SetLatent(false, true);
    const auto last = GameplayController::Snares.find(Nickname);  // a player has only one
    if (last != GameplayController::Snares.end() && last->second) last->second->Deactivate();
    PlaySound(SoundId::use_skill_snare);
    const auto throwing = GameplayController::Instance->ThrowSnareAsync(this, ++snareCounter);
    const auto placement = co_await throwing;
    reporter->RecordAction(SyncSpecialKey::Position_Assassin_Use_Skill_Snare, Urgency::Kept,
                           PartsOf(placement));
}

// ---- Dashes: the body is led straight on; how fast is up to them.

void LocalPlayerController::UseKnifeSkill() {
    if (const auto knife = CurrentWeapon.As<WeaponKnife>()) knife->PlaySlash();
    SpurtRoutine();
}

void LocalPlayerController::UseTransferSkill() { TransferRoutine(); }

void LocalPlayerController::BeginDash(SkillType skill, SoundId sound) {
    flight->FoldWing();
    PlaySound(sound);
    IsDashing = true;
    animationController->PlaySkill(skill);
}

void LocalPlayerController::EndDash(SyncSpecialKey key) {
    animationController->PlaySkill(SkillType::None);
    reporter->specialKey = SyncSpecialKey::None;
    reporter->RecordAction(key, Urgency::SentNow);
    SetVelocity({0, Velocity().y, 0});
    dashSpeed = -1;
    IsSpurting = IsTransferLocked = IsTransferring = IsDashing = false;
}

Routine LocalPlayerController::SpurtRoutine() {
    if (IsLatent) SetLatent(false, true);
    BeginDash(SkillType::Spurt, SoundId::use_skill_spurt);
    IsSpurting = true;
    reporter->specialKey = SyncSpecialKey::Position_Assassin_Spurt_Start;
    reporter->RecordMoveSample(Urgency::SentNow);
    playerEffects->StartSpurt(CurrentWeapon->weaponStyle);
    dashSpeed = 0;
    co_await Seconds(0.5);

    dashSpeed = 3 * spinSpeed;
    reporter->specialKey = SyncSpecialKey::Position_Assassin_Spurting;
    ReleaseIndicators();
    std::vector<Ref<IPlayerInGameplay>> ignorePlayers;
    for (float left = 0.5f; left > 0; left -= Time::Delta()) {
        if (CurrentWeapon->subItemType == SubItemType::Knife) CurrentWeapon->DashAttack(ignorePlayers);
        co_await NextFrame();
    }

    EndDash(SyncSpecialKey::Position_Assassin_Spurt_End);
    ResetIndicators();
    SpurtSpeedBoostRoutine();
}

Routine LocalPlayerController::SpurtSpeedBoostRoutine() {
    const float seconds = SkillStat(SkillType::Spurt, SkillStatKey::Duration);
    Tell(&GameplayUi::ShowBuffIcon, BuffType::Buff_Spurt, seconds, true, false);
    for (float since = 0; since < seconds; since += Time::Delta()) {
        walkSpeed = PlayerData->RS * (1.2f - 0.2f * since / seconds);
        co_await NextFrame();
    }
    walkSpeed = PlayerData->RS;
    playerEffects->EndSpurt();
}

Routine LocalPlayerController::TransferRoutine() {
    const auto& config = RemoteConfigManager::Config;
    const double start = Time::Now();
    BeginDash(SkillType::Transfer, SoundId::use_skill_transfer);
    IsTransferring = IsTransferLocked = true;
    reporter->RecordAction(SyncSpecialKey::Position_Gunner_Transfer_Start, Urgency::SentNow);
    reporter->specialKey = SyncSpecialKey::Position_Gunner_Transferring;
    std::vector<Ref<IPlayerInGameplay>> ignorePlayers;

    if (config->EFBCG) {  // one blow at a fixed time, while it walks on
        co_await Seconds(0.73333335);
        HitEnemiesInDashRange(config->STR, ignorePlayers);
        co_await Seconds(0.26666665);
        EndDash(SyncSpecialKey::Position_Gunner_Transfer_End);
        co_return;
    }
    dashSpeed = 0;
    co_await Seconds(0.25);

    constexpr float dashSeconds = 0.27f;
    dashSpeed = config->GTS / dashSeconds;
    ReleaseIndicators();
    for (float left = dashSeconds; left > 0; left -= Time::Delta()) {
        HitEnemiesInDashRange(dashReach, ignorePlayers);
        co_await NextFrame();
    }
    dashSpeed = 0;
    const double whole = SkillStat(SkillType::Transfer, SkillStatKey::Duration);
    co_await Seconds(whole - (Time::Now() - start));
    ResetIndicators();
    EndDash(SyncSpecialKey::Position_Gunner_Transfer_End);
}

// Asks the server to hit those near it, each once.
void LocalPlayerController::HitEnemiesInDashRange(float radius,
                                                  std::vector<Ref<IPlayerInGameplay>>& ignorePlayers) {
    const Vec3 center = CenterPosition();
    for (const auto& [name, player] : GameplayController::Players) {
        if (!player || player->TeamId == TeamId || player->LifeState != PlayerLifeState::Alive) continue;
        if (std::ranges::find(ignorePlayers, player) != ignorePlayers.end()) continue;
        if (Length(player->CenterPosition() - center) > radius) continue;
        ignorePlayers.push_back(player);
        const Request32 hit{.W = noWeapon,
                            .I = -1,
                            .PA = player->Nickname,
                            .SP = CommonUtils::ParseVector3ToString(center),
                            .B = BodyPart::None,
                            .D = radius,
                            .F = HitKind::ByDash};
        NetworkManager::Instance->SendDataToServer(NetworkKey::HitPlayer, hit, nullptr, 5, 1);
    }
}
