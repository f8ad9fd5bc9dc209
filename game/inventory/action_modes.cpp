// The inventory deletes, repairs, shares and takes several things at once.
#include "engine/data/format.h"
#include "game/common/common_utils.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/core/sound_manager.h"
#include "game/core/user_setting_manager.h"
#include "game/data/remote_config_manager.h"
#include "game/inventory/confirm_select_item_popup.h"
#include "game/inventory/equipment.h"
#include "game/inventory/inventory_panel.h"
#include "game/inventory/shortage.h"
#include "game/net/network_manager.h"
#include "game/offline/tutorial_controller.h"
#include "game/ui/toast_manager.h"
#include "game/ui/ui_manager.h"
#include "rules/rewards.h"

static constexpr auto goldTag = R"(<sprite="sprite_assets" name="gold">)";

// ---- Entering and leaving

void InventoryPanel::SetMode(InventoryActionMode mode) {
    if (std::exchange(Mode, mode) == mode) return;
    if (mode == InventoryActionMode::Normal) return ResetSelection(true);
    selectedItems.clear();
    selectedCost = 0;
    receiveCountByTab.clear();
    if (mode == InventoryActionMode::Share_Item) shareLimit = FindShareLimit();

    constexpr StringKey titles[] = {StringKey::Bottom_title_delete, StringKey::Bottom_title_repair,
                                    StringKey::Bottom_title_share, StringKey::Bottom_title_receive};
    const auto look = static_cast<int>(mode) - static_cast<int>(InventoryActionMode::Delete_Item);
    bottomContent->SetActive(true);
    itemInformationSubPopup->PlaceAt(itemPlaceAboveBar);
    bottomTitleBg->paint = bottomTitleBgColors.at(look);
    bottomTitleText->text = LocalizeSystem::GetText(titles[look]);
    bottomTitleIcon->sprite = bottomTitleIconSprites.at(look);
    ShowPicks();

    if (currentTab == InventoryTab::Avatar) {
        itemInformationSubPopup->object->SetActive(false);
        selectedAvatarCell = nullptr;
        for (const auto& cell : avatarCells) {
            cell->Deselect();
            cell->UpdateAvailableToSelect();
        }
    }
    SetEquippedStripOpen(false);
    ShowCharacterCard(true);
    ClearSelection();
    selectedEquipSlot = nullptr;
    for (const auto& cell : itemCells) {
        cell->Deselect();
        cell->UpdateAvailableToSelect();
    }
    for (const auto& slot : inventorySlotEquips) slot->Refresh();
}

/// The worn things must be known to the server, since they cannot be given away.
void InventoryPanel::EnterOnceSaved(void (InventoryPanel::*enter)()) {
    pendingAction = {this, enter};
    ContinueOnceSaved();
}

void InventoryPanel::Click_OpenDeleteItemMode() {
    SoundManager::PlaySfx(SoundId::click_button);
    CommitEquipment();
    SaveWornAvatar();
    EnterOnceSaved(&InventoryPanel::EnterDeleteMode);
}

void InventoryPanel::Click_OpenRepairItemMode() {
    SoundManager::PlaySfx(SoundId::click_button);
    SetMode(InventoryActionMode::Repair_Item);
}

void InventoryPanel::Click_OpenShareItemMode() {
    SoundManager::PlaySfx(SoundId::click_button);
    const auto& config = *RemoteConfigManager::Config;
    if (character->CurrentCharacterLevel < config.LOFSI)
        return Say(StringKey::Toast_level_open_feature_share_item, config.LOFSI);
    if (countByTab[InventoryTab::Share] >= character->NumberInventorySlotActive[InventoryTab::Share])
        return Say(StringKey::Toast_share_tab_is_full);
    ForgetSharesOfOtherDays();
    if (UserSettingManager::Current->NSPD >= config.NSPD)
        return Say(StringKey::Toast_share_max_per_day, config.NSPD, 3);
    CommitEquipment();
    EnterOnceSaved(&InventoryPanel::EnterShareMode);
}

void InventoryPanel::Click_OpenReceiveItemMode() {
    SoundManager::PlaySfx(SoundId::click_button);
    const int level = RemoteConfigManager::Config->LOFRI;
    if (character->CurrentCharacterLevel < level)
        return Say(StringKey::Toast_level_open_feature_receive_item, level);
    SetMode(InventoryActionMode::Receive_Item);
}

