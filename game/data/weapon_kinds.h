#pragma once

#include <span>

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
    SkillType improvedBy = SkillType::None;    // a passive skill of its class
    bool isMain = false;                       // the first weapon of its class
    bool isForNearTargets = false;             // of a gun; blades always are
    bool isThrown = false;                     // by hand, which is not so far
    bool isDrawn = false;                      // a bow: it shoots when the button is let go
    int lowAmmo = 0;                           // with fewer shots than this the player is warned
    float botError = 1;                        // bots aim so much farther beside the target
    float RCD::*walkShare = &RCD::SRWRASD;     // of his speed that is left to who shoots
    float RCD::*sharedReload = nullptr;

    /// How long all weapons of the kind wait after a shot of one; 0: each for itself.
    float SharedReload(const RCD& settings) const { return sharedReload ? settings.*sharedReload : 0; }
};

std::span<const WeaponKind> WeaponKinds();
/// An empty one for what is no weapon.
const WeaponKind& KindOf(SubItemType type);
