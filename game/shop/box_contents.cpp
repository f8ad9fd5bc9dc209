#include "game/shop/box_contents.h"

#include "game/net/network_manager.h"
#include "game/ui/rows.h"

void RequestBoxContents(const Shared<OfferRecord>& offer, const Callback<>& onArrived) {
    const auto session = NetworkManager::Instance;
    const auto take = [offer, onArrived](int, int resultCode) {
        if (resultCode == NetworkManager::ServerNotRespondCode) return RequestBoxContents(offer, onArrived);
        const auto contents = NetworkManager::Instance->BoxContentRespondData;
        if (resultCode != 0 || !contents) return;
        if (contents->Id != offer->ID)
            return RequestBoxContents(offer, onArrived);  // late, for somebody else
        offer->ItemsInBox = contents->ItemsInBox;
        onArrived();
    };
    session->SendDataToServer(NetworkKey::BoxContents, BoxContentsRequest{.Id = offer->ID}, {session, take},
                              5, 1);
}

bool IsBox(const OfferRecord& offer) {
    return offer.Information && offer.Information->SubItemType == SubItemType::Gacha_Box;
}

void ShowPreviews(const std::vector<Shared<ItemRecord>>& items, std::vector<Ref<InventorySlotItem>>& cells,
                  const Ref<InventorySlotItem>& original, const Ref<RectTransform>& parent) {
    FillRows(cells, original, parent->object, items, [](InventorySlotItem& cell, const auto& item) {
        cell.Init(0, item, {}, ItemInformationMode::Preview_Item);
    });
}
