/*
 * Drives the ranking popup from the lobby with made-up server replies and reads back what it
 * shows. Open brings the popup up, Tell feeds it a list, and Refresh asks through the popup before
 * it answers, so the request comes before its reply. Scroll position, chosen period and pending
 * request carry over from one step to the next, which makes the order of steps part of what is
 * checked. Places and Own turn the visible rows into short strings that can be compared at a
 * glance.
 */
#include "game/data/ranking_records.h"
#include "game/events/ranking_popup.h"
#include "tests/game/events/event_test.h"

class RankingTest : public EventTest {
protected:
    RankingTest() {
        KnowRankings(20);
        EnterLobby();
    }

    void Open() {
        finger.Tap("LobbyPanel/Ranking");
        Wait();
    }
    // The reply says which period it is for. This defaults to daily, so a test that has turned to
    // another period must name it here to have its list shown.
    void Tell(std::vector<Shared<RankingPlaceRecord>> places, RankingPeriod period = RankingPeriod::DAILY) {
        RankingListReply reply;
        reply.lstData = std::move(places);
        reply.rankType = period;
        Receive(NetworkKey::RankingList, ToJson(reply));
        Wait();
    }
    void Refresh(std::vector<Shared<RankingPlaceRecord>> places) {
        UiManager::Instance->GetPopup<RankingPopup>()->Click_Refresh();
        Tell(std::move(places));
    }
    // The player's own record comes first and has no place set; count ranked strangers follow, so
    // the list holds count + 1 records.
    static std::vector<Shared<RankingPlaceRecord>> Unranked(int count, int score) {
        auto places = Ranked(count, "", 0);
        places.insert(places.begin(),
                      Share(RankingPlaceRecord{.characterID = 2, .characterName = "Lan", .score = score}));
        return places;
    }
    // A later request overwrites an earlier one, so the newest wins; without a request the result
    // is empty.
    std::string LastAsked() {
        std::string request;
        for (const auto& message : Asked()) {
            if (message.key == NetworkKey::RankingList) request = message.text;
        }
        return request;
    }
    static std::string Places() { return Column("RankingPopup/Rows", "Data/Place"); }
    static void Scroll(float way) {
        Player::Find("RankingPopup/Rows")->Get<RectTransform>()->anchoredPosition.y = way;
        Wait(0.1f);
    }
    // An empty string stands for a hidden row, so one comparison covers both visibility and text.
    static std::string Own() { return IsShown("RankingPopup/Own/Row") ? TextOf("Own/Row/Place") : ""; }
};

TEST_F(RankingTest, ThePlayersOwnRowStaysInSight) {
    Open();
    Tell(Ranked(20, "Lan", 4));
    EXPECT_EQ(Own(), "");
    EXPECT_TRUE(Player::Find("RankingPopup/Rows")->Child(3)->Find("Data/Own")->IsActive());
    EXPECT_EQ(TextOf("RankingPopup/First/Name"), "P1");

    Refresh(Ranked(20, "Lan", 12));
    EXPECT_EQ(Own(), "12");
    // Scrolled to 482 and then to 488: between the two the twelfth row itself comes into sight,
    // and the separate copy of it goes.
    Scroll(97 * 5 - 3);
    EXPECT_EQ(Own(), "12");
    Scroll(97 * 5 + 3);
    EXPECT_EQ(Own(), "");
    EXPECT_TRUE(Player::Find("RankingPopup/Rows")->Child(11)->Find("Data/Own")->IsActive());
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    Tell(Ranked(20, "Lan", 12));
    EXPECT_EQ(Own(), "") << "he reads on where he was";

    // Twenty others hold places and he holds none, so his place reads "20+" and no reward stands
    // beside it.
    Refresh(Unranked(20, 3));
    EXPECT_EQ(Own(), "20+");
    EXPECT_FALSE(IsShown("RankingPopup/Own/Row/Reward"));

    Refresh(Unranked(8, 0));  // there is room for him
    EXPECT_EQ(Places(), "4 5 6 7 8 9 ");
    EXPECT_FALSE(Player::Find("RankingPopup/Rows")->Child(8)->Find("Data/Reward")->IsActive());
}

TEST_F(RankingTest, FewOrNobodyLeaveEmptyPlaces) {
    Open();
    Tell(Ranked(3, "", 0));
    const auto rows = Player::Find("RankingPopup/Rows");
    const auto empty = [&] {
        int count = 0;
        rows->ForEachChild([&](Object& row) { count += row.IsActive() && row.Find("Nobody")->IsActive(); });
        return count;
    };
    // Seven places are shown at least: 3 taken leave 4 empty, and none taken leave 7.
    EXPECT_EQ(empty(), 4);
    Refresh({});
    EXPECT_EQ(empty(), 7);
    EXPECT_FALSE(IsShown("RankingPopup/First/Name"));
    EXPECT_EQ(Own(), "");
    Refresh(Unranked(0, 0));
    EXPECT_EQ(Places(), "1 ") << "but no medal";
    EXPECT_FALSE(IsShown("RankingPopup/First/Name")) << "nobody has won anything yet";
}

