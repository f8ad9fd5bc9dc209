/*
 * Lets the player fill the sockets with gems of one grade and asks the server to combine them for
 * gold. ShowGemCombineTab has to run first, as it sizes selectedMaterials to the sockets; a null
 * entry there is a free one. A tap on a gem passes ReasonAgainst before AddGemToCombine takes it.
 * Gold and gems change only when a good reply arrives, and the tab is then set up anew.
 */
#include "game/inventory/gem_combining.h"

#include "game/data/inventory_records.h"
#include "game/data/remote_config_manager.h"
#include "game/inventory/item_information_panel.h"
#include "game/inventory/shortage.h"
#include "game/inventory/upgrade_item_result_panel.h"
#include "game/net/network_manager.h"
#include "game/startup/game_manager.h"
#include "game/startup/lost_reply.h"
#include "game/texts/toast_manager.h"
#include "game/ui/toast_manager.h"
#include "game/ui/ui_manager.h"
#include "rules/bag.h"

COMPONENT(GemCombining, panel, inventorySize, gemSocketItems, Click_CombineGem)

void GemCombining::OnCreated() {
    for (int i = 0; i < std::ssize(gemSocketItems); ++i) {
        gemSocketItems[i]->Init(i, GemSlotKind::Combine_Slot, nullptr,
                                {this, &GemCombining::OnCombineSlotAction});
    }
}

void GemCombining::ShowGemCombineTab() {
    goldCost = 0;
    panel->ShowCost(0);
    panel->HideCard();
    selectedMaterials.assign(gemSocketItems.size(), nullptr);
    for (const auto& socket : gemSocketItems) socket->SetItem(nullptr);
    panel->ShowMaterials(inventorySize, panel->ItemsOf(InventoryTab::Gems),
                         {this, &GemCombining::OnMaterialCellAction});
}

std::size_t GemCombining::ChosenCount() const {
    return std::ranges::count_if(selectedMaterials, [](const auto& cell) { return bool(cell); });
}

// ---- What is chosen

void GemCombining::OnMaterialCellAction(SlotActionType action, const Ref<InventorySlotItem>& cell) {
    if (!cell->Item) return panel->ClearFocus();
    // A gem already chosen is taken out by Remove; another tap only turns its focus on or off.
    if (std::ranges::find(selectedMaterials, cell) != selectedMaterials.end()) {
        if (action != SlotActionType::Remove) return ToggleFocus(cell);
        RemoveGemFromCombine(cell);
        return cell->Refresh();
    }
    const auto reason = ReasonAgainst(*cell->Item);
    if (reason != StringKey::None) return ToastManager::Say(reason);
    AddGemToCombine(cell);
    panel->Focus(cell, ItemInformationPanel::CardPlace::Gem);
}

TextKey GemCombining::ReasonAgainst(const ItemRecord& gem) const {
    const auto first = std::ranges::find_if(selectedMaterials, [](const auto& cell) { return bool(cell); });
    // Also keeps AddGemToCombine from looking for a free socket when there is none.
    if (ChosenCount() == selectedMaterials.size()) return StringKey::Toast_gem_material_full;
    if (gem.ISE) return StringKey::Toast_gem_equipped_cannot_combine;
    if (first != selectedMaterials.end() && (*first)->Item->G != gem.G)
        return StringKey::Toast_gem_material_not_same_grade;
    // The table is read at the grade that comes out. With 6 entries, grade 4 leads to 5 and
    // passes, while grade 5 would need entry 6 and is refused.
    if (gem.G + 1 >= std::ssize(RemoteConfigManager::Config->GCC))
        return StringKey::Toast_gem_material_max_level;
    return StringKey::None;
}

void GemCombining::AddGemToCombine(const Ref<InventorySlotItem>& cell) {
    // The price of the whole combination, set anew and not added up. All chosen gems share a
    // grade, so each gives the same sum.
    goldCost = RemoteConfigManager::Config->GCC.at(cell->Item->G + 1);
    panel->ShowCost(goldCost);
    const auto socket = std::ranges::find_if(gemSocketItems, [](const auto& each) { return !each->Gem; });
    (*socket)->SetItem(cell->Item);
    // The socket shows the gem and this entry remembers its cell; the two are set and emptied
    // together.
    CellIn(**socket) = cell;
}

