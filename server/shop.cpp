#include "game/common/common_utils.h"
#include "game/data/network_key.h"
#include "game/data/shop_records.h"
#include "rules/rewards.h"
#include "server/game_server.h"
#include "server/goods.h"
#include "server/replies.h"
#include "server/tables.h"

namespace {

constexpr int paidInGems = 2;

const Data7& OfferOf(std::int64_t id) {
    const auto offer = std::ranges::find(Tables().shop, id, [](const auto& each) { return each->ID; });
    if (offer == Tables().shop.end()) throw Refusal(Reason::BadRequest);
    return **offer;
}

bool HasEnded(const Data7& offer, DateTime now) {
    return !offer.ET.empty() && CommonUtils::ParseDate(offer.ET) <= now;
}

/// Daily offers come back: free ones a day after the purchase, others at midnight.
int BoughtLately(const Account& account, const Data7& offer, DateTime now) {
    const auto purchase = std::ranges::find(account.Purchases, offer.ID, &Purchase::Offer);
    if (purchase == account.Purchases.end()) return 0;
    const bool isDaily = offer.SS == static_cast<int>(ShopTab::Daily_Offer);
    const bool isBack =
        offer.FR ? now >= purchase->Last + TimeSpan::FromDays(1) : now.Date() > purchase->Last.Date();
    return isDaily && isBack ? 0 : purchase->Count;
}

Respond68 ListOffers(const Visit& visit) {
    const auto now = visit.server.Now();
    Respond68 reply;
    for (const auto& offer : Tables().shop) {
        if (HasEnded(*offer, now)) continue;
        const auto& entry = reply.Items.emplace_back(Share(*offer));
        entry->QT = BoughtLately(visit.account, *offer, now);
        const auto purchase = std::ranges::find(visit.account.Purchases, offer->ID, &Purchase::Offer);
        if (purchase != visit.account.Purchases.end()) entry->LB = purchase->Last.ToString();
    }
    return reply;
}

/// What was bought: the thing itself, or what came out of the crates.
std::vector<Gift> Unpack(const Data7& offer) {
    if (!Tables().boxes.contains(offer.SID)) return {{offer.SID, offer.UN}};
    std::vector<Gift> gifts;
    for (int i = 0; i < offer.UN; ++i) {
        const auto content = OpenBox(Tables(), offer.SID);
        gifts.push_back({content->SID, content->UN});
    }
    return gifts;
}

Shared<Data8> LineOf(const Gift& gift) {
    const auto& item = ItemOf(gift.Kind);
    return Share(Data8{
        .Id = gift.Kind,
        .Type = item.IT,
        .Quantity = gift.Units,
        .UnitType = item.UT,
        .Grade = item.G,
        .Resource = std::to_string(gift.Kind),
    });
}

Respond15 Buy(Visit& visit, const Request48& request) {
    const auto now = visit.server.Now();
    const auto& offer = OfferOf(request.I);
    auto& account = visit.account;
    auto& character = visit.PlayedCharacter();
    const int bought = BoughtLately(account, offer, now);
    if (HasEnded(offer, now)) throw Refusal(Reason::Expired);
    if (bought >= offer.AC) throw Refusal(Reason::SoldOut);

    std::int64_t price = 0;
    ReadKey(offer.PR, price);
    if (!offer.FR) offer.CU == paidInGems ? PayGems(account, price) : PayGold(character, price);
    auto purchase = std::ranges::find(account.Purchases, offer.ID, &Purchase::Offer);
    if (purchase == account.Purchases.end())
        purchase = account.Purchases.insert(purchase, {.Offer = offer.ID});
    purchase->Count = bought + 1;
    purchase->Last = now;

    const auto gifts = Unpack(offer);
    auto reply = RewardReply<Respond15>(visit, Give(visit, gifts));
    for (const auto& gift : gifts) reply.L.push_back(LineOf(gift));
    return reply;
}

Respond16 TellContents(const Visit&, const Request13& request) {
    const auto box = Tables().boxes.find(OfferOf(request.Id).SID);
    if (box == Tables().boxes.end()) throw Refusal(Reason::UnknownItem);
    float all = 0;
    for (const auto& content : box->second) all += content->Weight;
    Respond16 reply;
    reply.Id = request.Id;
    for (const auto& content : box->second) {
        const auto& item = ItemOf(content->SID);
        reply.I.push_back(Share(Data9{
            .SID = content->SID,
            .R = content->Weight / all,
            .RES = item.RES,
            .UT = item.UT,
            .UN = content->UN,
            .G = item.G,
            .IT = item.IT,
        }));
    }
    return reply;
}

}  // namespace

void AddShopRequests(RequestTable& requests) {
    requests.Add(NetworkKey::ShopList, ListOffers);
    requests.Add(NetworkKey::Purchase, Buy);
    requests.Add(NetworkKey::BoxContents, TellContents);
}
