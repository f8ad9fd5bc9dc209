// What the skin editor asks of the server.
#include "engine/log/log.h"
#include "game/characters/weapon_skins/weapon_skin_manager.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/data/inventory_records.h"
#include "game/data/reasons.h"
#include "game/net/network_manager.h"
#include "game/net/result_text.h"
#include "game/startup/game_manager.h"
#include "game/startup/lost_reply.h"
#include "game/texts/network_error_code.h"
#include "game/texts/toast_manager.h"
#include "game/texts/weapon_skin.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/toast_manager.h"
#include "game/ui/ui_manager.h"
#include "game/weapons/weapon_skin.h"
#include "rules/weapon_skins.h"

namespace {

/// The server has not said what it did.
bool IsUnanswered(int result) { return result < 0; }

// The parameter is an unsigned char because std::toupper is undefined for negative values, and
// where char is signed the bytes of letters beyond ASCII are negative.
std::string ToUpper(std::string text) {
    std::ranges::transform(text, text.begin(), [](unsigned char letter) { return std::toupper(letter); });
    return text;
}

// Each request of this file goes out through here, so that all of them share the same two last
// arguments.
template <class Request, class Reply>
void Ask(MessageKey<Request, Reply> key, const Request& record, const NetworkMessageHandler& handler) {
    NetworkManager::Instance->SendDataToServer(key, record, handler, 5, 1);
}

}  // namespace

// ---- Painting

void WeaponSkinManager::Click_Save() {
    // The pattern comes from the selected slot, the paint from the material of the preview, and
    // the result is kept in editedSlot. No pattern is found when nothing is selected, when the
    // slot has no skin, or when FindPattern does not know its SSTID.
    const auto pattern =
        selectedSlot && selectedSlot->skin ? FindPattern(selectedSlot->skin->SSTID) : nullptr;
    if (!pattern) return ToastManager::Say(StringKey::Error_Code_57);
    // Gold is only compared here, and having exactly the price is enough. The balance changes in
    // TakeSavedSkin, from what the server answers.
    if (NetworkManager::PlayerData->G < SkinPrice(pattern->grade))
        return ToastManager::Say(StringKey::Toast_not_enough_gold);
    const auto paint = Preview() ? Preview()->GetMaterial() : nullptr;
    if (!paint || !editedSlot) return;

    // The slot takes the colours and the paint before the server has answered.
    editedSlot->colorR = skinColorEditor->colorSlotR->GetColor();
    editedSlot->colorG = skinColorEditor->colorSlotG->GetColor();
    editedSlot->colorB = skinColorEditor->colorSlotB->GetColor();
    editedSlot->SetMaterial(paint);
    const auto look = LookOf(*paint);
    // An empty slot has no WSID to name, so the pattern and the weapon are sent and the server
    // gives the id. An edit sends the WSID and the look only.
    if (editedSlot->isEmpty) {
        SendCreateSkin({.SSTID = selectedSlot->skin->SSTID,
                        .PIID = weaponItem->PIID,
                        .G = static_cast<std::uint8_t>(weaponItem->G),
                        .CO = look.CO,
                        .TI = look.TI,
                        .OF = look.OF,
                        .RO = look.RO});
    } else {
        SendEditSkin(
            {.WSID = editedSlot->skin->WSID, .CO = look.CO, .TI = look.TI, .OF = look.OF, .RO = look.RO});
    }
}

// pendingSkin keeps the record until OnSaveSkinReply takes it. Its WSID is left unset, as only the
// reply brings it.
void WeaponSkinManager::SendCreateSkin(const CreateWeaponSkinRequest& request) {
    pendingSkin = Share(WeaponSkinRecord{.CO = request.CO,
                                         .TI = request.TI,
                                         .OF = request.OF,
                                         .RO = request.RO,
                                         .SSTID = request.SSTID,
                                         .CC = true,
                                         .PIID = weaponItem->PIID});
    GameManager::ShowLoading(true);
    Ask(NetworkKey::CreateWeaponSkin, request, {this, &WeaponSkinManager::OnSaveSkinReply});
}

