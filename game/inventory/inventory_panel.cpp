#include "game/inventory/inventory_panel.h"

#include "game/characters/change_character_panel.h"
#include "game/characters/character_information_panel.h"
#include "game/common/common_utils.h"
#include "game/core/firebase_manager.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/core/user_setting_manager.h"
#include "game/data/remote_config_manager.h"
#include "game/inventory/confirm_select_item_popup.h"
#include "game/inventory/equipment.h"
#include "game/inventory/inventory_tour.h"
#include "game/inventory/item_information_panel.h"
#include "game/inventory/pending_changes.h"
#include "game/inventory/tab_orders.h"
#include "game/lobby/main_menu_ui.h"
#include "game/net/network_manager.h"
#include "game/shop/monetization_popup.h"
#include "game/startup/game_manager.h"
#include "game/ui/toast_manager.h"
#include "game/ui/ui_manager.h"

COMPONENT(InventoryPanel, tour, orders, changes, worn, picks, environments, playerAvatar, goldText, gemText,
          gameplayItemEquipped2, gameplayItemEquipped1, gameplayItemEquipped1ShowPosition,
          gameplayItemEquipped1HidePosition, gameplayItemEquipped1ShowTime, arrowBottom, inventorySlotEquips,
          panelTitleText, tabGroup, indicatorTabs, inventoryScrollRect, inventorySlotItemPrefab,
          avatarSlotItemPrefab, inventoryGridLayout, inventoryGridSize, inventoryColumn, sortItemButton,
          openDeleteModeButton, openRepairModeButton, openShareModeButton, openReceiveModeButton,
          characterInformationSubPopup, itemInformationSubPopup, itemPlace, itemPlaceAboveBar,
          rightContentButtons, infoCharacterButton, skillButton, detailItemButton, equipItemButton,
          removeItemEquippedButton, indicatorDetailButton, Click_DetailCharacter, Click_SkillCharacter,
          Click_ChangeCharacter, Click_DetailItem, Click_BuyGold, Click_BuyGem, Click_ShowItemEquipped,
          Click_Background, Click_EquipItem, Click_RemoveItemEquipped, Click_SortItems,
          Click_OpenDeleteItemMode, Click_OpenRepairItemMode, Click_OpenShareItemMode,
          Click_OpenReceiveItemMode, Click_BackToNormalMode, Click_DeleteItemsSelected,
          Click_RepairItemsSelected, Click_QuickRepairItems, Click_ShareItemsSelected,
          Click_ReceiveItemsSelected, SwipeScreen)

// ---- Opening and closing

void InventoryPanel::OnCreated() {
    inventorySlotItemPrefab->object->SetActive(false);
    avatarSlotItemPrefab->object->SetActive(false);
    for (int i = 0; i < std::ssize(inventorySlotEquips); ++i)
        inventorySlotEquips[i]->Init(i, nullptr, {this, &InventoryPanel::OnEquipSlotAction});
    if (environments) UiManager::PlaceStage(environments);
}

void InventoryPanel::OnEnabled() {
    GameEventHub::Register(GameEvent::Gold_Gem_Currency_Changed, {this, &InventoryPanel::OnCurrencyChanged});
    GameEventHub::Register(GameEvent::Reconnect_Done, {this, &InventoryPanel::OnReconnected});
    if (MainMenuUi::Instance) MainMenuUi::Instance->SetPostProcessingActive(false);
}

void InventoryPanel::OnDisabled() {
    Mode = InventoryActionMode::None;
    GameEventHub::Unregister(GameEvent::Gold_Gem_Currency_Changed,
                             {this, &InventoryPanel::OnCurrencyChanged});
    GameEventHub::Unregister(GameEvent::Reconnect_Done, {this, &InventoryPanel::OnReconnected});
    if (MainMenuUi::Instance) MainMenuUi::Instance->SetPostProcessingActive(true);
}

void InventoryPanel::Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool) {
    openedFromCharacterInfo = bool(GetTop().As<CharacterInformationPanel>());
    GamePopup::Show(hidePrevious, std::move(data), std::move(onClosed), false);
    sortMode = -1;
    ClearSelection();
    SetMode(InventoryActionMode::Normal);
    LoadCharacter();
    OnCurrencyChanged();

    stripTween.Kill();
    gameplayItemEquipped1->anchoredPosition = gameplayItemEquipped1ShowPosition;
    arrowBottom->SetLocalScale({1, 1, 1});
    equippedStripOpen = true;
    gameplayItemEquipped2->SetActive(true);
    ShowCharacterCard(true);

    tabGroup->SetListeners({this, &InventoryPanel::OnTabChanged},
                           [this](int tab) { return CanSelectTab(tab); });
    tabGroup->SelectDefaultTab();
    tour->Begin();
}

