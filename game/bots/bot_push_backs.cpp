/*
 * Turns shock waves, transfers and explosions into throws. Each method gives up when BotMovement
 * cannot be thrown, else works out a velocity away from the origin and hands it with its cause to
 * BotMovement::Throw.
 */
#include "game/bots/bot_controller.h"
#include "game/bots/bot_movement.h"
#include "game/data/remote_config_manager.h"

void BotController::PushBackByShockWave(int, Vec3 origin, float level) {
    if (!movement->CanBeThrown()) return;
    PlayerEffects::Restart(playerEffects->pushBackFx);
    Vec3 way = object->Position() - origin;
    // At the origin itself there is no direction away, so it goes backwards.
    if (Dot(way, way) <= 0.001f) way = -object->Forward();
    movement->Throw(PushBackType::Skill_Sock_wave, Away(way, pushBackAngle) * (5 + 0.75f * level));
}

void BotController::PushBackByTransfer(Vec3 origin) {
    if (!movement->CanBeThrown()) return;
    const auto& config = *RemoteConfigManager::Config;
    movement->Throw(PushBackType::Skill_Transfer, Away(CenterPosition() - origin, config.GTFA) * config.GTF);
}

void BotController::PushBackByExplosion(Vec3 origin, bool) {
    if (!movement->CanBeThrown()) return;
    const Vec3 way = CenterPosition() - origin;
    // The push fades with distance: explosionForceRange.y at the origin, .x from BEPBR onwards.
    const float share = std::clamp(Length(way) / RemoteConfigManager::Config->BEPBR, 0.f, 1.f);
    movement->Throw(PushBackType::Explosion, Away(way, explosionPushBackAngle) *
                                                 Mix(explosionForceRange.y, explosionForceRange.x, share));
}
