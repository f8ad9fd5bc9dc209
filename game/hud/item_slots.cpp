/*
 * Manages the equipped things, whose slots have a button on the bar and one on the wheel.
 * BindEquipment sorts the slots into weapons and items; data is read from the bar's button, while
 * changes go to both. UseItem allows one request at a time, and its reply passes through
 * OnUseItemRespond to TakeReply, which corrects amounts and starts cooldowns. A different slot
 * pressed meanwhile is selected after the reply.
 */
#include "game/hud/item_slots.h"

#include "engine/data/text.h"
#include "game/data/match_records.h"
#include "game/data/reasons.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/hud_rules.h"
#include "game/match/gameplay.h"
#include "game/net/network_manager.h"
#include "game/player/local_player_controller.h"

COMPONENT(ItemSlots, gameplayItems, radialSelectionItemFulls, radialSelection)

namespace {

constexpr int coolsDownAlone = 92;  // this item does not make others of its kind wait

}  // namespace

void ItemSlots::BindEquipment() {
    for (int i = 0; i < std::ssize(gameplayItems); ++i) {
        OnBoth(i, [i](GameplayItemUi& slot) { slot.Init(i); });
    }
    weaponSlots.clear();
    itemSlots.clear();
    for (const auto& item : NetworkManager::PlayerData->WE) {
        // PK counts from 1, slots from 0.
        const int slot = item->PK - 1;
        if (!HasSlot(slot) || item->MainItemType == MainItemType::Gems) continue;
        // The number this thing gets if it turns out to be a weapon, so it is taken before the
        // lists grow: weapons in slots 0 and 3 become 0 and 1.
        const int weapon = WeaponCount();
        radialSelection->BindSlot(slot, item);
        OnWheel(slot, [&](GameplayItemUi& button) { button.Bind(item, weapon); });
        // The bar's button decides which list the slot joins; the wheel's answer is not used.
        const bool isWeapon = BarSlot(slot)->Bind(item, weapon);
        (isWeapon ? weaponSlots : itemSlots).push_back(slot);
    }
}

void ItemSlots::ResetSlots() {
    for (int i = 0; i < std::ssize(gameplayItems); ++i) {
        OnBoth(i, [](GameplayItemUi& slot) { slot.ResetState(); });
    }
}

int ItemSlots::FindWeapon(SubItemType type) const {
    const auto found =
        std::ranges::find_if(weaponSlots, [&](int slot) { return BarSlot(slot)->Holds(type); });
    // This is a place in weaponSlots, not a slot; -1 when no weapon of the type is equipped.
    return found == weaponSlots.end() ? -1 : static_cast<int>(found - weaponSlots.begin());
}

void ItemSlots::StartSharedReloadCooldown(SubItemType type, int weaponIndex, float seconds) const {
    for (int i = 0; i < WeaponCount(); ++i) {
        if (i == weaponIndex || !BarSlot(SlotOfWeapon(i))->Holds(type)) continue;
        OnBoth(SlotOfWeapon(i), [=](GameplayItemUi& slot) {
            // A longer wait is not cut short: with 3 s left, a shared cooldown of 2 s changes
            // nothing.
            if (slot.CooldownLeft() < seconds) slot.StartCooldown(seconds, 0, true);
        });
    }
}

// The wheel is closed again by then.
void ItemSlots::Refuse(int slot) const {
    const auto& wheel = radialSelection->object;
    RefusePress(wheel->IsActive() ? wheel : BarSlot(slot)->object);
}

// ---- Things to use up

void ItemSlots::UseItem(int slot) {
    const auto& button = BarSlot(slot);
    if (isWaitingItemRespond) {
        // Only the latest other slot is remembered; pressing the one already under way again has
        // no effect.
        if (slot != pendingItemSlot) wantedItemSlot = slot;
        return;
    }
    if (button->IsCoolingDown) return Refuse(slot);
    pendingItemSlot = slot;
    isWaitingItemRespond = true;
    const UseItemRequest request{.K = static_cast<std::uint8_t>(button->Index),
                                 .PID = button->ItemData->PIID};
    NetworkManager::Instance->SendDataToServer(NetworkKey::UseItem, request,
                                               {this, &ItemSlots::OnUseItemRespond}, 5, 1);
}

