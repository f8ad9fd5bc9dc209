#pragma once

#include <functional>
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
    using End = std::function<void(Bullet&)>;
    /// What it has met is told before its shot is seen.
    void NoteEarlyEnd(const std::string& ownerName, int id, End end);
    /// None when it still flies.
    End TakeEarlyEnd(const std::string& ownerName, int id);

private:
    // Of one owner only a few are in flight: a list of them costs no memory for a shot.
    struct FlyingBullet {
        int id;
        Ref<Bullet> bullet;
    };
    struct Owner {
        void Keep(const FlyingBullet& bullet);

        std::vector<FlyingBullet> bullets;
        int last = -1;
        int ended = -1;  // before it was seen
        End end;
    };
    std::unordered_map<std::string, Owner> owners;
};
