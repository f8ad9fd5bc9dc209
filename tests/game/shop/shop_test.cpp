/*
 * Tests the shop, its dialogs and the offers in the lobby against replies that each test writes
 * itself. Sell delivers a list of offers through the session as the server would, Open walks from
 * the lobby into the shop, and Receive or ReceiveRefusal answers what the player's taps have asked
 * for. Pictures come from a small web server that belongs to the fixture, under a path made from
 * the offer's number. Many tests deliver a second list and then trigger an event such as
 * Reconnect_Done, because what is on screen must then follow the new records and not the ones it
 * was built from.
 */
#include "engine/data/format.h"
#include "engine/draw/screen.h"
#include "engine/time/time.h"
#include "game/core/price_text.h"
#include "game/data/remote_config_manager.h"
#include "game/data/shop_records.h"
#include "game/inventory/confirm_buy_item_popup.h"
#include "game/inventory/shortage.h"
#include "game/lobby/lobby_panel.h"
#include "game/rewards/receive_gift_panel.h"
#include "game/shop/moneti_icon_lobby.h"
#include "game/shop/moneti_lobby_popup.h"
#include "game/shop/monetization_manager.h"
#include "game/shop/monetization_popup.h"
#include "game/shop/purchase_reveal.h"
#include "game/shop/shop_item.h"
#include "game/shop/shop_panel.h"
#include "game/texts/shop_panel.h"
#include "game/texts/toast_manager.h"
#include "game/texts/varnok_road_panel.h"
#include "tests/game/lobby/lobby_test.h"
#include "tests/web_server.h"

/// The shop over the lobby, with the offers that a test has put into it.
class ShopTest : public LobbyTest {
protected:
    // Pictures are fetched from the fixture's own web server, so an offer has one only if the test
    // puts it there. Level 50 keeps the shop clear of the limits for beginners; tests about levels
    // set their own.
    ShopTest() {
        FirebaseManager::Config.ServerAsset = host.Address();
        player->WE = {Share<ItemRecord>()};
        player->WE[0]->IsWeapon = true;
        player->CurrentCharacterLevel = 50;
    }
    // Runs before the bases are taken down, so the offers of one test do not reach the next.
    ~ShopTest() override { session->ShopRespondData = nullptr; }

    /// One of the shop's layouts, four in a row.
    static OfferRecord Offer(ShopTab tab, int id = 1) {
        // The values are arbitrary but tests rely on them: 106 appears in the paths of the
        // pictures, and 100 is the price that the player's money is measured against.
        return {.ID = id,
                .SID = 106,
                .CU = 1,
                .PR = "100",
                .UT = 3,
                .UN = 5,
                .SS = static_cast<int>(tab),
                .AC = 9,
                .DT = 2};
    }
    // Turns the offers into JSON and back, so every call makes new records. A flag set on an item
    // of the old list, or a reference to it, does not carry over, which is why tests set such
    // flags again after selling.
    void Sell(const std::vector<OfferRecord>& offers) {
        ShopListReply shop;
        for (const auto& offer : offers) shop.Items.push_back(Share(offer));
        Receive(NetworkKey::ShopList, ToJson(shop));
    }
    void Open() {
        EnterLobby();
        finger.Tap("LobbyPanel/Shop");
        RunFrames(4, 0.02f);
    }
    // Lists the tabs that can be seen, in their order and each followed by a space, so "Daily
    // Boxes " means two tabs. Hidden ones add nothing, and an empty string means that none is
    // shown.
    static std::string Tabs() {
        std::string names;
        const auto tabs = Player::Find("ShopPanel/Tabs");
        tabs->ForEachChild([&](Object& tab) { names += tab.IsActive() ? tab.name + " " : ""; });
        return names;
    }
    // Counts only active cards, as hidden ones may remain below a section. A section that does not
    // exist counts as 0 rather than failing.
    static int CardsIn(const std::string& section) {
        const auto object = Player::Find("ShopPanel/Tab " + section + " Content");
        return object ? static_cast<int>(
                            std::ranges::count_if(object->GetAllBelow<OfferCard>(),
                                                  [](const auto& card) { return card->object->IsActive(); }))
                      : 0;
    }

    // Members are built before the body of the constructor, which needs this server's address.
    WebServer host;
};

TEST_F(ShopTest, RecommendsByLevelAndClass) {
    // Nine equal offers, since only their places in the list decide here.
    std::vector<OfferRecord> offers(9, Offer(ShopTab::Recommended));
    Sell(offers);
    const struct {
        int level, classId;
        std::vector<int> places;
    } cases[] = {{3, 3, {0, 3}}, {7, 2, {0, 2, 4}}, {11, 1, {0, 1, 4, 5}}, {12, 1, {0, 1, 4, 5, 6, 7}}};
    for (const auto& [level, classId, places] : cases) {
        player->CurrentCharacterLevel = level;
        player->CID = classId;
        EXPECT_EQ(MonetizationManager::RecommendedFor(*player), places) << level;
    }
    offers[0].DT = static_cast<int>(ShopItemLayout::Banner);
    offers[0].LI = "picture";
    offers[0].QT = offers[0].AC;
    Sell(offers);
    // Level 12 and class 1 remain from the last case. Compared with it only place 0 is missing,
    // and the others do not move up.
    EXPECT_EQ(MonetizationManager::RecommendedFor(*player), (std::vector{1, 4, 5, 6, 7})) << "one was bought";
}

TEST_F(ShopTest, FourCardsReachFromSideToSideOnAWideScreen) {
    Screen::width = 2400;
    Sell({Offer(ShopTab::Starter_Pack, 1), Offer(ShopTab::Starter_Pack, 2), Offer(ShopTab::Starter_Pack, 3),
          Offer(ShopTab::Starter_Pack, 4)});
    Open();
    // The type of the argument depends on the call, so the compiler needs the word template before
    // Get to read it as one.
    const auto placeOf = [](const auto& thing) { return thing->template Get<RectTransform>()->ScreenRect(); };
    std::vector<Rect> cards;
    for (const auto& card : Player::Find("ShopPanel/Offers")->GetAllBelow<ShopItem>())
        if (card->object->IsActive()) cards.push_back(placeOf(card->object));
    // Ends the test here if a card is missing, because the lines below reach for the fourth one.
    ASSERT_EQ(cards.size(), 4u);
    EXPECT_NEAR(cards[1].xMin - cards[0].XMax(), 32, 1);
    // The row must end where the gem balance above it ends, which is what makes it fill the wide
    // screen.
    EXPECT_NEAR(cards[3].XMax(), placeOf(Player::Find("ShopPanel/Money/Gems")).XMax(), 1);
    Screen::width = 1920;
}

