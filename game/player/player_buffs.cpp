/*
 * Runs one timed routine per kind of buff, which shows the effect, plays the sound and undoes the
 * buff when its time is up. Begin starts or renews it, and End cuts it short. Cutting a routine
 * short skips the steps at its end, so End cleans up on its own, including the icons on the screen
 * of the local player.
 */
#include "game/player/player_buffs.h"

#include "engine/time/time.h"
#include "game/core/sound_manager.h"
#include "game/hud/gameplay_ui.h"
#include "game/match/player_in_gameplay.h"
#include "game/match/tell.h"
#include "game/player/player_effects.h"

COMPONENT(PlayerBuffs)

namespace {

SoundId SoundOf(BuffType type) {
    switch (type) {
        case BuffType::Debuff_Weaken_Point:
            return SoundId::use_skill_weak_point;
        case BuffType::Debuff_Poison:
            return SoundId::use_skill_poison;
        case BuffType::Buff_Shield:
            return SoundId::use_skill_shield;
        default:
            return SoundId::None;
    }
}

}  // namespace

void PlayerBuffs::OnCreated() {
    player = object->Get<IPlayerInGameplay>();
    effects = object->GetBelow<PlayerEffects>();
}

void PlayerBuffs::Begin(BuffType type, float seconds) {
    auto& routine = buffRoutines[type];
    // A renewal drops the old routine with its closing steps, so the buff runs on for the new time
    // without ending in between.
    routine.Stop();
    routine = Last(type, seconds);
}

bool PlayerBuffs::Has(BuffType type) const {
    const auto found = buffRoutines.find(type);
    return found != buffRoutines.end() && found->second.IsRunning();
}

Routine PlayerBuffs::Last(BuffType type, float seconds) {
    const bool isPoison = type == BuffType::Debuff_Poison;
    if (player->IsLocal()) {
        Tell(&GameplayUi::ShowBuffIcon, type, seconds, true, isPoison);
        // Each renewal of a poison shows one more icon; two in a row make 2 here, and End then
        // removes two.
        poisonIcons += isPoison;
    }
    PlayerEffects::Restart(EffectOf(type));
    if (type == BuffType::Buff_Gallop) player->Gallop(true);

    const auto voice = object->Get<AudioSource>();
    if (isPoison) {  // its damage comes from the server
        // Time is checked only between waits: 5 seconds of poison sound at 0, 2 and 4 and run out
        // at 6.
        for (const double end = Time::Now() + seconds; Time::Now() < end;) {
            SoundManager::PlayOn(voice, SoundOf(type));
            co_await Seconds(2);
        }
        poisonIcons = 0;
    } else {
        SoundManager::PlayOn(voice, SoundOf(type));
        co_await Seconds(seconds);
    }

    PlayerEffects::Show(EffectOf(type), false);
    if (type == BuffType::Buff_Gallop) player->Gallop(false);
    if (type == BuffType::Buff_Latent) player->EndLatent();
    if (type == BuffType::Buff_Shield) player->MaxShieldHp = -1;
}

void PlayerBuffs::End(BuffType type) {
    // Has must come first: it keeps the lookup below from adding an entry while EndAll walks
    // through the map.
    if (!Has(type)) return;
    buffRoutines[type].Stop();
    PlayerEffects::Show(EffectOf(type), false);
    if (type == BuffType::Buff_Gallop) player->Gallop(false);
    if (!player->IsLocal()) return;
    const int icons = type == BuffType::Debuff_Poison ? std::exchange(poisonIcons, 0) : 1;
    for (int i = 0; i < icons; ++i) Tell(&GameplayUi::RemoveBuffIcon, type);
}

void PlayerBuffs::EndAll() {
    for (const auto& [type, routine] : buffRoutines) End(type);
}

Ref<Object> PlayerBuffs::EffectOf(BuffType type) const {
    switch (type) {
        case BuffType::Debuff_Weaken_Point:
            return effects->weakenFx;
        case BuffType::Debuff_Poison:
            return effects->poisonFx;
        case BuffType::Buff_Gallop:
            return effects->gallopFx;
        case BuffType::Buff_Shield:
            return effects->gunnerShieldFx;
        default:
            return nullptr;
    }
}
