#pragma once

#include "game/common/game_event.h"
#include "game/data/rcd.h"

/// How a weapon fights.
enum class Attack {
    None,
    Gun,
    Scope,  // a gun for far targets
    Blade,  // it strikes, and never runs out
    Blast   // hurts all who are near
};

/// What weapons of a kind have in common. What each of them can do is in content/tables/items.csv.
struct WeaponKind {
    SubItemType type = SubItemType::None;
    ClassType user = ClassType::All;  // All: every class may use it
    Attack attack = Attack::None;
    GameEvent quest = GameEvent::Daily_Quest;  // that a kill with it counts for
    int lowAmmo = 0;                           // with fewer shots than this the player is warned
    bool isMain = false;                       // the first weapon of its class
    float RCD::*sharedReload = nullptr;

    /// How long all weapons of the kind wait after a shot of one; 0: each for itself.
    float SharedReload(const RCD& settings) const { return sharedReload ? settings.*sharedReload : 0; }
};

/// An empty one for what is no weapon.
const WeaponKind& KindOf(SubItemType type);
