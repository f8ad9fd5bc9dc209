/*
 * Asks the player to confirm inserting or removing a gem and checks that the price can be paid.
 * Show takes the price from the remote config by the gem's grade and keeps it; Click_Confirm
 * compares that same price with the balance. The popup does not change the gem or take the money
 * itself: that is left to the callbacks in the request.
 */
#include "game/inventory/confirm_equip_gem_popup.h"

#include "game/common/common_utils.h"
#include "game/core/localize_system.h"
#include "game/core/sound_manager.h"
#include "game/data/remote_config_manager.h"
#include "game/inventory/shortage.h"
#include "game/net/network_manager.h"
#include "game/startup/game_manager.h"
#include "game/texts/confirm_equip_gem_popup.h"

COMPONENT(ConfirmEquipGemPopup, titleText, contentText, inventorySlotItem, costIcon, costIconSprites,
          costText, cancelButton, confirmButton, Click_Confirm, Click_Cancel)

void ConfirmEquipGemPopup::Show(bool, Any data, Callback<Any> onClosed, bool) {
    request = data.As<ConfirmEquipGemPopupData>();
    const auto& config = *RemoteConfigManager::Config;
    if (request) price = (request->isEquip ? config.GEC : config.RGEC).at(request->gem->G);  // or it stays shut
    GamePopup::Show(false, data, std::move(onClosed), true);
    SoundManager::PlaySfx(SoundId::popup_open, 1);
    // Without a request there is nothing to agree to or call back, so both buttons go.
    cancelButton->SetActive(bool(request));
    confirmButton->SetActive(bool(request));
    if (!request) {
        titleText->text = "NOT HAVE DATA";
        contentText->text = noData;
        return;
    }
    const bool isEquip = request->isEquip;
    titleText->text = LocalizeSystem::GetText(isEquip ? StringKey::ConfirmEquipGem_title_equip_gem
                                                      : StringKey::ConfirmEquipGem_title_remove_gem);
    contentText->text = LocalizeSystem::GetText(isEquip ? StringKey::ConfirmEquipGem_content_equip_gem
                                                        : StringKey::ConfirmEquipGem_content_remove_gem);
    costIcon->sprite = costIconSprites.at(isEquip ? 0 : 1);
    costText->text = CommonUtils::FormatNumber(price);
    inventorySlotItem->Init(0, request->gem, {}, ItemInformationMode::Preview_Item);
}

void ConfirmEquipGemPopup::Click_Confirm() {
    if (IsClosing() || !request) return;
    // Must be the same currency as the price list and the icon chosen in Show.
    const auto balance = request->isEquip ? NetworkManager::PlayerData->G : GameManager::GemBalance;
    if (price <= balance) {
        // The callback depends on CloseByButton succeeding, so a tap that does not close the popup
        // does not confirm either.
        if (CloseByButton()) request->onConfirm();
        return;
    }
    // The popup stays open, so the player can confirm after topping up. A price of 500 with 320 at
    // hand asks for 180.
    OfferMissing(request->isEquip ? ShopTab::Gold_Pack : ShopTab::Gem_Top_Up, price - balance);
}

void ConfirmEquipGemPopup::Click_Cancel() {
    if (CloseByButton() && request) request->onCancel();
}
