/*
 * Switches the effect objects around a player on and off. Restart and EndSpurt go through Show,
 * which skips an effect that is not set.
 */
#include "game/player/player_effects.h"

COMPONENT(PlayerEffects, pushBackFx, weakenFx, poisonFx, gunnerShieldFx, gallopFx, tenacityFx, spurtStartFx,
          spurtingFx, spurtingFxStyle2, jumpFx, flyFx)

void PlayerEffects::HideAll() {
    object->ForEachChild([](Object& effect) { effect.SetActive(false); });
}

void PlayerEffects::Restart(const Ref<Object>& effect) {
    // An effect that is still on has to go off first, or switching it on would change nothing.
    Show(effect, false);
    Show(effect, true);
}

void PlayerEffects::StartSpurt(int weaponStyle) {
    // Style 3 has one effect of its own, style 0 has two, and other styles show nothing.
    if (weaponStyle == 3) Restart(spurtingFxStyle2);
    if (weaponStyle != 0) return;
    Restart(spurtStartFx);
    Restart(spurtingFx);
}

void PlayerEffects::EndSpurt() {
    Show(spurtStartFx, false);
    Show(spurtingFx, false);
}
