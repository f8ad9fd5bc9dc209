/*
 * Plays the race, the rankings and the star road through the screens of the lobby, and reckons up
 * the gold that they pay. Fight takes the player through a whole match on screen, while a Rival
 * does the same by messages alone. Both move the server's clock instead of waiting, and do so only
 * when the step before has reached the server. A test usually prepares the account, starts the
 * game again so that it reads the change, and then compares places and gold.
 */
#include "engine/canvas/slider.h"
#include "game/data/match_result_records.h"
#include "game/data/ranking_records.h"
#include "game/data/reward_records.h"
#include "game/data/room_records.h"
#include "game/events/race_system.h"
#include "game/lobby/lobby_panel.h"
#include "game/match/gameplay_controller.h"
#include "game/rewards/mailbox_popup.h"
#include "game/texts/ranking.h"
#include "tests/client.h"
#include "tests/journeys/journey.h"

/// What players compete for. The server's clock runs ahead, so that weeks pass in seconds.
class Events : public Journey {
protected:
    Events() {
        // Set before the lobby is entered, so that the first day of the account lies in this week.
        server.SetClock(DateTime(2030, 5, 8, 12));  // a Wednesday
        EnterLobby();
    }

    /// Somebody else, who is in the race too.
    struct Rival {
        Rival(LocalServer& server, const std::string& name)
            : server(server), client(server.Address(), name), name(name) {
            client.SignIn();
            EXPECT_EQ(client.CreateCharacter(name).EC, 0);
            EXPECT_EQ(client.Ask(NetworkKey::JoinRace).EC, 0);
        }
        void Fight(int points) {
            EXPECT_EQ(client.Ask(NetworkKey::AutoMatch, AutoMatchRequest{"TEAM_DEATH"}).EC, 0);
            // The loop reads over other pushes until the search is confirmed. Only then may the
            // clock move, or the time would not count as waiting.
            MessageFrame push;
            while (push.key != NetworkKey::MatchFound) push = client.Receive();  // the search has begun
            server.Pass(TimeSpan::FromSeconds(20));                              // others could come
            while (push.key != NetworkKey::Room) push = client.Receive();
            // The match takes its time on the server's clock before its result is reported.
            server.Pass(TimeSpan::FromSeconds(100));
            // The kills are given with the first team in front, so the larger number is put on the
            // rival's side: 30|10 in team 1, otherwise 10|30.
            const bool isFirst = FromJson<RoomRecord>(push.text).P[0]->TI == 1;
            OfflineResultRequest report;
            report.resultUser->N = name;
            report.resultUser->K = 9;
            report.resultUser->MP = points;
            report.Kills = isFirst ? "30|10" : "10|30";
            EXPECT_EQ(client.Ask<OfflineResultReply>(NetworkKey::OfflineResult, report).EC, 0);
        }
        LocalServer& server;
        Client client;
        const std::string name;
    };

    void Fight(int points) {
        Tap("LobbyPanel/Battle");
        // The wish for a battle must have arrived before the clock moves on.
        ASSERT_TRUE(HearsTheServer());
        server.Pass(TimeSpan::FromSeconds(20));  // others could come
        ASSERT_TRUE(WaitUntil([] { return bool(GameplayController::Instance); }));
        ASSERT_TRUE(WaitUntil([] { return Gameplay::Current->State == GameplayState::Playing; }));
        server.Pass(TimeSpan::FromSeconds(NetworkManager::Instance->MatchDurationSeconds));
        // The values are set again at each look until the match is over, because news from the
        // server can replace them in between. With no duration left the match ends.
        ASSERT_TRUE(WaitUntil([&] {
            Gameplay::Current->Book.scores.at(NetworkManager::PlayerData->N)->MP = points;
            NetworkManager::Instance->DailyQuestRespondData = nullptr;  // their gold would be in the mailbox
            NetworkManager::Instance->MatchDurationSeconds = 0;  // known anew when the connection was lost
            return bool(Player::Find("GameplayOverPopup"));
        }));
        LeaveResult();
        WaitFor("LobbyPanel/Battle");
    }

    /// The places on the board of the race, the first one first.
    std::string Race() {
        Tap("LobbyPanel/Events/Race");
        WaitFor("RacePopup/Time/Running");
        std::string names;
        Player::Find("RacePopup/List")->ForEachChild([&](Object& lane) {
            const auto name = lane.Find("Stage/Name");
            // Empty lanes have a hidden name and are passed over. The player counts as "I", so a
            // board reads like "AdaWolf I ", with a space after each name. The popup stays open
            // until LeaveRace.
            if (name->IsActive()) names += (IsOwn(name) ? "I" : name->Get<Text>()->text) + " ";
        });
        return names;
    }
    void LeaveRace() {
        Tap("RacePopup/Back");
        WaitFor("LobbyPanel/Battle");
    }
    static bool IsOwn(const Ref<Object>& name) {
        return name && name->Get<Text>()->text == NetworkManager::PlayerData->N;
    }
    static std::int64_t Gold() { return NetworkManager::PlayerData->G; }

