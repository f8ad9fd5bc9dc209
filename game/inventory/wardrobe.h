#pragma once

#include "game/inventory/avatar_slot_item.h"
#include "game/inventory/inventory_card.h"

class InventoryGrid;
class InventoryPanel;
class ItemPicks;
class PendingChanges;

/// The looks that the hero owns, of which he wears one. The server hears of it when the player goes on to
/// something else.
class Wardrobe : public Component {
public:
    /// The same hero keeps the look that he has put on: the server may not have heard of it.
    void Load(bool isSameHero);
    /// Once its tab is open: the look that he wears is chosen, or that which was before a lost connection.
    void Begin();

    void Choose(const Ref<AvatarSlotItem>& cell);
    /// The hero shows himself in the look that he wears.
    void Forget();
    /// What is chosen, or else what he wears.
    void ShowOnHero();
    void WearChosen();
    /// He wears his first one again.
    void TakeOffChosen();
    void Save();

    /// To delete several.
    void Pick(const Ref<AvatarSlotItem>& cell);

private:
    Shared<ItemRecord> Find(const auto& isIt) const;
    void FindWorn();
    void Wear(const Shared<ItemRecord>& look);
    Task<> Preview(int look);
    void OnReply(int key, int resultCode);
    ItemChoices ChoicesFor(ItemRecord& look) const;

    Ref<InventoryPanel> panel;
    Ref<InventoryGrid> grid;
    Ref<InventoryCard> card;
    Ref<ItemPicks> picks;
    Ref<PendingChanges> changes;
    Ref<PlayerAvatarController> playerAvatar;

    Shared<ItemRecord> worn, first;  // none before the tab was open
    Ref<AvatarSlotItem> chosen;
    std::int64_t chosenBefore = 0;  // its number
};
