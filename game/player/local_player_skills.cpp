/*
 * Runs the hero's class skills, the longer ones as routines that wait across frames, and gives the
 * movement code their speed, haste and opacity. ReadSkills has to fill skillLevels first, because
 * SkillStat answers 0 for a skill it does not find there. A dash goes from BeginDash through its
 * routine, which sets dashSpeed and dashLeft, to EndDash; meanwhile the hero's WantedSpeed asks
 * DashSpeed how fast to go. Stop breaks off the routines and puts the shared flags and speeds
 * back. What the hero does is recorded through the reporter, while hits of a transfer go straight
 * to the server.
 */
#include "game/player/local_player_skills.h"

#include "engine/data/lookup.h"
#include "engine/time/time.h"
#include "game/common/common_utils.h"
#include "game/core/game_event_hub.h"
#include "game/data/game_data.h"
#include "game/data/match_records.h"
#include "game/data/remote_config_manager.h"
#include "game/hud/gameplay_ui.h"
#include "game/match/gameplay.h"
#include "game/match/skill_objects.h"
#include "game/match/tell.h"
#include "game/net/network_manager.h"
#include "game/player/aim_indicators.h"
#include "game/player/local_player_controller.h"
#include "game/player/move_reporter.h"
#include "game/player/player_buffs.h"
#include "game/weapons/effect_controller.h"
#include "game/weapons/snare.h"
#include "game/weapons/weapon_knife.h"
#include "rules/skills.h"

COMPONENT(LocalPlayerSkills, opacityLocalPlayer)

namespace {

// Each vector brings its own leading &, so the result can follow an action key directly, and an
// empty placement adds nothing.
std::string PartsOf(const SkillPlacement& placement) {
    std::string parts;
    for (const Vec3 v : placement) parts += "&" + CommonUtils::ParseVector3ToString(v);
    return parts;
}

}  // namespace

// The other methods use these without a check, so the components must sit on the hero's object,
// and the indicators below it.
void LocalPlayerSkills::OnCreated() {
    hero = object->Get<LocalPlayerController>();
    reporter = object->Get<MoveReporter>();
    flight = object->Get<LocalPlayerFlight>();
    weapons = object->Get<LocalPlayerWeapons>();
    indicators = object->GetBelow<AimIndicators>();
}

// LV counts from 0: with three levels, 0 to 2 are taken and 3 is passed over, as is a skill that
// SkillData does not know. Clearing first keeps a second call from leaving old skills behind.
void LocalPlayerSkills::ReadSkills() {
    skillLevels.clear();
    for (const auto& skill : hero->PlayerData->SE) {
        const auto known = GameData::SkillData.find(skill->SID);
        if (known == GameData::SkillData.end()) continue;
        const auto& levels = known->second->LevelInfo;
        if (skill->LV >= 0 && skill->LV < std::ssize(levels)) {
            skillLevels[static_cast<SkillType>(skill->SID)] = levels[skill->LV];
        }
    }
    hero->LatentRange = SkillStat(SkillType::Latent, SkillStatKey::Radius);
}

float LocalPlayerSkills::SkillStat(SkillType skill, SkillStatKey stat) const {
    const auto level = skillLevels.find(skill);
    if (level == skillLevels.end()) return 0;
    return Lookup(level->second.Stats, stat);
}

void LocalPlayerSkills::Stop() {
    // The routines go first, or one could wake later and set dashSpeed again. The -1 matters as
    // well: WantedSpeed takes 0 for a dash that stands still, and the hero could not run.
    StopRoutines(this);
    dashSpeed = -1;
    haste = 1;
    hero->IsSpurting = hero->IsTransferLocked = hero->IsTransferring = hero->IsDashing = false;
}

// ---- Rain of arrows

void LocalPlayerSkills::UseSkill(const Shared<SkillRecord>& rainOfArrows) {
    // Unlike ReadSkills, this does not pass over an unknown skill or level: at() throws.
    const auto& levels = GameData::SkillData.at(rainOfArrows->SID)->LevelInfo;
    const auto& stats = levels.at(rainOfArrows->LV).Stats;
    RainOfArrowsRoutine(static_cast<int>(Lookup(stats, SkillStatKey::Energy)));
}

// Only the last arrow comes from the magazine. A lost connection may have left that empty.
Routine LocalPlayerSkills::RainOfArrowsRoutine(int arrows) {
    // Although nobody dashes here, the flag makes CanFire refuse, so held fire cannot mix its own
    // shots with the rain.
    hero->IsDashing = true;
    co_await Until(
        [this] { return hero->LifeState != PlayerLifeState::Alive || !hero->CurrentWeapon->IsReloading; });
    for (; arrows > 0 && hero->LifeState == PlayerLifeState::Alive; --arrows) {
        // Of 3 arrows, those counted 3 and 2 are free and the one counted 1 is paid for.
        const bool isFree = arrows > 1;
        // The condition itself shoots: it is tried again until Shoot returns true, so a bow that
        // is not ready only delays the arrow. The last arrow also gives up when the magazine is
        // empty and no reload is running, or this would wait for ever.
        co_await Until([this, isFree] {
            const auto& bow = *hero->CurrentWeapon;
            return hero->LifeState != PlayerLifeState::Alive || weapons->Shoot(isFree) ||
                   (!isFree && bow.Ammo < 1 && !bow.IsReloading);
        });
        if (hero->LifeState != PlayerLifeState::Alive) break;
        hero->PlayShot();
        if (isFree) co_await Seconds(0.15);
    }
    hero->IsDashing = false;
    if (hero->LifeState == PlayerLifeState::Alive) weapons->EndFire();
}

