/*
 * Opens ReceiveGiftPanel with made-up rewards, taps through it in simulated time and compares the
 * texts, tiles and background it shows. Open puts the panel up with a callback that counts
 * closings in closed, and GoOn taps and then waits, because a tap that comes too early is ignored.
 * A test thus walks from one revealed thing to the next, on to the summary and then out of the
 * panel. The last tests feed it unknown ids, an empty list and differing units.
 */
#include "game/rewards/receive_gift_panel.h"

#include "tests/game/rewards/reward_test.h"

class ReceiveGiftPanelTest : public RewardTest {
protected:
    // Leaves the panel only 3 * 0.05 = 0.15 seconds old, which is too young to accept a tap. Tests
    // must Wait() before the first GoOn().
    void Open(ReceiveGiftData gifts) {
        const auto count = [this] { ++closed; };
        UiManager::Instance->ShowPopup<ReceiveGiftPanel>(
            {.data = std::move(gifts), .closeCallback = {UiManager::Instance, count}});
        RunFrames(3, 0.05f);
    }
    void GoOn() {
        finger.Tap("ReceiveGiftPanel");
        Wait();
    }
    // Names the background by loading each candidate and comparing it with the texture on screen.
    // It needs an open panel, since the result of Find is used unchecked, and gives "" when no
    // candidate matches.
    static std::string Ground() {
        const auto ground = Player::Find("ReceiveGiftPanel/Ground")->Get<SpriteRenderer>()->texture;
        for (const auto* name : {"ground1", "ground2", "ground3", "ground4", "ground5", "ground_festival"}) {
            if (Texture::Load(Join("pictures/rewards/", name, ".jpg")) == ground) return name;
        }
        return "";
    }

    int closed = 0;
};

TEST_F(ReceiveGiftPanelTest, RevealsOneThingAfterTheOtherThenAll) {
    Open({.itemDatas = {Gold(1500), Medicine(4)}});
    EXPECT_EQ(TextOf("Detail/Amount"), R"(<sprite="sprite_assets" name="gold">1,500)");
    finger.Tap("ReceiveGiftPanel");  // too soon
    EXPECT_EQ(TextOf("ReceiveGiftPanel/Name"), "Gold");
    Wait();
    GoOn();
    EXPECT_EQ(TextOf("ReceiveGiftPanel/Name"), "Medicine");
    EXPECT_EQ(TextOf("Detail/Amount"), "x5");
    EXPECT_TRUE(IsShown("Grade4/Light"));
    // The first tap leaves the medicine for the summary. The second follows 0.05 seconds later,
    // and closed must still be 0 after it.
    for (int tap = 0; tap < 2; ++tap) {  // the second one does not close what it has brought
        finger.Tap("ReceiveGiftPanel");
        RunFrames(1, 0.05f);
    }
    Wait();
    EXPECT_EQ(Count("Summary/Things"), 2);
    EXPECT_EQ(Ground(), "ground4");
    EXPECT_EQ(closed, 0);
    GoOn();
    EXPECT_EQ(closed, 1);
    EXPECT_FALSE(IsShown("ReceiveGiftPanel"));
    EXPECT_TRUE(IsShown("LobbyPanel"));
}

// The grades are 3, 2, 2, 5, 2, and Skip is tapped at the second thing. The summary lists all
// five, but its background follows the best grade revealed until then, max(3, 2) = 3, and not the
// 5 that was skipped.
TEST_F(ReceiveGiftPanelTest, SkippingShowsAllAndTheBestGroundSoFar) {
    Open({.itemDatas = {Medicine(3), Medicine(2), Medicine(2), Medicine(5), Medicine(2)}});
    Wait();
    GoOn();
    finger.Tap("ReceiveGiftPanel/Skip");
    Wait(0.4f);
    EXPECT_EQ(Count("Summary/Things"), 5);
    EXPECT_EQ(Ground(), "ground3");
    GoOn();

    Open({.itemDatas = {Medicine(), Medicine()}, .showSummaryOnly = true});
    EXPECT_EQ(Count("Summary/Things"), 2) << "what was there before is gone";
    EXPECT_EQ(Ground(), "ground1");
    Wait();
    GoOn();
    // isTet outranks summaryGrade here, as grade 4 alone would suggest ground4. This third panel
    // stays open, so closed ends at 2.
    Open({.itemDatas = {Medicine()}, .showSummaryOnly = true, .summaryGrade = 4, .isTet = true});
    EXPECT_EQ(Ground(), "ground_festival");
    EXPECT_EQ(closed, 2);
}

