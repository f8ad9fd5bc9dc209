#pragma once

#include "engine/object/object.h"
#include "game/data/protocol_enumerations.h"

using CharacterRecord = struct Data2;
using OfferRecord = struct Data7;

/// Which offers the lobby puts before a player, and the way back from one page of the shop to the other.
/// Lives as long as the program.
class MonetizationManager : public Component {
public:
    static inline Ref<MonetizationManager> Instance;

    int shownOfferIndex = -1;                  // of the recommended offers that have popped up in this run
    std::vector<int> recommendedOfferIndices;  // places in the shop's list
    std::vector<ShopTab> offerQueue;           // the latest one first

    /// For the player, as the shop has them now. Returns how many there are.
    int BuildRecommendedOffers();

    void PushOffer(ShopTab tab) { offerQueue.insert(offerQueue.begin(), tab); }
    void DequeueOffer() {
        if (!offerQueue.empty()) offerQueue.erase(offerQueue.begin());
    }
    void ClearOfferQueue() { offerQueue.clear(); }

    /// The offers of a tab; none while there is no such tab.
    static const std::vector<Shared<OfferRecord>>& OffersOf(ShopTab tab);
    /// What the shop says of it now: since midnight it may have another list.
    static Shared<OfferRecord> EntryNow(const Shared<OfferRecord>& offer);
    /// Some offers have ended, or none ever came: the shop has others by now.
    static bool AreOffersOld();
    /// Places in the list of recommended offers that are for this character: as many as his level allows,
    /// without those for other classes and those that he has bought.
    static std::vector<int> RecommendedFor(const CharacterRecord& character);

private:
    void OnCreated() override;
};