    /// The lobby tells of these rankings by itself, after the calendar.
    void TakeResults(const std::vector<TextKey>& titles) {
        // The calendar lies over the results and must be closed first. The titles have to come in
        // the order given.
        Tap("DailyLoginPanel/Back");
        for (const auto title : titles) {
            WaitFor("ShowResultRankPopup/Confirm");
            EXPECT_EQ(Player::Find("ShowResultRankPopup/Name/Label")->Get<Text>()->text,
                      LocalizeSystem::GetText(title));
            EXPECT_EQ(Player::Find("ShowResultRankPopup/Place")->Get<Text>()->text, "Top 1");
            Tap("ShowResultRankPopup/Confirm");
        }
    }
    /// The gold that was in it.
    std::int64_t EmptyMailbox() {
        WaitFor("LobbyPanel/Battle");
        // The letters must have arrived before the gold is counted and the box is opened.
        EXPECT_TRUE(WaitUntil([] { return MailboxPopup::UnreadMailCount > 0; }));
        const auto before = Gold();
        Tap("LobbyPanel/Mail");
        Tap("MailboxPopup/TakeAll");
        CloseReveal();
        // Shows that everything was taken, so the gold is complete when the difference is formed.
        WaitFor("MailboxPopup/DeleteAll");
        Tap("MailboxPopup/Close");
        return Gold() - before;
    }
};

TEST_F(Events, ARaceIsWonAndPaidWithTheRankingsOfItsWeek) {
    ChangeAccount([](Account& account) {
        account.Characters[0].Experience = 100'000;
        account.Characters[0].Gold = 1000;
    });
    Rival ada(server, "AdaWolf");
    ada.Fight(1000);

    Restart();  // one notice follows the other
    Tap("DailyLoginPanel/Back");
    WaitFor("MonetiLobbyPopup/Buy");
    Tap("MonetiLobbyPopup/Close");
    Tap("RaceIsCommingPopup/Join");
    WaitFor("RacePopup/Time/Running");
    // Joining the race costs 500 of the 1000.
    EXPECT_EQ(Gold(), 500);
    LeaveRace();
    // The rival has 1000 points and the player none yet.
    EXPECT_EQ(Race(), "AdaWolf I ");
    LeaveRace();

    Fight(1500);
    EXPECT_EQ(Race(), "I AdaWolf ");
    const auto boat = [] {
        return Player::Find("RacePopup/List")->Child(0)->Find("Way")->Get<Slider>()->Value();
    };
    // The boat glides to its place, 1500 / 20000 = 0.075 of the way, so it is waited for.
    EXPECT_TRUE(WaitUntil([&] { return boat() == 1500 / 20000.0f; }));
    LeaveRace();
    // Points add up: the rival now has 3000 against 1500, and the player's next match makes it
    // 4000 against 3000.
    ada.Fight(2000);
    EXPECT_EQ(Race(), "AdaWolf I ");
    LeaveRace();
    Fight(2500);
    EXPECT_EQ(Race(), "I AdaWolf ");
    LeaveRace();

    Tap("LobbyPanel/Ranking");
    Tap("Wheel/Score");
    EXPECT_TRUE(WaitUntil([] { return IsOwn(Player::Find("RankingPopup/First/Name")); }));
    WaitFor("RankingPopup/Rows");
    Tap("RankingPopup/Back");

    server.SetClock(DateTime(2030, 5, 13, 9));  // the Monday after it
    Restart();
    // Two weekly rankings and one of the two daily ones are told; the other is only paid.
    TakeResults({StringKey::Weekly_Ranking_Finish, StringKey::Weekly_Ranking_Finish,
                 StringKey::Daily_Ranking_Finish});
    WaitFor("ShowResultRacePopup/Confirm");
    EXPECT_EQ(Player::Find("ShowResultRacePopup/Place")->Get<Text>()->text, "Place 1");
    Tap("ShowResultRacePopup/Confirm");
    constexpr int welcome = 500, race = 6000, week = 1250, day = 250;
    // That is 500 + 6000 + 2500 + 500 = 9500.
    EXPECT_EQ(EmptyMailbox(), welcome + race + 2 * week + 2 * day);

    StartAgain();
    // Results that were confirmed do not come up again at the next start.
    EXPECT_FALSE(Player::Find("ShowResultRacePopup") || Player::Find("ShowResultRankPopup"));

    server.SetClock(DateTime(2030, 6, 3, 9));
    Restart();
    TakeResults({StringKey::Monthly_Ranking_Finish, StringKey::Monthly_Ranking_Finish});
    // No match was fought after the first week, so only the two rankings of the month still pay.
    EXPECT_EQ(EmptyMailbox(), 2 * 5000);
}

