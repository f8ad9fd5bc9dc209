#pragma once

#include "engine/canvas/grid_layout.h"
#include "engine/canvas/scroll_view.h"
#include "engine/data/format.h"
#include "engine/time/tween.h"
#include "game/characters/character_information_sub_popup.h"
#include "game/core/string_key.h"
#include "game/data/inventory_records.h"
#include "game/inventory/avatar_slot_item.h"
#include "game/inventory/inventory_slot_equip.h"
#include "game/inventory/inventory_slot_item.h"
#include "game/inventory/item_information_sub_popup.h"
#include "game/inventory/item_picks.h"
#include "game/inventory/worn_items.h"
#include "game/net/reply_handlers.h"
#include "game/player/player_avatar_controller.h"
#include "game/ui/game_popup.h"
#include "game/ui/tab_group.h"

enum class CharacterInfoTab;
class InventoryTour;
class PendingChanges;
class TabOrders;

/// Everything that the character owns. What he wears and where things lie is changed here at once, and told
/// to the server when the player goes on to something else.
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
    void Click_ShowItemEquipped();
    void Click_Background() {}
    void Click_EquipItem();
    void Click_RemoveItemEquipped();
    void Click_SortItems();
    void Click_OpenDeleteItemMode();
    void Click_OpenRepairItemMode();
    void Click_OpenShareItemMode();
    void Click_OpenReceiveItemMode();
    void Click_BackToNormalMode();
    void Click_DeleteItemsSelected();
    void Click_RepairItemsSelected();
    void Click_QuickRepairItems();
    void Click_ShareItemsSelected();
    void Click_ReceiveItemsSelected();

    /// Degrees; up opens the strip of what is worn, down closes it.
    void SwipeScreen(float angleSwipe);

    /// None when the thing does not lie in the open tab.
    Ref<InventorySlotItem> CellOf(const Data3& item) const;
    /// As a tap on its cell does; a thing that is chosen already stays so.
    void Choose(const Data3& item);