// The request does not carry the pattern or whether the skin is worn, so both are copied from the
// record that the weapon has now.
void WeaponSkinManager::SendEditSkin(const EditWeaponSkinRequest& request) {
    if (!weaponItem->WS) return;
    const auto old =
        std::ranges::find(*weaponItem->WS, request.WSID, [](const auto& skin) { return skin->WSID; });
    // Without the old record nothing is sent and no loading screen appears, since no reply would
    // come to take it away.
    if (old == weaponItem->WS->end()) return;
    // A new record, not a change to the old one: if the server refuses, what the weapon holds is
    // still the look from before.
    pendingSkin = Share(WeaponSkinRecord{.WSID = request.WSID,
                                         .CO = request.CO,
                                         .TI = request.TI,
                                         .OF = request.OF,
                                         .RO = request.RO,
                                         .SSTID = (*old)->SSTID,
                                         .IE = (*old)->IE,  // hands and icons follow at once
                                         .CC = true,
                                         .PIID = weaponItem->PIID});
    GameManager::ShowLoading(true);
    Ask(NetworkKey::EditWeaponSkin, request, {this, &WeaponSkinManager::OnSaveSkinReply});
}

// Answers both creating and editing. The JSON is read only after the negative results are dealt
// with, as those did not come from the server.
void WeaponSkinManager::OnSaveSkinReply(int key, int result, const std::string& json) {
    GameManager::ShowLoading(false);
    if (result == NetworkManager::ServerNotRespondCode)  // it may have taken the gold
        return NetworkManager::ShowErrorPopup(key, result, ReadAnewIfLost(result));
    if (result == Reason::UnknownSkin) return ToastManager::Say(StringKey::Error_Code_56);
    if (result == Reason::PatternUsedUp) return ToastManager::Say(StringKey::Error_Code_55);
    if (IsUnanswered(result)) return ToastManager::Show(ResultText(result));
    const auto reply = FromJson<WeaponSkinReply>(json);
    if (result != 0) return ToastManager::Show(reply.EM.empty() ? ResultText(result) : ToUpper(reply.EM));
    // pendingSkin is emptied as it is taken, so a second reply finds nothing to add.
    if (const auto saved = std::exchange(pendingSkin, nullptr)) TakeSavedSkin(saved, reply);
}

void WeaponSkinManager::TakeSavedSkin(const Shared<WeaponSkinRecord>& skin, const WeaponSkinReply& reply) {
    mode = WeaponSkinMode::SELECT;
    // A new skin has no id until this line, so it must run before the record is handed to the
    // player's data and the weapon.
    skin->WSID = reply.WSID;
    NetworkManager::PlayerData->AddWeaponSkin(skin);
    weaponItem->AddWeaponSkin(skin);
    // Each save uses up one piece of the pattern, an edit as well as a new skin: a QU of 3 becomes
    // 2, and the slot shows 2.
    if (const auto owned = OwnedTexture(skin->SSTID)) {
        --owned->QU;
        selectedSlot->SetCount(owned->QU);
    }
    // When the selected slot is not of the SELECT kind, the skin belongs in the slot that was
    // being edited.
    const auto slot = selectedSlot->kind == SkinSlotKind::SELECT ? selectedSlot : editedSlot;
    slot->skin = skin;
    slot->isEmpty = false;
    slot->Click_Select();
    UpdateButtons(slot);
    RefreshMode();
    // reply.G is the new balance, not the price. With 500 gold and a reply of 380, AddGold gets
    // -120; when both are equal nobody is told of a change.
    if (reply.G == NetworkManager::PlayerData->G) return;
    NetworkManager::PlayerData->AddGold(reply.G - NetworkManager::PlayerData->G);
    GameEventHub::Trigger(GameEvent::Gold_Gem_Currency_Changed);
}

