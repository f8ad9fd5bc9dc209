// The offline server decides who hurts whom, and brings the dead back.

#include "engine/time/time.h"
#include "game/common/common_utils.h"
#include "game/core/app_state.h"
#include "game/data/match_records.h"
#include "game/data/remote_config_manager.h"
#include "game/data/skill_records.h"
#include "game/match/gameplay.h"
#include "game/match/map_info.h"
#include "game/match/player_in_gameplay.h"
#include "game/offline/server_fake.h"
#include "game/weapons/character_weapon_in_gameplay.h"

namespace {

/// What has hit; of a skill what he holds. None when he has no such weapon.
Shared<ItemRecord> WeaponOf(const IPlayerInGameplay& shooter, const HitPlayerRequest& hit) {
    // A number within his list picks that weapon. Outside it, noWeapon stands for the weapon in
    // his hand, and anything else gives none.
    const bool isOwn = hit.W >= 0 && hit.W < std::ssize(shooter.Weapons);
    const auto weapon = isOwn ? shooter.Weapons[hit.W] : hit.W == noWeapon ? shooter.CurrentWeapon : nullptr;
    return weapon ? weapon->Item : nullptr;
}

}  // namespace

EquipmentStats ServerFake::WornBy(const IPlayerInGameplay& player) const {
    const auto found = worn.find(player.Nickname);
    // A player without an entry gets default stats, not an error.
    return found == worn.end() ? EquipmentStats() : found->second;
}

Target ServerFake::TargetOf(const IPlayerInGameplay& player) const {
    // The shield counts only while its buff lasts: 50 points left over without Buff_Shield give 0.
    // Any fraction of the health is dropped.
    return {
        .health = static_cast<int>(player.Hp),
        .maxHealth = player.MaxHp,
        .shield = player.HasBuff(BuffType::Buff_Shield) ? static_cast<int>(player.ShieldHp) : 0,
        .armour = WornBy(player).defence,
        .isWeakened = player.HasBuff(BuffType::Debuff_Weaken_Point),
        .isProtected = player.IsImmortal,
    };
}

void ServerFake::HandleObstacleHit(const BulletHitObstacleRequest& hit) {
    Push(
        NetworkKey::OtherBulletHitObstacle,
        OtherBulletHitObstacleNews{.N = localPlayerName, .I = hit.I, .PA = hit.PA, .SP = hit.SP, .B = hit.B});
}

void ServerFake::HandleHit(const HitPlayerRequest& request) {
    // A request without a name comes from the local player.
    const auto shooter = request.N.empty() ? localPlayer : Gameplay::Current->FindPlayer(request.N);
    const auto victim = Gameplay::Current->FindPlayer(request.PA);
    // Unknown players, and hits that come after the end of the match, get no answer at all.
    if (!shooter || !victim || isOver) return;
    const bool isSkill = request.W == noWeapon, isEnemy = shooter->TeamId != victim->TeamId;
    const auto weapon = WeaponOf(*shooter, request);
    // Filled with the state before the hit. A hit on a teammate skips the judging below and goes
    // out like this, with his health unchanged.
    PlayerHitNews answer{.N = shooter->Nickname,
                         .SI = weapon && !isSkill ? weapon->ResourceAssetId : 0,
                         .I = request.I,
                         .PA = request.PA,
                         .SP = request.SP,
                         .B = request.B,
                         .HP = static_cast<int>(victim->Hp),
                         .F = request.F,
                         .DP = book.TeamScores("/")};
    bool isKill = false;
    if (isEnemy) {
        // Taken before the hit is resolved, so that Judge can set the result against the state
        // before it.
        const auto target = TargetOf(*victim);
        const Attacker attacker{
            weapon, spurtWeapon, WornBy(*shooter).piercing,
            [&](SkillType skill, SkillStatKey stat) { return Learned(shooter, skill, stat); }};
        if (isSkill) {
            ResolveSkillHit(answer, attacker, target);
        } else if (weapon) {
            // Poison and weakening are pushed here, ahead of the PlayerHit message itself.
            Afflict(*shooter, *victim, ResolveWeaponHit(answer, attacker, request.D, target));
        }
        isKill = bool(book.Judge(answer, target, Time::Now()));
    }
    // Only hits that the local player deals or takes count for quests; one bot hurting another
    // raises nothing.
    if (answer.N == localPlayerName) {
        Raise(GameEvent::Daily_Quest_Take_Damage, answer.D);
    } else if (answer.PA == localPlayerName) {
        Raise(GameEvent::Daily_Quest_Receive_Damage, answer.D);
    }
    Push(NetworkKey::PlayerHit, answer);
    // Comes after the push, so the deadly hit is told before the result of the match or the new
    // life.
    if (isKill) EndOrRespawn(victim);
}

