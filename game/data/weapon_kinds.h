#pragma once

#include <limits>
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

/// How arms move at a shot.
struct ShotMotion {
    float clipSeconds = 0;                 // 0: at the clip's own speed
    const char* reloadingClip = nullptr;   // one of its own, which loads the next shot too
    bool ikLeft = false, aimLeft = false;  // which rigs lead the left arm
    bool body = true;                      // and the body
    bool counts = false;                   // blows that follow each other differ
    bool plays = true;
};

/// How a weapon lies on icons: turned to the side, then in the picture.
struct IconPose {
    float yaw = 112, roll = 32;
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

    // How it looks. Its clips are below Weapon_ID in content/models/characters.
    static constexpr int never = std::numeric_limits<int>::max();
    int heldLeftFromStyle = never;                // the weaponStyle from which on the left hand has it
    std::vector<ShotMotion> shots{ShotMotion()};  // by weaponStyle; the last one for all that follow
    float reloadClipSeconds = 0;                  // 0: it has none, or its shot does it
    IconPose icon;

    /// How long all weapons of the kind wait after a shot of one; 0: each for itself.
    float SharedReload(const RCD& settings) const { return sharedReload ? settings.*sharedReload : 0; }
    const ShotMotion& ShotOf(int weaponStyle) const {
        return shots[std::min<std::size_t>(weaponStyle, shots.size() - 1)];
    }
};

std::span<const WeaponKind> WeaponKinds();
/// An empty one for what is no weapon.
const WeaponKind& KindOf(SubItemType type);