TEST_F(ShopTest, HasATabForEachKindOfOffer) {
    Sell({Offer(ShopTab::Daily_Offer), Offer(ShopTab::Lucky_Box), Offer(ShopTab::Lucky_Box),
          Offer(ShopTab::Supplies), Offer(ShopTab::Gem_Top_Up)});
    Open();
    // Five offers make three tabs: the two boxes share one, and the gems get none while they are
    // not for sale.
    EXPECT_EQ(Tabs(), "Daily Boxes Supplies ");
    EXPECT_EQ(CardsIn("Lucky_Box"), 2);
    EXPECT_EQ(CardsIn("Supplies"), 1);
    finger.Tap("ShopPanel/Money/Gems/More");  // leads nowhere while gems are not for sale

    // This list comes while the shop is still open. Leaving and entering again must show it,
    // without tabs or cards left from the first.
    Sell({Offer(ShopTab::Lucky_Box)});
    finger.Tap("ShopPanel/Back");
    RunFrames(20, 0.02f);
    finger.Tap("LobbyPanel/Shop");
    RunFrames(4, 0.02f);
    EXPECT_EQ(Tabs(), "Boxes ");
    EXPECT_EQ(CardsIn("Lucky_Box"), 1);
}

TEST_F(ShopTest, OpensAnOfferAlsoByItsPicture) {
    Sell({Offer(ShopTab::Starter_Pack)});
    session->ShopRespondData->Items[0]->Information->IsGetSecondaryInformation = true;  // nobody to ask
    Open();
    // A tap on the picture, not on the Buy button, has to open the same dialog.
    finger.Tap("ShopPanel/Column4");
    RunFrames(4);
    EXPECT_TRUE(Player::Find("ConfirmBuyItemPopup/Buy"));
}

TEST_F(ShopTest, FitsAPhoneThatIsFoldedMeanwhile) {
    // Starts wide and keeps the former width to put it back at the end.
    const float usual = std::exchange(Screen::width, 2400.f);
    Sell(std::vector(4, Offer(ShopTab::Daily_Offer)));
    Open();
    Screen::width = 1200;
    // One frame has to be enough for the open shop to arrange its four cards within half the
    // width.
    RunFrames(1, 0.02f);
    const auto buttons = Player::FindAll("ShopPanel/Buy");
    EXPECT_EQ(buttons.size(), 4u);
    for (const auto& button : buttons)
        EXPECT_LT(button->Get<RectTransform>()->ScreenRect().XMax(), Screen::width);
    Screen::width = usual;
}

TEST_F(ShopTest, WhoLacksGoldAndGemsIsNotSentFromOneToTheOther) {
    RemoteConfigManager::Config->EFGT = true;
    RemoteConfigManager::Config->EFGT = true;
    auto gold = Offer(ShopTab::Gold_Pack, 2), gems = Offer(ShopTab::Gem_Top_Up, 3);
    gold.CU = OfferRecord::paidInGems;
    gold.PR = "20";
    gems.PR = "4000";
    Sell({gold, gems});
    // He is one short of each: the gold costs 20 gems and he has 19, the gems cost 4000 gold and
    // he has 3999. Since neither can pay for the other, a toast must answer instead of an offer he
    // cannot take.
    EnterLobby();
    player->G = 3999;
    GameManager::GemBalance = 19;
    for (const auto& [tab, answer] : {std::pair(ShopTab::Gold_Pack, StringKey::Toast_not_enough_gold),
                                      std::pair(ShopTab::Gem_Top_Up, StringKey::Toast_not_enough_gem)}) {
        OfferMissing(tab, 1);
        RunFrames(4);
        EXPECT_EQ(TextOf("Toast/Message"), LocalizeSystem::GetText(answer));
        EXPECT_FALSE(Player::Find("ConfirmMonetizationPopup"));
    }
    // With 20 gems the gold pack can be paid, so now the way to it is offered.
    GameManager::GemBalance = 20;
    OfferMissing(ShopTab::Gold_Pack, 1);
    RunFrames(4);
    EXPECT_TRUE(Player::Find("ConfirmMonetizationPopup"));
}

TEST_F(ShopTest, NewOffersOfTheDayAreThereWhenItIsSeenAgain) {
    Sell({Offer(ShopTab::Daily_Offer)});
    Open();
    UiManager::Instance->GetPopup<ShopPanel>()->object->SetActive(false);  // something covers it
    // The panel is inactive at this moment, and the new list must be asked for nevertheless.
    GameEventHub::Trigger(GameEvent::Reset_Daily_Shop);
    EXPECT_TRUE(HasAsked(NetworkKey::ShopList));
    Sell({Offer(ShopTab::Daily_Offer), Offer(ShopTab::Gold_Pack)});
    const auto shop = UiManager::Instance->GetPopup<ShopPanel>();
    shop->object->SetActive(true);
    // Called by hand, because switching the object on does not tell the panel that what covered it
    // has gone.
    shop->OnRevealed(nullptr);
    EXPECT_EQ(Tabs(), "Daily Gold ");
}

TEST_F(ShopTest, TheOffersOfYesterdayStayWhenThereAreNoNewOnes) {
    Sell({Offer(ShopTab::Daily_Offer), Offer(ShopTab::Gold_Pack)});
    Open();
    GameEventHub::Trigger(GameEvent::Reset_Daily_Shop);
    // The old offers leave at once, before an answer is there. The refusal below then has to bring
    // them back along with a notice, or the shop would stay empty.
    EXPECT_EQ(Tabs(), "");
    ReceiveRefusal(NetworkKey::ShopList, R"({"EC":33})");
    RunFrames(4, 0.02f);
    EXPECT_TRUE(Player::Find("ConfirmPopup"));
    EXPECT_EQ(Tabs(), "Daily Gold ");
    EXPECT_EQ(CardsIn("Gold_Pack"), 1);
}

TEST_F(ShopTest, WhatIsBoughtOverMidnightIsSoldOutInTheNewList) {
    auto gift = Offer(ShopTab::Daily_Offer);
    gift.FR = true;
    gift.AC = 1;
    Sell({gift});
    Open();
    finger.Tap("ShopPanel/Offers/Buy");
    RunFrames(4, 0.02f);
    // The order matters: the purchase is under way, then the new list replaces the old one, and
    // only then comes the reply. It must be counted on the new record, for the old one is no
    // longer shown.
    Sell({gift});
    Receive(NetworkKey::Purchase, R"({"EC":0})");
    EXPECT_TRUE(PriceText::IsSoldOut(*session->ShopRespondData->Items[0]));
}