void InventoryPanel::Click_BackToNormalMode() {
    SoundManager::PlaySfx(SoundId::click_button);
    LeaveMode();
}

void InventoryPanel::LeaveMode() {
    SetMode(InventoryActionMode::Normal);
    ShowCharacterCard(true);
}

int InventoryPanel::FindShareLimit() {
    const int today = RemoteConfigManager::Config->NSPD - UserSettingManager::Current->NSPD;
    const int room =
        character->NumberInventorySlotActive[InventoryTab::Share] - countByTab[InventoryTab::Share];
    return std::min(today, room);
}

void InventoryPanel::ForgetSharesOfOtherDays() {
    auto& settings = *UserSettingManager::Current;
    DateTime last;
    if (!CommonUtils::TryParseDate(settings.LTS, last)) return;
    if ((NetworkManager::GetServerTime().Date() - last.Date()).TotalDays() < 1) return;
    settings.LTS.clear();
    settings.NSPD = 0;
    SaveLoadData::Save();
}

// ---- Picking

void InventoryPanel::PickItem(const Ref<InventorySlotItem>& cell) {
    const auto item = cell->Item;
    if (!item) return;
    const auto refuse = [&](StringKey reason, const std::string& value = "") {
        Say(reason, value);
        ShowItemCard(item);
    };
    if (!cell->IsAvailableToSelect()) return refuse(StringKey::Toast_cannot_select_item);

    const auto destination = item->GetInventoryTabAfterReceive();
    const bool isReceiving = Mode == InventoryActionMode::Receive_Item;
    if (const auto picked = std::ranges::find(selectedItems, item); picked != selectedItems.end()) {
        selectedItems.erase(picked);
        cell->Deselect();
        ShowCharacterCard(true);
        selectedCost -= CostOf(*item);
        if (isReceiving) --receiveCountByTab[destination];
        return ShowPicks();
    }
    if (Mode == InventoryActionMode::Share_Item && std::ssize(selectedItems) >= shareLimit)
        return refuse(StringKey::Toast_cannot_select_share_item_more);
    const int wanted = countByTab[destination] + receiveCountByTab[destination] + 1;
    if (isReceiving && character->NumberInventorySlotActive[destination] < wanted) {
        return refuse(StringKey::Toast_cannot_receive_item_at_tab,
                      LocalizeSystem::GetTextByName(Join("Main_Item_Type_", NameOf(destination))));
    }
    selectedItems.push_back(item);
    cell->Select();
    ShowItemCard(item);
    selectedCost += CostOf(*item);
    if (isReceiving) ++receiveCountByTab[destination];
    ShowPicks();
}

void InventoryPanel::PickAvatar(const Ref<AvatarSlotItem>& cell) {
    itemInformationSubPopup->object->SetActive(false);
    if (!cell->IsAvailableToSelect()) return Say(StringKey::Toast_cannot_select_item);
    if (std::erase(selectedItems, cell->Item) > 0) {
        cell->Deselect();
    } else {
        selectedItems.push_back(cell->Item);
        cell->Select();
        ShowItemCard(cell->Item);
    }
    ShowPicks();
}

int InventoryPanel::CostOf(const Data3& item) const {
    if (Mode == InventoryActionMode::Repair_Item) return RepairPrice(item);
    return Mode == InventoryActionMode::Share_Item ? ShareFee(item) : 0;
}

void InventoryPanel::ShowPicks() {
    const bool isSharing = Mode == InventoryActionMode::Share_Item;
    const bool isRepairing = Mode == InventoryActionMode::Repair_Item;
    const int count = static_cast<int>(selectedItems.size());
    const auto key = isSharing ? StringKey::Item_selected_have_max : StringKey::Item_selected;
    bottomContentText->text = Format(LocalizeSystem::GetText(key), count, shareLimit);
    if (isSharing || isRepairing) {
        bottomContentText->text += Join("\n", LocalizeSystem::GetText(StringKey::Cost_title_text), " ",
                                        goldTag, CommonUtils::FormatNumber(selectedCost));
    }
    confirmDeleteButton->SetActive(count > 0 && Mode == InventoryActionMode::Delete_Item);
    confirmRepairButton->SetActive(count > 0 && isRepairing);
    quickRepairButton->SetActive(count == 0 && isRepairing);
    confirmShareButton->SetActive(count > 0 && isSharing);
    confirmReceiveButton->SetActive(count > 0 && Mode == InventoryActionMode::Receive_Item);
}

