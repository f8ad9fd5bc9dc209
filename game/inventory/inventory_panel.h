#pragma once

#include <deque>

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
#include "game/net/reply_handlers.h"
#include "game/player/player_avatar_controller.h"
#include "game/ui/game_popup.h"
#include "game/ui/tab_group.h"

enum class CharacterInfoTab;

/// What a tap on an item of the inventory does.
ENUM(InventoryActionMode, None, Normal, Delete_Item, Repair_Item, Share_Item, Receive_Item)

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

private:
    using Items = std::vector<Shared<Data3>>;

    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnPauseChanged(bool paused) override;

    // ---- The screen
    static void Say(StringKey key, const FormatValue& value = "", float seconds = 1.5f);
    void LoadCharacter();
    void LoadCharacterItems();
    void AddEquippedItems(const Items& items);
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
    Shared<Data3> FindItem(InventoryTab tab, std::int64_t id);
    Ref<InventorySlotItem> CellOf(const Data3& item) const;  // none when it lies nowhere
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
    void Unequip(const Shared<Data3>& item, bool refresh);
    void UpdateSlotSuggestions();
    void SuggestSlotsFor(const Data3& item);
    void WearAvatar(const Ref<AvatarSlotItem>& cell);

    // ---- What the server is told of it
    void LeaveFor(Callback<> action);
    void CommitChanges();
    void ContinueOnceSaved();
    void CommitEquipment();
    void SaveWornAvatar();
    void RefreshEquippedEnhanceInfo();
    void OnEquipmentReply(int key, int resultCode);
    void OnWornAvatarReply(int key, int resultCode);
    void BeginRequest(bool isWaitedFor);
    void EndRequest();
    void FailRequest(int key, int resultCode);
    void HoldLoading(bool hold);

    // ---- Where things lie
    void SaveTabOrder(bool isWaitedFor);
    bool RenumberChangedTabs();
    void QueueOrder(Items items, NetworkMessageHandler onReply, float seconds, bool isWaitedFor);
    void SendNextOrder();
    void OnSaveOrderReply(int key, int resultCode);
    void OnRenumberReply(int key, int resultCode);
    void RedrawTab();

    // ---- Several things at once
    void SetMode(InventoryActionMode mode);
    void EnterDeleteMode() { SetMode(InventoryActionMode::Delete_Item); }
    void EnterShareMode() { SetMode(InventoryActionMode::Share_Item); }
    void EnterOnceSaved(void (InventoryPanel::*enter)());
    void LeaveMode();
    int FindShareLimit();
    void ForgetSharesOfOtherDays();
    void PickItem(const Ref<InventorySlotItem>& cell);
    void PickAvatar(const Ref<AvatarSlotItem>& cell);
    int CostOf(const Data3& item) const;
    void ShowPicks();
    void Confirm(int price, void (InventoryPanel::*onClosed)(Any result));
    void StartRepairGuide();
    void FinishRepairGuide();
    void OnDeleteClosed(Any result);
    void OnRepairClosed(Any result);
    void OnShareClosed(Any result);
    void OnReceiveClosed(Any result);
    void OnQuickRepairClosed(Any result);
    void ReturnAfterMove();

    // ---- The tour of new players
    using Step = void (InventoryPanel::*)();
    void ShowGuides();
    void PointAt(const Ref<Object>& target, float size, StringKey text, int tooltipPosition, int shape,
                 Step next);
    void PointAtFirst(InventoryTab tab, int leastIndex, StringKey text, Step next);
    void TapTourCell();
    void StartTour();
    void TourSelectWeapon();
    void TourSwapWeapon();
    void TourOpenRings();
    void TourSelectRing();
    void TourPutOnRing();
    void TourOpenItems();
    void TourSelectItem();
    void TourPutInItem();
    void EndTour();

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
    Ref<Object> ringsTab, itemsTab, backButtonInventory;
    Ref<InventorySlotEquip> inventoryItemCenterEquip;  // where the tour puts a ring

    Ref<Object> bottomContent;
    Ref<Shape> bottomTitleBg;
    std::vector<Paint> bottomTitleBgColors;  // of deleting, repairing, sharing, taking
    Ref<Text> bottomTitleText;
    Ref<Image> bottomTitleIcon;
    std::vector<Shared<Texture>> bottomTitleIconSprites;
    Ref<Text> bottomContentText;
    Ref<Object> confirmDeleteButton, confirmRepairButton, quickRepairButton, confirmShareButton,
        confirmReceiveButton;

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

    Items equippedItems;
    int equippedWeaponCount = 0;
    int pendingRequestCount = 0;
    Callback<> pendingAction;  // once all of them were answered
    bool isLoadingHeld = false;

    struct TabOrder {
        struct Entry {
            Shared<Data3> item;
            int place, units;
        };
        Request18 request;
        NetworkMessageHandler onReply;
        float seconds;
        std::vector<Entry> items;  // as they were when it was sent
    };
    std::deque<TabOrder> tabOrders;  // the first one is on its way
    int sortMode = -1;
    bool orderChanged = false;

    Items selectedItems;
    int selectedCost = 0;
    int shareLimit = 0;
    OrderedMap<InventoryTab, int> receiveCountByTab;

    int tutorialCellIndex = 0;
};
