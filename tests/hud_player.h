#pragma once

#include <optional>
#include <vector>

#include "engine/data/math.h"
#include "engine/object/ref.h"

class IPlayerInGameplay;

/// Somebody who fights by the buttons of the HUD. He sees what is in front of the hero, and aims as people
/// do.
class HudPlayer {
public:
    /// Before each frame. Without an enemy in view he runs to the goal, or about.
    void Play(float seconds, std::optional<Vec3> goal = {});
    /// Lets go of everything.
    void Rest();

private:
    Ref<IPlayerInGameplay> FindTarget() const;
    void Aim(float seconds, const Ref<IPlayerInGameplay>& target);
    void TakeWeaponFor(float distance);
    static bool IsReady(bool seesEnemy);
    Vec3 ChooseWay(float seconds, std::optional<Vec3> goal);

    float seenFor_ = 0, strafeFor_ = 0, side_ = 1;
    Vec2 error_;
    std::vector<Vec3> way_;
    float replanIn_ = 0;
    bool isFiring_ = false;
};