void InventoryPanel::OnRevealed(Any) {
    ResetSelection(true);
    if (character != NetworkManager::PlayerData) LoadCharacter();  // another one, or he has signed in anew
    OnCurrencyChanged();
    tabGroup->SelectTab(static_cast<int>(currentTab), true);
}

/// What was asked before is never answered, and all that the character owns was loaded anew.
void InventoryPanel::OnReconnected() {
    changes->Forget();
    orders->Forget();
    if (UiManager::Instance->IsShowing<ConfirmSelectItemPopup>())
        UiManager::Instance->GetPopup<ConfirmSelectItemPopup>()->Hide(false);
    OnRevealed({});
}

// The player sees the screen until everything is saved.
void InventoryPanel::Close(bool animated) {
    LeaveFor({this, [this, animated] { GamePopup::Close(animated); }});
}

void InventoryPanel::Hide(Any result) {
    LeaveFor({this, [this, result] { GamePopup::Hide(result); }});
}

void InventoryPanel::OnPauseChanged(bool paused) {
    if (paused) CommitChanges();
}

// ---- The character

void InventoryPanel::LoadCharacter() {
    character = NetworkManager::PlayerData;
    LoadCharacterItems();
    ShowIndicators();
    playerAvatar->LoadCharacter(character, {});
    characterInformationSubPopup->SetData(character);
}

void InventoryPanel::LoadCharacterItems() {
    scrollStateByTab.clear();
    knownCountByTab.clear();
    countByTab.clear();
    defaultAvatarCell = wornAvatarCell = selectedAvatarCell = nullptr;
    for (const auto& [tab, items] : character->InventoryItemDatas) {
        if (!items) continue;
        countByTab[tab] = knownCountByTab[tab] = static_cast<int>(items->size());
        scrollStateByTab[tab] = {};
        std::ranges::sort(*items, {}, [](const auto& item) { return item->SEQ; });
    }
    worn->Load(character);
}

void InventoryPanel::ShowIndicators() {
    const auto& lit = SaveLoadData::Data.Indicator(character->Id).IsShowIndicatorInventoryTab;
    for (int i = 0; i < std::ssize(indicatorTabs); ++i)
        indicatorTabs[i]->SetActive(std::ranges::count(lit, static_cast<InventoryTab>(i)) > 0);
}

void InventoryPanel::OnCurrencyChanged() {
    if (!NetworkManager::PlayerData) return;
    goldText->text = CommonUtils::FormatAmount(NetworkManager::PlayerData->G);
    gemText->text = CommonUtils::FormatAmount(GameManager::GemBalance);
}

// ---- Tabs

InventoryPanel::Items& InventoryPanel::ItemsOf(InventoryTab tab) {
    auto& items = character->InventoryItemDatas[tab];
    if (!items) items = Share<Items>();
    return *items;
}

bool InventoryPanel::CanSelectTab(int) const {
    if (Mode != InventoryActionMode::Normal)
        ToastManager::Say(StringKey::Toast_cannot_change_tab_while_select_item);
    return Mode == InventoryActionMode::Normal;
}

void InventoryPanel::OnTabChanged(int tab) {
    scrollStateByTab[currentTab].contentPosition = inventoryScrollRect->content->anchoredPosition;
    requestedTab = static_cast<InventoryTab>(tab);
    if (requestedTab != currentTab) SaveTabOrder(false);
    if (requestedTab == currentTab || !changes->AreThere()) {
        ShowTab();
    } else {
        changes->SetNext({this, &InventoryPanel::ShowTab});
    }
    std::erase(SaveLoadData::Data.Indicator(character->Id).IsShowIndicatorInventoryTab, requestedTab);
    if (tab >= 0 && tab < std::ssize(indicatorTabs)) indicatorTabs[tab]->SetActive(false);
}

void InventoryPanel::ShowTab() {
    ClearSelection();
    currentTab = requestedTab;
    inventoryScrollRect->StopMovement();
    inventoryScrollRect->content->anchoredPosition = scrollStateByTab[currentTab].contentPosition;
    tabCapacity = character->NumberInventorySlotActive[currentTab];
    BuildCells();
    FillCells();
    ShowTitle();
    SelectFirst();
    ShowModeButtons();
    std::string name(NameOf(currentTab));
    std::ranges::transform(name, name.begin(), ::tolower);
    FirebaseManager::LogScreen("inventory", "inventory_" + name);
}

