#pragma once

#include "engine/time/task.h"
#include "game/weapons/bullet.h"
#include "game/weapons/character_weapon_in_gameplay.h"

/// A weapon that sends something off: out of a magazine, and from a pool of projectiles.
class ShootingWeapon : public CharacterWeaponInGameplay {
public:
    void Initialize(const Ref<IPlayerInGameplay>& owner, const Shared<ItemRecord>& item, int index) override;
    WeaponShot ShootLocal(int freeShot) override;
    WeaponShot ShootBot(int freeShot, Vec3 target) override;
    Shared<SoundData> ReplayRemoteShot(const Ref<Object>& firePoint, std::span<const Vec3> directions,
                                       int bulletId) override;
    void OnOutOfAmmo() override;

    Ref<Bullet> bulletTemplate;  // none until it is loaded: nothing is shot

protected:
    /// From the point where the shot begins; of any length.
    virtual Vec3 AimLocal(Vec3 from) = 0;
    virtual Vec3 AimBot(Vec3 from, Vec3 target) { return target - from; }
    virtual Ref<Object> BotFirePoint() const;
    virtual int BulletsPerShot() const { return 1; }
    virtual bool HasFreeShots() const { return false; }
    /// What one sees of a shot at the weapon.
    virtual void ShowShot();

private:
    Task<> LoadBulletTemplateAsync();
    Task<> ReloadForBotAsync();
    Ref<Bullet> TakeBullet(Vec3 from, Vec3 direction);

    std::string bulletPrefabReference;
    std::vector<Vec3> lastDirections;  // where the last shot went
};
