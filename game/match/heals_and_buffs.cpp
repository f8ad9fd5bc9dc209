/*
 * Applies what the server tells of heals, buffs, shock waves and poison to the players of the
 * current match. OnCreated registers the handlers with GameplayController, whose Instance must
 * exist by then. The handlers find players by name and leave out those who have no body here. Only
 * poison keeps state: one routine per victim in poisonRoutines, run on the poisoner's device,
 * which reports bites until it ends, is replaced by a new dose or is stopped by an antidote.
 */
#include "game/match/heals_and_buffs.h"

#include "engine/data/text.h"
#include "game/common/common_utils.h"
#include "game/core/game_event_hub.h"
#include "game/core/sound_manager.h"
#include "game/data/match_records.h"
#include "game/data/skill_records.h"
#include "game/match/gameplay_controller.h"
#include "game/player/local_player_controller.h"
#include "rules/combat.h"
#include "rules/skills.h"

COMPONENT(HealsAndBuffs)

namespace {

constexpr int itemsBegin = 30000;  // what the sub-types of items are counted from

/// "name/value" for each player who is reached.
void GiveBuff(const std::vector<std::string>& entries, BuffType buff) {
    for (const auto& entry : entries) {
        const auto parts = Parts(entry, '/');
        float value = 0;
        // A bad entry is skipped and the others still count: "Ann/25" gives Ann a buff of 25,
        // "Ann" alone gives nothing.
        if (parts.size() < 2 || !ReadNumber(parts[1], value)) continue;
        if (const auto player = Gameplay::Current->FindPlayer(std::string(parts[0])))
            player->ApplyBuff(buff, value);
    }
}

}  // namespace

void HealsAndBuffs::OnCreated() {
    using Buffs = HealsAndBuffs;
    GameplayController::Instance->AddNetworkHandlers(
        {{NetworkKey::ItemHealed, {this, &Buffs::OnItemHeal}},
         {NetworkKey::OtherItemHealed, {this, &Buffs::OnHealed}},
         {NetworkKey::Buff, {this, &Buffs::OnBuff}},
         {NetworkKey::ShieldBuff, {this, &Buffs::OnShieldBuffs}},
         {NetworkKey::GallopBuff, {this, &Buffs::OnGallopBuffs}},
         {NetworkKey::TenacityBuff, {this, &Buffs::OnTenacityBuff}},
         {NetworkKey::ShockWave, {this, &Buffs::OnShockWave}},
         {NetworkKey::BotShockWave, {this, &Buffs::OnOfflineShockWave}},
         {NetworkKey::PoisonDebuff, {this, &Buffs::OnPoisonDebuff}}});
}

void HealsAndBuffs::OnItemHeal(const ItemHealedNews& heal) {
    // The news counts sub-types from zero and Heal takes the full number, so an ST of 2 becomes
    // 30002.
    if (const auto player = Gameplay::Current->FindPlayer(heal.N))
        player->Heal(heal.ST + itemsBegin, heal.SI, heal.HP, true);
    // This needs no body, as routines are kept by name. On a device that runs no poison for this
    // victim it does nothing.
    if (heal.SI == antidote) StopPoison(heal.N);
}

void HealsAndBuffs::OnHealed(const ItemHealedNews& heal) {
    if (const auto player = Gameplay::Current->FindPlayer(heal.N))
        player->Heal(heal.ST + itemsBegin, 0, heal.HP, false);
}

void HealsAndBuffs::OnBuff(const BuffNews& buff) {
    const auto type = static_cast<BuffType>(buff.C);
    const bool isByLocalPlayer =
        Gameplay::Current->LocalPlayer && buff.S == Gameplay::Current->LocalPlayer->Nickname;
    // The sound depends on who cast the buff (S), while the buff itself goes to the player named
    // in N.
    if (type == BuffType::Debuff_Weaken_Point && isByLocalPlayer)
        SoundManager::PlaySfx(SoundId::use_skill_weak_point);
    if (const auto player = Gameplay::Current->FindPlayer(buff.N)) player->ApplyBuff(type, 0);
}

