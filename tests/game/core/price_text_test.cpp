/*
 * Checks the texts that PriceText makes from an offer: the price, the price before a discount and
 * the badge. The words come from the interface sheet, which the fixture parses first.
 */
#include "game/core/price_text.h"

#include "engine/data/content_file.h"
#include "game/core/localize_system.h"
#include "game/data/shop_records.h"
#include "tests/world_test.h"

class PriceTextTest : public WorldTest {
protected:
    PriceTextTest() { LocalizeSystem::ParseSheet(ReadContent("Localized/interface.txt")); }
};

TEST_F(PriceTextTest, SaysWhatAnOfferCosts) {
    const auto gold = std::string(PriceText::gold);
    const auto gem = std::string(PriceText::gem);
    // The earlier prices follow from two rules. Below 100 the value is a percentage taken off: 48
    // at 20 was 48 / 0.8 = 60. Above 100 it is a multiple: 60 at 150 gives 60 × 1.5 = 90.
    // 2,000,000,000 × 3 no longer fits 32 bits. "1.5" is not a whole number and gives no earlier
    // price.
    const struct {
        OfferRecord offer;
        std::string price, before;
    } cases[] = {
        {{.CU = 1, .PR = "12500", .AC = 1}, gold + "12,500", ""},
        {{.CU = 2, .PR = "60", .RP = 150, .DI = true, .AC = 1}, gem + "60", gem + "90"},
        {{.CU = 2, .PR = "48", .RP = 20, .DI = true, .AC = 1}, gem + "48", gem + "60"},
        {{.CU = 1, .PR = "2000000000", .RP = 300, .DI = true, .AC = 1},
         gold + "2,000,000,000",
         gold + "6,000,000,000"},
        {{.CU = 2, .PR = "1.5", .RP = 50, .DI = true, .AC = 1}, "Price wrong", ""},
        {{.CU = 1, .PR = "0", .AC = 1, .FR = true}, "Free", ""},
        {{.CU = 1, .PR = "5", .AC = 2, .FR = true, .QT = 2}, "Sold out", ""},
    };
    for (const auto& [offer, price, before] : cases) {
        EXPECT_EQ(PriceText::Of(offer), price);
        EXPECT_EQ(PriceText::BeforeDiscount(offer), before);
    }
}

TEST_F(PriceTextTest, SaysWhatAnOfferSaves) {
    const struct {
        int value;
        ShopItemLayout layout;
        const char* badge;
    } cases[] = {
        {0, ShopItemLayout::Column_3, ""},           {-20, ShopItemLayout::Column_3, ""},
        {30, ShopItemLayout::Column_3, "30% off"},   {100, ShopItemLayout::Column_3, ""},
        {150, ShopItemLayout::Column_4, "+50%"},     {150, ShopItemLayout::Column_3, "50% extra"},
        {200, ShopItemLayout::Column_4, "2x value"}, {250, ShopItemLayout::Banner, "150% extra"},
    };
    // Values up to 0 and exactly 100 give no badge. Above 100 the layout picks the wording: 150 is
    // "+50%" in Column_4 and "50% extra" in Column_3. Without the flag no value gives one.
    for (const auto& [value, layout, badge] : cases) {
        EXPECT_EQ(PriceText::Discount({.RP = value, .DI = true}, layout), badge) << value;
        EXPECT_EQ(PriceText::Discount({.RP = value}, layout), "");
    }
}
