/*
 * Keeps the state that weapons in hand share: fire timing, ammunition, reload and skin. Initialize
 * derives the timings and the magazine from the item; CanShoot and MarkShot then measure pauses
 * from one time stamp, which SetReloadRemaining shifts to impose a wait. Reload only raises the
 * flag and plays the sound: the ammunition comes back through FinishReload, ResetState or
 * RefillAmmo. Skins come from the character record or from the item, and both ways end in
 * ApplySkinColors.
 */
#include "game/weapons/character_weapon_in_gameplay.h"

#include "engine/data/lookup.h"
#include "engine/time/time.h"
#include "game/common/common_utils.h"
#include "game/core/firebase_manager.h"
#include "game/core/sound_manager.h"
#include "game/data/game_data.h"
#include "game/data/weapon_kinds.h"
#include "game/hud/gameplay_ui.h"
#include "game/match/player_in_gameplay.h"
#include "game/match/tell.h"
#include "game/net/network_manager.h"
#include "game/weapons/weapon_skin.h"
#include "rules/combat.h"

COMPONENT(CharacterWeaponInGameplay, weaponStyle, ikLeft, ikRight, muzzleFlash, audioSource, shootSound,
          reloadSound, changeSound, reloadType, recoilData, weaponSkinMaterial, itemRenderers)

void CharacterWeaponInGameplay::Initialize(const Ref<IPlayerInGameplay>& owner,
                                           const Shared<ItemRecord>& item, int index) {
    CharacterItemInGameplay::Initialize(owner, item, index);
    WeaponIndex = index;
    if (item->G > 1 && owner->PlayerData) WearSkinOf(*owner->PlayerData);
    // The fresh values have to be in the item before FireStatsOf works out the timings from it.
    if (owner->IsLocal()) TakeFireStats();

    const auto stats = FireStatsOf(*item);
    FireInterval = stats.interval;
    ReloadDuration = stats.reload;
    MagazineSize = stats.magazine;
    ZoomTime = item->ZT;
    // A listed bonus of 10 makes Bonus return 0.1, so an SS of 20 goes in as 22.
    SetSpread(item->SS * (1 + Bonus("SS")));
    Ammo = MagazineSize;
    HangOn(IsHeldLeft() ? owner->LeftHandPoint : owner->RightHandPoint);
    object->SetActive(false);
}

void CharacterWeaponInGameplay::AttachToPoints(const Shared<ItemRecord>& item, const AvatarSockets& sockets) {
    CharacterItemInGameplay::AttachToPoints(item, sockets);
    HangOn(IsHeldLeft() ? sockets.leftHand : sockets.rightHand);
    if (!item) return;
    item->AssignOnChangeWeaponSkinCallBack({this, &CharacterWeaponInGameplay::ApplySkinColors});
    item->AssignOnLoadInforDone({this, &CharacterWeaponInGameplay::ApplyEquippedSkin});
    // Skin data that is already there is applied now; otherwise the callback above does it on
    // arrival.
    if (item->WS) ApplyEquippedSkin(item);
}

bool CharacterWeaponInGameplay::IsHeldLeft() const {
    return weaponStyle >= KindOf(subItemType).heldLeftFromStyle;
}

// The item may have changed since the player came into the match.
void CharacterWeaponInGameplay::TakeFireStats() {
    const auto& known = NetworkManager::WeaponFireStatsById;
    const auto stats = known.find(Item->PIID);
    // On a miss the error is logged and the item keeps the values it came with.
    if (stats == known.end()) {
        const std::string name = NetworkManager::PlayerData ? NetworkManager::PlayerData->N : "";
        return FirebaseManager::LogError("CharacterWeaponInGameplay Initialize",
                                         name + " load item " + std::to_string(Item->PIID) + " failed");
    }
    Item->CD = stats->second.CD;
    Item->FS = stats->second.FS;
    Item->OC = stats->second.OC;
    Item->SBC = stats->second.SBC;
}

float CharacterWeaponInGameplay::Bonus(const std::string& key) const {
    return Lookup(Item->EnhancePluses, key) / 100;
}

void CharacterWeaponInGameplay::SetSpread(float value) {
    currentSpread = CommonUtils::ScaleToRange(value, 0, widestSpread);
}

void CharacterWeaponInGameplay::OnEnabled() {
    if (muzzleFlash) muzzleFlash->SetActive(false);
    // Only the local player's weapon may set the recoil, since the camera belongs to the person at
    // this device.
    if (owner && owner->IsLocal()) Tell(&RecoilCam::SetData, recoilData);
}

