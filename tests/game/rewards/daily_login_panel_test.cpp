/*
 * Drives the daily login calendar from the lobby as a player would, with the server played by
 * hand. A test first sends a calendar with Know, then Open puts the day and the taken gifts into
 * the session and taps the lobby entry, and States reads the cards back as one letter for each
 * day. Claim and CloseReveal carry a gift from its card through the reply to the end of the
 * reveal. The session is shared by the helpers, so Know has to come before Open and TellDays.
 * Tests about midnight move the server clock before they call Know.
 */
#include "game/rewards/daily_login_panel.h"

#include "engine/canvas/button.h"
#include "engine/time/time.h"
#include "game/data/reward_records.h"
#include "game/texts/daily_login.h"
#include "game/texts/varnok_road_panel.h"
#include "tests/game/rewards/reward_test.h"

class DailyLoginPanelTest : public RewardTest {
protected:
    /// From so many days ago on, for some days.
    void Know(double ago, int days, int event = 1) {
        // The first ten characters of the time are its date. The last day is counted in: 4 days
        // ago for 20 days ends at 4 - 20 + 1 = -15, fifteen days from now. A negative start lies
        // in the future, so -1 for 5 days runs from tomorrow to the fifth day from now.
        const auto date = [](double before) { return Days(before).substr(0, 10); };
        Receive(
            NetworkKey::DailyLogin,
            Join(R"({"EC":0,"Info":")", date(ago), "|", date(ago - days + 1), "|0|1|", std::to_string(event),
                 R"(","Items":["1,1000000,7,1000,3,1,2,1000000,0","2,93,3,5,1,102,2,93,0",)",
                 R"("3,10001,3,1,3,400,5,10001,1","4,100007,5,1,2,0,4,100007,0"]})"));
        // Taken from the server clock at this moment, so a clock moved afterwards leaves this
        // midnight where it was.
        session->NextDayStartTime = NetworkManager::GetServerTime().Date() + TimeSpan::FromDays(1);
    }
    void Open(int day, std::vector<int> taken) {
        // Both values are written straight into the session before the panel opens, without a
        // reply from the server. They replace what an earlier Open or claim has left there.
        session->DailyLoginDay = day;
        session->DailyLoginReceivedDays = std::move(taken);
        finger.Tap("LobbyPanel/Daily");
        Wait(0.6f);
    }
    /// As the server counts them.
    void TellDays(int day, std::vector<int> taken) {
        // Works on a copy of the calendar in the session and changes the date, the day and the
        // taken gifts, so event and gifts remain as Know sent them. NextDayStartTime is left alone
        // here, which lets a test check that the reply moves it.
        auto calendar = *session->DailyLoginRespondData;
        calendar.TD = Days(0).substr(0, 10);
        calendar.DN = day;
        calendar.DR = std::move(taken);
        Receive(NetworkKey::DailyLogin, ToJson(calendar));
    }
    static Ref<Object> Day(int number) {
        // Days count from 1, the children of the list from 0.
        return Player::Find("DailyLoginPanel/Days/List")->Child(number - 1)->Find("Card");
    }
    /// For each day: taken, to be taken now, or later.
    static std::string States() {
        std::string states;
        // With four gifts, "tnll" means that the first is taken, the second can be taken and two
        // come later. The taken mark is looked at first, and a card with neither mark counts as
        // later.
        for (int day = 1; day <= Count("DailyLoginPanel/Days/List"); ++day)
            states += Day(day)->Find("Taken")->IsActive() ? "t"
                      : Day(day)->Find("Now")->IsActive() ? "n"
                                                          : "l";
        return states;
    }
    // The card must be on offer, and the reveal is still open afterwards, so the caller has to
    // close it before the next card.
    void Claim(int day, const std::string& reply) {
        Day(day)->Find("Now")->Get<Button>()->Click();
        EXPECT_TRUE(HasAsked(NetworkKey::DailyLoginReward));
        Receive(NetworkKey::DailyLoginReward, reply);
        Wait();
    }
    void CloseReveal() {
        // One tap need not be enough to close a reveal, so it taps for as long as the panel is
        // shown.
        while (IsShown("ReceiveGiftPanel")) {
            finger.Tap("ReceiveGiftPanel");
            Wait();
        }
    }
};