void GemCombining::RemoveGemFromCombine(const Ref<InventorySlotItem>& cell) {
    for (const auto& socket : gemSocketItems) {
        if (CellIn(*socket) != cell) continue;
        CellIn(*socket) = nullptr;
        socket->SetItem(nullptr);
    }
}

void GemCombining::ToggleFocus(const Ref<InventorySlotItem>& cell) {
    panel->materials->focusedCell == cell ? panel->ClearFocus()
                                          : panel->Focus(cell, ItemInformationPanel::CardPlace::Gem);
}

void GemCombining::OnCombineSlotAction(SlotActionType action, const Ref<GemSocketItem>& socket) {
    const auto cell = CellIn(*socket);
    if (!cell) return panel->ClearFocus();
    if (action != SlotActionType::Remove) return ToggleFocus(cell);
    RemoveGemFromCombine(cell);
    cell->Refresh();
}

// ---- Combining

void GemCombining::Click_CombineGem() {
    if (ChosenCount() < selectedMaterials.size())
        return ToastManager::Say(StringKey::Toast_gem_material_missing);
    const auto gold = NetworkManager::PlayerData->G;
    // Exactly enough gold will do. With 300 of 500, the missing 200 are offered.
    gold < goldCost ? OfferMissing(ShopTab::Gold_Pack, goldCost - gold) : SendCombineGems();
}

void GemCombining::SendCombineGems() {
    GameManager::ShowLoading(true);
    CombineGemsRequest request;
    // Each entry has a cell here, because Click_CombineGem turns back while one is missing.
    for (const auto& cell : selectedMaterials) request.GID.push_back(cell->Item->PIID);
    NetworkManager::Instance->SendDataToServer(NetworkKey::CombineGems, request,
                                               {this, &GemCombining::OnCombineReply}, 5, 1);
}

void GemCombining::OnCombineReply(int key, int result) {
    GameManager::ShowLoading(false);
    const auto reply = NetworkManager::Instance->EnhanceRespondData;
    if (result != 0 || !reply) {  // what has happened is only known to the server
        // Neither gold nor gems are touched on this path. A reply that comes late is handed to
        // this same method.
        return NetworkManager::ShowErrorPopup(
            key, result,
            TakeIfLate(key, result, &SessionData::EnhanceRespondData, {this, &GemCombining::OnCombineReply},
                       {.onConfirm = &ChangeSceneManager::BackToStart}));
    }
    // Paid whether or not a new gem comes out. It has to happen before ShowGemCombineTab sets the
    // cost to 0.
    NetworkManager::PlayerData->AddGold(-goldCost);
    panel->RefreshCurrencies();
    // A gem with a SIID other than 0 is the success; otherwise the materials come back, perhaps
    // changed.
    reply->GE && reply->GE->SIID != 0 ? TakeNewGem(reply->GE) : TakeGemsBack(*reply);
    UiManager::Instance->ShowPopup<UpgradeItemResultPanel>(
        {.loadPopupDone = {this, &GemCombining::ShowGemCombineTab}});
}

void GemCombining::TakeNewGem(const Shared<ItemRecord>& gem) {
    gem->Initialize();
    auto& gems = panel->ItemsOf(InventoryTab::Gems);
    gems.push_back(gem);
    for (const auto& cell : selectedMaterials) {
        const auto material = cell->Item;
        std::erase(gems, material);
        material->IsDeleted = true;
        // If the panel's current item was used up, the new gem takes over, so that it doesn't
        // point to a deleted one.
        if (material->PIID == panel->currentItem->PIID) panel->currentItem = gem;
    }
    // Done once, after all materials are out of the list.
    CloseGaps(gems);
}

void GemCombining::TakeGemsBack(EnhanceReply& reply) {
    auto& gems = reply.MaterialItems;
    // The order matters: IT is matched by position, first the reply's own items, then the chosen
    // gems. With 1 of the former and 4 of the latter, IT must have 5 entries, or nothing is
    // changed.
    for (const auto& cell : selectedMaterials) gems.push_back(cell->Item);
    if (reply.IT.size() != gems.size()) return;
    // The first empty entry ends the loop; later ones aren't looked at.
    for (std::size_t i = 0; i < gems.size() && !reply.IT[i].empty(); ++i) {
        gems[i]->UpdateNewSIID(reply.IT[i]);
        // The current item can be another record with the same PIID, which then needs the same
        // change.
        if (gems[i]->PIID == panel->currentItem->PIID && gems[i] != panel->currentItem)
            panel->currentItem->UpdateNewSIID(reply.IT[i]);
    }
}