TEST_F(ShopTest, CountsWhatIsTakenAfterMidnightAlsoWhenMoneyWasWantedBefore) {
    auto gift = Offer(ShopTab::Daily_Offer);
    gift.FR = true;
    gift.AC = 3;
    Sell({gift});
    Open();
    // Opens and closes the page for money once, so that it has already worked with the offers
    // before the day changes.
    MonetizationPopup::Open(ShopTab::Gold_Pack);
    RunFrames(20, 0.02f);
    finger.Tap("MonetizationPopup/Close");
    RunFrames(20, 0.02f);
    // Takes the requests made so far, so that the loop below sees only those that the new day
    // causes.
    Asked();
    GameEventHub::Trigger(GameEvent::Reset_Daily_Shop);
    // Every request for the list gets a list of its own. If two were sent, the second would
    // replace the records of the first.
    for (const auto& request : Asked()) {
        if (request.key == NetworkKey::ShopList) Sell({gift});
    }
    RunFrames(4, 0.02f);
    finger.Tap("ShopPanel/Offers/Buy");
    RunFrames(4, 0.02f);
    Receive(NetworkKey::Purchase, R"({"EC":0})");
    RunFrames(4, 0.02f);
    // Three less the one just taken. A purchase counted on a replaced record would still leave 3
    // here.
    EXPECT_EQ(TextOf("ShopPanel/Offers/Left/Label"), "2 left");
}

TEST_F(ShopTest, ShowsWhatTheServerSaysAfterALostConnection) {
    Sell({Offer(ShopTab::Lucky_Box)});
    host.Put("/Banner/106/lobby.png", Picture{1, 1, {9, 9, 9, 255}}.ToPng());
    Open();
    UiManager::Instance->ShowPopup<MonetiLobbyPopup>({.data = session->ShopRespondData->Items[0]});
    RunUntil([] { return bool(Player::Find("MonetiLobbyPopup/Buy")); });
    auto bought = Offer(ShopTab::Lucky_Box);
    bought.QT = bought.AC;
    Sell({bought});
    player->G = 175;
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    // The card and the popup above it were both built from the old record, and both have to show
    // what the new one says without being opened again.
    for (const auto* button : {"ShopPanel/Offers/Buy/Label", "MonetiLobbyPopup/Buy/Label"})
        EXPECT_EQ(TextOf(button), LocalizeSystem::GetText(StringKey::Sold_out));
    EXPECT_EQ(TextOf("ShopPanel/Gold/Amount"), "175");
}

TEST_F(ShopTest, ALostConnectionLeavesThePlayerWhereHeWas) {
    std::vector<OfferRecord> offers;
    // Twelve daily offers fill three rows of four, which puts the boxes far enough down that their
    // tab has to scroll.
    for (int id = 1; id <= 16; ++id)
        offers.push_back(Offer(id <= 12 ? ShopTab::Daily_Offer : ShopTab::Lucky_Box, id));
    Sell(offers);
    Open();
    finger.Tap("ShopPanel/Tabs/Boxes");
    RunFrames(50, 0.02f);
    const auto& list = *Player::Find("ShopPanel/Offers")->Get<ScrollView>();
    // A copy, to be compared after the shop was built anew.
    const auto place = list.content->anchoredPosition;
    EXPECT_GT(place.y, 0);
    for (const auto& offer : session->ShopRespondData->Items)
        offer->Information->IsGetSecondaryInformation = true;  // nobody to ask
    finger.Tap("ShopPanel/Offers/Buy");
    RunFrames(20, 0.02f);
    // The new price makes it visible whether the open dialog has taken over the new record or
    // still shows the old one.
    for (auto& offer : offers) offer.PR = "70";
    Sell(offers);
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    RunFrames(50, 0.02f);
    EXPECT_EQ(list.content->anchoredPosition, place);
    EXPECT_NE(TextOf("ConfirmBuyItemPopup/Buy/Label").find("70"), std::string::npos);
    player->G = 100;
    finger.Tap("ConfirmBuyItemPopup/Buy");
    // The purchase was sent and its answer is missing. The dialog must go, because a second tap
    // could buy the same thing twice.
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    EXPECT_FALSE(Player::Find("ConfirmBuyItemPopup/Buy")) << "it may be bought already";
}

TEST_F(ShopTest, AThumbGoesOnFromWhereATabHasLed) {
    std::vector<OfferRecord> offers;
    // Twenty boxes below the daily offers leave room to scroll on both sides of where the tab
    // leads.
    for (int id = 1; id <= 32; ++id)
        offers.push_back(Offer(id <= 12 ? ShopTab::Daily_Offer : ShopTab::Lucky_Box, id));
    Sell(offers);
    Open();
    finger.Tap("ShopPanel/Tabs/Boxes");
    RunFrames(20, 0.02f);
    // A reference, so it follows the list, while the number taken on the next line stays.
    const auto& place = Player::Find("ShopPanel/Offers")->Get<ScrollView>()->content->anchoredPosition;
    const float before = place.y;
    finger.Press("ShopPanel/Offers");
    // Five moves of 20 make 100 downwards. The list must follow by more than 50 from where the tab
    // had brought it, not from where it was before.
    for (int i = 0; i < 5; ++i) finger.Move({0, -20});
    RunFrames(20, 0.02f);
    EXPECT_LT(place.y, before - 50);
    finger.Lift();
    RunFrames(20, 0.02f);
    // The finger went down on a card, but a drag is no tap, so no dialog may have opened.
    EXPECT_TRUE(GamePopup::GetTop()->object->name.starts_with("ShopPanel"));
}

TEST_F(ShopTest, APackTellsWhatItHoldsThoughTheConnectionWasLostMeanwhile) {
    auto pack = Offer(ShopTab::Lucky_Box);
    pack.IT = static_cast<std::uint8_t>(MainItemType::Items);
    pack.IST = 109;  // a gift box
    Sell({pack});
    Open();
    finger.Tap("ShopPanel/Offers/Buy");
    RunFrames(20, 0.02f);
    EXPECT_TRUE(HasAsked(NetworkKey::BoxContents));
    EXPECT_FALSE(Player::Find("ConfirmBuyItemPopup/Buy")) << "nobody buys what he does not know";
    Sell({pack});
    // The question may have been lost with the connection, so it has to be asked again for the new
    // record.
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    EXPECT_TRUE(HasAsked(NetworkKey::BoxContents));
    // Both questions are answered in the end, and the second answer must not disturb the dialog
    // that the first has filled.
    for (int replies = 0; replies < 2; ++replies)
        Receive(NetworkKey::BoxContents, R"({"EC":0,"Id":1,"I":[{"SID":106,"R":1,"UN":5,"G":2,"IT":3}]})");
    EXPECT_TRUE(Player::Find("ConfirmBuyItemPopup/Buy"));
}

