#pragma once

#include "engine/canvas/shape.h"
#include "engine/canvas/text.h"

using OfferRecord = struct Data7;

ENUM(PriceState, ForMoney, Free, SoldOut)

/// The colours of a button that says a price.
class PriceLook : public Component {
public:
    void Show(PriceState state);
    void Show(const OfferRecord& offer);

private:
    Ref<Text> priceText;
    std::vector<Paint> paints;  // by state
    std::vector<Color> textColors;
    std::vector<TextMaterial> textMaterials;
};
