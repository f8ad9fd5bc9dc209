/*
 * Builds the price, the price before discount and the badge text from an offer's record, afresh on
 * each call and with no state kept.
 */
#include "game/core/price_text.h"

#include "engine/data/format.h"
#include "engine/data/text.h"
#include "game/common/common_utils.h"
#include "game/core/localize_system.h"
#include "game/texts/shop_panel.h"

namespace {

std::string WithMark(int currency, const std::string& amount) {
    if (currency == OfferRecord::paidInGold) return PriceText::gold + amount;
    if (currency == OfferRecord::paidInGems) return PriceText::gem + amount;
    return amount;
}

}  // namespace

std::string PriceText::Of(const OfferRecord& offer) {
    // The order decides: a free offer that is used up reads as sold out, and neither case needs a
    // readable price.
    if (IsSoldOut(offer)) return LocalizeSystem::GetText(StringKey::Sold_out);
    if (offer.FR) return LocalizeSystem::GetText(StringKey::Free);
    int price = 0;
    if (!TryGetPrice(offer, price)) return "Price wrong";
    return WithMark(offer.CU, CommonUtils::FormatNumber(price));
}

std::string PriceText::BeforeDiscount(const OfferRecord& offer) {
    int price = 0;
    if (!offer.DI || !TryGetPrice(offer, price)) return "";
    // Below 100, RP is the percentage taken off: a price of 70 at 30 gives 7000 / 70 = 100. From
    // 100 up it scales the price: 70 at 250 gives 175. Both products are 64-bit, and the division
    // drops fractions.
    const auto before =
        offer.RP < 100 ? price * 100ll / (100 - std::max(offer.RP, 0)) : price * std::int64_t(offer.RP) / 100;
    return WithMark(offer.CU, CommonUtils::FormatNumberLong(before));
}

std::string PriceText::Discount(const OfferRecord& offer, ShopItemLayout layout) {
    const int value = offer.RP;
    if (!offer.DI || value < 1 || value == 100) return "";
    const auto say = [](TextKey key, int number) { return Format(LocalizeSystem::GetText(key), number); };
    // 30 reads as 30 percent off, 300 as 3 times the value, and 150 as 50 percent more.
    if (value < 100) return say(StringKey::Discount_percent_off, value);
    if (value % 100 == 0) return say(StringKey::Discount_x_value, value / 100);
    return say(layout == ShopItemLayout::Column_4 ? StringKey::Discount_add_percent
                                                  : StringKey::Discount_percent_extra,
               value - 100);
}

bool PriceText::TryGetPrice(const OfferRecord& offer, int& price) { return ReadNumber(offer.PR, price); }