TEST_F(ShopTest, TheTabsOfACrateComeWithWhatItHolds) {
    auto crate = Offer(ShopTab::Lucky_Box);
    crate.IT = static_cast<std::uint8_t>(MainItemType::Items);
    crate.IST = 400;
    Sell({crate});
    Open();
    finger.Tap("ShopPanel/Offers/Buy");
    RunFrames(20, 0.02f);
    // The chances can be opened at once, but the tabs wait until it is known which kinds the crate
    // holds.
    EXPECT_TRUE(Player::Find("ConfirmBuyItemPopup/Chances"));
    EXPECT_FALSE(Player::Find("Chances/Tabs")) << "some would go, and the others leap";
    Receive(NetworkKey::BoxContents, R"({"EC":0,"Id":1,"I":[{"SID":2,"R":1,"UN":1,"G":2,"IT":2}]})");
    // The reply names a single thing, so only the tab of its kind appears.
    EXPECT_TRUE(Player::Find("Chances/Tabs/Weapons"));
    EXPECT_FALSE(Player::Find("Chances/Tabs/Rings"));
}

TEST_F(ShopTest, AnOfferOfTheLobbyComesThoughTheConnectionWasLostMeanwhile) {
    Sell({Offer(ShopTab::Recommended)});
    host.Put("/Banner/106/lobby.png", Picture{1, 1, {9, 9, 9, 255}}.ToPng());
    MonetizationManager::Instance->shownOfferIndex = 100;  // so that none comes by itself
    EnterLobby();
    UiManager::Instance->ShowPopup<MonetiLobbyPopup>({.data = session->ShopRespondData->Items[0]});
    const auto isShown = [] { return bool(Player::Find("MonetiLobbyPopup/Buy")); };
    // The picture may or may not have arrived by now, and both are fine: the connection is to
    // break at either point.
    RunUntil([&] { return isShown() || Player::Find("MonetiLobbyPopup/Loading"); });
    Sell({Offer(ShopTab::Recommended)});
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    // No expectation follows, as the wait itself is the test: the popup has to appear although its
    // record was replaced while it loaded.
    RunUntil(isShown);
}

TEST_F(ShopTest, TheLobbyTellsWhenAFreeGiftIsBack) {
    auto gift = Offer(ShopTab::Daily_Offer);
    gift.FR = true;
    gift.QT = gift.AC;
    // A day less five seconds have passed since the gift was taken, so five seconds are missing.
    gift.LB = (NetworkManager::GetServerTime() - TimeSpan::FromDays(1) + TimeSpan::FromSeconds(5)).ToString();
    Sell({gift});
    EnterLobby();
    EXPECT_FALSE(Player::Find("LobbyPanel/Shop/New"));
    // Twenty frames of half a second make ten seconds, which is past the five that were missing.
    // No new list arrives, so the lobby must notice by itself.
    RunFrames(20, 0.5f);
    EXPECT_TRUE(Player::Find("LobbyPanel/Shop/New"));
}

TEST_F(ShopTest, AsksForNewOffersWhenSomeHaveEnded) {
    auto offer = Offer(ShopTab::Seasonal_Offer);
    offer.ET = (NetworkManager::GetServerTime() + TimeSpan::FromSeconds(3)).ToString();
    Sell({offer, Offer(ShopTab::Lucky_Box)});
    EnterLobby();
    // Five seconds go by, two more than the offer had left, and all of them in the lobby. Opening
    // the shop then has to ask for a new list.
    RunFrames(10, 0.5f);
    finger.Tap("LobbyPanel/Shop");
    RunFrames(4, 0.02f);
    EXPECT_TRUE(HasAsked(NetworkKey::ShopList));
    Sell({Offer(ShopTab::Lucky_Box)});
    EXPECT_EQ(Tabs(), "Boxes ");
}

TEST_F(ShopTest, TheNextOffersComeIntoTheLobbyByThemselves) {
    auto offer = Offer(ShopTab::Recommended);
    offer.ET = (NetworkManager::GetServerTime() + TimeSpan::FromSeconds(3)).ToString();
    Sell({offer});
    host.Put("/Banner/106/icon.png", Picture{1, 1, {9, 9, 9, 255}}.ToPng());
    MonetizationManager::Instance->shownOfferIndex = 100;  // so that none pops up
    EnterLobby();
    RunUntil([] { return bool(Player::Find("LobbyPanel/Offers/First")); });
    // Ten seconds, while the offer had three left. The lobby must ask without any tap.
    RunFrames(20, 0.5f);
    EXPECT_TRUE(HasAsked(NetworkKey::ShopList));
    Sell({offer});  // the server's clock is a moment behind
    RunFrames(20, 0.5f);
    // The list just received still held the ended offer. The lobby must not settle for it, but ask
    // once more after a while.
    EXPECT_TRUE(HasAsked(NetworkKey::ShopList));
    Sell({Offer(ShopTab::Recommended), Offer(ShopTab::Recommended, 2), Offer(ShopTab::Recommended, 3)});
    // Three offers follow the single one, so a second place in the lobby fills.
    RunUntil([] { return bool(Player::Find("LobbyPanel/Offers/Second")); });
}

