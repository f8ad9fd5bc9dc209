/*
 * Fills the lobby's offer icons and lets a longer list take turns in them. ChooseOffers rebuilds
 * the list, ShowIconMoneti shows the next slotful and moves the rotation index on, and a timer
 * calls TurnOffers while the component is enabled. That either asks the server for a new shop
 * list, when the present one is old, or shows the next slotful. The index is static, so it is
 * shared by all instances and outlives each of them.
 */
#include "game/lobby/lobby_offers.h"

#include "engine/time/delayed_call.h"
#include "game/core/game_event_hub.h"
#include "game/core/price_text.h"
#include "game/data/remote_config_manager.h"
#include "game/data/shop_records.h"
#include "game/net/network_manager.h"
#include "game/shop/monetization_manager.h"

COMPONENT(LobbyOffers, monetiIconLobbySpawn)

namespace {

constexpr float replySeconds = 5;
constexpr float offerPauseSeconds = 8;  // before the next offers take their turn

}  // namespace

void LobbyOffers::OnCreated() {
    for (const auto event : {GameEvent::Buy_Moneti_Done, GameEvent::Reconnect_Done})
        GameEventHub::Register(event, {this, &LobbyOffers::ChooseOffers});
}

void LobbyOffers::OnEnabled() {
    CallEvery(offerPauseSeconds, offerPauseSeconds, {this, &LobbyOffers::TurnOffers});
}

void LobbyOffers::OnDisabled() { CancelCalls({this, &LobbyOffers::TurnOffers}); }

void LobbyOffers::BeginAgain() {
    offerRotationIndex = 0;
    ChooseOffers();
}

void LobbyOffers::ChooseOffers() {
    offers.clear();
    const auto& player = NetworkManager::PlayerData;
    // Without player data, or with EFML off, the list stays empty and every slot is cleared.
    if (player && RemoteConfigManager::Config->EFML) {
        for (const int place : MonetizationManager::RecommendedFor(*player))
            offers.push_back(MonetizationManager::OffersOf(ShopTab::Recommended)[place]);
    }
    ShowIconMoneti();
    for (const auto& offer : offers) MonetiIconLobby::FetchPicture(offer);  // or they would leave a gap
}

void LobbyOffers::ShowIconMoneti() {
    // The list may have become shorter since the index was stored; then the turn starts from the
    // first offer.
    const std::size_t start = offerRotationIndex < offers.size() ? offerRotationIndex : 0;
    for (std::size_t slot = 0; slot < monetiIconLobbySpawn.size(); ++slot) {
        const auto& icon = monetiIconLobbySpawn[slot];
        if (start + slot >= offers.size()) {
            icon->Clear();
            continue;
        }
        icon->UpdateIcon(offers[start + slot]);
        // Five offers in two slots come as 0 and 1, then 2 and 3, then 4 beside an empty slot,
        // after which the index is 0 again. The modulo never divides by zero, since an empty list
        // has left the loop body above.
        offerRotationIndex = (start + slot + 1) % offers.size();
    }
    for (const auto& icon : monetiIconLobbySpawn) icon->Appear();
}

/// Offers are for a day; the next ones come while the player stays in the lobby.
void LobbyOffers::TurnOffers() {
    for (const auto& gift : MonetizationManager::OffersOf(ShopTab::Daily_Offer)) {
        if (PriceText::IsSoldOut(*gift)) gift->ResetFreeItem();  // the shop's dot tells of it
    }
    if (MonetizationManager::AreOffersOld()) {
        NetworkManager::Instance->SendDataToServer(NetworkKey::ShopList, nullptr,
                                                   {this, &LobbyOffers::OnNewOffers}, replySeconds, 1);
    } else if (offers.size() > monetiIconLobbySpawn.size()) {
        ShowIconMoneti();
    }
}

void LobbyOffers::OnNewOffers(int, int resultCode) {
    // A failed reply leaves the old offers in place; the timer asks again as long as they count as
    // old.
    if (resultCode != 0) return;
    ChooseOffers();
    GameEventHub::Trigger(GameEvent::Number_Item_Free_Changed);
}