// ---- Wearing

/// What the weapon wears in the end, if the server does not know.
void WeaponSkinManager::TellChoice() {
    // Clearing equipChanged while testing it makes a second call send nothing. A skin that is put
    // on goes to the server; one that is taken off is only shown as unworn from here.
    if (std::exchange(equipChanged, false) && lastEquipChoice) {
        hadEquippedSkin = lastEquipChoice->IE;
        openingEquippedSkin = hadEquippedSkin ? lastEquipChoice : nullptr;
        hadEquippedSkin ? SendEquipToggle(lastEquipChoice->WSID) : ShowUnworn(*weaponItem, lastEquipChoice);
    }
    // Must follow SendEquipToggle, which remembers the number. If opening is 4, the request
    // carries 4, the number becomes 5, and the answer counts as one from an earlier opening.
    ++opening;
}

void WeaponSkinManager::SendEquipToggle(std::int64_t wsid) {
    if (!lastEquipChoice) return;
    isEquipSent = true;
    // The weapon, the choice and the number are captured by value, because the editor may show
    // another weapon when the answer comes. Only the comparison with opening is made at that time.
    const auto answer = [this, weapon = weaponItem, choice = lastEquipChoice, sentIn = opening](
                            int, int result) { OnEquipSkinReply(result, weapon, choice, sentIn == opening); };
    Ask(NetworkKey::WearWeaponSkin, WearWeaponSkinRequest{.WSID = wsid}, {this, answer});
}

void WeaponSkinManager::OnEquipSkinReply(int result, const Shared<ItemRecord>& weapon,
                                         const Shared<WeaponSkinRecord>& choice, bool isStillOpen) {
    isEquipSent = false;
    // Without an answer the choice may or may not have been carried out, so it is remembered.
    // After any failure the skins are asked for again.
    if (IsUnanswered(result)) lostChoice = choice;
    if (result != 0) return AskForSkins(weapon);
    // Leaves no skin worn but the chosen one. With choice 7 worn, skins 5, 7 and 9 end as off, on,
    // off; if the choice was to take it off, all three are off.
    for (const auto& skin : *weapon->WS) {
        skin->IE = skin->WSID == choice->WSID && choice->IE;
        if (skin->IE) NetworkManager::PlayerData->AddWeaponSkin(choice);
    }
    if (!choice->IE) ShowUnworn(*weapon, choice);
    if (isStillOpen) {
        // Must come before hadEquippedSkin is cleared, or equipChanged would become false each
        // time.
        equipChanged = hadEquippedSkin;
        openingEquippedSkin = nullptr;
        hadEquippedSkin = false;
    }
    NetworkManager::PlayerData->UpdateWeaponSkinList();
    // A lost line has loaded the weapon anew, and its page began before the server knew.
    const bool isLoadedAnew = weaponItem != weapon && weaponItem->PIID == weapon->PIID;
    if (isLoadedAnew && object->IsActive() && mode == WeaponSkinMode::SELECT) FillWeaponSkins();
}

// Takes the skin out of the player's worn skins by its WSID, then hands it to each equipped item
// with the same PIID, so that what is on the character follows.
void WeaponSkinManager::ShowUnworn(const ItemRecord& weapon, const Shared<WeaponSkinRecord>& skin) const {
    std::erase_if(NetworkManager::PlayerData->WST,
                  [&](const auto& worn) { return worn->WSID == skin->WSID; });
    for (const auto& worn : NetworkManager::PlayerData->WE) {
        if (worn->PIID != weapon.PIID) continue;
        worn->AddWeaponSkin(skin);
        worn->ChangeWeaponSkinCallBack(skin);
    }
}

// ---- Removing

