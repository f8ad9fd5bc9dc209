#include "game/player/player_effects.h"

COMPONENT(PlayerEffects, pushBackFx, weakenFx, poisonFx, gunnerShieldFx, gallopFx, tenacityFx, spurtStartFx,
          spurtingFx, spurtingFxStyle2, jumpFx, flyFx)

void PlayerEffects::HideAll() {
    object->ForEachChild([](Object& effect) { effect.SetActive(false); });
}

void PlayerEffects::Restart(const Ref<Object>& effect) {
    Show(effect, false);
    Show(effect, true);
}
