// The offline server lets players use their skills, reload, and heal.

#include <ranges>

#include "engine/time/time.h"
#include "game/common/common_utils.h"
#include "game/data/match_records.h"
#include "game/data/skill_records.h"
#include "game/match/gameplay.h"
#include "game/match/player_in_gameplay.h"
#include "game/offline/server_fake.h"
#include "game/weapons/character_weapon_in_gameplay.h"

namespace {

// The pointers are borrowed from Players. The callers are done with them before they push their
// answer, which may change the match.
std::vector<IPlayerInGameplay*> AlliesNear(const IPlayerInGameplay& caster, float radius) {
    return ::AlliesNear<IPlayerInGameplay>(
        std::views::values(Gameplay::Current->Players), caster, radius, [](const IPlayerInGameplay& player) {
            return Standing{player.TeamId, player.LifeState == PlayerLifeState::Alive,
                            player.CenterPosition()};
        });
}

}  // namespace

// Gives the health after healing, not the amount added. Callers send it as it is, or subtract Hp
// to learn the gain.
std::int16_t ServerFake::Healed(const IPlayerInGameplay& player, float heal) const {
    return ::Healed(player.Hp, heal, player.MaxHp, WornBy(player).healing);
}

Task<> ServerFake::AnswerWeaponSwitch() {
    // The frame's wait lets the code that asked return before its answer arrives.
    co_await NextFrame();
    Push(NetworkKey::SwitchWeapon, SwitchWeaponReply{.T = SwitchWeaponReply::noTime});
}

Task<> ServerFake::AnswerUseItemSlot(int slot) {
    co_await NextFrame();
    Push(NetworkKey::ReloadWeapon,
         ReloadWeaponReply{
             .T = SwitchWeaponReply::noTime, .I = slot, .TC = static_cast<std::int64_t>(Time::Now())});
}

// ---- Skills

void ServerFake::HandleUseSkill(const UseSkillRequest& request) {
    // The answer goes out before any effect, and also for skills that have none in the table
    // below.
    Push(NetworkKey::UseSkill, UseSkillReply{.SI = request.K, .TC = static_cast<std::int64_t>(Time::Now())});
    const auto skill = static_cast<SkillType>(request.K);
    // The weapon is noted now because the player may hold another one by the time the spurt
    // matters.
    if (skill == SkillType::Spurt && localPlayer->CurrentWeapon)
        spurtWeapon = localPlayer->CurrentWeapon->Item;
    static const std::unordered_map<SkillType,
                                    void (ServerFake::*)(const Ref<IPlayerInGameplay>&, const Stats&)>
        effects{{SkillType::Auto_Heal, &ServerFake::ApplyBotHealSkill},
                {SkillType::Shield, &ServerFake::ApplyShieldSkill},
                {SkillType::Shock_Wave, &ServerFake::ApplyShockWave},
                {SkillType::Gallop, &ServerFake::ApplyGallop},
                {SkillType::Tenacity, &ServerFake::ApplyTenacity}};
    const auto effect = effects.find(skill);
    const auto level = skillLevels.find(skill);
    // Both may be missing: Spurt and Machine_Heal have no entry among the effects, and a skill
    // that the player lacks has no level.
    if (effect != effects.end() && level != skillLevels.end())
        (this->*effect->second)(localPlayer, *level->second);
}

void ServerFake::ApplyBotHealSkill(const Ref<IPlayerInGameplay>& caster, const Stats& stats) {
    const float heal = StatOf(stats, SkillStatKey::Total_Hp_Recovery);
    const auto allies = AlliesNear(*caster, StatOf(stats, SkillStatKey::Radius));
    // The gain must be summed before the push, which may raise Hp and leave nothing to count. If
    // Healed gives 100 for an ally at 80.6, Hp is cut to 80 and 20 goes to PointsForHeal.
    float earned = 0;
    for (const auto* player : allies)
        earned += PointsForHeal(Healed(*player, heal) - static_cast<int>(player->Hp), player->IsBot());
    const auto points = std::to_string(book.Earn(caster->Nickname, earned));
    HealSkillNews answer;
    // An entry reads name/health/points, such as A/100/35. The points are what Earn returned to
    // the caster, so they are the same in all entries.
    for (const auto* player : allies)
        answer.N.push_back(Join(player->Nickname, "/", std::to_string(Healed(*player, heal)), "/", points));
    Push(NetworkKey::HealSkill, answer);
}

