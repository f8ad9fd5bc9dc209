#pragma once

#include "game/inventory/inventory_card.h"
#include "game/inventory/inventory_slot_equip.h"

class HeroGear;
class InventoryGrid;
class InventoryPanel;

/// The player chooses a thing of the open tab, or a place of his hero, and puts things on or takes them off.
class Dressing : public Component {
public:
    /// Once a tab is open: what the player has chosen there last.
    void Begin();
    /// All things where they lie now. What is chosen stays chosen.
    void Draw();

    /// A tap on a cell; a second one lets go of its thing.
    void Choose(const Ref<InventorySlotItem>& cell);
    /// In the bag or at its place.
    Shared<ItemRecord> Chosen() const;
    /// The hero holds or wears what is chosen.
    void ShowOnHero();
    void Forget();
    void TakeOffChosen();

private:
    void OnCreated() override;

    void Select(const Ref<InventorySlotItem>& cell);
    bool IsWearable(const ItemRecord& item) const;
    ItemChoices ChoicesFor(const ItemRecord& item) const;
    void OnGearToggled();
    void SuggestPlaces(const ItemRecord& item);

    void OnPlaceAction(SlotActionType action, const Ref<InventorySlotEquip>& place);
    void TapPlace(const Ref<InventorySlotEquip>& place);
    void SelectPlace(const Ref<InventorySlotEquip>& place);
    void SwapWith(const InventorySlotEquip& place);
    InventoryTab TabFor(int place) const;
    bool CheckPlace(ItemRecord& item, const InventorySlotEquip& place) const;
    void PutInto(const Shared<ItemRecord>& item, const InventorySlotEquip& place);
    void Finish();

    Ref<InventoryPanel> panel;
    Ref<InventoryGrid> grid;
    Ref<InventoryCard> card;
    Ref<HeroGear> gear;
    Ref<WornItems> worn;
    Ref<PlayerAvatarController> playerAvatar;

    Ref<InventorySlotItem> chosenCell;  // at most one of these two
    Ref<InventorySlotEquip> chosenPlace;
};
