/*
 * Keeps the projectiles in flight, listed by owner and number, so that news about one can be
 * matched to its object. A bullet is registered under a number made here or one received, looked
 * up while it flies, and released to its pool at the end. An end reported before its shot waits
 * with the owner until it is taken.
 */
#include "game/match/projectiles.h"

#include "game/core/pool_manager.h"
#include "game/weapons/bullet.h"

int Projectiles::RegisterBullet(const std::string& ownerName, const Ref<Bullet>& bullet) {
    constexpr int last = std::numeric_limits<int>::max() - 1;
    // One counter serves all owners, so the numbers of one owner may have gaps. The first is 0,
    // and it starts there again before the int can overflow.
    NextBulletId = NextBulletId == last ? 0 : NextBulletId + 1;
    owners[ownerName].Keep({NextBulletId, bullet});
    return NextBulletId;
}

void Projectiles::RegisterBulletWithId(const std::string& ownerName, const Ref<Bullet>& bullet, int id) {
    const auto owner = owners.find(ownerName);
    // An owner who is not known is not added here, so the bullet stays unlisted; AddOwner has to
    // come first.
    if (owner != owners.end()) owner->second.Keep({id, bullet});
}

void Projectiles::Owner::Keep(const FlyingBullet& bullet) {
    last = bullet.id;
    const auto same = std::ranges::find(bullets, bullet.id, &FlyingBullet::id);
    // A number that is listed already gets the new bullet in its place, so no number stands twice.
    same == bullets.end() ? bullets.push_back(bullet) : void(*same = bullet);
}

void Projectiles::ReleaseBullet(const Ref<Bullet>& bullet, const std::string& ownerName, int id) {
    const auto owner = owners.find(ownerName);
    if (owner != owners.end()) {
        auto& bullets = owner->second.bullets;
        const auto gone = std::ranges::find(bullets, id, &FlyingBullet::id);
        if (gone != bullets.end()) {
            *gone = bullets.back();
            // The last entry has filled the gap, which is quick but changes the order of the list.
            bullets.pop_back();
        }
    }
    // Done even if the bullet was not listed.
    PoolManager::ReturnPooledComponent(bullet);
}

Ref<Bullet> Projectiles::FindBullet(const std::string& ownerName, int id) const {
    const auto owner = owners.find(ownerName);
    if (owner == owners.end()) return nullptr;
    const auto& bullets = owner->second.bullets;
    const auto found = std::ranges::find(bullets, id, &FlyingBullet::id);
    return found != bullets.end() && found->bullet && found->bullet->object->IsActive() ? found->bullet
                                                                                        : nullptr;
}

bool Projectiles::HasFlown(const std::string& ownerName, int id) const {
    const auto owner = owners.find(ownerName);
    // With 7 as the latest number, 5 has flown and 8 has not.
    return owner != owners.end() && id <= owner->second.last;
}

void Projectiles::NoteEarlyEnd(const std::string& ownerName, int id, End end) {
    auto& owner = owners[ownerName];
    // There is room for one end per owner; a newer one replaces it.
    owner.ended = id;
    owner.end = std::move(end);
}

Projectiles::End Projectiles::TakeEarlyEnd(const std::string& ownerName, int id) {
    const auto owner = owners.find(ownerName);
    // Taking it empties the slot, so a second call gets an empty function; test it before calling.
    return owner != owners.end() && owner->second.ended == id ? std::exchange(owner->second.end, {}) : End();
}
