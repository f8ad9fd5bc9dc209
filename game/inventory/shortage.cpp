/*
 * Tells the player how much of something is missing and offers the shop tab that sells it. For
 * gold and gems it first looks whether the player can pay for at least one pack, and otherwise
 * only a toast says what is lacking. Accepting runs the caller's action and opens the tab;
 * cancelling clears the queue of offers.
 */
#include "game/inventory/shortage.h"

#include "engine/data/format.h"
#include "game/common/common_utils.h"
#include "game/core/localize_system.h"
#include "game/core/price_text.h"
#include "game/net/network_manager.h"
#include "game/shop/monetization_manager.h"
#include "game/shop/monetization_popup.h"
#include "game/startup/game_manager.h"
#include "game/texts/monetization_popup.h"
#include "game/texts/toast_manager.h"
#include "game/ui/confirm_monetization_popup.h"
#include "game/ui/toast_manager.h"
#include "game/ui/ui_manager.h"

/// Gold is sold for gems, and gems for gold: the shop would send whoever lacks both from one to the other.
static bool CanAffordAnyOf(const std::vector<Shared<OfferRecord>>& packs) {
    // With no packs listed there is nothing to judge by, and the offer is made all the same.
    return packs.empty() || std::ranges::any_of(packs, [](const auto& pack) {
               const bool isGold = pack->CU == OfferRecord::paidInGold;
               int price = 0;
               // Each price is compared with the balance of its own currency. A pack whose price
               // cannot be read does not count as affordable.
               return PriceText::TryGetPrice(*pack, price) &&
                      price <= (isGold ? NetworkManager::PlayerData->G : GameManager::GemBalance);
           });
}

void OfferMissing(ShopTab tab, std::int64_t missing, const std::string& supply,
                  const Callback<>& onAccepted) {
    const bool isGold = tab == ShopTab::Gold_Pack, isGems = tab == ShopTab::Gem_Top_Up;
    // Other supplies skip this check and are offered whatever the balance is.
    if ((isGold || isGems) && !CanAffordAnyOf(MonetizationManager::OffersOf(tab)))
        return ToastManager::Say(isGold ? StringKey::Toast_not_enough_gold : StringKey::Toast_not_enough_gem);
    const auto picture = Format(R"(<sprite="sprite_assets" name="{0}">)", isGold   ? "gold"
                                                                          : isGems ? "gem"
                                                                                   : supply);
    const auto word = isGold ? StringKey::Currency : isGems ? StringKey::Gem : StringKey::Enhance;
    const auto content =
        Format(LocalizeSystem::GetText(StringKey::Check_enhance_packages),
               CommonUtils::FormatNumberLong(missing), picture, LocalizeSystem::GetText(word));
    // Keeps a copy of onAccepted: the player answers after this function has returned, when the
    // caller's reference may be gone.
    const auto accept = [tab, onAccepted] {
        // Runs before the tab opens, so whatever the caller has to finish comes first.
        onAccepted();
        MonetizationPopup::Open(tab);
    };
    const auto offers = MonetizationManager::Instance;
    UiManager::Instance->ShowPopup<ConfirmMonetizationPopup>(
        {.data = ConfirmMonetizationPopupData{.content = content,
                                              .onConfirm = {offers, accept},
                                              .onCancel = {offers, &MonetizationManager::ClearOfferQueue}}});
}