TEST_F(ShopTest, OffersWithoutARoomInTheLobbyHaveTheirPicturesBeforeTheirTurn) {
    RemoteConfigManager::Config->NPFL = {9};
    std::vector<OfferRecord> offers;
    for (const int kind : {106, 107, 109, 113, 120, 93, 111}) {
        offers.push_back(Offer(ShopTab::Recommended, kind));
        // Each offer gets a number of its own, hence a picture of its own that must be fetched
        // separately.
        offers.back().SID = kind;
        host.Put(Format("/Banner/{0}/icon.png", kind), Picture{1, 1, {9, 9, 9, 255}}.ToPng());
    }
    Sell(offers);
    MonetizationManager::Instance->shownOfferIndex = 100;  // so that none pops up
    EnterLobby();
    const auto& all = MonetizationManager::OffersOf(ShopTab::Recommended);
    const auto hasPicture = [&](int place) { return bool(all[place]->iconBackground); };
    // Waits for the pictures of all offers recommended to him, including those that have no place
    // in the lobby yet.
    RunUntil([&] {  // while no time goes by
        return std::ranges::all_of(MonetizationManager::RecommendedFor(*player), hasPicture) &&
               Player::Find("LobbyPanel/Offers/First");
    });
    // A hundred frames of 0.2 seconds are twenty seconds, during which the offers change places.
    // The check runs in each frame, so even a short gap would be found.
    for (int i = 0; i < 100; ++i) {
        RunFrames(1, 0.2f);
        ASSERT_TRUE(Player::Find("LobbyPanel/Offers/First")) << "the next ones take their turn at once";
    }
}

TEST_F(ShopTest, CardsSayWhatOneGets) {
    // The value is the worth in percent, where 0 means that the card boasts of nothing.
    const auto pack = [](ShopTab tab, int units, int value, int bought) {
        auto offer = Offer(tab);
        offer.UN = units;
        offer.DI = value > 0;
        offer.RP = value;
        offer.QT = bought;
        return offer;
    };
    RemoteConfigManager::Config->EFGT = true;
    const std::string gold = R"(<sprite="sprite_assets" name="gold">)",
                      gem = R"(<sprite="sprite_assets" name="gem">)";
    // At 120 percent, 1200 units are split into 1200 / 1.2 = 1000 and 200 on top. Without a value
    // the plain 1,200 is shown. Gems that were never bought are doubled instead, so 1,200 is
    // followed by +1,200; after the first purchase they are split like gold.
    const struct {
        OfferRecord offer;
        std::string name;
    } cases[] = {{pack(ShopTab::Gold_Pack, 1200, 120, 0), gold + "1,000<color=#BFF8B0> +200</color>"},
                 {pack(ShopTab::Gold_Pack, 1200, 0, 0), gold + "1,200"},
                 {pack(ShopTab::Gem_Top_Up, 1200, 120, 1), gem + "1,000<color=#BFF8B0> +200</color>"},
                 {pack(ShopTab::Gem_Top_Up, 1200, 120, 0), gem + "1,200<color=#BFF8B0> +1,200</color>"}};
    Sell({Offer(ShopTab::Lucky_Box)});
    Open();
    for (const auto& [offer, name] : cases) {
        Sell({offer});
        // The panel was opened with another offer. It is told that it is seen again and that
        // something was bought, so that its card is written anew for each case.
        UiManager::Instance->GetPopup<ShopPanel>()->OnRevealed(nullptr);
        GameEventHub::Trigger(GameEvent::Buy_ShopItem_Banner_Done);
        EXPECT_EQ(TextOf("ShopPanel/Offers/Name"), name);
    }
}

TEST_F(ShopTest, TellsWhatTheClassCannotUseBeforeItIsBought) {
    auto rifle = Offer(ShopTab::Starter_Pack);
    rifle.IT = static_cast<std::uint8_t>(MainItemType::Weapons);
    rifle.IST = 2;
    for (const auto hero : {ClassType::Guardian, ClassType::Assassin}) {
        player->CID = static_cast<int>(hero);
        Sell({rifle});
        session->ShopRespondData->Items[0]->Information->IsGetSecondaryInformation = true;  // nobody to ask
        Open();
        finger.Tap("ShopPanel/Offers/Buy");
        RunFrames(20, 0.02f);
        const auto warning = LocalizeSystem::GetTextByName("Error_Code_24");
        // The warning has to be the last thing in the description, and coloured, hence the closing
        // tag.
        const bool isWarned = TextOf("ConfirmBuyItemPopup/Description/Text").ends_with(warning + "</color>");
        EXPECT_EQ(isWarned, hero == ClassType::Guardian);
        // Both are closed, the dialog first, so that the next class starts from the lobby again.
        UiManager::Instance->GetPopup<ConfirmBuyItemPopup>()->Hide(nullptr);
        UiManager::Instance->GetPopup<ShopPanel>()->Hide(nullptr);
    }
}

TEST_F(ShopTest, GemsAreDoubledOnceWhicheverCardThePlayerTaps) {
    RemoteConfigManager::Config->EFGT = true;
    auto pack = Offer(ShopTab::Gem_Top_Up);
    pack.IT = static_cast<std::uint8_t>(MainItemType::Currency);
    pack.UN = 20;
    pack.DI = true;
    pack.RP = 100;
    Sell({pack});
    session->ShopRespondData->Items[0]->Information->IsGetSecondaryInformation = true;  // nobody to ask
    player->G = 1000;
    Open();
    // The mark has to be there before the purchase, or its absence afterwards would prove nothing.
    EXPECT_TRUE(Player::Find("ShopPanel/Offers/Double"));
    MonetizationPopup::Open(ShopTab::Gem_Top_Up);  // since he lacks gems for something else here
    RunFrames(20, 0.02f);
    EXPECT_TRUE(Player::Find("MonetizationPopup/Gems/Line/First"));
    finger.Tap("MonetizationPopup/Gems/Buy");
    RunFrames(20, 0.02f);
    finger.Tap("ConfirmBuyItemPopup/Buy");
    // The first purchase doubles the pack: 20 * 2 = 40. His gold falls from 1000 to 900.
    Receive(NetworkKey::Purchase, R"({"EC":0,"G":900,"D":40})");
    RunFrames(4);
    UiManager::Instance->GetPopup<ReceiveGiftPanel>()->Hide(nullptr);
    // The purchase was made on the other page, yet the card in the shop must drop the doubling as
    // well and show the plain 20.
    EXPECT_EQ(TextOf("ShopPanel/Offers/Name"), std::string(PriceText::gem) + "20");
    EXPECT_FALSE(Player::Find("ShopPanel/Offers/Double"));
    MonetizationPopup::Open(ShopTab::Gem_Top_Up);
    RunFrames(4);
    // The page is there again, so the missing line below it really means that nothing is doubled
    // any more.
    EXPECT_TRUE(Player::Find("MonetizationPopup/Gems"));
    EXPECT_FALSE(Player::Find("MonetizationPopup/Gems/Line/First"));
}

