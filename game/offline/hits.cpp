// The offline server decides who hurts whom, and brings the dead back.

#include "game/common/common_utils.h"
#include "game/data/remote_config_manager.h"
#include "game/match/gameplay_controller.h"
#include "game/match/map_info.h"
#include "game/match/player_in_gameplay.h"
#include "game/offline/server_fake.h"
#include "game/startup/game_manager.h"
#include "game/weapons/character_weapon_in_gameplay.h"
#include "rules/combat.h"

namespace {

Target TargetOf(const IPlayerInGameplay& player) {
    return {
        .health = static_cast<int>(player.Hp),
        .maxHealth = player.MaxHp,
        .shield = player.HasBuff(BuffType::Buff_Shield) ? static_cast<int>(player.ShieldHp) : 0,
        .isWeakened = player.HasBuff(BuffType::Debuff_Weaken_Point),
    };
}

}  // namespace

void ServerFake::HandleObstacleHit(const Request33& hit) {
    Push(NetworkKey::OtherBulletHitObstacle,
         Respond38{.N = localPlayerName, .I = hit.I, .PA = hit.PA, .SP = hit.SP, .B = hit.B});
}

void ServerFake::HandleHit(const Request32& request) {
    const auto shooter = request.N.empty() ? localPlayer : GameplayController::FindPlayer(request.N);
    const auto victim = GameplayController::FindPlayer(request.PA);
    if (!shooter || !victim || isOver) return;
    Respond37 answer{.N = shooter->Nickname,
                     .I = request.I,
                     .PA = request.PA,
                     .SP = request.SP,
                     .B = request.B,
                     .HP = static_cast<int>(victim->Hp),
                     .F = request.F,
                     .DP = Scores("/")};
    const bool isEnemy = shooter->TeamId != victim->TeamId;
    bool isWon = false;
    if (request.W == noWeapon) {
        if (isEnemy) ResolveSkillHit(request, shooter, answer);
    } else {
        ResolveWeaponHit(request, shooter, victim, answer);
    }
    if (isEnemy) {
        const auto outcome = TakeDamage(TargetOf(*victim), answer.D);
        answer.HP = outcome.health;
        answer.OP = static_cast<std::int16_t>(outcome.points);
        isWon = outcome.isKill && CountKill(shooter, victim, answer);
    }

    if (answer.N == localPlayerName) {
        Raise(GameEvent::Daily_Quest_Take_Damage, answer.D);
    } else if (answer.PA == localPlayerName) {
        Raise(GameEvent::Daily_Quest_Receive_Damage, answer.D);
    }
    damageDealt[answer.N] += answer.D;
    Push(NetworkKey::PlayerHit, answer);
    if (isWon) EndMatch();
}

void ServerFake::ResolveWeaponHit(const Request32& request, const Ref<IPlayerInGameplay>& shooter,
                                  const Ref<IPlayerInGameplay>& victim, Respond37& answer) {
    if (request.W < 0 || request.W >= std::ssize(shooter->Weapons)) return;
    const auto weapon = shooter->Weapons[request.W]->Item;
    answer.SI = weapon->ResourceAssetId;
    if (shooter->TeamId == victim->TeamId) return;
    const auto damage =
        RollDamage(*weapon, request.D, CoverIn(request.F), TargetOf(*victim),
                   Learned(shooter, SkillType::Piercing, SkillStatKey::Critical_Rate_Increase));
    answer.D = damage.amount;
    answer.C = damage.isCritical;
    answer.V = damage.isOnWeakPoint;
    if (static_cast<HitKind>(request.F) == HitKind::BySpurt)
        Push(NetworkKey::PoisonDebuff, Respond60{.AN = victim->Nickname, .SN = shooter->Nickname});
    if (!damage.isOnWeakPoint && !victim->HasBuff(BuffType::Buff_Shield) &&
        IsWeakening(*weapon, Learned(shooter, SkillType::Weaken_Point, SkillStatKey::Probability)))
        Push(NetworkKey::Buff, Respond45{.S = shooter->Nickname,
                                         .N = victim->Nickname,
                                         .C = static_cast<std::uint8_t>(BuffType::Debuff_Weaken_Point)});
}