void InventoryPanel::ShowTitle() {
    const auto name = LocalizeSystem::GetTextByName(Join("Main_Item_Type_", NameOf(currentTab)));
    panelTitleText->text = Format("{0} ({1}/{2})", name, countByTab[currentTab], tabCapacity);
}

void InventoryPanel::SelectFirst() {
    if (currentTab == InventoryTab::Avatar) {
        if (selectedAvatarCell) selectedAvatarCell->Deselect();
        selectedAvatarCell = nullptr;
        playerAvatar->RemovePreviewItem();
        if (!wornAvatarCell) return ShowCharacterCard(true);
        return OnAvatarCellAction(SlotActionType::Click, wornAvatarCell);
    }
    const auto& items = ItemsOf(currentTab);
    const int selected = scrollStateByTab[currentTab].selectedIndex;
    Ref<InventorySlotItem> cell;
    if (selected < 0 && !items.empty()) cell = CellOf(*items.front());
    if (selected >= 0 && selected < std::ssize(itemCells)) cell = itemCells[selected];
    if (!cell || !cell->Item) return ShowCharacterCard(true);
    playerAvatar->ShowWeapons(worn->All(), true);
    OnItemCellAction(SlotActionType::Click, cell);
}

void InventoryPanel::ShowModeButtons() {
    const bool isShare = currentTab == InventoryTab::Share, isAvatar = currentTab == InventoryTab::Avatar;
    openDeleteModeButton->SetActive(!isShare);
    openRepairModeButton->SetActive(!isShare && !isAvatar);
    openShareModeButton->SetActive(!isShare && !isAvatar && currentTab != InventoryTab::Items);
    openReceiveModeButton->SetActive(isShare);
}

// ---- Cells

void InventoryPanel::BuildCells() {
    const bool isAvatarTab = currentTab == InventoryTab::Avatar;
    sortItemButton->SetActive(!isAvatarTab);
    gameplayItemEquipped1->object->SetActive(!isAvatarTab);
    gameplayItemEquipped2->SetActive(!isAvatarTab && equippedStripOpen);
    inventoryGridLayout->cellSize = inventoryGridSize.at(isAvatarTab);
    inventoryGridLayout->columns = inventoryColumn.at(isAvatarTab);

    const auto prepare = [this](auto& cells, int count, const auto& original, const auto& begin) {
        for (int i = 0; i < std::max(count, static_cast<int>(cells.size())); ++i) {
            if (i == std::ssize(cells)) {
                const auto copy = Clone(original->object, inventoryGridLayout->object);
                copy->name = Join("Cell", std::to_string(i + 1));
                cells.push_back(copy->template Get<std::remove_cvref_t<decltype(*original)>>());
            }
            i < count ? begin(*cells[i], i) : cells[i]->object->SetActive(false);
        }
    };
    prepare(avatarCells, isAvatarTab ? static_cast<int>(ItemsOf(currentTab).size()) : 0, avatarSlotItemPrefab,
            [this](AvatarSlotItem& cell, int) {
                cell.Init(nullptr, {this, &InventoryPanel::OnAvatarCellAction});
            });
    prepare(
        itemCells, isAvatarTab ? 0 : tabCapacity, inventorySlotItemPrefab,
        [this](InventorySlotItem& cell, int index) {
            cell.Init(index, nullptr, {this, &InventoryPanel::OnItemCellAction}, ItemInformationMode::Normal);
        });
}

void InventoryPanel::FillCells() {
    if (character->InventoryItemDatas.empty()) return;
    const auto& items = ItemsOf(currentTab);
    countByTab[currentTab] = static_cast<int>(items.size());
    if (currentTab == InventoryTab::Avatar) return FillAvatarCells(items);
    for (int i = 0; i < std::min(static_cast<int>(items.size()), tabCapacity); ++i) {
        if (const auto cell = CellOf(*items[i])) cell->SetItem(items[i]);
    }
    FillEquipSlots();
}

void InventoryPanel::FillAvatarCells(const Items& items) {
    for (std::size_t i = 0; i < std::min(items.size(), avatarCells.size()); ++i) {
        const auto& cell = avatarCells[i];
        cell->SetItem(items[i]);
        if (items[i]->ISD && !defaultAvatarCell) defaultAvatarCell = cell;
        if (items[i]->PIID == character->AV->AID) wornAvatarCell = cell;
    }
}

