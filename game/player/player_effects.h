#pragma once

#include "engine/object/object.h"

/// What can be seen around the body of a player: one object for each effect, directly below.
class PlayerEffects : public Component {
public:
    void HideAll();
    /// It looks different with each style of weapon.
    void StartSpurt(int weaponStyle);
    void EndSpurt();
    /// From its beginning.
    static void Restart(const Ref<Object>& effect);
    static void Show(const Ref<Object>& effect, bool on) {
        if (effect) effect->SetActive(on);
    }

    Ref<Object> pushBackFx, weakenFx, poisonFx, gunnerShieldFx, gallopFx, tenacityFx;
    Ref<Object> spurtStartFx, spurtingFx, spurtingFxStyle2;
    Ref<Object> jumpFx, flyFx;
};
