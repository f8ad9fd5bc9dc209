/*
 * Picks paint, text colour and material for a price button by using the number of the state as
 * index in three parallel lists.
 */
#include "game/shop/price_look.h"

#include "game/core/price_text.h"
#include "game/data/shop_records.h"

COMPONENT(PriceLook, priceText, paints, textColors, textMaterials)

void PriceLook::Show(PriceState state) {
    // Each list needs an entry for each state; at() throws when one is too short.
    const auto index = static_cast<std::size_t>(state);
    object->Get<Shape>()->paint = paints.at(index);
    priceText->color = textColors.at(index);
    priceText->material = textMaterials.at(index);
}

void PriceLook::Show(const OfferRecord& offer) {
    // Sold out is asked first, so a free offer that has been taken doesn't look free.
    Show(PriceText::IsSoldOut(offer) ? PriceState::SoldOut
         : offer.FR                  ? PriceState::Free
                                     : PriceState::ForMoney);
}