void ItemSlots::OnUseItemRespond(int resultCode, const Shared<UseItemReply>& reply) {
    // Copied before the request is forgotten. TakeReply still reads pendingItemSlot, so
    // ForgetRequest must not clear that one.
    const int next = wantedItemSlot;
    ForgetRequest();
    TakeReply(resultCode, reply);
    // After a negative result the waiting press is dropped.
    if (next >= 0 && resultCode >= 0) GameplayUi::Instance->SelectSlot(next, false);
}

void ItemSlots::TakeReply(int resultCode, const Shared<UseItemReply>& reply) {
    using enum Reason;
    const int slot = pendingItemSlot;
    const bool isKnown = resultCode == 0 || resultCode == UnknownItem || resultCode == TooEarly ||
                         resultCode == UsedUp || resultCode == UsedUpNow;
    // With an unexpected result the local amounts cannot be relied on, so nothing is changed here
    // and the inventory is marked for a check with the server.
    if (!isKnown || !HasSlot(slot)) {
        NetworkManager::PlayerData->IsNeedCheckInventoryDataFromServer = true;
        return;
    }
    if (resultCode == UnknownItem) return;

    const auto item = BarSlot(slot)->ItemData;
    if (resultCode == UsedUp || resultCode == UsedUpNow) {
        OnBoth(slot, [](GameplayItemUi& button) { button.ClearAmount(); });
        // A reply older than the last use must not start a cooldown. Only UsedUpNow starts one at
        // all; UsedUp just empties the slot.
        const bool isNew = BarSlot(slot)->IsNewerThanLastUse(reply->TC);
        if (resultCode == UsedUpNow && isNew && item->SIID != coolsDownAlone)
            CoolDownKind(slot, *reply, true);
        return;
    }
    // Both buttons share the item: it is counted once.
    BarSlot(slot)->DecreaseAmount(1, reply->TC);
    OnWheel(slot, [&](GameplayItemUi& button) { button.DecreaseAmount(0, reply->TC); });
    CoolDownKind(slot, *reply, resultCode == TooEarly);
    const auto& player = Gameplay::Current->LocalPlayer;
    // Only a success brings new health from the server; when the use came too early, his present
    // health is passed on.
    player->Heal(static_cast<int>(item->SubItemType), item->SIID, resultCode == 0 ? reply->HP : player->Hp,
                 true);
    pendingItemSlot = -1;
}

void ItemSlots::CoolDownKind(int used, const UseItemReply& reply, bool isAlsoAlone) const {
    const auto item = BarSlot(used)->ItemData;
    // TC lies ahead while the wait lasts: 4 s in the future counts as -4 s since, which gives a
    // cooldown of 4 s.
    const float seconds = -NetworkManager::SecondsSinceUnixMs(reply.TC);
    for (const int each : itemSlots) {
        const auto& button = BarSlot(each);
        const bool isSame = each == used;
        // The used slot always cools down. Others do if they hold the same type, unless the used
        // item cools down alone; an item that does so joins in only when isAlsoAlone is set.
        const bool isKind = item->SIID != coolsDownAlone && button->Holds(item->SubItemType) &&
                            (isAlsoAlone || button->ItemData->SIID != coolsDownAlone);
        if (!isSame && !isKind) continue;
        OnBoth(each, [&](GameplayItemUi& slot) {
            slot.MarkUse(reply.TC);
            slot.StartCooldown(seconds, 0, true);
        });
    }
}

void ItemSlots::TakeAmounts(const std::string& items) const {
    for (const auto item : Parts(items, ',')) {
        const auto parts = Parts(item, '/');
        int index = 0, amount = 0;
        std::int64_t time = 0;
        // An entry reads slot/time/amount, so "2/1000/5" offers slot 2 an amount of 5 from time
        // 1000. A malformed entry, or one whose slot holds no item, is skipped and the rest still
        // count.
        const bool isRead = parts.size() == 3 && ReadNumber(parts[0], index) && ReadNumber(parts[1], time) &&
                            ReadNumber(parts[2], amount);
        if (!isRead || std::ranges::count(itemSlots, index) == 0) continue;
        OnBoth(index, [&](GameplayItemUi& slot) { slot.SetAmountFromServer(time, amount); });
    }
}
