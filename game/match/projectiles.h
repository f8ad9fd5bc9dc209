#pragma once

#include <unordered_map>

#include "engine/object/object.h"

class Bullet;

/// What flies about in a match. Every device knows a projectile by its owner and number.
class Projectiles {
public:
    int NextBulletId = -1;  // the last one that was given

    /// Others hear of his projectiles from now on.
    void AddOwner(const std::string& name) { bulletsByOwner[name]; }

    int RegisterBullet(const std::string& ownerName, const Ref<Bullet>& bullet);
    /// One that another device has numbered.
    void RegisterBulletWithId(const std::string& ownerName, const Ref<Bullet>& bullet, int id);
    /// Forgets it and returns it to its pool.
    void ReleaseBullet(const Ref<Bullet>& bullet, const std::string& ownerName, int id);
    /// None when it flies no more.
    Ref<Bullet> FindBullet(const std::string& ownerName, int id) const;

private:
    // Of one owner only a few are in flight: a list of them costs no memory for a shot.
    struct FlyingBullet {
        int id;
        Ref<Bullet> bullet;
    };
    static void Keep(std::vector<FlyingBullet>& bullets, const FlyingBullet& bullet);
    std::unordered_map<std::string, std::vector<FlyingBullet>> bulletsByOwner;
};