private:
    using Items = std::vector<Shared<Data3>>;

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnPauseChanged(bool paused) override;

    // ---- The screen
    void LoadCharacter();
    void LoadCharacterItems();
    void ShowIndicators();
    void OnCurrencyChanged();
    void OnReconnected();
    bool CanSelectTab(int tab) const;
    void OnTabChanged(int tab);
    void ShowTab();
    void ShowTitle();
    void SelectFirst();
    void BuildCells();
    void FillCells();
    void FillAvatarCells(const Items& items);
    void FillEquipSlots();
    void EmptyCellsAfterLast();
    void ShowModeButtons();
    Items& ItemsOf(InventoryTab tab);
    void OnItemCellAction(SlotActionType action, const Ref<InventorySlotItem>& cell);
    void SelectCell(const Ref<InventorySlotItem>& cell);
    void OnAvatarCellAction(SlotActionType action, const Ref<AvatarSlotItem>& cell);
    void SelectAvatar(const Ref<AvatarSlotItem>& cell);
    Task<> PreviewSelectedAvatar();
    void ShowCharacterCard(bool show);
    void ShowItemCard(const Shared<Data3>& item);
    void RenewRightButtons();
    void ClearSelection();
    void DeselectEquipSlot();
    void ResetSelection(bool refresh);
    void SetEquippedStripOpen(bool open);
    void OpenCharacterInformation(CharacterInfoTab tab);
    void OnItemInformationClosed();

    // ---- What the character wears
    bool IsWearable(const Data3& item) const;
    void OnEquipSlotAction(SlotActionType action, const Ref<InventorySlotEquip>& slot);
    void OnEquipSlotClick(const Ref<InventorySlotEquip>& slot);
    void OnEquipSlotSwap(const Ref<InventorySlotEquip>& slot);
    void SelectEquipSlot(const Ref<InventorySlotEquip>& slot);
    void OpenTabFor(int place);
    void ExchangePlaces(int one, int other);
    bool CheckPlace(Data3& item, const InventorySlotEquip& slot) const;
    void PutInto(const Shared<Data3>& item, const InventorySlotEquip& slot);
    void TakeOff(const Shared<Data3>& item);
    void UpdateSlotSuggestions();
    void SuggestSlotsFor(const Data3& item);
    void WearAvatar(const Ref<AvatarSlotItem>& cell);

    // ---- What the server is told of it
    void LeaveFor(Callback<> action);
    void CommitChanges();
    void SaveWornAvatar();
    void OnWornAvatarReply(int key, int resultCode);

    // ---- Where things lie
    void SaveTabOrder(bool isWaitedFor);
    bool RenumberChangedTabs();
    void SendOrder(const Items& items, NetworkMessageHandler onReply, float seconds, bool isWaitedFor);
    void OnRenumberReply(int key, int resultCode);
    void RedrawTab();

    // ---- Several things at once
    void SetMode(InventoryActionMode mode);
    void EnterDeleteMode() { SetMode(InventoryActionMode::Delete_Item); }
    void EnterShareMode() { SetMode(InventoryActionMode::Share_Item); }
    void EnterOnceSaved(void (InventoryPanel::*enter)());
    void LeaveMode();
    void ForgetSharesOfOtherDays();
    void PickItem(const Ref<InventorySlotItem>& cell);
    void PickAvatar(const Ref<AvatarSlotItem>& cell);
    void Confirm(int price, void (InventoryPanel::*onClosed)(Any result));
    void OnDeleteClosed(Any result);
    void OnRepairClosed(Any result);
    void OnShareClosed(Any result);
    void OnReceiveClosed(Any result);
    void OnQuickRepairClosed(Any result);
    void ReturnAfterMove();

    Ref<InventoryTour> tour;
    Ref<TabOrders> orders;
    Ref<PendingChanges> changes;
    Ref<WornItems> worn;
    Ref<ItemPicks> picks;
    Ref<Object> environments;  // the stage
    Ref<PlayerAvatarController> playerAvatar;
    Ref<Text> goldText, gemText;
    Ref<Object> gameplayItemEquipped2;         // the strip of what is worn
    Ref<RectTransform> gameplayItemEquipped1;  // its frame, which moves
    Vec2 gameplayItemEquipped1ShowPosition{42.5f, 0}, gameplayItemEquipped1HidePosition{42.5f, -115};
    float gameplayItemEquipped1ShowTime = 0.2f;
    Ref<Object> arrowBottom;
    std::vector<Ref<InventorySlotEquip>> inventorySlotEquips;  // by place
    Ref<Text> panelTitleText;
    Ref<TabGroup> tabGroup;
    std::vector<Ref<Object>> indicatorTabs;
    Ref<ScrollView> inventoryScrollRect;
    Ref<InventorySlotItem> inventorySlotItemPrefab;
    Ref<AvatarSlotItem> avatarSlotItemPrefab;
    Ref<GridLayout> inventoryGridLayout;
    std::vector<Vec2> inventoryGridSize;  // of cells: things, avatars
    std::vector<int> inventoryColumn;
    Ref<Object> sortItemButton, openDeleteModeButton, openRepairModeButton, openShareModeButton,
        openReceiveModeButton;
    Ref<CharacterInformationSubPopup> characterInformationSubPopup;
    Ref<ItemInformationSubPopup> itemInformationSubPopup;
    Ref<RectTransform> itemPlace, itemPlaceAboveBar;
    Ref<Object> rightContentButtons;
    Ref<Object> infoCharacterButton, skillButton, detailItemButton, equipItemButton, removeItemEquippedButton,
        indicatorDetailButton;

    struct InventoryTabScrollState {
        int selectedIndex = -1;
        Vec2 contentPosition;
    };
    Shared<Data2> character;
    OrderedMap<InventoryTab, int> countByTab;
    OrderedMap<InventoryTab, int> knownCountByTab;  // when it was numbered last
    int tabCapacity = 0;
    InventoryTab currentTab = InventoryTab::Weapons;
    InventoryTab requestedTab = InventoryTab::Weapons;
    OrderedMap<InventoryTab, InventoryTabScrollState> scrollStateByTab;
    std::vector<Ref<InventorySlotItem>> itemCells;
    std::vector<Ref<AvatarSlotItem>> avatarCells;
    Ref<InventorySlotItem> selectedCell;
    Ref<InventorySlotEquip> selectedEquipSlot;
    Ref<AvatarSlotItem> selectedAvatarCell, wornAvatarCell, defaultAvatarCell;
    bool characterCardShown = false;
    bool equippedStripOpen = false;
    Tween stripTween;
    bool openedFromCharacterInfo = false;

    int sortMode = -1;
    bool orderChanged = false;
};