TEST_F(RankingTest, ALateListIsNotShownUnderAnotherTitle) {
    Open();
    EXPECT_EQ(LastAsked(), R"({"rankTop":0,"rankType":0})");
    Tell({});
    GameEventHub::Trigger(GameEvent::Reconnect_Done);  // a list may have been lost with the connection
    EXPECT_EQ(LastAsked(), R"({"rankTop":0,"rankType":0})");
    Tell(Ranked(20, "", 0));
    const auto popup = UiManager::Instance->GetPopup<RankingPopup>();
    // Going back wraps round from day to month and then to week. The month's list arrives late and
    // must not replace the rows, which still end with 20 from the day's list.
    popup->Click_PrevRankType();
    popup->Click_PrevRankType();
    EXPECT_EQ(LastAsked(), R"({"rankTop":0,"rankType":1})");
    EXPECT_EQ(TextOf("RankingPopup/Period/Name"), "Week");
    Tell(Ranked(15, "", 0), RankingPeriod::MONTHLY);
    EXPECT_TRUE(Places().ends_with(" 20 ")) << "that was for the month";
    Tell(Ranked(8, "", 0), RankingPeriod::WEEKLY);
    EXPECT_EQ(Places(), "4 5 6 7 8 ");

    finger.Tap("Wheel/Score");
    Wait(2);
    EXPECT_EQ(LastAsked(), R"({"rankTop":1,"rankType":1})");
    // A refusal leaves the old rows in place. Its message has to be confirmed before the popup
    // beneath can be tapped.
    ReceiveRefusal(NetworkKey::RankingList, R"({"EC":33})");
    Wait();
    EXPECT_EQ(Places(), "4 5 6 7 8 ");
    finger.Tap("ConfirmPopup/Confirm");
    Wait();
    finger.Tap("RankingPopup/Refresh");
    EXPECT_FALSE(IsShown("RankingPopup/Refresh"));
    Tell({});
    finger.Tap("RankingPopup/Back");
    Wait(6);
    Open();
    EXPECT_TRUE(IsShown("RankingPopup/Refresh"));
    EXPECT_EQ(TextOf("RankingPopup/Period/Name"), "Day");
}

TEST_F(RankingTest, PeriodsEndAtMidnight) {
    struct Case {
        DateTime now;
        const char *day, *week, *month;
    };
    // A period ends at midnight, the week's on Sunday. From Wednesday, 8 May at noon that is 12
    // hours, 4 days 12 hours and 23 days 12 hours; a moment passes before the text is read, so it
    // has already dropped to 11h 59m, 4d 11h and 23d 11h.
    for (const auto& [now, day, week, month] :
         {Case{DateTime(2030, 5, 8, 12), " 11h 59m", "4d 11h", "23d 11h"},      // a Wednesday
          Case{DateTime(2030, 5, 12, 22, 30), " 1h 29m", " 1h 29m", "19d 1h"},  // a Sunday
          Case{DateTime(2030, 12, 31, 23), " 59m 5", "5d", " 59m 5"}}) {
        Time::SetServerNow((now - NetworkManager::unixEpoch).TotalSeconds());
        SaveLoadData::Data.lastDateCheckRankingLobby = Days(0);
        session->RaceConfigRespondData->dateEndRace = After(1e7);
        Open();
        for (const auto* left : {day, week, month}) {
            Tell({});
            // Compares the beginning alone, since the seconds run on.
            EXPECT_EQ(TextOf("RankingPopup/Period/Left").substr(0, std::string(left).size()), left)
                << now.ToString();
            finger.Tap("RankingPopup/Period/Next");
        }
        Tell({});
        finger.Tap("RankingPopup/Back");
        Wait();
    }
    // Four seconds before midnight the popup shows that it waits. Once the day has changed it asks
    // again by itself and counts down from nearly 24 hours.
    Time::SetServerNow((DateTime(2030, 5, 8, 23, 59, 56) - NetworkManager::unixEpoch).TotalSeconds());
    Open();
    Wait(3);
    EXPECT_TRUE(IsShown("RankingPopup/Wait"));
    Asked();
    Wait(4);
    EXPECT_FALSE(IsShown("RankingPopup/Wait"));
    EXPECT_TRUE(HasAsked(NetworkKey::RankingList));
    EXPECT_EQ(TextOf("RankingPopup/Period/Left").substr(0, 4), " 23h");
}