// Four replies lead four ways: an item opens the gift panel, the flag F the message about a full
// inventory, a pattern a crate, and the last gift a hero.
TEST_F(DailyLoginPanelTest, EachGiftIsRevealedInItsWay) {
    Know(4, 20);
    Open(4, {});
    EXPECT_EQ(States(), "nnnn");
    EXPECT_EQ(Day(1)->Find("Gift/Amount")->Get<Text>()->text, "1,000");
    EXPECT_EQ(Day(2)->Find("Gift/Amount")->Get<Text>()->text, "x5");
    EXPECT_FALSE(Day(2)->Find("Gift/Portrait")->IsActive()) << "it would cover the gift";

    Claim(1, R"({"EC":0,"I":[{"PIID":5,"SIID":93,"IT":3,"UT":3,"UN":2}]})");
    EXPECT_TRUE(IsShown("ReceiveGiftPanel"));
    CloseReveal();
    Claim(2, R"({"EC":0,"I":[],"F":1})");
    EXPECT_EQ(TextOf("ConfirmPopup/Message"), LocalizeSystem::GetText(StringKey::Inventory_full));
    finger.Tap("ConfirmPopup/Confirm");
    Wait(0.3f);
    session->InventoryFullNotice = true;  // of an earlier purchase: the next gift fits
    Claim(3, R"({"EC":0,"I":[],"ST":[{"SSTID":200001,"QU":2,"GR":2}]})");
    EXPECT_TRUE(IsShown("GachaBoxPanel/Open"));
    EXPECT_FALSE(IsShown("GachaBoxPanel/Left"));
    finger.Tap("GachaBoxPanel/Skip");
    Wait();
    EXPECT_EQ(Count("Summary/Things"), 1) << "a pattern";
    CloseReveal();
    // The notice set above comes up once the crate's reveal is closed, and has to be confirmed
    // before the next claim.
    finger.Tap("ConfirmPopup/Confirm");
    Wait(0.3f);
    Claim(4, R"({"EC":0,"I":[]})");
    EXPECT_TRUE(IsShown("Grade4/Hero"));
    CloseReveal();
    EXPECT_EQ(States(), "tttt");
}

TEST_F(DailyLoginPanelTest, TheNextGiftIsInReachOnLaterDays) {
    Know(11, 20);
    auto& rewards = session->DailyLoginRespondData->DailyLoginReward;
    std::vector<int> taken;
    for (int day = 2; day < 12; ++day) taken.push_back(day);
    // Makes the calendar longer than the four gifts of Know. The size is read after the push, so
    // the fifth entry gets day 5 and the last one day 14.
    while (rewards.size() < 14) {
        rewards.push_back(Share(*rewards[1]));
        rewards.back()->OrderDay = static_cast<int>(rewards.size());
    }
    Open(12, taken);
    Claim(1, R"({"EC":0,"G":400})");  // that he had left out
    CloseReveal();
    // With day 1 claimed, day 12 is the one gift left on offer. It is tapped with the finger here,
    // not clicked through its Button as in Claim.
    finger.Tap("DailyLoginPanel/Now");
    EXPECT_TRUE(HasAsked(NetworkKey::DailyLoginReward));
    Receive(NetworkKey::DailyLoginReward, R"({"EC":0,"G":600})");
    Wait();
    CloseReveal();
    finger.Tap("DailyLoginPanel/Back");
    Wait(0.3f);

    taken.push_back(1);
    // The list holds days 1 to 11, so day 12 is on offer again although it was claimed above.
    Open(12, taken);
    finger.Tap("DailyLoginPanel/Now");
    EXPECT_TRUE(HasAsked(NetworkKey::DailyLoginReward));
}

