// The gems on the sheet of a hero: sockets round his face, and what lies in the bag.

#include "game/characters/character_information_panel.h"
#include "game/characters/stat_texts.h"
#include "game/core/save_load_data.h"
#include "game/data/inventory_records.h"
#include "game/data/remote_config_manager.h"
#include "game/inventory/confirm_equip_gem_popup.h"
#include "game/net/network_manager.h"
#include "game/startup/game_manager.h"
#include "game/texts/toast_manager.h"
#include "game/ui/toast_manager.h"
#include "game/ui/ui_manager.h"

namespace {

// Takes the price at index G. A G below 0 or past the end of the list costs 0 instead of reading
// outside the vector: with prices {10, 20, 30}, G = 2 gives 30 and G = 3 gives 0.
int PriceOf(const std::vector<int>& prices, const ItemRecord& gem) {
    return gem.G >= 0 && gem.G < std::ssize(prices) ? prices[gem.G] : 0;
}

constexpr auto idOf = [](const auto& item) { return item->PIID; };

}  // namespace

// ---- What it shows

void CharacterInformationPanel::FillSockets() {
    // Begins with a null for each socket, so that one without a gem is handed null below and does
    // not keep what it showed for the hero before.
    Items gems(gemSocketItems.size());
    for (const auto& item : characterData->WE) {
        // PK counts from 1 and the sockets from 0: a gem with PK 3 goes to gems[2]. A PK of 0 or
        // beyond the last socket is passed over, and of two gems with the same PK the later one in
        // the list stays.
        if (item->MainItemType == MainItemType::Gems && item->PK >= 1 && item->PK <= std::ssize(gems))
            gems[item->PK - 1] = item;
    }
    for (int i = 0; i < std::ssize(gems); ++i) {
        gemSocketItems[i]->Init(i, GemSlotKind::Socket_Slot, gems[i],
                                {this, &CharacterInformationPanel::OnGemSocketAction});
    }
}

void CharacterInformationPanel::RefreshGemInventory() {
    for (int i = 0; i < characterData->GS; ++i) {
        // Slots are made once and used again, so a clone is needed only when i has reached the end
        // of the list. With 20 slots there and GS at 25, five are added.
        if (i == std::ssize(gemInventorySlots)) {
            gemInventorySlots.push_back(
                Clone(inventorySlotItemTemplate->object, inventoryGemContent)->Get<InventorySlotItem>());
            gemInventorySlots.back()->object->name = Join("Gem", std::to_string(i + 1));
        }
        // Emptied first, because the gems below fill only the slots that their SEQ names.
        gemInventorySlots[i]->Init(i, nullptr, {this, &CharacterInformationPanel::OnGemSlotAction},
                                   ItemInformationMode::Normal);
    }
    const auto& gems = characterData->InventoryItemDatas[InventoryTab::Gems];
    // The list may be null as well as empty; both show where gems come from instead of the title.
    const bool hasGems = gems && !gems->empty();
    gemBagTitle->SetActive(hasGems);
    gemsSource->SetActive(!hasGems);
    if (!hasGems) return;
    for (const auto& gem : *gems) {
        if (const auto slot = GemSlotOf(*gem)) slot->SetItem(gem);
    }
}

// SEQ counts from 1, so SEQ 1 finds gemInventorySlots[0]. Anything below 1 or past the slots made
// so far gives null, which callers must check, and RefreshGemInventory must have made the slots
// before.
Ref<InventorySlotItem> CharacterInformationPanel::GemSlotOf(const ItemRecord& gem) const {
    const bool isThere = gem.SEQ >= 1 && gem.SEQ <= std::ssize(gemInventorySlots);
    return isThere ? gemInventorySlots[gem.SEQ - 1] : nullptr;
}

// Writes the same numbers twice, on the sub popup and on the gem page's own texts. Both are worked
// out from WE, so call it after WE has changed. The order of the texts given to StatTexts is not
// the order in which the header declares them.
void CharacterInformationPanel::RefreshEquipmentStats() {
    characterInformationSubPopup->ShowEquipmentStats(characterData->WE);
    StatTexts{hpStatText, defStatText, vitStatText, regenStatText, pierceStatText, armorStatText}.Show(
        characterData->HP, EquipmentStats::Of(characterData->WE));
}