// ---- Latent: nearly invisible

void LocalPlayerSkills::SetLatent(bool enable, bool playEffect) {
    hero->ShowLatent(enable, enable ? opacityLocalPlayer : 1, playEffect);
    if (!enable) {
        hero->playerEffects->object->SetActive(true);
        hero->buffs->End(BuffType::Buff_Latent);
        GameEventHub::Trigger(GameEvent::Local_Player_Use_Skill_Latent_Done);
    }
    // A repeated call refreshes the look above, but must not restart the buff or report the change
    // twice. IsLatent is therefore written only at the end.
    if (hero->IsLatent == enable) return;
    if (enable) {
        hero->ApplyBuff(BuffType::Buff_Latent, SkillStat(SkillType::Latent, SkillStatKey::Duration));
        reporter->RecordAction(SyncSpecialKey::Position_Assassin_Enable_Skill_Latent, Urgency::SentNow,
                               "&" + CommonUtils::FormatFloat(hero->LatentRange));
    } else {
        reporter->RecordAction(SyncSpecialKey::Position_Assassin_Disable_Skill_Latent, Urgency::SentNow);
    }
    hero->IsLatent = enable;
}

float LocalPlayerSkills::Opacity() const { return hero->IsLatent ? opacityLocalPlayer : 1; }

// ---- What is thrown

void LocalPlayerSkills::UseShockWaveSkill() {
    reporter->RecordAction(SyncSpecialKey::Position_Guardian_Use_Skill_PushBack);
    Tell(&EffectController::PlayGuardianPushBack, hero->playerEffects->object->Position(),
         Ref<Object>(hero->playerEffects->object));
    hero->PlaySound(SoundId::use_skill_shock_wave);
}

Task<> LocalPlayerSkills::UseMachineHealSkill(int level) {
    // Counters are raised before use, so the first machine is number 1. The action can be recorded
    // only after the wait, since its parts are the points of the placement.
    const auto throwing = SkillObjects::Instance->ThrowMachineHealAsync(hero, level, ++machineCounter);
    const auto placement = co_await throwing;
    reporter->RecordAction(SyncSpecialKey::Position_Guardian_Use_Skill_MachineHeal, Urgency::Kept,
                           PartsOf(placement));
    hero->PlaySound(SoundId::use_skill_machine_heal);
}

Task<> LocalPlayerSkills::UseSnareSkill() {
    if (hero->IsLatent) SetLatent(false, true);
    // The old snare goes before the new one is thrown.
    const auto last = Lookup(Gameplay::Current->Snares, hero->Nickname);  // a player has only one
    if (last) last->Deactivate();
    hero->PlaySound(SoundId::use_skill_snare);
    const auto throwing = SkillObjects::Instance->ThrowSnareAsync(hero, ++snareCounter);
    const auto placement = co_await throwing;
    reporter->RecordAction(SyncSpecialKey::Position_Assassin_Use_Skill_Snare, Urgency::Kept,
                           PartsOf(placement));
}

// ---- Dashes: the body is led straight on; how fast is up to them.

void LocalPlayerSkills::UseKnifeSkill() {
    // With another weapon in hand the slash is left out, but the dash still happens.
    if (const auto knife = hero->CurrentWeapon.As<WeaponKnife>()) knife->PlaySlash();
    SpurtRoutine();
}

void LocalPlayerSkills::UseTransferSkill() { TransferRoutine(); }

void LocalPlayerSkills::BeginDash(SkillType skill, SoundId sound) {
    flight->FoldWing();
    hero->PlaySound(sound);
    // While this is set, CanFire and CanReload refuse, and a remembered tap is kept alive until
    // the dash is over.
    hero->IsDashing = true;
    hero->animationController->PlaySkill(skill);
}

void LocalPlayerSkills::EndDash(SyncSpecialKey key) {
    hero->animationController->PlaySkill(SkillType::None);
    reporter->specialKey = SyncSpecialKey::None;
    reporter->RecordAction(key, Urgency::SentNow);
    // Takes away the speed of the dash but lets a fall go on. Who was thrown in the middle of it
    // keeps the speed of the throw.
    if (!hero->IsThrown()) hero->SetVelocity({0, hero->Velocity().y, 0});
    hero->direction = {};
    dashSpeed = -1;
    hero->IsSpurting = hero->IsTransferLocked = hero->IsTransferring = hero->IsDashing = false;
}

// A frame that lasts longer than the dash does not lead farther.
float LocalPlayerSkills::DashSpeed() const {
    // With 0.01 s left in a frame of 0.02 s it goes at half speed, which covers just the distance
    // still due. The values 0 and -1 pass through unchanged, as they are states rather than
    // speeds.
    return dashSpeed > 0 ? dashSpeed * std::min(dashLeft / Time::Delta(), 1.f) : dashSpeed;
}

