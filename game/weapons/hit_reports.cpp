/*
 * Decides which hits this device reports to the server, and fills in the records for them.
 * AreSentFor settles whose shots count here; TellPlayerHit and TellMachineHit complete and send
 * single hits. TellExplosion goes through players and machines in reach and passes each on to
 * these two, with CoverOf naming what stood between the blast and a player.
 */
#include "game/weapons/hit_reports.h"

#include "engine/physics/physics.h"
#include "game/common/common_utils.h"
#include "game/data/skill_records.h"
#include "game/match/gameplay.h"
#include "game/match/match_layers.h"
#include "game/match/tell.h"
#include "game/weapons/machine_heal.h"

namespace {

HitKind CoverOf(const IPlayerInGameplay& player, int shooterTeam, const HitReports::Explosion& blast) {
    // Team-mates count as uncovered without any ray being cast. For others the shield is tested
    // first, so it wins when ground lies in between as well.
    if (player.TeamId == shooterTeam) return blast.cover.none;
    const auto isBetween = [&](MatchLayer layer) {
        return Physics::CastLine(blast.center, player.CenterPosition(), {.layers = MaskOf(layer)});
    };
    if (isBetween(MatchLayer::Shield)) return blast.cover.shield;
    return isBetween(MatchLayer::Ground) ? blast.cover.ground : blast.cover.none;
}

}  // namespace

bool HitReports::AreSentFor(const IPlayerInGameplay& shooter) {
    if (shooter.IsLocal()) return true;
    const auto& self = NetworkManager::PlayerData;
    // Another person's shots are left to his own device. While there is no player data yet, bots'
    // shots are not reported either.
    return shooter.IsBot() && self && self->IsHost;
}

void HitReports::TellPlayerHit(const IPlayerInGameplay& shooter, const IPlayerInGameplay& victim,
                               HitPlayerRequest hit) {
    hit.PA = victim.Nickname;
    // The shooter is named only for a bot, whose hits go out under a key of their own.
    if (!shooter.IsLocal()) hit.N = shooter.Nickname;
    Send(shooter.IsLocal() ? NetworkKey::HitPlayer : NetworkKey::BotHitPlayer, hit);
}

void HitReports::TellMachineHit(const IPlayerInGameplay& shooter, const MachineHeal& machine, int weapon,
                                int bulletId, Vec3 point) {
    if (shooter.IsLocal() && machine.TeamId != shooter.TeamId)
        TellThingHit(machine.OwnerName, weapon, bulletId, point);
}

void HitReports::TellThingHit(const std::string& owner, int weapon, int bulletId, Vec3 point) {
    Send(NetworkKey::HitMachineHeal,
         HitMachineHealRequest{
             .W = weapon, .I = bulletId, .N = owner, .SP = CommonUtils::ParseVector3ToString(point)});
}

void HitReports::TellStopped(int bulletId, const std::string& point, const std::string& owner,
                             std::uint8_t part) {
    Tell(&NetworkManager::SendBulletHitObstacle, bulletId, point, owner, part, NetworkMessageHandler());
}

void HitReports::TellExplosion(const IPlayerInGameplay& shooter, const Explosion& explosion) {
    if (!AreSentFor(shooter)) return;
    const bool isLocal = shooter.IsLocal();
    for (const auto& [name, player] : Gameplay::Current->Players) {
        if (!player || player->LifeState != PlayerLifeState::Alive) continue;
        // A bot is skipped in its own blast. The local player is not, since his own explosion
        // still has to throw him back; the check after the push keeps it from being reported as a
        // hit.
        if (!isLocal && player == &shooter) continue;
        const float distance = Length(player->CenterPosition() - explosion.center);
        // Measured to the middle of the body; a player exactly at the radius is still hit. The
        // same distance goes into the report.
        if (distance > explosion.radius) continue;
        if (player->IsLocal()) player->PushBackByExplosion(explosion.center, true);
        if (isLocal && player->IsLocal()) continue;
        TellPlayerHit(shooter, *player,
                      {.W = explosion.weapon,
                       .I = explosion.bulletId,
                       .SP = CommonUtils::ParseVector3ToString(explosion.center),
                       .B = BodyPart::None,
                       .D = distance,
                       .F = CoverOf(*player, shooter.TeamId, explosion)});
    }
    if (!explosion.reachesMachines) return;
    for (const auto& [name, machine] : Gameplay::Current->MachineHeals) {
        if (!machine || !machine->IsActive) continue;
        if (Length(machine->object->Position() - explosion.center) > explosion.radius) continue;
        // A bot's blast gets this far too, but TellMachineHit sends nothing for it.
        TellMachineHit(shooter, *machine, explosion.weapon, explosion.bulletId, explosion.center);
    }
}