void CharacterInformationPanel::ShowGemCard(const Shared<ItemRecord>& gem) {
    gemInformationSubPopup->object->SetActive(bool(gem));
    if (gem) gemInformationSubPopup->ShowItem(gem);
}

// ---- Choosing

void CharacterInformationPanel::DeselectGemSlot() {
    if (selectedGemSlot) selectedGemSlot->Deselect();
    selectedGemSlot = nullptr;
}

void CharacterInformationPanel::DeselectGemSocket() {
    if (selectedGemSocket) selectedGemSocket->Deselect();
    selectedGemSocket = nullptr;
}

void CharacterInformationPanel::DeselectGems() {
    DeselectGemSlot();
    DeselectGemSocket();
    ShowGemCard(nullptr);
}

void CharacterInformationPanel::OnGemSlotAction(SlotActionType action, const Ref<InventorySlotItem>& slot) {
    if (action != SlotActionType::Click) return;
    DeselectGemSocket();
    // Compared before DeselectGemSlot, which sets selectedGemSlot to null. A second click on the
    // same slot thus only lets it go.
    const bool isSame = slot == selectedGemSlot;
    DeselectGemSlot();
    if (isSame || !slot->Item) return ShowGemCard(nullptr);
    selectedGemSlot = slot;
    slot->Select();
    ShowGemCard(slot->Item);
}

/// In its socket, if it lies in one.
void CharacterInformationPanel::ChooseGem(std::int64_t id) {
    // It goes through the click handlers, which toggle: a gem that is already chosen would be let
    // go. OnRevealed therefore calls it after ShowHero has cleared the choice. An id found nowhere
    // changes nothing.
    for (const auto& socket : gemSocketItems) {
        if (socket->Gem && socket->Gem->PIID == id) return OnGemSocketAction(SlotActionType::Click, socket);
    }
    for (const auto& slot : gemInventorySlots) {
        if (slot->Item && slot->Item->PIID == id) return OnGemSlotAction(SlotActionType::Click, slot);
    }
}

void CharacterInformationPanel::OnGemSocketAction(SlotActionType action, const Ref<GemSocketItem>& socket) {
    if (action == SlotActionType::Remove && socket->Gem) {
        // Kept for SendRemoveGem, which runs only after the player has said yes.
        selectedGemSocket = socket;
        UiManager::Instance->ShowPopup<ConfirmEquipGemPopup>(
            {.data =
                 ConfirmEquipGemPopupData{.isEquip = false,
                                          .gem = socket->Gem,
                                          .onConfirm = {this, &CharacterInformationPanel::SendRemoveGem}}});
    } else if (action == SlotActionType::Click && socket->Gem) {
        DeselectGemSlot();
        // As with the slots, the comparison has to come before the deselection.
        const bool isSame = socket == selectedGemSocket;
        DeselectGemSocket();
        if (isSame) return ShowGemCard(nullptr);
        selectedGemSocket = socket;
        socket->Select();
        ShowGemCard(socket->Gem);
    } else if (action == SlotActionType::Click && selectedGemSlot) {
        // Only an empty socket gets here, and only while a gem from the bag is chosen.
        TryEquipGem(socket);
    }
}

void CharacterInformationPanel::TryEquipGem(const Ref<GemSocketItem>& socket) {
    // Needs a chosen slot with a gem in it. OnGemSlotAction sees to that, as it does not keep an
    // empty slot chosen.
    const auto& gem = selectedGemSlot->Item;
    // The first reason that fits is the one told. A hero of level 9 who tries a gem with LV 10
    // that is already in a socket hears only about the level.
    const auto refusal = !gem->CE ? StringKey::Toast_cannot_equip_item
                         : characterData->CurrentCharacterLevel < gem->LV
                             ? StringKey::Toast_not_enough_level_use_item
                         : gem->ISE ? StringKey::Toast_gem_already_equipped
                                    : StringKey::None;
    if (refusal != StringKey::None) return ToastManager::Say(refusal);
    selectedGemSocket = socket;
    UiManager::Instance->ShowPopup<ConfirmEquipGemPopup>(
        {.data = ConfirmEquipGemPopupData{.gem = gem,
                                          .onConfirm = {this, &CharacterInformationPanel::SendEquipGem}}});
}