// ---- Doing it

void InventoryPanel::Confirm(int price, void (InventoryPanel::*onClosed)(Any result)) {
    if (character->G < price) return OfferMissing(ShopTab::Gold_Pack, price - character->G);
    UiManager::Instance->ShowPopup<ConfirmSelectItemPopup>(
        {.data = selectedItems, .closeCallback = {this, onClosed}});
}

void InventoryPanel::Click_DeleteItemsSelected() {
    SoundManager::PlaySfx(SoundId::click_button);
    knownCountByTab[currentTab] = countByTab[currentTab];
    Confirm(0, &InventoryPanel::OnDeleteClosed);
}

void InventoryPanel::Click_RepairItemsSelected() {
    SoundManager::PlaySfx(SoundId::click_button);
    Confirm(selectedCost, &InventoryPanel::OnRepairClosed);
}

void InventoryPanel::Click_ShareItemsSelected() {
    SoundManager::PlaySfx(SoundId::click_button);
    knownCountByTab[currentTab] = countByTab[currentTab];
    Confirm(selectedCost, &InventoryPanel::OnShareClosed);
}

void InventoryPanel::Click_ReceiveItemsSelected() {
    SoundManager::PlaySfx(SoundId::click_button);
    Confirm(0, &InventoryPanel::OnReceiveClosed);
}

/// All that is worn.
void InventoryPanel::Click_QuickRepairItems() {
    SoundManager::PlaySfx(SoundId::click_button);
    selectedItems.clear();
    for (const auto& [tab, most] : {std::pair(InventoryTab::Weapons, 3), {InventoryTab::Rings, 2}}) {
        int worn = 0;
        for (const auto& item : ItemsOf(tab)) {
            if (item->ISE && ++worn <= most && item->UT == 2 && item->DUR <= 99)
                selectedItems.push_back(item);
        }
    }
    if (selectedItems.empty()) return Say(StringKey::Toast_no_item_need_repair);
    int price = 0;
    for (const auto& item : selectedItems) price += RepairPrice(*item);
    Confirm(price, &InventoryPanel::OnQuickRepairClosed);
}

// ---- Afterwards

static bool IsDone(const Any& result) {
    const auto done = result.As<bool>();
    return done && *done;
}

void InventoryPanel::OnDeleteClosed(Any result) {
    if (!IsDone(result)) return;
    if (currentTab != InventoryTab::Avatar) return ReturnAfterMove();
    countByTab[currentTab] = static_cast<int>(ItemsOf(currentTab).size());
    SetMode(InventoryActionMode::Normal);
    OnAvatarCellAction(SlotActionType::Click, wornAvatarCell);
    OnCurrencyChanged();
    ShowTitle();
}

void InventoryPanel::OnShareClosed(Any result) {
    if (IsDone(result)) ReturnAfterMove();
}

void InventoryPanel::OnReceiveClosed(Any result) {
    if (!IsDone(result)) return;
    ReturnAfterMove();
    ShowIndicators();
}

void InventoryPanel::OnRepairClosed(Any result) {
    if (!IsDone(result)) return;
    LeaveMode();
    OnCurrencyChanged();
}

void InventoryPanel::OnQuickRepairClosed(Any result) {
    if (!IsDone(result)) selectedItems.clear();
    OnRepairClosed(result);
}

void InventoryPanel::ReturnAfterMove() {
    if (!RenumberChangedTabs()) LeaveMode();
    OnCurrencyChanged();
    ShowTitle();
}

// ---- The hint to repair

void InventoryPanel::StartRepairGuide() {
    Click_OpenRepairItemMode();
    PointAt(quickRepairButton, 508, StringKey::Click_repairweapon, 1, 4, &InventoryPanel::FinishRepairGuide);
}

void InventoryPanel::FinishRepairGuide() {
    UserSettingManager::Current->IsWeaponExpired = false;
    UserSettingManager::Current->IsTutorialWeaponExpireDone = true;
    TutorialController::Instance->HideSkipInventory();
    Click_QuickRepairItems();
}
