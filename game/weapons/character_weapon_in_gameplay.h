#pragma once

#include <span>

#include "engine/data/date_time.h"
#include "engine/draw/mesh_renderer.h"
#include "engine/sound/audio_source.h"
#include "game/data/game_tables.h"
#include "game/data/sound_data.h"
#include "game/player/recoil_cam.h"
#include "game/weapons/character_item_in_gameplay.h"

using WeaponSkinRecord = struct Data16;

/// What a shot has done, for the one who tells others of it. No directions: there was no shot.
struct WeaponShot {
    std::span<const Vec3> directions;  // until the next shot of this weapon
    Shared<SoundData> sound;           // for the shooter to play; none: silent
};

/// A weapon in somebody's hand.
class CharacterWeaponInGameplay : public CharacterItemInGameplay {
public:
    void Initialize(const Ref<IPlayerInGameplay>& owner, const Shared<ItemRecord>& item, int index) override;
    void AttachToPoints(const Shared<ItemRecord>& item, const AvatarSockets& sockets) override;

    // ---- Shots. A free one needs no ammunition; only the bow has them.

    /// Whether the last shot is long enough ago.
    bool CanShoot() const;
    /// The person at this device shoots where the camera aims.
    virtual WeaponShot ShootLocal(int freeShot) = 0;
    virtual WeaponShot ShootBot(int freeShot, Vec3 target) = 0;
    /// Shows what a player has done elsewhere, and returns its sound.
    virtual Shared<SoundData> ReplayRemoteShot(const Ref<Object>& firePoint, std::span<const Vec3> directions,
                                               int bulletId) = 0;
    /// After each shot that was not free: starts the reload when the magazine is empty.
    virtual void OnOutOfAmmo() {}
    /// Strikes whom a dash meets, and adds them to those that it leaves alone.
    virtual void DashAttack(std::vector<Ref<IPlayerInGameplay>>& /*ignored*/) {}

    // ---- Ammunition

    int Ammo = 0;
    int MagazineSize = 0;
    float FireInterval = 0;    // seconds between two shots
    float ReloadDuration = 0;  // seconds; of launchers also between two shots
    float AmmoRatio() const { return MagazineSize == 0 ? 1 : static_cast<float>(Ammo) / MagazineSize; }
    bool IsMagazineFull() const { return Ammo == MagazineSize; }

    virtual void Reload();
    void FinishReload(std::int64_t stamp);
    /// Full again, for a new life.
    virtual void ResetState();
    /// Full again at the start of a match.
    void RefillAmmo();
    /// After a lost connection; the reload began at this moment in Unix milliseconds.
    void RestoreAmmoState(int ammo, std::int64_t reloadStart);
    /// A launcher shoots again after so many seconds.
    void SetReloadRemaining(float seconds);
    /// Seconds from one shot to the next. Launchers and the like take their time only to reload.
    float ShotInterval() const { return FireInterval > 0.001f ? FireInterval : ReloadDuration; }

    // ---- How it is held

    void OnEquip();  // it is taken in hand
    // The reload of the character shows the next rocket or arrow.
    virtual void ShowAmmoDemo() {}
    virtual void HideAmmoDemo() {}
    /// What the right hand reaches for; the left one reaches for ikLeft.
    const Ref<Object>& AimObject() const { return ikRight; }
    Ref<Object> ikLeft;
    int weaponStyle = 0;  // changes how characters stand and move
    int WeaponIndex = 0;  // among the weapons of its owner

    // ---- What changes it

    /// The class skills change what some weapons do.
    virtual void ApplySkillLevel(const SkillLevelInfo&) {}
    void ApplySkinColors(const Shared<WeaponSkinRecord>& skin);

    /// What blocks shots; none: it is no shield.
    virtual Ref<Object> ShieldPoint() const { return nullptr; }

    float ZoomTime = 0;  // seconds, of a scope

protected:
    void OnEnabled() override;

    /// The bonus that enhancement gives to a value of the item: 0.1 for 10 percent.
    float Bonus(const std::string& key) const;
    void SetSpread(float value);
    /// Seconds between two shots.
    virtual float Pause() const { return FireInterval; }
    void MarkShot();
    void PlayOwnSound(SoundId id) const;

    static constexpr float widestSpread = 0.3f;
    float currentSpread = widestSpread;
    DateTime lastShotTime;
    Ref<Object> muzzleFlash;
    Ref<AudioSource> audioSource;
    SoundId shootSound = {}, reloadSound = {}, changeSound = {};

private:
    bool IsHeldLeft() const;
    void TakeFireStats();
    void WearSkinOf(const CharacterRecord& character);
    void ApplyEquippedSkin(const Shared<ItemRecord>& item);

    Ref<Object> ikRight;
    RecoilData recoilData;
    int reloadType = 1;  // which of the reload sounds
    std::int64_t lastReloadTime = 0;
    Shared<Material> weaponSkinMaterial;
    std::vector<Ref<MeshRenderer>> itemRenderers;
};
