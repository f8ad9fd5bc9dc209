/*
 * Runs the timed buffs and debuffs of the local hero. ApplyBuff ends the running effect of the
 * same kind, then keeps a new routine in buffRoutines under its type. Such a routine shows the
 * icon and the effect, waits, and undoes what it has set. Tenacity has no routine: it changes the
 * HP at once.
 */
#include "engine/time/time.h"
#include "game/data/remote_config_manager.h"
#include "game/hud/gameplay_ui.h"
#include "game/match/tell.h"
#include "game/player/local_player_controller.h"

void LocalPlayerController::Cure(BuffType debuff, const Ref<Object>& effect) {
    if (!HasBuff(debuff)) return;
    // Each PoisonRoutine adds one to poisonIcons, and a routine that is cut short by the next dose
    // does not reach the line that zeroes it. After two doses in a row the count is 2, so the HUD
    // is told twice; the exchange leaves 0 for the next poisoning.
    const int icons = debuff == BuffType::Debuff_Poison ? std::exchange(poisonIcons, 0) : 1;
    for (int i = 0; i < icons; ++i) Tell(&GameplayUi::RemoveBuffIcon, debuff);
    IPlayerInGameplay::Cure(debuff, effect);
}

// ---- Buffs and debuffs. Each kind runs once; another one begins anew.

void LocalPlayerController::ApplyBuff(BuffType type, float value) {
    EndBuff(type);
    switch (type) {
        case BuffType::Debuff_Weaken_Point:
            buffRoutines[type] = WeakenRoutine();
            break;
        case BuffType::Debuff_Poison:
            buffRoutines[type] = PoisonRoutine();
            break;
        case BuffType::Buff_Tenacity:
            SetHp(value);
            ShowHp();
            PlayerEffects::Show(playerEffects->tenacityFx, IsHalfDead());
            break;
        case BuffType::Buff_Gallop:
            buffRoutines[type] = GallopRoutine(value);
            break;
        case BuffType::Buff_Latent:
            buffRoutines[type] = LatentRoutine(value);
            break;
        case BuffType::Buff_Shield:
            // The cast drops a fraction: 150.7 gives a shield of 150, and ShieldHp begins equal to
            // that maximum.
            MaxShieldHp = static_cast<int>(value);
            ShieldHp = static_cast<float>(MaxShieldHp);
            buffRoutines[type] = ShieldRoutine();
            break;
        default:
            break;
    }
}

Routine LocalPlayerController::WeakenRoutine() {
    constexpr float seconds = 3;
    Tell(&GameplayUi::ShowBuffIcon, BuffType::Debuff_Weaken_Point, seconds, true, false);
    PlaySound(SoundId::use_skill_weak_point);
    PlayerEffects::Restart(playerEffects->weakenFx);
    co_await Seconds(seconds);
    PlayerEffects::Show(playerEffects->weakenFx, false);
}

// Its damage comes from the server.
Routine LocalPlayerController::PoisonRoutine() {
    constexpr float seconds = 12;
    Tell(&GameplayUi::ShowBuffIcon, BuffType::Debuff_Poison, seconds, true, true);
    ++poisonIcons;
    PlayerEffects::Restart(playerEffects->poisonFx);
    const double start = Time::RealNow();
    // The clock is looked at only between waits of 2 seconds. The sound plays at about 0, 2, 4, 6,
    // 8 and 10 seconds, and the check near 12 ends the loop.
    while (Time::RealNow() - start < seconds) {
        PlaySound(SoundId::use_skill_poison);
        co_await Seconds(2);
    }
    poisonIcons = 0;
    PlayerEffects::Show(playerEffects->poisonFx, false);
}

Routine LocalPlayerController::GallopRoutine(float seconds) {
    Tell(&GameplayUi::ShowBuffIcon, BuffType::Buff_Gallop, seconds, true, false);
    PlayerEffects::Show(playerEffects->gallopFx, true);
    gallopSpeed = RemoteConfigManager::Config->MGS;
    co_await Seconds(seconds);
    // StopAll sets this to -1 as well, since a routine stopped during its wait does not get here.
    gallopSpeed = -1;
    PlayerEffects::Show(playerEffects->gallopFx, false);
}

Routine LocalPlayerController::LatentRoutine(float seconds) {
    Tell(&GameplayUi::ShowBuffIcon, BuffType::Buff_Latent, seconds, true, false);
    co_await Seconds(seconds);
    SetLatent(false, true);
}

Routine LocalPlayerController::ShieldRoutine() {
    constexpr float seconds = 10;
    PlaySound(SoundId::use_skill_shield);
    Tell(&GameplayUi::ShowBuffIcon, BuffType::Buff_Shield, seconds, true, false);
    PlayerEffects::Restart(playerEffects->gunnerShieldFx);
    co_await Seconds(seconds);
    MaxShieldHp = -1;
    PlayerEffects::Show(playerEffects->gunnerShieldFx, false);
}
