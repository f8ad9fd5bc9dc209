/*
 * Answers the requests to list the shop, to buy an offer and to look into a box. What an account
 * has bought is kept as one purchase for each offer, with its count, its last time and the days
 * paid. ListOffers and Buy judge by the same IsOnSale and BoughtLately, so a purchase follows the
 * rules that the list was made by. The first day of a subscription is given by Buy, the later ones
 * by PaySubscriptions whenever the shop is listed.
 */
#include "game/common/common_utils.h"
#include "game/data/shop_records.h"
#include "server/game_server.h"
#include "server/goods.h"
#include "server/replies.h"
#include "server/tables.h"

namespace {

const OfferRecord* FindOffer(std::int64_t id) {
    // None is a normal answer for PaySubscriptions, as an account may have bought what the shop
    // has no more; OfferOf refuses the request instead.
    const auto offer = std::ranges::find(Tables().shop, id, [](const auto& each) { return each->ID; });
    return offer == Tables().shop.end() ? nullptr : offer->get();
}

const OfferRecord& OfferOf(std::int64_t id) {
    const auto* offer = FindOffer(id);
    if (!offer) throw Refusal(Reason::BadRequest);
    return *offer;
}

bool IsIn(const OfferRecord& offer, ShopTab tab) { return offer.SS == static_cast<int>(tab); }

/// Recommended offers are for one day: their two sets take turns.
bool IsOnSale(const OfferRecord& offer, DateTime now) {
    if (!offer.ET.empty() && CommonUtils::ParseDate(offer.ET) <= now) return false;
    if (!IsIn(offer, ShopTab::Recommended)) return true;
    const auto day = static_cast<std::int64_t>((now - DateTime()).TotalDays());
    // The tens digit of the ID tells the set: 1012 / 10 = 101 is odd, so that offer is on sale on
    // odd days. Whole days are counted, so the sets change at midnight.
    return offer.ID / 10 % 2 == day % 2;
}

bool IsSubscription(const OfferRecord& offer) {
    return offer.DT == static_cast<int>(ShopItemLayout::Subscription);
}
// The units of a subscription are seconds: 2592000 / 86400 = 30 days.
int DaysOf(const OfferRecord& subscription) { return subscription.UN / 86400; }

/// Daily offers come back: free ones a day after the purchase, others at midnight. Subscriptions come back
/// when they have run out.
bool IsBack(const OfferRecord& offer, DateTime last, DateTime now) {
    // Bought on the 1st for 30 days, it is paid up to the 30th and can be bought again on the
    // 31st.
    if (IsSubscription(offer)) return now.Date() >= last.Date() + TimeSpan::FromDays(DaysOf(offer));
    if (IsIn(offer, ShopTab::Recommended)) return now.Date() > last.Date();
    // Offers of other tabs never come back, so their limit holds for good.
    if (!IsIn(offer, ShopTab::Daily_Offer)) return false;
    return offer.FR ? now >= last + TimeSpan::FromDays(1) : now.Date() > last.Date();
}

int BoughtLately(const Account& account, const OfferRecord& offer, DateTime now) {
    const auto purchase = std::ranges::find(account.Purchases, offer.ID, &Purchase::Offer);
    // The old count stays in the account when an offer is back; Buy writes over it.
    return purchase == account.Purchases.end() || IsBack(offer, purchase->Last, now) ? 0 : purchase->Count;
}

/// What subscriptions owe since the last time, in one mail for each.
void PaySubscriptions(Visit& visit) {
    for (auto& purchase : visit.account.Purchases) {
        const auto* offer = FindOffer(purchase.Offer);
        if (!offer || !IsSubscription(*offer)) continue;
        const int passed = (visit.server.Now().Date() - purchase.Last.Date()).Days();
        // The day of purchase counts as the first. Bought on Monday and seen on Wednesday, two
        // days have passed and three are due; one was paid at the purchase, so two are owed. The
        // length of the subscription is the limit, however late the player comes.
        const int owed = std::min(passed + 1, DaysOf(*offer)) - purchase.PaidDays;
        // Also below zero, when the clock has been set back since.
        if (owed <= 0) continue;
        purchase.PaidDays += owed;
        SendMail(visit, "Mail_title_3", "Mail_content_3", Unpack({{offer->SID, owed}}));
    }
}

ShopListReply ListOffers(Visit& visit) {
    PaySubscriptions(visit);
    const auto now = visit.server.Now();
    ShopListReply reply;
    for (const auto& offer : Tables().shop) {
        if (!IsOnSale(*offer, now)) continue;
        const auto& entry = reply.Items.emplace_back(Share(*offer));
        entry->QT = BoughtLately(visit.account, *offer, now);
        // At midnight the other set takes its turn.
        if (IsIn(*offer, ShopTab::Recommended)) entry->ET = (now.Date() + TimeSpan::FromDays(1)).ToString();
        const auto purchase = std::ranges::find(visit.account.Purchases, offer->ID, &Purchase::Offer);
        if (purchase != visit.account.Purchases.end()) entry->LB = purchase->Last.ToString();
    }
    return reply;
}

/// The thing itself, which may be a crate or a pack.
std::vector<Gift> GoodsOf(const OfferRecord& offer, bool isFirst) {
    // One day's worth, since the units here are a length of time and not an amount.
    if (IsSubscription(offer)) return {{offer.SID, 1}};
    // Gem offers don't come back in IsBack, so a count of 1 is truly the first purchase. 100 gems
    // that double are 200.
    const bool isDouble = isFirst && offer.DI && IsIn(offer, ShopTab::Gem_Top_Up);
    return {{offer.SID, isDouble ? 2 * offer.UN : offer.UN}};
}

Shared<PurchaseLineRecord> LineOf(const Gift& gift) {
    const auto& item = ItemOf(gift.Kind);
    return Share(PurchaseLineRecord{
        .Id = gift.Kind,
        .Type = item.IT,
        .Quantity = gift.Units,
        .UnitType = item.UT,
        .Grade = item.G,
        .Resource = std::to_string(gift.Kind),
    });
}

PurchaseReply Buy(Visit& visit, const PurchaseRequest& request) {
    const auto now = visit.server.Now();
    const auto& offer = OfferOf(request.I);
    auto& account = visit.account;
    auto& character = visit.PlayedCharacter();
    const int bought = BoughtLately(account, offer, now);
    // Refused before anything is paid or noted down.
    if (!IsOnSale(offer, now) || bought >= offer.AC) throw Refusal(Reason::SoldOut);

    std::int64_t price = 0;
    ReadKey(offer.PR, price);
    visit.why = "offer " + std::to_string(offer.ID);
    // Gems belong to the account, gold to the character that is played. A payment that throws
    // leaves neither a purchase nor goods behind.
    if (!offer.FR) offer.CU == OfferRecord::paidInGems ? PayGems(account, price) : PayGold(character, price);
    auto purchase = std::ranges::find(account.Purchases, offer.ID, &Purchase::Offer);
    if (purchase == account.Purchases.end())
        purchase = account.Purchases.insert(purchase, {.Offer = offer.ID});
    // Starts again at 1 when the offer has come back, for then bought is 0.
    purchase->Count = bought + 1;
    purchase->Last = std::max(purchase->Last, now);  // the clock may have been set back
    // The first day is among the goods given below, so PaySubscriptions must not send it again.
    purchase->PaidDays = 1;

    // Unpacked once, so that the reply lists the very things that were given.
    const auto gifts = Unpack(GoodsOf(offer, purchase->Count == 1));
    auto reply = RewardReply<PurchaseReply>(visit, Give(visit, gifts));
    for (const auto& gift : gifts) reply.L.push_back(LineOf(gift));
    return reply;
}

/// Of a crate with the chance of each thing; of all else what one gets.
BoxContentsReply TellContents(const Visit&, const BoxContentsRequest& request) {
    const auto& offer = OfferOf(request.Id);
    const bool isCrate = IsCrate(offer.SID);
    BoxContentsReply reply;
    reply.Id = request.Id;
    const auto add = [&](int kind, int units, float chance) {
        const auto& item = ItemOf(kind);
        reply.I.push_back(Share(BoxContentRecord{
            .SID = kind,
            .R = chance,
            .RES = item.RES,
            .UT = item.UT,
            .UN = units,
            .G = item.G,
            .IT = item.IT,
        }));
    };
    const auto box = Tables().boxes.find(offer.SID);
    if (box == Tables().boxes.end()) {
        // Neither crate nor pack: the thing itself, for certain.
        add(offer.SID, offer.UN, 1);
        return reply;
    }
    float all = 0;
    for (const auto& content : box->second) all += content->Weight;
    // Weights of 1 and 3 in a crate become chances of 0.25 and 0.75. In a pack each thing has the
    // chance 1, as one gets them all.
    for (const auto& content : box->second)
        add(content->SID, content->UN, isCrate ? content->Weight / all : 1);
    return reply;
}

}  // namespace

void AddShopRequests(RequestTable& requests) {
    requests.Add(NetworkKey::ShopList, ListOffers);
    requests.Add(NetworkKey::Purchase, Buy);
    requests.Add(NetworkKey::BoxContents, TellContents);
}
