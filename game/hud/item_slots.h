#pragma once

#include "game/hud/radial_selection.h"

using UseItemReply = struct Respond50;

/// Everything that the local player has equipped, each thing on a button of the bar and on one of the weapon
/// wheel.
class ItemSlots : public Component {
public:
    /// At the start of a match.
    void BindEquipment();
    void ResetSlots();

    int WeaponCount() const { return static_cast<int>(weaponSlots.size()); }
    /// The number of the slot that holds the weapon with this index.
    int SlotOfWeapon(int weaponIndex) const { return weaponSlots.at(static_cast<std::size_t>(weaponIndex)); }
    /// The weapon of this kind; -1: there is none.
    int FindWeapon(SubItemType type) const;

    const Ref<GameplayItemUi>& BarSlot(int slot) const {
        return gameplayItems.at(static_cast<std::size_t>(slot));
    }
    bool HasSlot(int slot) const { return slot >= 0 && slot < std::ssize(gameplayItems); }
    const Ref<RadialSelection>& Wheel() const { return radialSelection; }

    /// Calls it with the button of a slot on the wheel, which may have fewer than the bar.
    template <class Function>
    void OnWheel(int slot, const Function& function) const {
        if (slot < std::ssize(radialSelectionItemFulls)) {
            function(*radialSelectionItemFulls[static_cast<std::size_t>(slot)]);
        }
    }
    /// With both buttons of a slot.
    template <class Function>
    void OnBoth(int slot, const Function& function) const {
        function(*BarSlot(slot));
        OnWheel(slot, function);
    }

    /// Shakes what the player has chosen it with.
    void Refuse(int slot) const;
    void UseItem(int slot);
    void ForgetRequest() {
        isWaitingItemRespond = false;
        wantedItemSlot = -1;
    }
    /// Launchers of one kind wait for each other.
    void StartSharedReloadCooldown(SubItemType type, int weaponIndex, float seconds) const;
    /// How the server has counted them: "slot/last use/amount,...".
    void TakeAmounts(const std::string& items) const;

private:
    void OnUseItemRespond(int resultCode, const Shared<UseItemReply>& reply);
    void TakeReply(int resultCode, const Shared<UseItemReply>& reply);
    void CoolDownKind(int used, const UseItemReply& reply, bool isAlsoAlone) const;

    std::vector<Ref<GameplayItemUi>> gameplayItems;
    std::vector<Ref<RadialSelectionItemFull>> radialSelectionItemFulls;
    Ref<RadialSelection> radialSelection;

    std::vector<int> weaponSlots;  // by the index that the server knows
    std::vector<int> itemSlots;
    int pendingItemSlot = -1;
    int wantedItemSlot = -1;  // chosen before the server has answered for that one
    bool isWaitingItemRespond = false;
};
