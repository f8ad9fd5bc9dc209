#pragma once

#include <optional>
#include <unordered_map>

#include "engine/object/object.h"

class Bullet;

/// What flies about in a match. Every device knows a projectile by its owner and number.
class Projectiles {
public:
    int NextBulletId = -1;  // the last one that was given

    /// Others hear of his projectiles from now on.
    void AddOwner(const std::string& name) { owners[name]; }

    int RegisterBullet(const std::string& ownerName, const Ref<Bullet>& bullet);
    /// One that another device has numbered.
    void RegisterBulletWithId(const std::string& ownerName, const Ref<Bullet>& bullet, int id);
    /// Forgets it and returns it to its pool.
    void ReleaseBullet(const Ref<Bullet>& bullet, const std::string& ownerName, int id);
    /// None when it flies no more.
    Ref<Bullet> FindBullet(const std::string& ownerName, int id) const;

    /// Whether it has been seen on this device, or one that was shot after it.
    bool HasFlown(const std::string& ownerName, int id) const;
    /// It has exploded there before its shot was seen.
    void NoteEarlyBlast(const std::string& ownerName, int id, Vec3 point);
    /// None when it has not exploded yet.
    std::optional<Vec3> TakeEarlyBlast(const std::string& ownerName, int id);

private:
    // Of one owner only a few are in flight: a list of them costs no memory for a shot.
    struct FlyingBullet {
        int id;
        Ref<Bullet> bullet;
    };
    struct Blast {
        int id;
        Vec3 point;
    };
    struct Owner {
        void Keep(const FlyingBullet& bullet);

        std::vector<FlyingBullet> bullets;
        int last = -1;
        std::optional<Blast> earlyBlast;
    };
    std::unordered_map<std::string, Owner> owners;
};