void ServerFake::ApplyShieldSkill(const Ref<IPlayerInGameplay>& caster, const Stats& stats) {
    // The strength comes from the caster's MaxHp, so allies with more or less health get the same
    // shield. The reach is a constant here, not a stat of the skill as for the other effects on
    // allies.
    const auto shield = std::to_string(ShieldOf(stats, caster->MaxHp));
    ShieldBuffNews answer;
    for (const auto* player : AlliesNear(*caster, shieldReach))
        answer.N.push_back(Join(player->Nickname, "/", shield));
    Push(NetworkKey::ShieldBuff, answer);
}

void ServerFake::ApplyGallop(const Ref<IPlayerInGameplay>& caster, const Stats& stats) {
    const auto duration = CommonUtils::FormatFloat(StatOf(stats, SkillStatKey::Duration));
    GallopBuffNews answer;
    for (const auto* player : AlliesNear(*caster, StatOf(stats, SkillStatKey::Radius)))
        answer.N.push_back(Join(player->Nickname, "/", duration));
    Push(NetworkKey::GallopBuff, answer);
}

void ServerFake::ApplyTenacity(const Ref<IPlayerInGameplay>& caster, const Stats& stats) {
    // Answers with the caster's health after one portion of recovery. No routine is started for
    // further ones.
    Push(NetworkKey::TenacityBuff,
         TenacityBuffNews{.N = caster->Nickname,
                          .HP = Healed(*caster, StatOf(stats, SkillStatKey::Hp_Recovery_Per_Time))});
}

/// It throws friends and enemies alike.
void ServerFake::ApplyShockWave(const Ref<IPlayerInGameplay>& caster, const Stats& stats) {
    const auto origin = caster->RootTransform()->Position();
    const auto players = Gameplay::Current->Players;  // the waves may end some
    for (const auto& [name, player] : players) {
        // The life state is read in each turn, not beforehand, since an earlier wave of this loop
        // may have killed the player.
        if (!player || player == caster || player->LifeState != PlayerLifeState::Alive) continue;
        // The edge belongs to the wave: with a radius of 5, a player at exactly 5 is thrown and
        // one at 5.1 is not.
        if (Length(player->RootTransform()->Position() - origin) > StatOf(stats, SkillStatKey::Radius))
            continue;
        // One message goes out for each player thrown, who is named in A, while N is the caster.
        // Energy loses its fraction, 12.7 becoming 12, and must fit into 0 to 255.
        Push(NetworkKey::BotShockWave,
             ShockWaveNews{.N = caster->Nickname,
                           .E = static_cast<std::uint8_t>(StatOf(stats, SkillStatKey::Energy)),
                           .P = {origin.x, origin.y, origin.z},
                           .A = name});
    }
}

// ---- The heal machine of the local player. Its number is its owner's name.

void ServerFake::HandleMachineHealPlaced(const PlaceMachineHealRequest&) {
    const auto level = skillLevels.find(SkillType::Machine_Heal);
    // An owner has one machine at most: placing another overwrites the first together with the
    // damage it has taken.
    if (level != skillLevels.end()) machineHealStates[localPlayerName] = HealMachine(*level->second);
}

void ServerFake::HandleMachineHealTick(const AskMachineHealRequest& request) {
    HealByMachine(request, false);
}
void ServerFake::HandleBotMachineHealTick(const AskMachineHealRequest& request) {
    HealByMachine(request, true);
}

