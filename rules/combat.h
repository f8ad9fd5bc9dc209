#pragma once

#include "game/data/data3.h"

/// Metres a second in a roll; the dash of an assassin is three times as fast.
constexpr std::uint8_t spinSpeed = 8;
constexpr float spinSeconds = 0.5f;
constexpr float runForwards = 1.2f;  // as fast as to the other sides

/// What a hit finds.
struct Target {
    int health = 0;
    int maxHealth = 0;
    int shield = 0;            // takes the damage first
    int armour = 0;            // of what it wears
    bool isWeakened = false;   // by a skill
    bool isProtected = false;  // it has just come into the match
};

struct Damage {
    int amount = 0;
    bool isCritical = false;
    bool isOnWeakPoint = false;  // the target is weakened, or nearly dead
};

/// What was between a shot and its target.
enum class Cover { None, Shield, Ground };

/// How fast a weapon fires; the weapon's bonuses must have been read.
struct FireStats {
    float interval = 0;  // seconds
    float reload = 0;
    int magazine = 0;
};
FireStats FireStatsOf(const ItemRecord& weapon);

/// What was in the way of a hit; none for those of skills.
constexpr Cover CoverIn(HitKind hit) {
    return hit == HitKind::BehindShield   ? Cover::Shield
           : hit == HitKind::BehindGround ? Cover::Ground
                                          : Cover::None;
}

constexpr bool IsOfSnare(HitKind kind) {
    return kind == HitKind::BySnare || kind == HitKind::BesideSnare || kind == HitKind::BehindGround;
}
inline constexpr float behindCover = 0.3f;  // the share of the damage that is left

/// What a shot does at this distance, chance included. The weapon's bonuses must have been read. Who has
/// learned to pierce has more critical hits with some weapons, in percent of all.
Damage RollDamage(const ItemRecord& weapon, float distance, Cover cover, const Target& target,
                  float piercing = 0);

/// The share of a weapon's damage that is left at a distance.
float DamageShareAt(const ItemRecord& weapon, float distance);

/// What armour leaves of a hit; who wears things that pierce it meets less. Nothing reaches the protected.
int DamageThrough(int damage, const Target& target, int piercing);

/// Who wears things for it recovers so often by himself.
inline constexpr float recoverySeconds = 5;

struct Outcome {
    int health = 0;  // what the target has left
    bool isKill = false;
};
Outcome TakeDamage(const Target& target, int damage);

/// Points for a kill where kills are the goal, and more for the second and later ones without dying.
struct KillPoints {
    int kill = 0;
    int streak = 0;
};
KillPoints PointsForKill(GameMode mode, int streak);

inline constexpr float pointsForDamage = 0.01f;  // for each health that it takes
inline constexpr int pointsForRevenge = 45;      // for the death of one's last killer
inline constexpr int pointsForAssist = 6;
inline constexpr double assistSeconds = 4;  // between the help and the death

/// The health that falling from this height in metres costs; the zone below the map counts as
/// FallRequest::killZone.
int FallDamage(int height);