// ---- Asking the server

void CharacterInformationPanel::SendEquipGem() {
    // Asked again, since the choice may have been cleared while the question stood open.
    if (!selectedGemSlot || !selectedGemSocket) return;
    const auto& gem = selectedGemSlot->Item;
    // The request counts sockets from 1, so SocketIndex 0 is sent as 1.
    SendGem({.Id = gem->PIID, .PK = static_cast<std::uint8_t>(selectedGemSocket->SocketIndex + 1)}, gem,
            &CharacterInformationPanel::OnGemEquipped);
}

void CharacterInformationPanel::SendRemoveGem() {
    if (!selectedGemSocket || !selectedGemSocket->Gem) return;
    const auto& gem = selectedGemSocket->Gem;
    SendGem({.Id = gem->PIID}, gem, &CharacterInformationPanel::OnGemRemoved);
}

/// Nothing may be chosen any more when the reply comes: the sheet begins anew once the question has closed,
/// if the player was in the shop before he said yes.
void CharacterInformationPanel::SendGem(const GemSocketRequest& request, const Shared<ItemRecord>& gem,
                                        GemChange onChanged) {
    // The gem, the socket and the hero are captured as copies, because the caller's reference
    // leads into a slot or socket that may have changed by the time the reply comes.
    const auto take = [this, gem, onChanged, socket = selectedGemSocket, hero = characterData](
                          int key, int resultCode) {
        GameManager::ShowLoading(false);
        if (resultCode != 0) return FailRequest(key, resultCode);
        // Compares the records themselves, not their ids. If the same hero was loaded anew
        // meanwhile, the old reply must not be applied to the new record.
        if (hero == characterData) (this->*onChanged)(gem, *socket);
    };
    GameManager::ShowLoading(true);
    NetworkManager::Instance->SendDataToServer(NetworkKey::GemSocket, request, {this, take}, 5, 1);
}

void CharacterInformationPanel::OnGemEquipped(const Shared<ItemRecord>& gem, GemSocketItem& socket) {
    // Runs only after the server has agreed and repeats the change on the local data. Putting a
    // gem in costs gold, while taking it out costs from GemBalance.
    characterData->AddGold(-PriceOf(RemoteConfigManager::Config->GEC, *gem));
    gem->PK = socket.SocketIndex + 1;
    gem->ISE = true;
    characterData->WE.push_back(gem);
    socket.SetItem(gem);
    FinishGemChange(*gem);
}

void CharacterInformationPanel::OnGemRemoved(const Shared<ItemRecord>& worn, GemSocketItem& socket) {
    GameManager::GemBalance -= PriceOf(RemoteConfigManager::Config->RGEC, *worn);
    // Matched by PIID and not by pointer, as the bag and WE may hold different records of one gem.
    std::erase_if(characterData->WE, [&](const auto& item) { return item->PIID == worn->PIID; });
    socket.SetItem(nullptr);
    const auto& gems = characterData->InventoryItemDatas[InventoryTab::Gems];
    // Without a list there is nothing to search, and the check below tests gems first, so this
    // empty iterator is not compared with anything.
    const auto owned = gems ? std::ranges::find(*gems, worn->PIID, idOf) : Items::iterator();
    if (!gems || owned == gems->end()) return FinishGemChange(*worn);
    (*owned)->ISE = false;
    (*owned)->PK = 0;
    // The bag's own record had to be freed first: its slot is redrawn from it, and TryEquipGem
    // refuses a gem whose ISE is still set.
    FinishGemChange(**owned);
}

// The common end of both changes. The price, WE and the gem's flags must be settled before,
// because the amounts, the slot and the stats are read from them here.
void CharacterInformationPanel::FinishGemChange(const ItemRecord& gem) {
    OnCurrencyChanged();
    if (const auto slot = GemSlotOf(gem)) slot->Refresh();
    DeselectGems();
    RefreshEquipmentStats();
}
