/*
 * Runs one slot of the HUD, which holds either a weapon or something to use up. Bind gives it the
 * item, and ShowWeaponAmmo ties it to the weapon in the match. For a reload, RequestReload asks
 * the server, OnReloadRespond turns the answer into the seconds still left, and the cooldown tween
 * ends in EndCooldown, which completes the reload on the weapon. Amounts of other items carry the
 * time of their last change, so that late news does not count twice.
 */
#include "game/hud/gameplay_item_ui.h"

#include "game/data/item_look.h"
#include "game/data/match_records.h"
#include "game/data/reasons.h"
#include "game/data/remote_config_manager.h"
#include "game/data/weapon_kinds.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/item_slots.h"
#include "game/match/gameplay.h"
#include "game/net/network_manager.h"
#include "game/player/local_player_controller.h"
#include "game/weapons/item_icon.h"

COMPONENT(GameplayItemUi, background, backgroundColorNormal, backgroundColorSelected, canvasGroup,
          canvasGroupAnphaWhenCooldown, itemIcon, amountText, cooldownImage, cooldownFillAmountRange,
          Click_UseItem)

namespace {

constexpr Color white{1, 1, 1, 1}, red{1, 0, 0, 1};

}  // namespace

void GameplayItemUi::Init(int slot) {
    object->SetActive(false);
    amountTextColor = amountText->color;
    ItemData = nullptr;
    slotIndex = slot;
    boundWeapon = nullptr;
    itemIcon->SetEnabled(false);
    amountText->text.clear();
    ResetState();
}

void GameplayItemUi::ResetState() {
    isAutoSwitchReload = false;
    SetSelected(false);
    cooldown.Kill();
    // Cleared before EndCooldown, or a cooldown cut short by the reset would finish the weapon's
    // reload.
    finishesReload = false;
    EndCooldown();
    // The list is shared by all slots and is emptied as a whole. EndWaiting copes with an entry
    // that is gone.
    Gameplay::Current->NumberWeaponWaitReloadRespond.clear();
}

bool GameplayItemUi::Bind(const Shared<ItemRecord>& item, int weaponIndex) {
    // Stays -1 for an empty slot. Weapons are then numbered among themselves, other items by their
    // slot, and the result tells whether weaponIndex was used.
    Index = -1;
    if (!item || item->TU <= 0) return false;
    ItemData = item;
    IsWeaponSlot = item->IsWeapon;
    Index = IsWeaponSlot ? weaponIndex : slotIndex;
    ShowAmount();
    object->SetActive(true);
    return IsWeaponSlot;
}

void GameplayItemUi::ShowAmount() {
    itemIcon->sprite = ItemIcon(*ItemData);
    itemIcon->SetEnabled(HasItem());
    // A weapon shows OC and other items TU; at 0 the text stays empty.
    const int amount = IsWeaponSlot ? ItemData->OC : ItemData->TU;
    amountText->text = amount > 0 ? std::to_string(amount) : "";
}

void GameplayItemUi::SetSelected(bool selected) {
    // The selected slot takes no touches, so it cannot be chosen a second time.
    background->isTouchTarget = !selected;
    background->color = selected ? backgroundColorSelected : backgroundColorNormal;
}

void GameplayItemUi::Click_UseItem() { GameplayUi::Instance->SelectSlot(slotIndex, false); }

// ---- Weapons

void GameplayItemUi::ShowWeaponAmmo(const Ref<CharacterWeaponInGameplay>& weapon) {
    boundWeapon = weapon;
    if (!ItemData) return;
    const auto& kind = KindOf(ItemData->SubItemType);
    if (kind.attack == Attack::Blade) return amountText->text.clear();
    amountText->text = std::to_string(weapon->Ammo);
    const bool isLow = weapon->Ammo < kind.lowAmmo;
    // An empty weapon is red but does not count as low. If lowAmmo is 5, then 3 rounds set the
    // flag and 0 rounds do not.
    IsLowAmmo = isLow && weapon->Ammo > 0;
    itemIcon->color = isLow ? red : white;
    amountText->color = isLow ? red : amountTextColor;
}

// After one shot, others of the same kind wait too.
bool GameplayItemUi::SharesReload() const { return SharedReloadTime() > 0; }

float GameplayItemUi::SharedReloadTime() const {
    return ItemData ? KindOf(ItemData->SubItemType).SharedReload(*RemoteConfigManager::Config) : 0;
}

void GameplayItemUi::RequestReload(bool isAutoSwitch, Callback<> onRespond) {
    onReloadRespond = std::move(onRespond);
    isAutoSwitchReload = isAutoSwitch;
    isWaitingReloadRespond = true;
    // One entry for each request, so a kind can be listed twice when two such weapons wait.
    // EndWaiting removes a single one.
    Gameplay::Current->NumberWeaponWaitReloadRespond.push_back(ItemData->SubItemType);
    NetworkManager::Instance->SendDataToServer(NetworkKey::ReloadWeapon, ReloadWeaponRequest{.W = Index},
                                               {this, &GameplayItemUi::OnReloadRespond}, 5, 1);
}

void GameplayItemUi::EndWaiting() {
    // Runs both on the answer and at the end of the cooldown. The exchange lets only the first
    // call remove an entry; a second would take that of another slot with the same kind.
    if (!std::exchange(isWaitingReloadRespond, false)) return;
    auto& reloading = Gameplay::Current->NumberWeaponWaitReloadRespond;
    const auto found = std::ranges::find(reloading, ItemData->SubItemType);
    if (found != reloading.end()) reloading.erase(found);
}

