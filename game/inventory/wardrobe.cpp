/*
 * Lets the player try on, wear and pick looks for his hero. Choosing only previews; Wear changes
 * the marks on this side, and Save tells the server when the worn look differs from the one it
 * knows. Worn, first and chosen point to records and cells that Load lets go of and finds again.
 */
#include "game/inventory/wardrobe.h"

#include "game/data/character_records.h"
#include "game/inventory/equipment.h"
#include "game/inventory/inventory_card.h"
#include "game/inventory/inventory_grid.h"
#include "game/inventory/inventory_panel.h"
#include "game/inventory/item_picks.h"
#include "game/inventory/pending_changes.h"
#include "game/net/network_manager.h"
#include "game/texts/toast_manager.h"
#include "game/ui/toast_manager.h"

COMPONENT(Wardrobe, panel, grid, card, picks, changes, playerAvatar)

void Wardrobe::Load(bool isSameHero) {
    const auto before = std::exchange(worn, nullptr);
    first = nullptr;
    const auto looked = std::exchange(chosen, nullptr);
    // Only the id is kept, for Begin to find the cell again; 0 means no choice.
    chosenBefore = isSameHero && looked ? looked->Item->PIID : 0;
    if (!isSameHero || !before) return;
    // The look that the server knows is found first, so that Wear can take the mark from it. Then
    // what the player had put on but not saved is worn again, if it is still among the looks.
    FindWorn();
    if (const auto same = Find([&](const auto& look) { return look->PIID == before->PIID; })) Wear(same);
}

Shared<ItemRecord> Wardrobe::Find(const auto& isIt) const {
    const auto& looks = ItemsOf(panel->Character(), InventoryTab::Avatar);
    const auto found = std::ranges::find_if(looks, isIt);
    return found == looks.end() ? nullptr : *found;
}

void Wardrobe::FindWorn() {
    // A look that is already known stays, so one worn but not yet saved is not replaced by the
    // server's.
    if (!worn) worn = Find([this](const auto& look) { return look->PIID == panel->Character().AV->AID; });
    if (!first) first = Find([](const auto& look) { return look->ISD; });
}

void Wardrobe::Begin() {
    FindWorn();
    playerAvatar->RemovePreviewItem();
    const auto cellOf = [this](std::int64_t id) -> Ref<AvatarSlotItem> {
        for (const auto& cell : grid->Looks()) {
            if (cell->Item && cell->Item->PIID == id) return cell;
        }
        return nullptr;
    };
    // The remembered choice serves one opening only. If its cell is gone, the worn look is chosen,
    // and without that the hero himself is shown.
    auto cell = cellOf(std::exchange(chosenBefore, 0));
    if (!cell && worn) cell = cellOf(worn->PIID);
    cell ? Choose(cell) : card->ShowHero();
}

// ---- One look

void Wardrobe::Choose(const Ref<AvatarSlotItem>& cell) {
    if (chosen) chosen->Deselect();
    chosen = cell;
    cell->Select();
    card->ShowItem(cell->Item, ChoicesFor(*cell->Item));
    Preview(cell->Item->ResourceAssetId);
}

ItemChoices Wardrobe::ChoicesFor(ItemRecord& look) const {
    // Taking off means going back to the first look, so it is not offered for a look with ISD, nor
    // when there is just one.
    const bool isAnother =
        look.ISE && !look.ISD && ItemsOf(panel->Character(), InventoryTab::Avatar).size() > 1;
    return {.equip = !look.ISE && !HasExpired(look), .takeOff = isAnother};
}

void Wardrobe::Forget() {
    // A look that was merely tried on must not stay on the hero.
    if (chosen && worn && chosen->Item != worn) Preview(worn->ResourceAssetId);
    chosen = nullptr;
}

void Wardrobe::ShowOnHero() {
    const auto look = chosen ? chosen->Item : worn;
    if (look) Preview(look->ResourceAssetId);
}

Task<> Wardrobe::Preview(int look) {
    const auto putting = playerAvatar->ApplyAvatar(look);
    // Lobby mode is set only once the look has been put on. The callers here do not wait for this.
    co_await putting;
    playerAvatar->SetLobbyMode(true);
}

void Wardrobe::WearChosen() {
    if (!chosen) return;
    // Tested again at the tap, as the look may have expired since the card offered it.
    if (HasExpired(*chosen->Item)) return ToastManager::Say(StringKey::Toast_item_expired);
    Wear(chosen->Item);
    // The choices have turned round now that the look is worn.
    card->Offer(ChoicesFor(*chosen->Item));
}

void Wardrobe::TakeOffChosen() {
    if (!chosen || !first) return;
    Wear(first);
    card->Offer(ChoicesFor(*chosen->Item));
}

void Wardrobe::Wear(const Shared<ItemRecord>& look) {
    // The old mark goes before the new one is set, so wearing the same look again leaves it
    // marked.
    if (worn) worn->ISE = false;
    worn = look;
    worn->ISE = true;
    for (const auto& cell : grid->Looks()) cell->RefreshEquippedMark();
}

// ---- Several

void Wardrobe::Pick(const Ref<AvatarSlotItem>& cell) {
    // A tap on a picked look drops it. This comes before the test of availability, so that what is
    // picked can always be given back.
    if (picks->Drop(cell->Item)) {
        cell->Deselect();
        card->ShowHero();
    } else if (!cell->IsAvailableToSelect()) {
        card->ShowHero();
        ToastManager::Say(StringKey::Toast_cannot_select_item);
    } else {
        picks->Add(cell->Item);
        cell->Select();
        card->ShowItem(cell->Item);
    }
}

// ---- Telling the server

void Wardrobe::Save() {
    if (!worn) return;
    // An expired look is not sent; the first one takes its place before the ids are compared.
    if (HasExpired(*worn) && first) Wear(first);
    if (worn->PIID == panel->Character().AV->AID) return;
    changes->Begin(true);
    NetworkManager::Instance->SendDataToServer(NetworkKey::WearAvatar, WearAvatarRequest{.AID = worn->PIID},
                                               {this, &Wardrobe::OnReply}, 5, 1);
}

void Wardrobe::OnReply(int key, int resultCode) {
    // A refusal leaves AV as it was, so Save still sees the difference.
    if (resultCode == 0) panel->Character().AV = worn->AV;
    changes->OnAnswer(key, resultCode);
}