TEST_F(ShopTest, AnOfferRunsOutWhileItIsLookedAt) {
    auto offer = Offer(ShopTab::Lucky_Box);
    offer.ET = (NetworkManager::GetServerTime() + TimeSpan::FromSeconds(3)).ToString();
    Sell({offer});
    Open();
    EXPECT_TRUE(Player::Find("ShopPanel/Offers/Time"));
    // No list and no event arrive in these frames, so the card has to follow the clock by itself.
    RunFrames(30);
    EXPECT_FALSE(Player::Find("ShopPanel/Offers/Time"));
    EXPECT_EQ(TextOf("ShopPanel/Offers/Buy/Label"), LocalizeSystem::GetText(StringKey::Sold_out));
    finger.Tap("ShopPanel/Offers/Buy");
    // The button can still be tapped, but answers with a toast instead of the dialog.
    EXPECT_EQ(TextOf("Toast/Message"), LocalizeSystem::GetText(StringKey::Toast_item_sold_out));
}

TEST_F(ShopTest, ASubscriptionTellsHowLongItRuns) {
    auto card = Offer(ShopTab::Seasonal_Offer);
    card.DT = static_cast<int>(ShopItemLayout::Subscription);
    card.UN = 30 * 86400;
    card.QT = card.AC = 1;
    card.LB = (NetworkManager::GetServerTime() - TimeSpan::FromDays(10)).ToString();
    Sell({card});
    Open();
    // Thirty days less the ten that have passed would be 20. As it ends at midnight and not at the
    // hour of purchase, a part of the last day is missing, which leaves 19 days and some hours.
    EXPECT_NE(TextOf("ShopPanel/Offers/Buy/Label").find("19d"), std::string::npos)
        << TextOf("ShopPanel/Offers/Buy/Label") << ": it ends at midnight";
}

TEST_F(ShopTest, AGiftThatWasTakenAlreadyIsNotOfferedAgain) {
    auto gift = Offer(ShopTab::Daily_Offer);
    gift.FR = true;
    gift.AC = 3;
    Sell({gift});
    Open();
    EXPECT_TRUE(Player::Find("ShopPanel/Tabs/Free"));
    finger.Tap("ShopPanel/Offers/Buy");
    RunFrames(4, 0.02f);
    // The server knows of a gift taken elsewhere and refuses. The card must then count down as if
    // it had been taken here, and the mark on the tab must go.
    ReceiveRefusal(NetworkKey::Purchase, R"({"EC":41})");
    RunFrames(4, 0.02f);
    // The seconds are left out of the comparison, since some time has passed since the refusal.
    EXPECT_NE(TextOf("ShopPanel/Offers/Buy/Label").find("23:59:"), std::string::npos) << "until the next";
    EXPECT_FALSE(Player::Find("ShopPanel/Tabs/Free"));
    // A whole day later the wait is over, and the card must offer the gift again without a new
    // list.
    Time::Skip(86400);
    RunFrames(4, 0.5f);
    EXPECT_EQ(TextOf("ShopPanel/Offers/Buy/Label"), LocalizeSystem::GetText(StringKey::Free));
}

TEST_F(ShopTest, APurchaseWithoutAnAnswerIsLookedUpBeforeTheNext) {
    auto gift = Offer(ShopTab::Daily_Offer);
    gift.FR = true;
    Sell({gift});
    Open();
    SceneState::CurrentSceneType = SceneType::Main_Menu;
    finger.Tap("ShopPanel/Offers/Buy");
    // Eight seconds without an answer, after which a notice takes the place of the wait.
    RunFrames(80, 0.1f);
    finger.Tap("ConfirmPopup/Confirm");
    RunFrames(3);
    EXPECT_EQ(SceneState::CurrentSceneType, SceneType::Loading) << "where the account is read anew";
    TakeLoggedErrors();  // the start misses its servers
}

TEST_F(ShopTest, AFullInventoryIsToldOnceWhateverWasBought) {
    // Reads the real item texts, which the panels of this test show.
    LocalizeSystem::ParseSheet(ReadContent("Localized/items.txt"));
    EnterLobby();
    const auto wait = [] { RunFrames(30, 0.05f); };
    for (const auto kind : {SubItemType::Region_Equipment, SubItemType::Gacha_Box}) {
        // One purchase that fits stands between two that do not, so a notice that is left over, or
        // one that comes only the first time, would be found.
        for (const bool fits : {false, true, false}) {
            const auto offer = Share(Offer(ShopTab::Supplies));
            offer->UN = 1;
            offer->Information = Share(ItemRecord(10002, 3, 3, 1, 3, 400, ""));
            offer->Information->SubItemType = kind;
            // What fits arrives as a list of received items; what does not is listed apart, and
            // that is what the notice depends on.
            Receive(NetworkKey::Purchase, fits ? R"({"EC":0,"I":[{"PIID":5,"SIID":93,"IT":3,"UT":3,"UN":2}]})"
                                               : R"({"EC":0,"L":[{"Id":93,"Quantity":2}]})");
            RevealPurchase(offer, "");
            wait();
            // The box plays its opening first, which is skipped to reach the gifts.
            if (kind == SubItemType::Gacha_Box) finger.Tap("GachaBoxPanel/Skip");
            wait();
            // The gifts may need more than one tap to close. Three at most are tried, so a panel
            // that stays open fails below instead of holding the loop.
            for (int taps = 0; taps < 3 && Player::Find("ReceiveGiftPanel"); ++taps, wait())
                finger.Tap("ReceiveGiftPanel");
            EXPECT_EQ(TextOf("ConfirmPopup/Message") == LocalizeSystem::GetText(StringKey::Inventory_full),
                      !fits);
            if (!fits) finger.Tap("ConfirmPopup/Confirm");
            wait();
            // The lobby being on top again shows that the notice came once and that nothing else
            // is waiting beneath.
            EXPECT_EQ(GamePopup::GetTop(), UiManager::Instance->GetPopup<LobbyPanel>());
        }
    }
}

TEST_F(ShopTest, ABannerWithoutItsPictureIsStillAnOffer) {
    auto banner = Offer(ShopTab::Lucky_Box);
    banner.DT = 1;
    banner.LI = "Banner";
    Sell({banner});
    // The file is found but holds no picture, so it arrives and still cannot be shown.
    host.Put("/Banner/106/shop.png", "no picture");
    Open();
    EXPECT_FALSE(Player::Find("ShopPanel/Offers/Buy")) << "it waits for the picture";
    RunUntil([this] { return HasAsked(NetworkKey::BoxContents); });
    // 120 frames of 0.05 seconds are six seconds, long enough for the unanswered question to be
    // put again.
    RunFrames(120, 0.05f);  // no answer comes in time
    EXPECT_TRUE(HasAsked(NetworkKey::BoxContents)) << "again";
    Receive(NetworkKey::BoxContents, R"({"EC":0,"Id":1,"I":[{"SID":106,"R":1,"UN":5,"G":2,"IT":3}]})");
    EXPECT_TRUE(Player::Find("ShopPanel/Offers/Buy"));
    const auto card = Player::Find("ShopPanel/Offers")->GetBelow<ShopItem>()->object;
    // The card goes on without its picture and hides the empty place.
    EXPECT_FALSE(card->Find("Picture")->IsActive());
    TakeLoggedErrors();
}

