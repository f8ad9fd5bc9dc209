#pragma once

#include "game/data/shop_records.h"

/// What offers cost and how much they save, written alike on every screen.
class PriceText {
public:
    static constexpr auto gold = R"(<sprite="sprite_assets" name="gold">)";
    static constexpr auto gem = R"(<sprite="sprite_assets" name="gem">)";

    /// The mark of the currency and the number; or "Free", or "Sold out".
    static std::string Of(const OfferRecord& offer);
    /// What it would cost without its discount. Empty when it has none.
    static std::string BeforeDiscount(const OfferRecord& offer);
    /// The badge with the discount, such as "30% off". Empty: no badge.
    static std::string Discount(const OfferRecord& offer, ShopItemLayout layout);

    /// False: the server sent no number.
    static bool TryGetPrice(const OfferRecord& offer, int& price);
    /// The first purchase of gems brings twice as many.
    static bool IsDouble(const OfferRecord& offer) {
        return offer.ShopTab == ShopTab::Gem_Top_Up && offer.DI && offer.QT == 0;
    }
    static bool IsSoldOut(const OfferRecord& offer) { return offer.QT >= offer.AC; }
};