// The request is taken by value because the handler's reference may be gone once the frame has
// passed.
Task<> ServerFake::HealByMachine(AskMachineHealRequest request, bool isBot) {
    co_await NextFrame();
    // Looked up after the wait, as ResetState may clear the machines in between.
    const auto state = machineHealStates.find(request.N);
    // N names the machine's owner and P the one who asks for health. An empty P means the local
    // player.
    const auto name = request.P.empty() ? localPlayerName : request.P;
    const auto player = Gameplay::Current->FindPlayer(name);
    if (state == machineHealStates.end() || !player) co_return;
    // Unlike Healed, this gives the amount added: 10 for a player at 70 is sent as 80. What is
    // left in the machine is read after this call, so the news show it as this tick leaves it. The
    // points go to the owner, whoever was healed.
    const int heal = state->second.Heal(player->Hp, player->MaxHp);
    Push(
        NetworkKey::MachineHealed,
        MachineHealedNews{.N = name,
                          .HP = static_cast<std::int16_t>(player->Hp + static_cast<float>(heal)),
                          .E = request.N,
                          .HE = state->second.left,
                          .OP = static_cast<std::int16_t>(book.Earn(request.N, PointsForHeal(heal, isBot)))});
}

void ServerFake::HandleMachineHealHit(const HitMachineHealRequest& request) {
    const auto state = machineHealStates.find(request.N);
    if (state == machineHealStates.end() || !localPlayer) return;
    // W comes from the request and is used as an index below, so a number outside the local
    // player's weapons ends the matter here.
    if (request.W < 0 || request.W >= std::ssize(localPlayer->Weapons)) return;
    state->second.TakeDamage(localPlayer->Weapons[request.W]->Item->DM);
    Push(NetworkKey::MachineHealHit, MachineHealHitNews{.N = localPlayerName,
                                                        .I = request.I,
                                                        .E = request.N,
                                                        .SP = request.SP,
                                                        .H = std::to_string(state->second.left)});
}

// ---- What is used up

void ServerFake::HandleUseConsumable(const UseItemRequest& request) {
    const auto item = localPlayer ? FindCarried(localPlayer->EquippedItems, request.K) : nullptr;
    // An item that is not carried gets no answer and does not count for the quest.
    if (!item) return;
    const auto heal = HealOf(*item);
    // The answer below already holds the first portion, and the routine adds the repeats. With 3
    // repeats and a delay of 2, health comes at 0, 2, 4 and 6 seconds.
    if (heal.repeats > 0) HealOverTime(item, heal);
    Raise(GameEvent::Daily_Quest_Use_Item);
    const auto ready = NetworkManager::GetServerTime() + TimeSpan::FromSeconds(item->CD);
    // TC is the moment when the item is ready again, in milliseconds since the Unix epoch. A CD of
    // 30 puts it 30000 after the present server time.
    Push(NetworkKey::UseItem, UseItemReply{.HP = Healed(*localPlayer, heal.health),
                                           .TC = (ready - NetworkManager::unixEpoch).Microseconds() / 1000});
}

Routine ServerFake::HealOverTime(Shared<ItemRecord> item, ItemHeal heal) {
    for (; heal.repeats > 0; --heal.repeats) {
        co_await Seconds(heal.delay);
        // Checked after each wait, as the player may die during it. Death ends the remaining
        // portions for good, and a respawn does not resume them.
        if (!localPlayer || localPlayer->LifeState != PlayerLifeState::Alive) co_return;
        Push(NetworkKey::OtherItemHealed,
             HealNews(localPlayerName, *item, Healed(*localPlayer, heal.health)));
    }
}

/// Those who wear things for it.
Routine ServerFake::LetRecover() {
    // Runs until ResetState stops the routines. Players are looked up anew in each round, so those
    // who are dead or absent just miss it and recover again later.
    for (;;) {
        co_await Seconds(recoverySeconds);
        for (const auto& [name, stats] : worn) {
            const auto player = stats.recovery > 0 ? Gameplay::Current->FindPlayer(name) : nullptr;
            if (!player || player->LifeState != PlayerLifeState::Alive) continue;
            // Spares a message that would change nothing.
            if (player->Hp >= static_cast<float>(player->MaxHp)) continue;
            Push(NetworkKey::OtherItemHealed,
                 ItemHealedNews{.N = name, .HP = Healed(*player, static_cast<float>(stats.recovery))});
        }
    }
}