TEST_F(ShopTest, OpensABannerAlsoByItsTitleAndWhatItHolds) {
    auto banner = Offer(ShopTab::Lucky_Box);
    banner.DT = 1;
    banner.LI = "Banner";
    Sell({banner});
    host.Put("/Banner/106/shop.png", Picture{1, 1, {9, 9, 9, 255}}.ToPng());
    Open();
    RunUntil([this] { return HasAsked(NetworkKey::BoxContents); });
    Receive(NetworkKey::BoxContents, R"({"EC":0,"Id":1,"I":[{"SID":106,"R":1,"UN":5,"G":2,"IT":3}]})");
    RunFrames(20, 0.05f);
    for (const auto* part : {"ShopPanel/Offers/Title", "ShopPanel/Offers/Items/Item"}) {
        // The tap goes to a position and not to a named button, so it lands on whatever lies on
        // top of the title or the item.
        const auto place = Player::Find(part)->Get<RectTransform>()->ScreenRect().Center();
        // Finger down and finger up come in separate frames, as in a real tap.
        for (const auto kind : {RawEvent::Kind::FingerDown, RawEvent::Kind::FingerUp}) {
            rawEvents.push_back({.kind = kind, .position = place});
            RunFrames(1);
        }
        RunFrames(20, 0.05f);
        const auto dialog = UiManager::Instance->GetPopup<ConfirmBuyItemPopup>();
        ASSERT_TRUE(dialog && dialog->IsOpen()) << part;
        // Closes without waiting, so that the second part is tapped in the bare shop.
        dialog->CloseImmediately();
        RunFrames(20, 0.05f);
    }
    TakeLoggedErrors();
}

TEST_F(ShopTest, AnOfferOfTheLobbyTellsMoreByATapOnItsPicture) {
    Sell({Offer(ShopTab::Recommended)});
    // The icon belongs to the place in the lobby and the other picture to the popup. Unlike in
    // other tests the popup is not held back here, so it comes by itself.
    for (const auto* picture : {"/Banner/106/icon.png", "/Banner/106/lobby.png"})
        host.Put(picture, Picture{1, 1, {9, 9, 9, 255}}.ToPng());
    EnterLobby();
    RunUntil([] { return bool(Player::Find("MonetiLobbyPopup/Buy")); });
    RunFrames(20, 0.05f);
    // The tap hits the popup itself and not its Buy button, and it must open the dialog with the
    // details.
    finger.Tap("MonetiLobbyPopup");
    RunFrames(20, 0.05f);
    const auto dialog = UiManager::Instance->GetPopup<ConfirmBuyItemPopup>();
    EXPECT_TRUE(dialog && dialog->IsOpen());
    TakeLoggedErrors();
}

TEST_F(ShopTest, OffersOfTheLobbyEndWithTheDay) {
    auto offer = Offer(ShopTab::Recommended);
    offer.ET = Days(-5);
    Sell({offer});
    host.Put("/Banner/106/icon.png", Picture{1, 1, {9, 9, 9, 255}}.ToPng());
    host.Put("/Banner/106/lobby.png", Picture{1, 1, {9, 9, 9, 255}}.ToPng());
    EnterLobby();
    RunUntil([] { return bool(Player::Find("MonetiLobbyPopup/Buy")); });
    EXPECT_TRUE(Player::Find("MonetiLobbyPopup/Time"));
    // Jumps exactly to the next midnight: a day less the time of day. At 18:00 that would be six
    // hours, or 21600 seconds.
    Time::Skip((TimeSpan::FromDays(1) - NetworkManager::GetServerTime().TimeOfDay()).TotalSeconds());
    RunFrames(2);
    EXPECT_EQ(TextOf("MonetiLobbyPopup/Buy/Label"), LocalizeSystem::GetText(StringKey::Sold_out));
    finger.Tap("MonetiLobbyPopup/Close");
    RunFrames(4);
    finger.Tap("LobbyPanel/Offers/First");
    RunFrames(4);
    EXPECT_FALSE(Player::Find("MonetiLobbyPopup")) << "what is sold out closes at once";
}

TEST_F(ShopTest, OffersOfTheLobbyAppearTogether) {
    player->CurrentCharacterLevel = 7;  // three are for him
    std::vector<OfferRecord> offers(9, Offer(ShopTab::Recommended));
    for (std::size_t i = 0; i < offers.size(); ++i) {
        offers[i].SID = static_cast<int>(i);
        // A separate picture for each offer, so that they could arrive one after the other.
        host.Put(Join("/Banner/", std::to_string(i), "/icon.png"), Picture{1, 1, {9, 9, 9, 255}}.ToPng());
    }
    Sell(offers);
    MonetizationManager::Instance->shownOfferIndex = 100;  // so that none comes by itself
    EnterLobby();
    // Keeps every number of visible icons that was seen, noted only when it changes. It starts
    // with 0, so the last entry can be read from the beginning.
    std::vector<std::ptrdiff_t> counts{0};
    const auto areAllThere = [&] {
        const auto icons = UiManager::Instance->object->GetAllBelow<MonetiIconLobby>();
        const auto count =
            std::ranges::count_if(icons, [](const auto& icon) { return icon->object->IsActive(); });
        if (count != counts.back()) counts.push_back(count);
        return count == 3;
    };
    RunUntil(areAllThere);
    // A 1 or 2 between these would mean that the icons had come one by one.
    EXPECT_EQ(counts, (std::vector<std::ptrdiff_t>{0, 3}));
    Sell(offers);
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    // Asked once and without waiting, because a new list must not make the icons vanish and load
    // again.
    EXPECT_TRUE(areAllThere()) << "their pictures are at hand";
}