// Gives the seconds left, counted from the server's time stamps so that the delay of the answer is
// not added. A reload of 2.5 seconds that began 1 second ago gives 1.5. A result of 0 or less ends
// the cooldown at once, and none means that no cooldown starts.
std::optional<float> GameplayItemUi::ReloadSeconds(int resultCode, const ReloadWeaponReply& reply) const {
    if (resultCode == Reason::CannotDoNow) return -1;  // nothing was missing
    const float duration = boundWeapon->ReloadDuration;
    if (resultCode == Reason::TooEarly) return duration - NetworkManager::SecondsSinceUnixMs(reply.TC);
    if (resultCode != 0) return std::nullopt;
    if (reply.T == SwitchWeaponReply::noTime) return duration;
    // Weapons that share their reload wait for the full duration after the shot at T, others only
    // for their fire interval.
    return (SharesReload() ? duration : boundWeapon->FireInterval) -
           NetworkManager::SecondsSinceUnixMs(reply.T);
}

void GameplayItemUi::OnReloadRespond(int resultCode, const Shared<ReloadWeaponReply>& reply) {
    EndWaiting();
    // An answer that is missing or meant for another index says nothing about this weapon. The
    // caller is still told, and the spawn information is requested instead of starting a cooldown.
    if (!reply || reply->I != Index) {
        onReloadRespond();
        return GameplayUi::Instance->RequestSpawnInfo();
    }
    if (const auto seconds = ReloadSeconds(resultCode, *reply)) {
        StartReloadCooldown(*seconds, reply->TC);
        if (SharesReload() && resultCode != Reason::CannotDoNow) {
            // A reload just accepted blocks the others for the full shared time. One refused as
            // too early has been running since TC: with 4 seconds shared and 1.5 passed, the
            // others wait 2.5.
            const float passed = resultCode == 0 ? 0 : NetworkManager::SecondsSinceUnixMs(reply->TC);
            object->GetAbove<ItemSlots>()->StartSharedReloadCooldown(ItemData->SubItemType, Index,
                                                                     SharedReloadTime() - passed);
        }
    }
    onReloadRespond();
}

void GameplayItemUi::StartReloadCooldown(float seconds, std::int64_t lastTimeCooldown) {
    StartCooldown(seconds, lastTimeCooldown, true);
    // The character reloads only if time is left and the reload did not come from an automatic
    // switch.
    if (seconds > 0 && !isAutoSwitchReload) Gameplay::Current->LocalPlayer->ReloadWeapon(Index, seconds);
}

// ---- Cooldown

void GameplayItemUi::StartCooldown(float reloadTime, std::int64_t lastTimeCooldown,
                                   bool isInvokeCallbackWhenDone) {
    if (!HasItem()) return;
    cooldown.Kill();
    cooldownSeconds = reloadTime;
    // Stamp and flag are stored before the early exit, as EndCooldown reads both to finish a
    // reload that takes no time.
    cooldownStamp = lastTimeCooldown;
    finishesReload = isInvokeCallbackWhenDone;
    if (reloadTime <= 0) return EndCooldown();
    if (boundWeapon) boundWeapon->MarkReloading();
    IsCoolingDown = true;
    canvasGroup->alpha = canvasGroupAnphaWhenCooldown;
    ShowCooldown(0);
    cooldown = Tween::Run({this, &GameplayItemUi::ShowCooldown},
                          {.seconds = reloadTime, .onEnd = {this, &GameplayItemUi::EndCooldown}});
}

void GameplayItemUi::ShowCooldown(float share) {
    // The tween's share grows from 0 to 1 while the progress falls from 1 to 0. With a fill range
    // of 0.1 to 0.9, a share of 0.25 gives progress 0.75 and a fill of 0.7.
    CooldownProgress = 1 - share;
    if (cooldownImage) {
        cooldownImage->fillAmount =
            Mix(cooldownFillAmountRange.x, cooldownFillAmountRange.y, CooldownProgress);
    }
    onCooldownProgress(CooldownProgress);
}

void GameplayItemUi::EndCooldown() {
    ShowCooldown(1);
    canvasGroup->alpha = 1;
    IsCoolingDown = false;
    // Taken and cleared in one step, so that a reload is finished once even if EndCooldown runs
    // again.
    if (!std::exchange(finishesReload, false)) return;
    if (boundWeapon) boundWeapon->FinishReload(cooldownStamp);
    EndWaiting();
}

// ---- Things to use up

void GameplayItemUi::DecreaseAmount(int usedAmount, std::int64_t time) {
    // A use no newer than the last known change is ignored, because an amount from the server may
    // already include it.
    if (!IsNewerThanLastUse(time)) return;
    lastUseTime = time;
    if (!ItemData) return;
    ItemData->TU -= usedAmount;
    ShowAmount();
}

void GameplayItemUi::SetAmountFromServer(std::int64_t time, int amount) {
    lastUseTime = time;
    if (!ItemData) return;
    ItemData->TU = amount;
    ShowAmount();
    // Only the rest of the cooldown is shown: CD of 10 with 4 seconds passed leaves 6. One that is
    // already running is not started afresh.
    if (!IsCoolingDown) StartCooldown(ItemData->CD - NetworkManager::SecondsSinceUnixMs(time), 0, true);
}

void GameplayItemUi::ClearAmount() {
    if (!ItemData) return;
    // The time of the last use stays, so DecreaseAmount still tells old uses from new ones.
    ItemData->TU = 0;
    ShowAmount();
}
