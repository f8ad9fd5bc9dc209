#include "game/shop/monetization_manager.h"

#include "game/core/game_event_hub.h"
#include "game/data/remote_config_manager.h"
#include "game/data/shop_records.h"
#include "game/net/network_manager.h"

COMPONENT(MonetizationManager)

namespace {

/// Offers 1 to 3 are for one class each.
bool IsForClass(int place, int classId) { return place < 1 || place > 3 || place == classId; }

int OfferCount(int level) {
    const auto& config = *RemoteConfigManager::Config;
    if (config.NPFL.empty()) return 0;
    const auto band = std::ranges::find_if(config.LSMC, [&](int upTo) { return level <= upTo; });
    const std::size_t index = band - config.LSMC.begin();
    return config.NPFL[std::min(index, config.NPFL.size() - 1)];
}

}  // namespace

void MonetizationManager::OnCreated() {
    if (Instance) return object->Destroy();
    Instance = this;
    // Nobody comes back from a page that a change of scenes has closed.
    GameEventHub::Register(GameEvent::Start_Change_Scene, {this, &MonetizationManager::ClearOfferQueue});
}

const std::vector<Shared<OfferRecord>>& MonetizationManager::OffersOf(ShopTab tab) {
    static const std::vector<Shared<OfferRecord>> none;
    const auto& shop = NetworkManager::Instance->ShopRespondData;
    if (!shop) return none;
    const auto offers = shop->ShopItems.find(tab);
    return offers == shop->ShopItems.end() ? none : offers->second;
}

Shared<OfferRecord> MonetizationManager::EntryNow(const Shared<OfferRecord>& offer) {
    const auto& offers = OffersOf(offer->ShopTab);
    const auto found = std::ranges::find(offers, offer->ID, [](const auto& each) { return each->ID; });
    return found == offers.end() ? offer : *found;
}

bool MonetizationManager::AreOffersOld() {
    const auto& shop = NetworkManager::Instance->ShopRespondData;
    if (!shop || shop->Items.empty()) return true;
    return std::ranges::any_of(shop->Items, [](const auto& offer) {
        const auto end = DateTime::Parse(offer->ET);
        return end && *end <= NetworkManager::GetServerTime();
    });
}

std::vector<int> MonetizationManager::RecommendedFor(const CharacterRecord& character) {
    const auto& offers = OffersOf(ShopTab::Recommended);
    const int count = std::min(OfferCount(character.CurrentCharacterLevel), static_cast<int>(offers.size()));
    std::vector<int> places;
    for (int place = 0; place < count; ++place) {
        if (IsForClass(place, character.CID) && offers[place]->QT == 0) places.push_back(place);
    }
    return places;
}

int MonetizationManager::BuildRecommendedOffers() {
    const auto& player = NetworkManager::PlayerData;
    if (!player || OffersOf(ShopTab::Recommended).empty()) return 0;
    recommendedOfferIndices = RecommendedFor(*player);
    return static_cast<int>(recommendedOfferIndices.size());
}