// ---- Shots and ammunition

bool CharacterWeaponInGameplay::CanShoot() const {
    return NetworkManager::SecondsSince(lastShotTime) > Pause();
}

// A pause ends between two frames: what the shot comes late is taken off the next pause, or slow devices
// would shoot less.
void CharacterWeaponInGameplay::MarkShot() {
    constexpr double rounding = 0.001;
    const double late = NetworkManager::SecondsSince(lastShotTime) - Pause();
    // With a pause of 0.1 and frames of 0.03 seconds, a shot 0.12 after the last one is 0.02 late.
    // That is within one frame, so the stamp goes back by 0.02 and the next pause ends at 0.2
    // instead of 0.22. A shot that comes more than a frame late gets nothing back.
    const bool isFirstChance = late > 0 && late < Time::RealDelta() + rounding;
    lastShotTime = NetworkManager::GetServerTime() - TimeSpan::FromSeconds(isFirstChance ? late : 0);
}

void CharacterWeaponInGameplay::SetReloadRemaining(float seconds) {
    // Meant for a Pause equal to ReloadDuration: with a reload of 3 seconds and 1 remaining, the
    // stamp lies 2 seconds back, and CanShoot agrees after 1 more.
    lastShotTime = NetworkManager::GetServerTime() + TimeSpan::FromSeconds(seconds - ReloadDuration);
}

void CharacterWeaponInGameplay::Reload() {
    MarkReloading();
    PlayOwnSound(reloadSound);
}

void CharacterWeaponInGameplay::FinishReload(std::int64_t stamp) {
    lastReloadTime = stamp;
    ResetState();
}

void CharacterWeaponInGameplay::ResetState() {
    IsReloading = false;
    Ammo = MagazineSize;
    Tell(&GameplayUi::UpdateWeaponSlot, this);
}

void CharacterWeaponInGameplay::RefillAmmo() {
    IsReloading = false;
    Ammo = MagazineSize;
    Tell(&GameplayUi::RebindWeaponSlot, this);
}

void CharacterWeaponInGameplay::RestoreAmmoState(int ammo, std::int64_t reloadStart) {
    Ammo = ammo;
    // FinishReload has stamped a time at or after this start, so that reload is over; otherwise
    // the flag keeps its value.
    if (lastReloadTime >= reloadStart) IsReloading = false;
    const float since = NetworkManager::SecondsSinceUnixMs(static_cast<double>(reloadStart));
    // A reload of 3 seconds that began 1 second ago leaves 2; one that began long ago gives a
    // number below 0.
    Tell(&GameplayUi::UpdateWeaponSlotWithTime, this, ReloadDuration - since);
}

void CharacterWeaponInGameplay::OnEquip() {
    if (object->IsActive()) PlayOwnSound(changeSound);
}

void CharacterWeaponInGameplay::PlayOwnSound(SoundId id) const {
    SoundManager::PlayOn(audioSource, id, id == reloadSound ? reloadType : 0);
}

// ---- Skins

void CharacterWeaponInGameplay::WearSkinOf(const CharacterRecord& character) {
    const auto worn =
        std::ranges::find(character.WST, Item->PIID, [](const auto& skin) { return skin->PIID; });
    if (worn != character.WST.end()) ApplySkinColors(*worn);
}

void CharacterWeaponInGameplay::ApplyEquippedSkin(const Shared<ItemRecord>& item) {
    // The first skin marked IE counts; with none marked, the look stays as it is.
    const auto worn = std::ranges::find_if(*item->WS, [](const auto& skin) { return skin->IE; });
    if (worn != item->WS->end()) ApplySkinColors(*worn);
}

void CharacterWeaponInGameplay::ApplySkinColors(const Shared<WeaponSkinRecord>& skin) {
    if (!skin || !weaponSkinMaterial) return;
    const auto pattern = FindPattern(skin->SSTID);
    // An unknown pattern leaves the present materials alone, unlike a skin with IE off, which
    // hands the renderers an empty list.
    if (!pattern) return;
    std::vector<Shared<Material>> paint;  // none: taken off, or colours that cannot be read
    try {
        if (skin->IE) paint = {PaintSkin(*weaponSkinMaterial, *skin, PatternPicture(pattern->material))};
    } catch (const std::exception&) {
    }
    for (const auto& renderer : itemRenderers) renderer->SetMaterials(paint);
}