void HealsAndBuffs::OnShieldBuffs(const ShieldBuffNews& buffs) { GiveBuff(buffs.N, BuffType::Buff_Shield); }

void HealsAndBuffs::OnGallopBuffs(const GallopBuffNews& buffs) { GiveBuff(buffs.N, BuffType::Buff_Gallop); }

void HealsAndBuffs::OnTenacityBuff(const TenacityBuffNews& buff) {
    if (const auto player = Gameplay::Current->FindPlayer(buff.N))
        player->ApplyBuff(BuffType::Buff_Tenacity, buff.HP);
}

void HealsAndBuffs::OnShockWave(const ShockWaveNews& wave) {
    const auto caster = Gameplay::Current->FindPlayer(wave.N);
    // A position must have exactly three coordinates before they are indexed below. The caster is
    // needed for his team, and only the local player is pushed.
    if (!caster || !Gameplay::Current->LocalPlayer || wave.P.size() != 3) return;
    Gameplay::Current->LocalPlayer->PushBackByShockWave(caster->TeamId != Gameplay::Current->LocalTeamId,
                                                        {wave.P[0], wave.P[1], wave.P[2]}, wave.E);
}

void HealsAndBuffs::OnOfflineShockWave(const ShockWaveNews& wave) {
    // The player to push is named in A and need not be the local one. The caster is not looked up.
    const auto player = Gameplay::Current->FindPlayer(wave.A);
    if (!player || wave.P.size() != 3) return;
    player->PushBackByShockWave(0, {wave.P[0], wave.P[1], wave.P[2]}, wave.E);
}

// ---- Poison

void HealsAndBuffs::OnPoisonDebuff(const PoisonDebuffNews& poison) {
    const auto victim = Gameplay::Current->FindPlayer(poison.AN);
    // The victim gets the debuff on whichever device has his body, but the routine below starts
    // only where the poisoner is the local player. Otherwise several devices would report the same
    // bite.
    if (victim) victim->ApplyBuff(BuffType::Debuff_Poison, 0);
    const auto poisoner = Gameplay::Current->FindPlayer(poison.SN);
    if (!victim || !poisoner || !poisoner->IsLocal()) return;
    // A new dose starts the six bites anew. Without this stop the old routine would not be ended
    // in an orderly way before its entry is overwritten.
    StopPoison(poison.AN);
    GameEventHub::Trigger(GameEvent::Assassin_Use_Skill_Poison);
    poisonRoutines[poison.AN] = PoisonTickRoutine(victim);
}

void HealsAndBuffs::StopPoison(const std::string& victim) {
    const auto routine = poisonRoutines.find(victim);
    // A routine that has run out by itself keeps its entry until the next dose or antidote, so a
    // found one may be finished already.
    if (routine == poisonRoutines.end()) return;
    routine->second.Stop();
    poisonRoutines.erase(routine);
}

/// The device of the poisoner tells the server of each bite.
Routine HealsAndBuffs::PoisonTickRoutine(Ref<IPlayerInGameplay> victim) {
    constexpr int bites = 6;
    for (int i = 0; i < bites; ++i) {
        // The wait comes first, so the bites fall 2, 4 and so on up to 12 seconds after the dose.
        co_await Seconds(2);
        // Checked after each wait, because the victim may have left, died or changed sides
        // meanwhile. One failed check ends the poison for good, even if he comes back to life.
        if (!victim || victim->LifeState != PlayerLifeState::Alive ||
            victim->TeamId == Gameplay::Current->LocalTeamId)
            co_return;
        // An index of -1 means that no bullet is behind the hit; HitsAndScores looks for a bullet
        // only from 0 up.
        const HitPlayerRequest bite{.W = noWeapon,
                                    .I = -1,
                                    .PA = victim->Nickname,
                                    .SP = CommonUtils::ParseVector3ToString(victim->CenterPosition()),
                                    .B = BodyPart::Whole,
                                    .F = HitKind::ByBite};
        NetworkManager::Instance->SendDataToServer(NetworkKey::HitPlayer, bite, {}, 5, 1);
    }
}
