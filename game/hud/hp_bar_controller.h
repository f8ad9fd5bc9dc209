#pragma once

#include "game/hud/hp_bar_item.h"
#include "game/match/player_in_gameplay.h"

/// Shows the health of friends, of what they have placed, and of the enemy under the crosshair; with that it
/// finds out whom the player aims at.
class HpBarController : public Component {
public:
    static constexpr int order = 100;  // after the camera
    static inline Ref<HpBarController> Instance;

    /// The player has left, and what he has placed has gone with him.
    void Forget(const std::string& player);

private:
    void OnCreated() override { Instance = this; }
    void LateUpdate() override;

    using Bars = OrderedMap<std::string, Ref<HpBarItem>>;  // by the name of the player or owner

    void UpdateAllyBars();
    template <class Things>
    void UpdateThingBars(const Things& things, Bars& bars, HpBarTargetType type);
    void UpdateAimedTarget();
    void KeepApart();

    const Ref<HpBarItem>& BarOf(Bars& bars, HpBarTargetType type, const std::string& key);
    static void HideBar(const Bars& bars, const std::string& key);

    Ref<HpBarItem> hpBarItemPrefab;

    Bars playerBars, machineHealBars, snareBars;
    Ref<HpBarItem> aimedBar;  // of the enemy under the crosshair
};