// Two refusals with opposite results: after 54 the gift stays on offer, after 53 its card counts
// as taken.
TEST_F(DailyLoginPanelTest, AFailureChangesNothing) {
    Know(1, 20);
    Open(2, {1});
    Day(2)->Find("Now")->Get<Button>()->Click();
    ReceiveRefusal(NetworkKey::DailyLoginReward, R"({"EC":54})");
    Wait(0.3f);
    EXPECT_TRUE(IsShown("ConfirmPopup"));
    EXPECT_EQ(States(), "tnll");

    Day(2)->Find("Now")->Get<Button>()->Click();
    ReceiveRefusal(NetworkKey::DailyLoginReward, R"({"EC":53})");
    EXPECT_EQ(States(), "ttll") << "it was taken, and the reply lost";
}

TEST_F(DailyLoginPanelTest, AGiftThatComesLateIsRevealedWhenThePlayerTriesAgain) {
    Know(2, 20);
    Open(3, {});
    const auto comeLate = [&](int day, const std::string& reply) {
        Day(day)->Find("Now")->Get<Button>()->Click();
        // Runs frames until the message about the missing reply appears, for at most 400 * 0.05 =
        // 20 seconds.
        for (int i = 0; i < 400 && !IsShown("ConfirmPopup/Confirm"); ++i) RunFrames(1, 0.05f);
        TakeLoggedErrors();
        finger.Tap("ConfirmPopup/Confirm");
        Wait();
        // The reply arrives after the player has confirmed the message. Asked then clears the
        // requests noted so far, so that a later HasAsked sees new ones alone.
        Receive(NetworkKey::DailyLoginReward, reply);
        Asked();
    };
    comeLate(3, R"({"EC":0,"I":[{"PIID":6,"SIID":93,"IT":3,"UT":3,"UN":2}]})");
    Day(3)->Find("Now")->Get<Button>()->Click();
    EXPECT_FALSE(HasAsked(NetworkKey::DailyLoginReward)) << "he would read that he has it already";
    Wait();
    EXPECT_TRUE(IsShown("GachaBoxPanel/Open"));
    finger.Tap("GachaBoxPanel/Skip");
    Wait();
    CloseReveal();
    EXPECT_EQ(States(), "nntl");

    // The reply for day 1 comes late, but the claim of day 2 follows before day 1 is tried again.
    // A kept reply must not be revealed for another day, so day 1 has to be asked for anew.
    comeLate(1, R"({"EC":0,"G":400})");
    Claim(2, R"({"EC":0,"I":[{"PIID":5,"SIID":93,"IT":3,"UT":3,"UN":5}]})");
    CloseReveal();
    Day(1)->Find("Now")->Get<Button>()->Click();
    EXPECT_TRUE(HasAsked(NetworkKey::DailyLoginReward)) << "the last reply was that of another day";
}

TEST_F(DailyLoginPanelTest, AGiftThatCameAsTheConnectionBrokeIsNotOfferedAgain) {
    Know(1, 20);
    Open(2, {1});
    // The session changes behind the open panel, and the event is what makes it read the list
    // again.
    session->DailyLoginReceivedDays = {1, 2};
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    EXPECT_EQ(States(), "ttll");
}

TEST_F(DailyLoginPanelTest, TheNextDayComesWhileItIsOpen) {
    // Three seconds before midnight: at 100000 the day began at 86400, so the clock goes to
    // 172797. It must be set before Know, which works out the next midnight from it.
    Time::SetServerNow(std::floor(Time::ServerNow() / 86400) * 86400 + 86400 - 3);
    Know(1, 20);
    Open(1, {1});
    // A position of 0 means that the text begins so. The last digit is left open because some time
    // has passed since the clock was set.
    EXPECT_EQ(TextOf("DailyLoginPanel/Next/Label").find("Next gift in 00:00:0"), 0u);
    Asked();
    Wait(4);
    EXPECT_TRUE(HasAsked(NetworkKey::DailyLogin));
    const auto tomorrow = session->NextDayStartTime;
    TellDays(2, {1});
    EXPECT_EQ(States(), "tnll");
    EXPECT_EQ(session->NextDayStartTime, tomorrow + TimeSpan::FromDays(1));
    EXPECT_EQ(TextOf("DailyLoginPanel/Next/Label").find("Next gift in 23:59:"), 0u);
}

