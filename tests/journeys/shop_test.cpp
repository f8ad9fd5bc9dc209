/*
 * Buys offers through the shop's panels and compares money and goods with exact sums, also when
 * the server is paused, the line breaks, the bag is full or the gems run out. Open shows a tab,
 * Buy gives the path of an offer's button, TakeRewards taps the received things away, and Money
 * and Goods read what the client believes. StartAgain then makes the client load everything anew,
 * so equal values before and after mean that the server holds the same.
 */
#include "engine/canvas/scroll_view.h"
#include "game/net/network_manager.h"
#include "game/shop/offer_card.h"
#include "game/texts/toast_manager.h"
#include "game/texts/varnok_road_panel.h"
#include "tests/journeys/journey.h"
#include "tests/journeys/network.h"

/// A player with money goes shopping. After each purchase the server must think of his money and goods as the
/// client does.
class Shop : public Journey {
protected:
    // Gold belongs to the first character and gems to the account, so they are set in different
    // places.
    void EnterAsARichPlayer(int gems = 5'000) {
        EnterLobbyWith([gems](Account& account) {
            account.Characters.at(0).Gold = 100'000;
            account.Gems = gems;
        });
    }
    // Can be called from the lobby or with the shop already open. The Piece below a tab marks the
    // one that is chosen.
    void Open(const std::string& tab) {
        if (!Player::Find("ShopPanel")) Tap("LobbyPanel/Shop");
        Tap("ShopPanel/Tabs/" + tab);
        WaitFor("ShopPanel/Tabs/" + tab + "/Piece");
    }

    /// The button of an offer in a section, by its place.
    static std::string Buy(const std::string& section, int place) {
        // The tab that holds the section must be open. Cards get a name of their own so that a
        // path can reach one among many: Buy("Lucky_Box", 3) renames the fourth active card and
        // returns "ShopPanel/Tab Lucky_Box Content/Card3/Buy". Inactive cards are not counted, and
        // at() throws if there are too few.
        const auto content = Player::Find("ShopPanel/Tab " + section + " Content");
        std::vector<Ref<Object>> cards;
        for (const auto& card : content->GetAllBelow<OfferCard>()) {
            if (card->object->IsActive()) cards.push_back(card->object);
        }
        cards.at(place)->name = Join("Card", std::to_string(place));
        return Join("ShopPanel/Tab ", section, " Content/Card", std::to_string(place), "/Buy");
    }
    void BuyFromAPausedServer() {
        EnterAsARichPlayer();
        Open("Starter");
        Tap(Buy("Starter_Pack", 0));
        WaitFor("ConfirmBuyItemPopup/Buy");
        // Paused only after the confirmation has opened, so that the purchase itself is what gets
        // no answer. The caller has to resume the server.
        server.Pause(true);
        player.Tap("ConfirmBuyItemPopup/Buy");
    }
    /// Taps through all that has been received.
    void TakeRewards() {
        // Waits for the first panel to appear; without this the loop below would find no panel and
        // end before the rewards came. A failed assertion leaves only this method, and the test
        // goes on.
        ASSERT_TRUE(
            WaitUntil([] { return Player::Find("ReceiveGiftPanel") || Player::Find("GachaBoxPanel"); }));
        // The condition does the tapping: each poll that is not busy skips a box or continues past
        // a gift, until neither panel is left.
        ASSERT_TRUE(WaitUntil([this] {
            if (IsBusy()) return false;
            if (Player::Find("GachaBoxPanel/Skip")) player.Tap("GachaBoxPanel/Skip");
            if (Player::Find("ReceiveGiftPanel/Continue")) player.Tap("ReceiveGiftPanel");
            return !Player::Find("ReceiveGiftPanel") && !Player::Find("GachaBoxPanel");
        }));
    }
    static std::pair<std::int64_t, std::int64_t> Money() {
        return {NetworkManager::PlayerData->G, GameManager::GemBalance};
    }
    // Sums the units and not the entries, so a larger stack of the same item counts too.
    static std::int64_t Goods() {
        std::int64_t units = 0;
        for (const auto& [tab, items] : NetworkManager::PlayerData->InventoryItemDatas) {
            for (const auto& item : *items) units += item->UN;
        }
        return units;
    }
};

TEST_F(Shop, HasSomethingInEveryTab) {
    EnterAsARichPlayer();
    for (const auto* tab : {"Starter", "Recommended", "Daily", "Boxes", "Season", "Supplies", "Gold", "Gems"})
        Open(tab);
    Tap("ShopPanel/Back");
    for (const std::string money : {"Gold", "Gems"}) {
        Tap("LobbyPanel/" + money + "/More");
        WaitFor("MonetizationPopup/" + money);
        Tap("MonetizationPopup/Close");
    }
}

