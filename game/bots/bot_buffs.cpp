// What skills and items do to a bot, and how it looks meanwhile.
#include "engine/time/time.h"
#include "game/bots/bot_controller.h"
#include "game/bots/bot_movement.h"
#include "game/data/remote_config_manager.h"

// ---- Buffs and debuffs. Each kind runs once; another one begins anew.

void BotController::ApplyBuff(BuffType type, float value) {
    EndBuff(type);
    switch (type) {
        case BuffType::Debuff_Weaken_Point:
            PlaySound(SoundId::use_skill_weak_point);
            buffRoutines[type] = ShowFor(3, playerEffects->weakenFx);
            break;
        case BuffType::Debuff_Poison:
            buffRoutines[type] = PoisonRoutine();
            break;
        case BuffType::Buff_Tenacity:
            // Tenacity works at once and starts no routine; its effect shows only if the bot is
            // half dead after the change.
            SetHp(value);
            PlayerEffects::Show(playerEffects->tenacityFx, IsHalfDead());
            break;
        case BuffType::Buff_Gallop:
            buffRoutines[type] = GallopRoutine(value);
            break;
        case BuffType::Buff_Shield:
            // The maximum is cut to a whole number and the shield starts from that: 150.7 gives
            // 150 for both.
            MaxShieldHp = static_cast<int>(value);
            ShieldHp = static_cast<float>(MaxShieldHp);
            PlaySound(SoundId::use_skill_shield);
            buffRoutines[type] = ShieldRoutine();
            break;
        default:
            break;
    }
}

Routine BotController::ShowFor(float seconds, Ref<Object> effect) {
    PlayerEffects::Restart(effect);
    co_await Seconds(seconds);
    PlayerEffects::Show(effect, false);
}

Routine BotController::PoisonRoutine() {
    PlayerEffects::Restart(playerEffects->poisonFx);
    // The end is checked only after each wait of two seconds, so the sound comes at about 0, 2, 4,
    // 6, 8 and 10 seconds. The routine itself takes no health.
    for (const double end = Time::RealNow() + 12; Time::RealNow() < end;) {
        PlaySound(SoundId::use_skill_poison);
        co_await Seconds(2);
    }
    PlayerEffects::Show(playerEffects->poisonFx, false);
}

Routine BotController::GallopRoutine(float seconds) {
    PlayerEffects::Show(playerEffects->gallopFx, true);
    movement->SetSpeed(RemoteConfigManager::Config->MGS);
    co_await Seconds(seconds);
    PlayerEffects::Show(playerEffects->gallopFx, false);
    movement->RestoreRunSpeed();
}

Routine BotController::ShieldRoutine() {
    PlayerEffects::Restart(playerEffects->gunnerShieldFx);
    co_await Seconds(10);
    MaxShieldHp = -1;
    PlayerEffects::Show(playerEffects->gunnerShieldFx, false);
}

// ---- What throws it

void BotController::PushBackByShockWave(int, Vec3 origin, float level) {
    // A bot that is still being thrown, or is dead, ignores the push, so several pushes do not add
    // up.
    if (!movement->CanBeThrown()) return;
    PlayerEffects::Restart(playerEffects->pushBackFx);
    Vec3 way = object->Position() - origin;
    // On the very spot of the wave there is no direction to take, so the bot is thrown backwards.
    if (Dot(way, way) <= 0.001f) way = -object->Forward();
    // The force grows by 0.75 with each level: level 4 gives 8.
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
    // The share is 0 at the centre and 1 from the radius BEPBR outwards. With the default range of
    // 4 to 8 the force is 8 at the centre, 6 at half the radius and 4 at its edge or beyond.
    const float share = std::clamp(Length(way) / RemoteConfigManager::Config->BEPBR, 0.f, 1.f);
    movement->Throw(PushBackType::Explosion, Away(way, explosionPushBackAngle) *
                                                 Mix(explosionForceRange.y, explosionForceRange.x, share));
}