// With the 0.15 seconds of Open, the checks fall at about 1.15, 2.05 and 3.25 seconds: first the
// model without its name, then the name, then Skip. Going on must also clear the model from the
// stage.
TEST_F(ReceiveGiftPanelTest, AModelStandsOnTheStageWhenItsNameComes) {
    Open({.itemDatas = {Thing(20, MainItemType::Weapons, 5, 1, 2), Gold(1)}});
    Wait(1);
    EXPECT_FALSE(IsShown("ReceiveGiftPanel/Name"));
    EXPECT_EQ(Count("Grade5/Place"), 1);
    Wait(0.9f);
    EXPECT_EQ(TextOf("ReceiveGiftPanel/Name"), "Lionheart");
    EXPECT_FALSE(IsShown("ReceiveGiftPanel/Skip"));
    Wait(1.2f);
    EXPECT_TRUE(IsShown("ReceiveGiftPanel/Skip"));
    GoOn();
    EXPECT_EQ(Count("Grade5/Place"), 0);
}

TEST_F(ReceiveGiftPanelTest, AnOutfitIsWorn) {
    Open({.itemDatas = {Thing(100007, MainItemType::Avatar, 4, 1, 2)}});
    Wait(2);
    EXPECT_TRUE(IsShown("Grade4/Hero"));
    GoOn();
    EXPECT_TRUE(IsShown("Things/Avatar"));
    EXPECT_FALSE(IsShown("Things/Amount"));
}

TEST_F(ReceiveGiftPanelTest, ThePlayerCanAlwaysGoOn) {
    const std::vector<Shared<ItemRecord>> oddities = {
        Thing(1000005, MainItemType::Currency, 1, 7, 3),  // a currency that nobody knows
        Thing(99999, MainItemType::Items, 2, 1, 3),       // neither picture nor name
        Thing(99999, MainItemType::Avatar, 3, 1, 2),
        Thing(99999, MainItemType::SkinTexture, 2, 1, 2),
    };
    for (const auto& item : oddities) {
        Open({.itemDatas = {item}});
        Wait();
        EXPECT_TRUE(IsShown("ReceiveGiftPanel/Continue")) << item->SIID;
        // The first call leads from the single thing to the summary, the second closes it. Four
        // oddities therefore make closed 4.
        GoOn();
        GoOn();
    }
    EXPECT_EQ(closed, 4);

    // An empty list closes the panel without a tap, which raises closed to 5 and logs an error
    // that names the source.
    Open({.sourceName = "GiftCodePopup"});
    Wait();
    EXPECT_EQ(closed, 5);
    Open({.itemDatas = {Medicine(9)}, .showSummaryOnly = true});
    EXPECT_EQ(Count("Summary/Things"), 1);
    const auto errors = TakeLoggedErrors();
    EXPECT_NE(errors.find("GiftCodePopup: receiveGiftData.itemDatas.Count = 0"), std::string::npos) << errors;
    EXPECT_NE(errors.find("no entry for grade 9"), std::string::npos) << errors;
}

TEST_F(ReceiveGiftPanelTest, TilesWriteAmountsByTheirUnit) {
    struct Case {
        Shared<ItemRecord> item;
        std::string amount;
    };
    // The 0.02 days are 28.8 minutes to spare, so the frames that pass before the tile is read
    // cannot bring the rest below two days. The date in ED has to win over the 60 units.
    const auto expiring = Thing(63, MainItemType::Wings, 3, 60, 4);
    expiring->ED = (NetworkManager::GetServerTime() + TimeSpan::FromDays(2.02)).ToString();
    const std::string clock = R"(<sprite="sprite_assets" name="clock">)";
    // The fourth argument of Thing is the amount and the fifth its unit. With unit 2, five weapons
    // still read x1, and with unit 4 an amount of 3600 reads 1h.
    for (const auto& [item, amount] :
         {Case{Thing(1000001, MainItemType::Currency, 1, 250, 3, 2),
               R"(<sprite="sprite_assets" name="gem">250)"},
          Case{Gold(1500), R"(<sprite="sprite_assets" name="gold">1,500)"},
          Case{Thing(20, MainItemType::Weapons, 2, 5, 2), "x1"},
          Case{Thing(93, MainItemType::Items, 2, 12000, 3), "12,000"},
          Case{Thing(93, MainItemType::Items, 2, 5, 1), "5"},
          Case{Thing(63, MainItemType::Wings, 2, 3600, 4), clock + " 1h"}, Case{expiring, clock + "2d"}}) {
        Open({.itemDatas = {item}, .showSummaryOnly = true});
        EXPECT_EQ(TextOf("Things/Amount"), amount);
        Wait();
        GoOn();
    }
}