TEST_F(ShopTest, WhatWasBoughtIsNotOfferedInTheLobbyAnyMore) {
    auto gift = Offer(ShopTab::Recommended);
    gift.FR = true;
    for (const auto* picture : {"/Banner/106/icon.png", "/Banner/106/lobby.png"})
        host.Put(picture, Picture{1, 1, {9, 9, 9, 255}}.ToPng());
    Sell({gift});
    MonetizationManager::Instance->shownOfferIndex = 100;  // so that none comes by itself
    EnterLobby();
    const auto isOffered = [] { return bool(Player::Find("LobbyPanel/Offers/First")); };
    RunUntil(isOffered);
    gift.QT = gift.AC;
    Sell({gift});  // as the connection broke
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    // There is no frame in between: the event itself must take the offer away.
    EXPECT_FALSE(isOffered());

    // The same offer as unbought again, so that the second way of losing it can be tried.
    gift.QT = 0;
    Sell({gift});
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    RunUntil(isOffered);
    finger.Tap("LobbyPanel/Offers/First");
    RunUntil([] { return bool(Player::Find("MonetiLobbyPopup/Buy")); });
    finger.Tap("MonetiLobbyPopup/Buy");
    ReceiveRefusal(NetworkKey::Purchase, R"({"EC":31})");  // the bag is full: it comes by mail
    RunFrames(4);
    // This refusal counts as a purchase, so the offer must leave although the reply was an error.
    EXPECT_FALSE(isOffered());
}

TEST_F(ShopTest, AnOfferWithoutItsPictureLeavesTheLobbyAlone) {
    Sell({Offer(ShopTab::Recommended)});
    MonetizationManager::Instance->shownOfferIndex = 100;  // so that none comes by itself
    EnterLobby();
    // The request proves that the lobby did try to fetch the icon. Without it the missing offer
    // below could simply mean that it was too early.
    RunUntil([this] { return host.TakeRequests().find("icon.png") != std::string::npos; });
    RunFrames(20);
    EXPECT_FALSE(Player::Find("LobbyPanel/Offers/First"));
    bool hasClosed = false;
    UiManager::Instance->ShowPopup<MonetiLobbyPopup>(
        {.data = session->ShopRespondData->Items[0],
         .closeCallback = {UiManager::Instance, [&] { hasClosed = true; }}});
    // Nobody taps here: the popup finds no picture, closes by itself and must still call back, or
    // whatever waits for it in the lobby would never go on.
    RunUntil([&] { return hasClosed; });
    EXPECT_EQ(GamePopup::GetTop(), UiManager::Instance->GetPopup<LobbyPanel>());
}

TEST_F(ShopTest, TheNextNoticeOfTheLobbyWaitsUntilAPurchaseWasSeen) {
    auto gift = Offer(ShopTab::Recommended);
    gift.FR = true;
    Sell({gift});
    host.Put("/Banner/106/lobby.png", Picture{1, 1, {9, 9, 9, 255}}.ToPng());
    MonetizationManager::Instance->shownOfferIndex = 100;  // so that none comes by itself
    EnterLobby();
    bool goesOn = false;
    UiManager::Instance->ShowPopup<MonetiLobbyPopup>(
        {.data = session->ShopRespondData->Items[0],
         .closeCallback = {UiManager::Instance, [&] { goesOn = true; }}});
    RunUntil([] { return bool(Player::Find("MonetiLobbyPopup/Buy")); });
    finger.Tap("MonetiLobbyPopup/Buy");
    Receive(NetworkKey::Purchase, R"({"EC":0,"I":[{"PIID":5,"SIID":93,"IT":3,"UT":3,"UN":2}]})");
    RunFrames(30, 0.05f);
    EXPECT_TRUE(Player::Find("ReceiveGiftPanel"));
    // The popup has led to the gifts, and these are still being looked at, so its callback has to
    // wait until they are closed.
    EXPECT_FALSE(goesOn);
    UiManager::Instance->GetPopup<ReceiveGiftPanel>()->Hide(nullptr);
    EXPECT_TRUE(goesOn);
}

TEST_F(ShopTest, APurchaseLeadsBackToWhatMoneyWasWantedFor) {
    Sell({Offer(ShopTab::Supplies), Offer(ShopTab::Gold_Pack)});
    EnterLobby();
    const auto manager = MonetizationManager::Instance;
    const struct {
        std::vector<ShopTab> queue;
        const char* page;
        // The first entry is what was just bought, the next is what the money was for. If that is
        // not sold, as with the gems in the second case, nothing opens and the rest is dropped
        // instead of skipping ahead to the supplies.
        std::size_t left;  // with the page that has opened
    } cases[] = {{{ShopTab::Gold_Pack, ShopTab::Supplies}, "MonetizationPopup/Supplies", 1},
                 {{ShopTab::Gold_Pack, ShopTab::Gem_Top_Up, ShopTab::Supplies}, nullptr, 0},
                 {{ShopTab::Gold_Pack}, nullptr, 0},
                 {{}, nullptr, 0}};
    for (const auto& [queue, page, left] : cases) {
        manager->offerQueue = queue;
        MonetizationPopup::ReturnAfterPurchase();
        RunFrames(4);
        EXPECT_EQ(bool(Player::Find(page ? page : "MonetizationPopup")), page != nullptr);
        EXPECT_EQ(manager->offerQueue.size(), left);
        // Closing the page gives up the wish behind it, so the queue is empty afterwards in every
        // case.
        if (page) finger.Tap("MonetizationPopup/Close");
        RunFrames(4);
        EXPECT_TRUE(manager->offerQueue.empty());
    }
    MonetizationPopup::Open(ShopTab::Supplies);
    RunFrames(4);
    EXPECT_EQ(manager->offerQueue.size(), 1);
    GameEventHub::Trigger(GameEvent::Start_Change_Scene);  // a match begins
    EXPECT_TRUE(manager->offerQueue.empty());

    // The second item is the gold pack, the one bought below.
    session->ShopRespondData->Items[1]->Information->IsGetSecondaryInformation = true;  // nobody to ask
    MonetizationPopup::Open(ShopTab::Gold_Pack);
    RunFrames(20, 0.02f);
    finger.Tap("MonetizationPopup/Gold/Buy");
    RunFrames(20, 0.02f);
    player->G = 100;
    finger.Tap("ConfirmBuyItemPopup/Buy");
    // The purchase has no answer yet. The dialog has to close, and the wish has to be forgotten
    // with it.
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    EXPECT_FALSE(Player::Find("ConfirmBuyItemPopup"));
    EXPECT_TRUE(manager->offerQueue.empty()) << "the next purchase would open the page again";
}