void ServerFake::ResolveSkillHit(const Request32& request, const Ref<IPlayerInGameplay>& shooter,
                                 Respond37& answer) {
    const auto kind = static_cast<HitKind>(request.F);
    if (kind == HitKind::ByDash && shooter->CurrentWeapon) {
        answer.D = shooter->CurrentWeapon->Item->DM;
        answer.SI = shooter->CurrentWeapon->Item->ResourceAssetId;
    } else if (kind == HitKind::ByBite) {
        answer.D =
            BiteDamage(storedSkillDamage, Learned(shooter, SkillType::Poison, SkillStatKey::Energy_Percent));
        answer.SI = storedSkillAssetId;
    } else if (IsOfSnare(kind)) {
        answer.D = SnareDamage(kind, Learned(shooter, SkillType::Snare, SkillStatKey::Energy));
        answer.SI = -static_cast<int>(SkillType::Snare);
    }
}

/// 0 for bots, who have learned nothing.
float ServerFake::Learned(const Ref<IPlayerInGameplay>& player, SkillType skill, SkillStatKey stat) const {
    const auto level = skillLevels.find(skill);
    return player == localPlayer && level != skillLevels.end() ? StatOf(*level->second, stat) : 0;
}

/// Whether this has won the match.
bool ServerFake::CountKill(const Ref<IPlayerInGameplay>& shooter, const Ref<IPlayerInGameplay>& victim,
                           Respond37& answer) {
    killStreaks[victim->Nickname] = 0;
    const int streak = ++killStreaks[shooter->Nickname];
    if (shooter == localPlayer) maxCombo = std::max(maxCombo, streak);
    const auto points = PointsForKill(GameManager::CurrentGameMode, streak);
    answer.KP = static_cast<std::int16_t>(points.kill);
    answer.CP = static_cast<std::int16_t>(points.streak);
    const bool isWon = ScoreFor(shooter->TeamId) >= RemoteConfigManager::Config->MTDSM;
    answer.DP = Scores("/");
    if (!isWon) RespawnAfterDeath(victim);
    return isWon;
}

int ServerFake::ScoreFor(int teamId) { return ++(teamId == 1 ? team1Score : team2Score); }

std::string ServerFake::Scores(std::string_view separator) const {
    return Join(std::to_string(team1Score), separator, std::to_string(team2Score));
}

// ---- Falls

void ServerFake::HandleFall(const Request42& request) {
    if (!localPlayer || isOver) return;
    const int health = static_cast<int>(localPlayer->Hp) - std::max(FallDamage(request.H), 0);
    Push(NetworkKey::PlayerFell, Respond49{.N = localPlayerName, .H = static_cast<std::int16_t>(health)});
    if (health < 1) LoseByFall(localPlayer);
}

void ServerFake::HandleBotMovement(const Request31& samples) {
    const auto bot = GameplayController::FindPlayer(samples.N);
    if (!bot || isOver || bot->LifeState != PlayerLifeState::Alive) return;
    if (samples.P.size() < 3 || samples.P[1] > MapInfo::Instance->minHeight) return;
    Push(NetworkKey::PlayerFell, Respond49{.N = samples.N, .H = 0});
    LoseByFall(bot);
}

void ServerFake::LoseByFall(const Ref<IPlayerInGameplay>& player) {
    killStreaks[player->Nickname] = 0;
    const bool isLost = IsTeamFight(GameManager::CurrentGameMode) &&
                        ScoreFor(player->TeamId == 1 ? 2 : 1) >= RemoteConfigManager::Config->MTDSM;
    isLost ? EndMatch() : void(RespawnAfterDeath(player));
}

/// Tells the place in time for the end of the countdown.
Routine ServerFake::RespawnAfterDeath(Ref<IPlayerInGameplay> player) {
    const auto& config = *RemoteConfigManager::Config;
    co_await Seconds(config.CRT + static_cast<float>(config.DCRT) - 1);
    if (!player || GameplayController::State != GameplayState::Playing) co_return;
    const auto place = MapInfo::Instance->GetRandomSpawnPoint(player->TeamId);
    const float yaw = TurnBetween(0, ToAngles(place->Rotation()).y);
    Respond35 spawn;
    spawn.N = Join(CommonUtils::ParseVector3ToString(place->Position()), "&", CommonUtils::FormatFloat(yaw));
    spawn.HP = player->MaxHp;
    const bool isBot = player->PlayerKind() == IPlayerInGameplay::KindBot;
    if (isBot) spawn.P = player->Nickname;
    Push(isBot ? NetworkKey::BotSpawned : NetworkKey::PlayerSpawned, spawn);
}