TEST_F(Shop, GivesWhatIsPaidForAndKeepsIt) {
    EnterAsARichPlayer();
    const auto expect = [this](std::int64_t gold, std::int64_t gems) {
        EXPECT_EQ(Money(), std::pair(gold, gems));
    };
    Open("Daily");
    Tap(Buy("Daily_Offer", 0));  // free
    TakeRewards();
    // The free offer has no confirmation to tap and brings 100 gold.
    expect(100'100, 5'000);

    Open("Boxes");
    Tap(Buy("Lucky_Box", 1));
    WaitFor("ConfirmBuyItemPopup/Chances/Rate");
    Tap("ConfirmBuyItemPopup/Buy");
    TakeRewards();
    // The box costs 60 gems. Gold is not compared here; it is read anew below as the base for the
    // sums that follow.
    EXPECT_EQ(GameManager::GemBalance, 4'940);

    Open("Supplies");
    auto [gold, gems] = Money();
    const auto goods = Goods();
    Tap(Buy("Supplies", 0));
    WaitFor("ConfirmBuyItemPopup/Sure/Name");
    Tap("ConfirmBuyItemPopup/Buy");
    TakeRewards();
    expect(gold - 900, gems);
    EXPECT_EQ(Goods(), goods + 13);

    Open("Season");
    Tap(Buy("Seasonal_Offer", 0));
    Tap("ConfirmBuyItemPopup/Buy");
    TakeRewards();
    // Counted from the same base: 900 for the supplies and 15,000 for this offer make 15,900, and
    // the offer brings 8 gems.
    expect(gold - 15'900, gems + 8);

    Open("Gold");
    Tap(Buy("Gold_Pack", 0));
    Tap("ConfirmBuyItemPopup/Buy");
    TakeRewards();
    // The pack turns 20 gems into 1,000 gold: 15,900 less 1,000 is 14,900, and 8 less 20 is -12.
    expect(gold - 14'900, gems - 12);

    const auto all = std::pair(Money(), Goods());
    StartAgain();
    EXPECT_EQ(std::pair(Money(), Goods()), all);
    Open("Season");
    // Nothing is bought here; Buy only supplies the path to the button whose label is read.
    const auto& left = Player::Find(Buy("Seasonal_Offer", 0) + "/Label")->Get<Text>()->text;
    EXPECT_NE(left.find("29d"), std::string::npos) << left;  // of 30 days with a card
}

TEST_F(Shop, TenCratesOpenInARow) {
    EnterAsARichPlayer();
    Open("Boxes");
    Tap(Buy("Lucky_Box", 3));
    Tap("ConfirmBuyItemPopup/Buy");
    Tap("GachaBoxPanel/Open");
    // One round for each crate, with left counting those still closed after it. The last round
    // ends before looking for another crate.
    for (int left = 9; left >= 0; --left) {
        WaitFor("ReceiveGiftPanel/Continue");
        if (left == 9) player.Tap("ReceiveGiftPanel");  // the others are skipped and show all at once
        WaitFor("Summary/Things/Thing");
        WaitFor("ReceiveGiftPanel/Continue");
        player.Tap("ReceiveGiftPanel");
        if (left == 0) break;
        WaitFor("GachaBoxPanel/Skip");
        const auto& counter = Player::Find("GachaBoxPanel/Left/Label")->Get<Text>()->text;
        // The space keeps a longer number from passing: " 9" does not match the end of "19".
        EXPECT_TRUE(counter.ends_with(" " + std::to_string(left))) << counter;
        player.Tap("GachaBoxPanel/Skip");
    }
    WaitFor("ShopPanel/Back");
    const auto all = std::pair(Money(), Goods());
    StartAgain();
    EXPECT_EQ(std::pair(Money(), Goods()), all);
}

TEST_F(Shop, WhatDoesNotFitComesByMail) {
    EnterAsARichPlayer();
    ChangeAccount([](Account& account) {
        // Fills the bag up to 100 items on the server's side. The client learns of it only by the
        // new start below.
        auto& items = account.Characters.at(0).Items;
        while (items.size() < 100) items.push_back({.Id = account.NextId(), .Kind = 2, .Order = 60});
    });
    StartAgain();
    const auto goods = Goods();
    Open("Starter");
    Tap(Buy("Starter_Pack", 0));
    Tap("ConfirmBuyItemPopup/Buy");
    TakeRewards();
    WaitFor("ConfirmPopup/Message");
    EXPECT_EQ(Player::Find("ConfirmPopup/Message")->Get<Text>()->text,
              LocalizeSystem::GetText(StringKey::Inventory_full));
    Tap("ConfirmPopup/Confirm");
    const auto all = std::pair(Money(), Goods());
    // The pack's 100 gems are paid, but goods and gold stay as they were, although the same pack
    // adds 2,000 gold in the tests below.
    EXPECT_EQ(all, std::pair(std::pair(std::int64_t(100'000), std::int64_t(4'900)), goods));
    StartAgain();
    EXPECT_EQ(std::pair(Money(), Goods()), all);
}

TEST_F(Shop, WhatComesLateIsRevealedAndCostsNothingTwice) {
    BuyFromAPausedServer();
    EXPECT_GT(GameManager::Instance->loadingCount, 0) << "a second tap buys nothing";
    ASSERT_TRUE(WaitUntil([] { return bool(Player::Find("ConfirmPopup/Confirm")); }));
    server.Pause(false);
    // The late answer must have arrived before the message is confirmed; the next test confirms
    // first and resumes the server afterwards.
    ASSERT_TRUE(WaitUntil([] { return bool(NetworkManager::Instance->PurchaseRespondData); }));
    Tap("ConfirmPopup/Confirm");
    TakeRewards();
    // Exactly one purchase: 2,000 gold more and 100 gems less.
    EXPECT_EQ(Money(), std::pair(std::int64_t(102'000), std::int64_t(4'900)));
    EXPECT_EQ(Player::Find(Buy("Starter_Pack", 0) + "/Label")->Get<Text>()->text, "Sold out");
}

TEST_F(Shop, WhatWasBoughtWithoutAnAnswerIsThereAndNew) {
    BuyFromAPausedServer();
    ASSERT_TRUE(WaitUntil([] { return bool(Player::Find("ConfirmPopup/Confirm")); }));
    player.Tap("ConfirmPopup/Confirm");
    server.Pause(false);
    WaitFor("LobbyPanel/Bag");
    EXPECT_EQ(Money(), std::pair(std::int64_t(102'000), std::int64_t(4'900))) << "the server had done it";
    EXPECT_TRUE(Player::Find("LobbyPanel/Bag/New"));
}

TEST_F(Shop, WhatWasBoughtAsTheLineBrokeIsRevealedOnTheWayBack) {
    BuyFromAPausedServer();
    std::this_thread::sleep_for(std::chrono::milliseconds(300));  // it is on its way
    // Cut while the server is still paused, so the client has had no answer and the rewards can
    // reach it only over a new connection.
    CutConnections();
    server.Pause(false);
    TakeRewards();
    EXPECT_EQ(Money(), std::pair(std::int64_t(102'000), std::int64_t(4'900)));
}

TEST_F(Shop, WhoLacksGemsIsLedToThemAndBack) {
    // 70 gems are fewer than the 100 the pack costs.
    EnterAsARichPlayer(70);
    Open("Starter");
    Tap(Buy("Starter_Pack", 0));
    Tap("ConfirmBuyItemPopup/Buy");
    Tap("ConfirmMonetizationPopup/Confirm");
    WaitFor("MonetizationPopup/Gems");
    const auto smallest = Player::Find("MonetizationPopup/Gems")->GetBelow<OfferCard>();
    smallest->object->name = "Smallest";
    Tap("MonetizationPopup/Smallest/Buy");
    Tap("ConfirmBuyItemPopup/Buy");
    TakeRewards();
    // 4,000 gold are paid for 40 gems, and 70 and 40 make 110. That covers the pack, which leaves
    // 10.
    EXPECT_EQ(Money(), std::pair(std::int64_t(96'000), std::int64_t(110))) << "the first pack is doubled";
    Tap(Buy("Starter_Pack", 0));
    Tap("ConfirmBuyItemPopup/Buy");
    TakeRewards();
    EXPECT_EQ(GameManager::GemBalance, 10);
    Tap("ShopPanel/Back");
    WaitFor("LobbyPanel/Battle");
}

TEST_F(Shop, TheLobbyShowsOffersOfTheDay) {
    EnterAsARichPlayer();
    Tap("LobbyPanel/Offers/First");
    WaitFor("MonetiLobbyPopup/Buy");
    Tap("MonetiLobbyPopup/Buy");
    TakeRewards();
    WaitFor("LobbyPanel/Shop");
    // Which offer comes first is left open, so this asks only that gems were spent.
    EXPECT_LT(GameManager::GemBalance, 5'000);
}
