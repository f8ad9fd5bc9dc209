#pragma once

#include "game/inventory/avatar_slot_item.h"
#include "game/inventory/inventory_slot_item.h"
#include "game/inventory/item_picks.h"
#include "game/player/player_avatar_controller.h"
#include "game/ui/game_popup.h"
#include "game/ui/tab_group.h"

enum class CharacterInfoTab;
class Dressing;
class HeroGear;
class InventoryCard;
class InventoryGrid;
class InventoryTour;
class ItemActions;
class PendingChanges;
class TabOrders;
class Wardrobe;
class WornItems;

/// Everything that the character owns, by tabs. What he wears and where things lie is changed here at once,
/// and told to the server when the player goes on to something else.
class InventoryPanel : public GamePopup {
public:
    /// What taps on things mean now, also for their cells.
    static inline InventoryActionMode Mode = InventoryActionMode::None;

    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void Close(bool animated) override;
    void Hide(Any result) override;
    void OnRevealed(Any result) override;

    void Click_DetailCharacter();
    void Click_SkillCharacter();
    void Click_ChangeCharacter();
    void Click_DetailItem();
    void Click_BuyGold();
    void Click_BuyGem();
    void Click_Background() {}
    void Click_EquipItem();
    void Click_RemoveItemEquipped();
    void Click_SortItems();

    /// Does so once the server knows of all changes.
    void LeaveFor(Callback<> action);

    // ---- For the components beside it

    CharacterRecord& Character() const { return *character; }
    InventoryTab CurrentTab() const { return currentTab; }
    void OpenTab(InventoryTab tab);
    /// After things have come, gone or changed. Nothing is chosen or picked any more.
    void Redraw();

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnPauseChanged(bool paused) override;

    void LoadCharacter();
    void ShowIndicators();
    void OnCurrencyChanged();
    void OnReconnected();

    bool CanSelectTab(int tab) const;
    void OnTabChanged(int tab);
    void ShowTab();
    void ShowTitle();
    void OnItemAction(SlotActionType action, const Ref<InventorySlotItem>& cell);
    void OnAvatarAction(SlotActionType action, const Ref<AvatarSlotItem>& cell);

    void OpenCharacterInformation(Any wish);
    void OnItemInformationClosed();
    /// Another screen, from which the player comes back.
    void Visit(Callback<> screen);
    void CommitChanges(bool isLeaving);

    Ref<InventoryTour> tour;
    Ref<TabOrders> orders;
    Ref<PendingChanges> changes;
    Ref<WornItems> worn;
    Ref<Wardrobe> wardrobe;
    Ref<Dressing> dressing;
    Ref<ItemActions> actions;
    Ref<InventoryGrid> grid;
    Ref<InventoryCard> card;
    Ref<HeroGear> gear;
    Ref<Object> environments;  // the stage
    Ref<PlayerAvatarController> playerAvatar;
    Ref<Text> goldText, gemText;
    Ref<Text> panelTitleText;
    Ref<Object> cratesHint;  // over an empty tab
    Ref<TabGroup> tabGroup;
    std::vector<Ref<Object>> indicatorTabs;
    Ref<Object> sortItemButton;

    Shared<CharacterRecord> character;
    InventoryTab currentTab = InventoryTab::Weapons;
    InventoryTab requestedTab = InventoryTab::Weapons;
};
