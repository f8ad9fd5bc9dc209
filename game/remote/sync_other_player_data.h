#pragma once

#include <string>
#include <vector>

#include "engine/data/math.h"
#include "game/data/sync_special_key.h"

/// One moment of a player on another device, and what he did then.
struct SyncOtherPlayerData {
    float SyncTime = 0;  // by his match clock
    int TotalDead = 0;
    Vec3 StandPosition;
    Vec3 Rotation;
    std::string Velocity;  // empty: he stood still
    Vec3 AimPosition;
    SyncSpecialKey SpecialKey = SyncSpecialKey::None;
    int WeaponIndex = 0;
    bool IsActiveSkillLatent = false;
    std::vector<Vec3> ShootForwards;  // of a shot; or where something was placed, and its numbers
    int StartBulletSpawnedID = -1;    // the others follow it
    float SpinAngle = 0;
    float ReloadTime = 2;
};
