#include "game/match/projectiles.h"

#include "game/core/pool_manager.h"
#include "game/weapons/bullet.h"

int Projectiles::RegisterBullet(const std::string& ownerName, const Ref<Bullet>& bullet) {
    constexpr int last = std::numeric_limits<int>::max() - 1;
    NextBulletId = NextBulletId == last ? 0 : NextBulletId + 1;
    Keep(bulletsByOwner[ownerName], {NextBulletId, bullet});
    return NextBulletId;
}

void Projectiles::RegisterBulletWithId(const std::string& ownerName, const Ref<Bullet>& bullet, int id) {
    const auto bullets = bulletsByOwner.find(ownerName);
    if (bullets != bulletsByOwner.end()) Keep(bullets->second, {id, bullet});
}

void Projectiles::Keep(std::vector<FlyingBullet>& bullets, const FlyingBullet& bullet) {
    const auto same = std::ranges::find(bullets, bullet.id, &FlyingBullet::id);
    same == bullets.end() ? bullets.push_back(bullet) : void(*same = bullet);
}

void Projectiles::ReleaseBullet(const Ref<Bullet>& bullet, const std::string& ownerName, int id) {
    const auto bullets = bulletsByOwner.find(ownerName);
    if (bullets != bulletsByOwner.end()) {
        const auto gone = std::ranges::find(bullets->second, id, &FlyingBullet::id);
        if (gone != bullets->second.end()) {
            *gone = bullets->second.back();
            bullets->second.pop_back();
        }
    }
    PoolManager::ReturnPooledComponent(bullet);
}

Ref<Bullet> Projectiles::FindBullet(const std::string& ownerName, int id) const {
    const auto bullets = bulletsByOwner.find(ownerName);
    if (bullets == bulletsByOwner.end()) return nullptr;
    const auto found = std::ranges::find(bullets->second, id, &FlyingBullet::id);
    return found != bullets->second.end() && found->bullet && found->bullet->object->IsActive()
               ? found->bullet
               : nullptr;
}
