#pragma once

#include <vector>

#include "engine/data/math.h"
#include "engine/object/ref.h"

class IPlayerInGameplay;

/// Somebody who fights by the buttons of the HUD, sees only what is in front of the hero and aims as people do.
class HudPlayer {
public:
    /// Before each frame. Without an enemy in view he runs from place to place, or after somebody he knows of.
    void Play(float seconds, const Ref<IPlayerInGameplay>& quarry = nullptr);

private:
    Ref<IPlayerInGameplay> FindTarget() const;
    void Aim(float seconds);
    Vec3 ChooseWay(float seconds, const Ref<IPlayerInGameplay>& quarry);

    float seenFor_ = 0, strafeFor_ = 0, side_ = 1;
    Vec2 error_;
    std::vector<Vec3> way_;
    float replanIn_ = 0;
    bool isFiring_ = false;
};
