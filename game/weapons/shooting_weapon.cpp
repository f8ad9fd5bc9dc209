/*
 * Fires bullets from a pool for the local player, for bots and for replayed remote shots. All
 * three ways show the shot, empty lastDirections and take each bullet through TakeBullet, which
 * notes its direction; the local and bot shots hand that list back with the sound. Nothing can be
 * fired until LoadBulletTemplateAsync has set bulletTemplate, so each way tests it first. Ammo is
 * taken before the launch, and OnOutOfAmmo starts the reload of a bot or tells the HUD.
 */
#include "game/weapons/shooting_weapon.h"

#include "game/core/addressable_manager.h"
#include "game/core/pool_manager.h"
#include "game/core/sound_manager.h"
#include "game/hud/gameplay_ui.h"
#include "game/match/player_in_gameplay.h"
#include "game/match/tell.h"
#include "game/player/camera_follow_player.h"
#include "game/weapons/effect_controller.h"

COMPONENT(ShootingWeapon, bulletPrefabReference)

// Before it is drawn: a skill shoots in the same moment.
void ShootingWeapon::Initialize(const Ref<IPlayerInGameplay>& owner, const Shared<ItemRecord>& item,
                                int index) {
    CharacterWeaponInGameplay::Initialize(owner, item, index);
    LoadBulletTemplateAsync();
}

Task<> ShootingWeapon::LoadBulletTemplateAsync() {
    const auto loading = AddressableManager::LoadAssetAsync(bulletPrefabReference);
    const auto asset = co_await loading;
    // If the load fails, bulletTemplate stays as it was, and without one the weapon does not fire.
    if (asset) bulletTemplate = asset->Get<Bullet>();
}

WeaponShot ShootingWeapon::ShootLocal(int freeShot) {
    // A free shot needs both the weapon's leave and a freeShot other than 0. It works with an
    // empty magazine and takes nothing from it, but not during a reload.
    const bool isFree = HasFreeShots() && freeShot != 0;
    if (!bulletTemplate || IsReloading || (Ammo < 1 && !isFree)) return {};
    if (!isFree) {
        --Ammo;
        MarkShot();
        Tell(&GameplayUi::UpdateWeaponSlot, this);
    }
    ShowShot();
    lastDirections.clear();
    const Vec3 from = owner->FirePoint->Position();
    // AimLocal is asked anew for each bullet, so several bullets of one shot can spread.
    for (int i = BulletsPerShot(); i > 0; --i) TakeBullet(from, AimLocal(from))->Launch(WeaponIndex, owner);
    Tell(&CameraFollowPlayer::Shake, CameraFollowPlayer::ShakeByShot, 0.f, 0.f);
    return {lastDirections, SoundManager::Find(shootSound)};
}

WeaponShot ShootingWeapon::ShootBot(int freeShot, Vec3 target) {
    // A bot needs a round in the magazine even for a free shot, though that does not use it up.
    if (!bulletTemplate || IsReloading || Ammo < 1) return {};
    if (!HasFreeShots() || freeShot == 0) {
        --Ammo;
        MarkShot();
    }
    ShowShot();
    lastDirections.clear();
    const Vec3 from = BotFirePoint()->Position();
    for (int i = BulletsPerShot(); i > 0; --i)
        TakeBullet(from, AimBot(from, target))->Launch(WeaponIndex, owner);
    return {lastDirections, SoundManager::Find(shootSound)};
}

Shared<SoundData> ShootingWeapon::ReplayRemoteShot(const Ref<Object>& firePoint,
                                                   std::span<const Vec3> directions, int bulletId) {
    if (!bulletTemplate) return nullptr;
    ShowShot();
    lastDirections.clear();
    // The ids run on from the first: three directions with bulletId 40 give 40, 41 and 42.
    for (const Vec3 direction : directions)
        TakeBullet(firePoint->Position(), direction)->LaunchRemote(WeaponIndex, owner, bulletId++);
    return SoundManager::Find(shootSound);
}

Ref<Object> ShootingWeapon::BotFirePoint() const { return owner->FirePoint; }

Ref<Bullet> ShootingWeapon::TakeBullet(Vec3 from, Vec3 direction) {
    const auto bullet = PoolManager::GetPooledComponent(bulletTemplate);
    bullet->object->SetParent(nullptr);  // an arrow may have stuck to somebody
    bullet->object->SetPosition(from);
    bullet->object->SetRotation(Look(direction));
    bullet->object->SetActive(true);
    // Read back from the turned object, so that the list holds the direction in which the bullet
    // really faces.
    lastDirections.push_back(bullet->object->Forward());
    return bullet;
}

void ShootingWeapon::ShowShot() {
    if (!muzzleFlash) return;
    const float size = EffectController::ShareBeforeEye(muzzleFlash->Position());
    muzzleFlash->Find("Flash")->SetLocalScale({size, size, size});
    // Off and on again, so that a flash still showing from the last shot starts anew.
    muzzleFlash->SetActive(false);
    muzzleFlash->SetActive(true);
}

void ShootingWeapon::OnOutOfAmmo() {
    // With rounds left there is nothing to do, so a call too many does no harm.
    if (Ammo > 0) return;
    if (owner->IsBot()) {
        ReloadForBotAsync();
    } else {
        Tell(&GameplayUi::HandleEmptyMagazine);
    }
}

// The HUD reloads for the person at this device.
Task<> ShootingWeapon::ReloadForBotAsync() {
    PlayOwnSound(reloadSound);
    co_await Seconds(ReloadDuration);
    // The rounds come only after the wait, so until then the bot's shots are still refused.
    Ammo = MagazineSize;
}