void InventoryPanel::FillEquipSlots() {
    Items shown(inventorySlotEquips.size());
    for (const auto& item : WithoutGems(worn->All())) {
        if (item->PK >= 1 && item->PK <= std::ssize(shown) && !shown[item->PK - 1])
            shown[item->PK - 1] = item;
    }
    for (std::size_t i = 0; i < shown.size(); ++i) inventorySlotEquips[i]->SetItem(shown[i]);
}

void InventoryPanel::EmptyCellsAfterLast() {
    const int end = std::min(tabCapacity, static_cast<int>(itemCells.size()));
    for (int i = countByTab[currentTab]; i < end; ++i) itemCells[i]->SetItem(nullptr);
}

Ref<InventorySlotItem> InventoryPanel::CellOf(const Data3& item) const {
    return item.SEQ > 0 && item.SEQ <= std::ssize(itemCells) ? itemCells[item.SEQ - 1] : nullptr;
}

// ---- Choosing one thing

void InventoryPanel::Choose(const Data3& item) {
    if (const auto cell = CellOf(item); cell && cell != selectedCell) cell->Click_Select();
}

void InventoryPanel::OnItemCellAction(SlotActionType, const Ref<InventorySlotItem>& cell) {
    if (!cell) return;
    if (Mode != InventoryActionMode::Normal) return PickItem(cell);
    if (selectedEquipSlot && selectedEquipSlot->Item) {
        DeselectEquipSlot();
        for (const auto& slot : inventorySlotEquips) slot->Refresh();
    }
    if (cell == selectedCell) {
        ClearSelection();
        ShowCharacterCard(true);
    } else if (cell->Item) {
        SelectCell(cell);
    }
}

void InventoryPanel::SelectCell(const Ref<InventorySlotItem>& cell) {
    ClearSelection();
    selectedCell = cell;
    cell->Select();
    scrollStateByTab[currentTab].selectedIndex = cell->Index;
    const auto item = cell->Item;
    item->ISN = false;
    ShowItemCard(item);

    detailItemButton->SetActive(currentTab == InventoryTab::Weapons || currentTab == InventoryTab::Rings ||
                                currentTab == InventoryTab::Gems);
    indicatorDetailButton->SetActive(!UserSettingManager::Current->IsTutorialEnhanceDone && item->G >= 2 &&
                                     character->CurrentCharacterLevel >=
                                         RemoteConfigManager::Config->LOFEWR &&
                                     item->UT == UnitType::WearsOut);
    const bool isWearable = IsWearable(*item);
    equipItemButton->SetActive(isWearable && !equippedStripOpen && !item->ISE);
    removeItemEquippedButton->SetActive(isWearable && item->ISE);
    if (isWearable) {
        playerAvatar->PreviewItem(item, true, true, true);
        UpdateSlotSuggestions();
    }
    RenewRightButtons();
}

void InventoryPanel::OnAvatarCellAction(SlotActionType, const Ref<AvatarSlotItem>& cell) {
    if (!cell) return;
    if (Mode == InventoryActionMode::Delete_Item) return PickAvatar(cell);
    if (Mode == InventoryActionMode::Normal && cell != selectedAvatarCell) SelectAvatar(cell);
}

void InventoryPanel::SelectAvatar(const Ref<AvatarSlotItem>& cell) {
    if (selectedAvatarCell) selectedAvatarCell->Deselect();
    selectedAvatarCell = cell;
    cell->Select();
    auto& item = *cell->Item;
    ShowItemCard(cell->Item);
    PreviewSelectedAvatar();
    equipItemButton->SetActive(!item.ISE && !HasExpired(item));
    detailItemButton->SetActive(false);
    removeItemEquippedButton->SetActive(item.ISE && !item.ISD && countByTab[InventoryTab::Avatar] > 1);
    RenewRightButtons();
}

Task<> InventoryPanel::PreviewSelectedAvatar() {
    const auto putting = playerAvatar->ApplyAvatar(selectedAvatarCell->Item->ResourceAssetId);
    co_await putting;
    playerAvatar->SetLobbyMode(true);
}

void InventoryPanel::ClearSelection() {
    if (!selectedCell) return;
    for (const auto& slot : inventorySlotEquips) slot->ShowSwapHint(false);
    std::exchange(selectedCell, nullptr)->Deselect();
}

void InventoryPanel::DeselectEquipSlot() { std::exchange(selectedEquipSlot, nullptr)->Deselect(); }