void ServerFake::Afflict(const IPlayerInGameplay& shooter, const IPlayerInGameplay& victim,
                         HitEffects effects) {
    // One hit can do both, and then sends two messages. They name their fields differently: the
    // victim is AN in the first and N in the second.
    if (effects.isPoisoning)
        Push(NetworkKey::PoisonDebuff, PoisonDebuffNews{.AN = victim.Nickname, .SN = shooter.Nickname});
    if (effects.isWeakening)
        Push(NetworkKey::Buff, BuffNews{.S = shooter.Nickname,
                                        .N = victim.Nickname,
                                        .C = static_cast<std::uint8_t>(BuffType::Debuff_Weaken_Point)});
}

/// 0 for bots, who have learned nothing.
float ServerFake::Learned(const Ref<IPlayerInGameplay>& player, SkillType skill, SkillStatKey stat) const {
    const auto level = skillLevels.find(skill);
    // A skill that the local player has not learned gives 0 as well.
    return player == localPlayer && level != skillLevels.end() ? StatOf(*level->second, stat) : 0;
}

// ---- Falls

void ServerFake::HandleFall(const FallRequest& request) {
    if (!localPlayer || isOver) return;
    // Negative damage is raised to 0, so a fall never heals. With 80 health and a damage of 30, 50
    // is sent; with a damage of 80 or more he dies instead.
    const int health = static_cast<int>(localPlayer->Hp) - std::max(FallDamage(request.H), 0);
    if (health <= 0) return DieByFall(localPlayer);
    Push(NetworkKey::PlayerFell,
         PlayerFellNews{.N = localPlayerName, .H = static_cast<std::int16_t>(health)});
}

void ServerFake::HandleBotMovement(const MoveSamplesRequest& samples) {
    const auto bot = Gameplay::Current->FindPlayer(samples.N);
    // A bot that is already dead may still send places below the ground; without this check each
    // of them would count as a new death.
    if (!bot || isOver || bot->LifeState != PlayerLifeState::Alive) return;
    // The second number is the height, and a sample with fewer than three numbers is no full
    // place. With a lowest height of -10, a bot at -9 lives and one at -10 dies.
    if (samples.P.size() < 3 || samples.P[1] > MapInfo::Instance->minHeight) return;
    DieByFall(bot);
}

void ServerFake::DieByFall(const Ref<IPlayerInGameplay>& player) {
    const auto name = player->Nickname;
    const int health = static_cast<int>(player->Hp);
    // When the book finds a hit behind the fall, the death is judged and sent as that hit.
    // Otherwise it goes out as a fall with health 0 and is counted as one. So one death sends one
    // of the two messages, never both.
    if (auto hit = book.HitBehindFall(name, health, Time::Now())) {
        book.Judge(*hit, {.health = health}, Time::Now());
        Push(NetworkKey::PlayerHit, *hit);
    } else {
        Push(NetworkKey::PlayerFell, PlayerFellNews{.N = name, .H = 0});
        book.CountFall(name);
    }
    EndOrRespawn(player);
}

void ServerFake::EndOrRespawn(const Ref<IPlayerInGameplay>& dead) {
    // The death must be in the book by now, since the better of the two team scores decides: 12
    // and 20 are judged by 20. A match with objectives does not end here, however many have died.
    const auto scoring = ScoringOf(AppState::CurrentGameMode, *RemoteConfigManager::Config);
    const int best = std::max(book.TeamScore(1), book.TeamScore(2));
    !objectives&& scoring.IsWon(best) ? EndMatch() : void(RespawnAfterDeath(dead));
}

/// Tells the place in time for the end of the countdown.
Routine ServerFake::RespawnAfterDeath(Ref<IPlayerInGameplay> player) {
    const auto& config = *RemoteConfigManager::Config;
    // One second less than the two settings together: 5 and 1 give a wait of 5 seconds.
    co_await Seconds(config.CRT + static_cast<float>(config.DCRT) - 1);
    // He may have gone during the wait.
    if (!player) co_return;
    const auto place = MapInfo::Instance->GetRandomSpawnPoint(player->TeamId);
    const float yaw = TurnBetween(0, ToAngles(place->Rotation()).y);
    PlayerSpawnedNews spawn;
    // N carries the place and the turn here, joined by "&", and not a name. A bot's name goes into
    // P.
    spawn.N = Join(CommonUtils::ParseVector3ToString(place->Position()), "&", CommonUtils::FormatFloat(yaw));
    spawn.HP = player->MaxHp;
    const bool isBot = player->IsBot();
    if (isBot) spawn.P = player->Nickname;
    Push(isBot ? NetworkKey::BotSpawned : NetworkKey::PlayerSpawned, spawn);
}