Routine LocalPlayerSkills::SpurtRoutine() {
    if (hero->IsLatent) SetLatent(false, true);
    BeginDash(SkillType::Spurt, SoundId::use_skill_spurt);
    hero->IsSpurting = true;
    reporter->RecordAction(SyncSpecialKey::Position_Assassin_Spurt_Start, Urgency::SentNow);
    reporter->specialKey = SyncSpecialKey::Position_Assassin_Spurting;
    hero->playerEffects->StartSpurt(hero->CurrentWeapon->weaponStyle);
    // Holds him in place for the wind-up; -1 would let him run through it.
    dashSpeed = 0;
    co_await Seconds(0.5);

    dashSpeed = 3 * hero->PlayerData->RO;
    indicators->Release();
    std::vector<Ref<IPlayerInGameplay>> ignorePlayers;
    // Half a second at three times RO: with RO at 8 that is 24 per second, or 12 in all, before
    // SpeedScale.
    for (dashLeft = 0.5f; dashLeft > 0; dashLeft -= Time::Delta()) {
        if (hero->CurrentWeapon->subItemType == WeaponOf(SkillType::Spurt))
            hero->CurrentWeapon->DashAttack(ignorePlayers);
        co_await NextFrame();
    }

    EndDash(SyncSpecialKey::Position_Assassin_Spurt_End);
    indicators->Reset();
    // Comes after EndDash because haste acts through RunSpeed, which WantedSpeed uses only once
    // dashSpeed is below 0.
    SpurtSpeedBoostRoutine();
}

Routine LocalPlayerSkills::SpurtSpeedBoostRoutine() {
    const float seconds = SkillStat(SkillType::Spurt, SkillStatKey::Duration);
    Tell(&GameplayUi::ShowBuffIcon, BuffType::Buff_Spurt, seconds, true, false);
    for (float since = 0; since < seconds; since += Time::Delta()) {
        // Falls evenly from 1.2 to 1: halfway through 4 seconds it is 1.1. If the duration is 0,
        // the loop is not entered and nothing is divided by it.
        haste = 1.2f - 0.2f * since / seconds;
        co_await NextFrame();
    }
    haste = 1;
    hero->playerEffects->EndSpurt();
}

Routine LocalPlayerSkills::TransferRoutine() {
    const auto& config = RemoteConfigManager::Config;
    const double start = Time::Now();
    BeginDash(SkillType::Transfer, SoundId::use_skill_transfer);
    hero->IsTransferring = hero->IsTransferLocked = true;
    reporter->RecordAction(SyncSpecialKey::Position_Gunner_Transfer_Start, Urgency::SentNow);
    reporter->specialKey = SyncSpecialKey::Position_Gunner_Transferring;
    std::vector<Ref<IPlayerInGameplay>> ignorePlayers;

    // dashSpeed stays at -1 in this branch, so the usual running speed applies, and the two waits
    // add up to one second.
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
    // GTS is the distance to cover: 5.4 in 0.27 s makes 20 per second.
    dashSpeed = config->GTS / dashSeconds;
    indicators->Release();
    for (dashLeft = dashSeconds; dashLeft > 0; dashLeft -= Time::Delta()) {
        HitEnemiesInDashRange(dashReach, ignorePlayers);
        co_await NextFrame();
    }
    dashSpeed = 0;
    const double whole = SkillStat(SkillType::Transfer, SkillStatKey::Duration);
    // Waits out the rest of the skill, counted from its start: of 1 second, about 0.48 is left
    // after the 0.25 s wind-up and the 0.27 s dash.
    co_await Seconds(whole - (Time::Now() - start));
    indicators->Reset();
    EndDash(SyncSpecialKey::Position_Gunner_Transfer_End);
}

// Asks the server to hit those near it, each once.
void LocalPlayerSkills::HitEnemiesInDashRange(float radius,
                                              std::vector<Ref<IPlayerInGameplay>>& ignorePlayers) {
    const Vec3 center = hero->CenterPosition();
    for (const auto& [name, player] : Gameplay::Current->Players) {
        if (!player || player->TeamId == hero->TeamId || player->LifeState != PlayerLifeState::Alive)
            continue;
        // The caller keeps this list for the whole dash, so an enemy who stays in reach over many
        // frames is reported once.
        if (std::ranges::find(ignorePlayers, player) != ignorePlayers.end()) continue;
        // Measured between the centres, height included; exactly at the radius still counts.
        if (Length(player->CenterPosition() - center) > radius) continue;
        ignorePlayers.push_back(player);
        const HitPlayerRequest hit{.W = noWeapon,
                                   .I = -1,
                                   .PA = player->Nickname,
                                   .SP = CommonUtils::ParseVector3ToString(center),
                                   .B = BodyPart::None,
                                   .D = radius,
                                   .F = HitKind::ByDash};
        NetworkManager::Instance->SendDataToServer(NetworkKey::HitPlayer, hit, nullptr, 5, 1);
    }
}