void InventoryPanel::ResetSelection(bool refresh) {
    Mode = InventoryActionMode::Normal;
    selectedCell = nullptr;
    selectedEquipSlot = nullptr;
    picks->End();
    itemInformationSubPopup->PlaceAt(itemPlace);
    if (!refresh) return;
    if (currentTab == InventoryTab::Avatar) {
        for (const auto& cell : avatarCells) cell->Refresh();
        return;
    }
    for (int i = 0; i < std::min(tabCapacity, static_cast<int>(itemCells.size())); ++i)
        itemCells[i]->Refresh();
    for (const auto& slot : inventorySlotEquips) slot->Refresh();
}

// ---- The right side

void InventoryPanel::ShowCharacterCard(bool show) {
    if (std::exchange(characterCardShown, show) == show) return;
    const auto item = selectedCell ? selectedCell->Item : nullptr;
    itemInformationSubPopup->object->SetActive(!show && item && item->IsGetSecondaryInformation);
    infoCharacterButton->SetActive(show);
    skillButton->SetActive(show);
    characterInformationSubPopup->object->SetActive(show);
    if (show) {
        characterInformationSubPopup->ShowEquipmentStats(worn->All());
        playerAvatar->ShowWeapons(worn->All(), true);
        for (const auto& button : {detailItemButton, equipItemButton, removeItemEquippedButton})
            button->SetActive(false);
    }
    RenewRightButtons();
}

void InventoryPanel::ShowItemCard(const Shared<Data3>& item) {
    ShowCharacterCard(false);
    itemInformationSubPopup->ShowItem(item);
}

void InventoryPanel::RenewRightButtons() {
    rightContentButtons->SetActive(false);
    rightContentButtons->SetActive(true);
}

void InventoryPanel::SetEquippedStripOpen(bool open) {
    if (std::exchange(equippedStripOpen, open) == open) return;
    gameplayItemEquipped2->SetActive(open);
    stripTween.Kill();
    stripTween = Tween::To(gameplayItemEquipped1, &RectTransform::anchoredPosition,
                           open ? gameplayItemEquipped1ShowPosition : gameplayItemEquipped1HidePosition,
                           {.seconds = gameplayItemEquipped1ShowTime, .ease = Ease::OutQuart});
    arrowBottom->SetLocalScale({1, open ? 1.f : -1.f, 1});
    UpdateSlotSuggestions();
}

void InventoryPanel::SwipeScreen(float angleSwipe) {
    if (Mode != InventoryActionMode::Normal) return;
    if (angleSwipe >= 60 && angleSwipe <= 120) SetEquippedStripOpen(true);
    if (angleSwipe >= -120 && angleSwipe <= -60) SetEquippedStripOpen(false);
}

void InventoryPanel::Click_ShowItemEquipped() { SetEquippedStripOpen(!equippedStripOpen); }

// ---- Other screens

void InventoryPanel::OpenCharacterInformation(CharacterInfoTab tab) {
    if (openedFromCharacterInfo) return Hide(tab);
    LeaveFor({this, [tab] { CharacterInformationPanel::Open(tab); }});
}

void InventoryPanel::Click_DetailCharacter() { OpenCharacterInformation(CharacterInfoTab::Detail); }

void InventoryPanel::Click_SkillCharacter() { OpenCharacterInformation(CharacterInfoTab::Skill); }

void InventoryPanel::Click_ChangeCharacter() {
    SetMode(InventoryActionMode::Normal);
    LeaveFor({this, [] { UiManager::Instance->ShowPopup<ChangeCharacterPanel>(); }});
}

void InventoryPanel::Click_DetailItem() {
    const auto item = selectedCell        ? selectedCell->Item
                      : selectedEquipSlot ? selectedEquipSlot->Item
                                          : nullptr;
    if (!item) return LeaveFor({});
    LeaveFor({this, [this, item] {
                  UiManager::Instance->ShowPopup<ItemInformationPanel>(
                      {.data = item, .closeCallback = {this, &InventoryPanel::OnItemInformationClosed}});
              }});
}

/// Things may have been used up there.
void InventoryPanel::OnItemInformationClosed() {
    if (character == NetworkManager::PlayerData) RenumberChangedTabs();
}

void InventoryPanel::Click_BuyGold() { MonetizationPopup::Open(ShopTab::Gold_Pack); }

void InventoryPanel::Click_BuyGem() { MonetizationPopup::Open(ShopTab::Gem_Top_Up); }