void WeaponSkinManager::Click_Remove() {
    // Nothing is removed before the player confirms; DeleteSelectedSkin then does the work.
    UiManager::Instance->ShowPopup<ConfirmPopup>(
        {.data = ConfirmPopupData{.title = LocalizeSystem::GetText(StringKey::title_delete_weapon_skin),
                                  .content = LocalizeSystem::GetText(StringKey::content_delete_weapon_skin),
                                  .onConfirm = {this, &WeaponSkinManager::DeleteSelectedSkin},
                                  .showCancelButton = true}});
}

void WeaponSkinManager::DeleteSelectedSkin() {
    editedSlot = selectedSlot;
    // A worn skin is refused before anything is sent, with the same text as the server's
    // SkinInUse.
    if (!editedSlot || !editedSlot->skin || editedSlot->isEquipped)
        return ToastManager::Say(StringKey::Error_Code_59);
    // The id is kept apart from the slot, which is emptied at once and may be filled anew before
    // the answer comes.
    const auto id = editedSlot->skin->WSID;
    // The slot looks empty before the server agrees. If it does not, OnDeleteSkinReply asks for
    // the skins and they are shown again.
    editedSlot->SetMaterial(plainMaterial);
    editedSlot->isEmpty = true;
    editedSlot->Refresh();
    ShowButtonsForEmptySlot();
    if (equippedSlot && equippedSlot->isEquipped) equippedSlot->Click_Select();
    const auto answer = [this, weapon = weaponItem, id](int, int result) {
        OnDeleteSkinReply(result, weapon, id);
    };
    Ask(NetworkKey::TakeOffWeaponSkins, TakeOffWeaponSkinsRequest{.Items = {id}}, {this, answer});
}

void WeaponSkinManager::OnDeleteSkinReply(int result, const Shared<ItemRecord>& weapon, std::int64_t id) {
    // Only now does the player's data lose the record; until then it was gone from the slot alone.
    if (result == 0) return NetworkManager::PlayerData->RemoveWeaponSkin(weapon->PIID, id);
    if (result == Reason::SkinStays) ToastManager::Say(StringKey::Error_Code_62);
    if (result == Reason::SkinInUse) ToastManager::Say(StringKey::Error_Code_59);
    AskForSkins(weapon);
    // A refusal means that the skin still exists, so the slots can be rebuilt from the records at
    // once. Without an answer that is unknown, and they wait for AskForSkins.
    if (!IsUnanswered(result) && weapon == weaponItem) ShowSkinsAgain();
}

// ---- What the server knows

void WeaponSkinManager::AskForSkins(const Shared<ItemRecord>& weapon) {
    const auto answer = [this, weapon](int, int result) {
        const auto& reply = NetworkManager::Instance->ItemDetailRespondData;
        // On failure, or if the weapon comes without a list, the records stay as they are.
        if (result != 0 || !reply || !reply->Ide || !reply->Ide->WS) return;
        *weapon->WS = *reply->Ide->WS;
        // All skins of this weapon leave the list and the worn ones come back below, so one that
        // the server no longer counts as worn does not linger.
        std::erase_if(NetworkManager::PlayerData->WST,
                      [&](const auto& skin) { return skin->PIID == weapon->PIID; });
        // Runs over a copy, so the loop stays valid even if adding a skin touches the weapon's own
        // list.
        for (const auto& skin : std::vector(*weapon->WS)) {
            if (skin->IE) NetworkManager::PlayerData->AddWeaponSkin(skin);
        }
        NetworkManager::PlayerData->UpdateWeaponSkinList();
        if (weapon == weaponItem) ShowSkinsAgain();
    };
    Ask(NetworkKey::ItemDetail, ItemDetailRequest{.Id = weapon->PIID}, {this, answer});
}

void WeaponSkinManager::ShowSkinsAgain() {
    // While the player paints, the slots must stay, since selectedSlot and editedSlot point to
    // them.
    if (!object->IsActive() || mode != WeaponSkinMode::SELECT || !Preview()) return;
    BuildSkinSlots();
    FillWeaponSkins();
}