TEST_F(DailyLoginPanelTest, TheDayAfterTheLastGiftBringsANewCalendar) {
    Time::SetServerNow(std::floor(Time::ServerNow() / 86400) * 86400 + 86400 - 3);
    Know(3, 20);
    Open(4, {1, 2, 3, 4});
    EXPECT_EQ(TextOf("DailyLoginPanel/Next/Label").find("Next gift in 00:00:0"), 0u);
    Asked();
    Wait(4);
    EXPECT_TRUE(HasAsked(NetworkKey::DailyLogin));
    // The session still had day 4 and four taken gifts. The new event number makes the calendar
    // start over, with its first gift on offer.
    Know(0, 20, 2);
    EXPECT_EQ(States(), "nlll");
}

TEST_F(DailyLoginPanelTest, EachDayInTheLobbyCounts) {
    Know(1, 20);
    Open(1, {1});
    Asked();
    // Jumps over two midnights at once, so the server counts day 3 and two gifts are on offer
    // together.
    Time::SetServerNow(Time::ServerNow() + 2 * 86400);
    Wait(3);
    EXPECT_TRUE(HasAsked(NetworkKey::DailyLogin));
    TellDays(3, {1});
    EXPECT_EQ(States(), "tnnl");
}

TEST_F(DailyLoginPanelTest, WhoSignsInAgainInTheMorningFindsTheNextGift) {
    Know(1, 20);
    Open(1, {1});
    EXPECT_EQ(States(), "tlll");
    finger.Tap("DailyLoginPanel/Back");
    Wait(0.3f);
    Open(2, {1});
    EXPECT_EQ(States(), "tnll");
    finger.Tap("DailyLoginPanel/Back");
    Wait(0.3f);
    Know(1, 20, 2);  // the next event, whose first gift he has taken
    Open(2, {1});
    EXPECT_EQ(States(), "tnll");
}

TEST_F(DailyLoginPanelTest, AnEventBeginsEndsAndMakesRoomForTheNext) {
    Time::SetServerNow(std::floor(Time::ServerNow() / 86400) * 86400 + 86400 - 3);
    Know(-1, 5);
    Open(0, {});
    EXPECT_EQ(TextOf("DailyLoginPanel/Event/Label").find("Begins in "), 0u);
    EXPECT_EQ(States(), "llll");
    // Midnight passes and the event begins without a new calendar from the server. Its fifth day
    // is counted in, so a little less than five days remain, shown as 4d.
    Wait(4);
    EXPECT_EQ(TextOf("DailyLoginPanel/Event/Label").find("Ends in 4d"), 0u);
    EXPECT_EQ(States(), "nlll");

    Know(9, 5, 2);                                           // is over
    SaveLoadData::Data.lastDateCheckRankingLobby = Days(0);  // or the lobby asks for the new day's rankings
    Asked();
    finger.Tap("DailyLoginPanel/Back");
    Wait(0.3f);
    Open(3, {});
    EXPECT_EQ(TextOf("DailyLoginPanel/Event/Label"), LocalizeSystem::GetText(StringKey::Event_closed));
    EXPECT_EQ(States(), "llll");
    // 1441 frames of 60 seconds are one minute more than a day, so a midnight is passed in any
    // case.
    RunFrames(24 * 60 + 1, 60);
    EXPECT_TRUE(HasAsked(NetworkKey::DailyLogin));
    Know(0, 5, 3);
    EXPECT_EQ(States(), "nlll");
}