TEST_F(Events, DayWeekAndMonthEndTogether) {
    ChangeAccount([](Account& account) { account.Characters[0].Experience = 100'000; });
    StartAgain();
    Fight(1500);
    server.SetClock(DateTime(2030, 6, 3, 9));  // a Monday
    Restart();
    // No more than three are told; all are paid.
    TakeResults({StringKey::Monthly_Ranking_Finish, StringKey::Monthly_Ranking_Finish,
                 StringKey::Weekly_Ranking_Finish});
    constexpr int welcome = 500, day = 250, week = 1250, month = 5000;
    // Both rankings pay for each of the three spans: 500 + 2 * 6500 = 13500.
    EXPECT_EQ(EmptyMailbox(), welcome + 2 * (day + week + month));
}

TEST_F(Events, TheLobbyTellsEachThingOnce) {
    ChangeAccount([](Account& account) { account.Characters[0].Experience = 100'000; });
    server.SetClock(DateTime(2030, 5, 9, 9));
    Restart();
    Tap("DailyLoginPanel/Back");
    Tap("MonetiLobbyPopup/Close");
    Tap("RaceIsCommingPopup/Close");
    // Leaving the lobby and coming back is what could bring the notices up a second time.
    Tap("LobbyPanel/Ranking");
    Tap("RankingPopup/Back");
    EXPECT_TRUE(WaitUntil([] { return UiManager::Instance->IsShowing<LobbyPanel>(); }));
    // Leaves time for a late notice before the top popup is looked at.
    Pass(5);
    EXPECT_TRUE(GamePopup::GetTop().As<LobbyPanel>()) << GamePopup::GetTop()->object->name;
}

TEST_F(Events, ALostReplyCostsARacerNothingTwice) {
    ChangeAccount([](Account& account) { account.Characters[0].Experience = 100'000; });
    StartAgain();
    Tap("LobbyPanel/Events/Race");
    WaitFor("RaceIsCommingPopup/Join");
    const auto before = Gold();
    // The server falls silent before the tap, so the request goes out and no reply comes back.
    server.Pause(true);
    player.Tap("RaceIsCommingPopup/Join");
    ASSERT_TRUE(WaitUntil([] { return bool(Player::Find("ConfirmPopup/Confirm")); }));
    server.Pause(false);
    // Confirming sends the player on, and the price must have been taken just once.
    Tap("ConfirmPopup/Confirm");
    WaitFor("LobbyPanel/Battle");
    EXPECT_EQ(Race(), "I ") << "the server had done it";
    EXPECT_EQ(Gold(), before - 500);
}

TEST_F(Events, TheStarRoadLeadsFromRewardToReward) {
    ChangeAccount([](Account& account) { account.Characters[0].Stars = 250; });
    StartAgain();
    const auto before = Gold();
    Tap("LobbyPanel/Road");
    ASSERT_TRUE(WaitUntil([] { return bool(Player::Find("Overlay/Highlight")); }));
    player.Tap("Overlay/Highlight");
    CloseReveal();
    // The first reward was taken at the highlight, which leaves five of the six.
    for (int left = 5; left > 0; --left) {
        WaitFor("VarnokRoadPanel/Take");
        const auto place = [] {
            return Player::Find("VarnokRoadPanel/Take")->Get<RectTransform>()->ScreenRect().Center().x;
        };
        // Each look at the condition drags the road 300 to the right, until the button is no
        // longer beyond the left edge.
        ASSERT_TRUE(WaitUntil([&] {
            if (place() > 0) return true;
            player.Press("VarnokRoadPanel/Road");
            player.Move({300, 0});
            Pass(0.5f);  // or it glides on, and a tap only stops it
            player.Lift();
            return false;
        }));
        player.Tap("VarnokRoadPanel/Take");
        CloseReveal();
    }
    WaitFor("VarnokRoadPanel/Taken");
    EXPECT_FALSE(Player::Find("VarnokRoadPanel/Take"));
    // Only two of the six rewards add gold, 300 and 600.
    EXPECT_EQ(Gold(), before + 300 + 600);
    EXPECT_EQ(NetworkManager::PlayerData->VarnokStarRewardReceived.size(), 6u);
    Tap("VarnokRoadPanel/Back");
    WaitFor("LobbyPanel/Battle");
}
