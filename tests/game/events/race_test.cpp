/*
 * Follows a race from the server's answers to the lobby, the invitation and the board. The fixture
 * enters the lobby first, since the tests start from its Race button. A question about the race is
 * answered in a fixed order: the race itself, then the name of the player who joined and, for a
 * running race of his own, the standings. Follow gives the first two answers and TellStandings the
 * third. The tests also set fields of the shared RaceSystem to reach a state without playing up to
 * it.
 */
#include "engine/draw/screen.h"
#include "game/characters/character_level_up_panel.h"
#include "game/data/ranking_records.h"
#include "game/events/check_show_inform_lobby_manager.h"
#include "game/events/race_is_comming_popup.h"
#include "game/events/race_notice.h"
#include "game/events/race_popup.h"
#include "game/events/race_system.h"
#include "tests/game/events/event_test.h"

class RaceTest : public EventTest {
protected:
    RaceTest() { EnterLobby(); }

    RaceSystem& race = *RaceSystem::Instance;

    /// Through all that is asked about a race.
    void Follow(const std::string& racer, double start, double end) {
        // What the caller is told collects in listener->heard, where a test can see whether and
        // how often the question was answered.
        race.RequestRaceInfo(hear);
        KnowRace(start, end);
        TellRacer(racer);
    }
    /// Whoever has joined sees the race at once.
    void ExpectHisBoat() {
        // The tap asks about the race again. The name in the second answer is the player's, so the
        // standings are needed before the board can open.
        finger.Tap("LobbyPanel/Race");
        KnowRace(-10, 3600);
        TellRacer("Lan");
        TellStandings({{"Lan", 0}});
        Wait();
        EXPECT_TRUE(IsShown("RacePopup"));
    }
};

TEST_F(RaceTest, IsKnownOnceAllAnswersAreThere) {
    Follow("", -10, 3600);
    // The exchange empties the list, so that the next check sees only what came after this one.
    EXPECT_EQ(std::exchange(listener->heard, {}), Heard{"0: 0 "});
    EXPECT_EQ(race.currentPhase, RacePhase::SCORE_RUNNING);
    EXPECT_NEAR(race.timeRemaining.TotalSeconds(), 3600, 2);

    Follow("Lan", -10, 3600);
    EXPECT_TRUE(listener->heard.empty()) << "the standings are still to come";
    TellStandings({{"Ada", 1200}, {"Lan", 300}});
    EXPECT_EQ(std::exchange(listener->heard, {}), Heard{"0: 0 "});
    EXPECT_EQ(race.myRank, 2);
    // Ada was sent with 1200 points, which is cut to the target of 1000.
    EXPECT_EQ(race.standings[0]->score, 1000) << "nobody gets beyond the target";

    race.RequestRaceInfo(hear);
    // A refusal of the first answer ends the whole question at once, and the caller still hears of
    // it.
    ReceiveRefusal(NetworkKey::RaceConfig, R"({"EC":33})");
    EXPECT_EQ(std::exchange(listener->heard, {}), Heard{"79: -1 "});
    // With races turned off the caller is answered right away, without any reply from the server.
    RemoteConfigManager::Config->EFRACE = false;
    race.RequestRaceInfo(hear);
    EXPECT_EQ(listener->heard, Heard{"0: 0 "});
}

TEST_F(RaceTest, TellsWhatIsNewOnce) {
    using Scores = std::vector<int>;
    // The place he was last told, his place now, the scores from the first place down, and how the
    // notice must begin.
    struct Case {
        int shown, rank;
        Scores scores;
        std::string text;
    };
    const Scores ten = {900, 800, 700, 600, 500, 400, 300, 200, 100, 40};
    // Place 5 has 200 points and place 6 has 150, so he is 50 ahead. The parameter is the score of
    // place 4: with 300 it is 100 away and the 50 are told, with 230 the gap of 30 is smaller and
    // is told instead, and with 200 both are level and nothing is said.
    const auto many = [](int first) { return Scores{900, 800, 700, first, 200, 150, 10}; };
    // Nothing is told without an earlier place, without a lead, without anybody behind the first,
    // once the leader has reached the target, or when his place is not in the list. The number is
    // a plain difference: 500 - 420 = 80, or 100 - 40 = 60 for the last of ten.
    for (const auto& [shown, rank, scores, text] : {
             Case{0, 2, {300, 200}, ""},
             {3, 1, {300, 200}, "Your place: 3  1"},
             {1, 2, {300, 200}, "Your place: 1  2"},
             {1, 1, {500, 420}, "You lead! Points ahead: 80"},
             {1, 1, {500, 500}, ""},
             {1, 1, {1000, 420}, ""},
             {1, 1, {0, 0}, ""},
             {1, 1, {500}, ""},
             {5, 5, many(300), "Points ahead of the next one: 50"},
             {5, 5, many(230), "Points to place 4: 30"},
             {5, 5, many(200), ""},
             {10, 10, ten, "Points to place 9: 60"},
             {2, 2, {500, 0}, "Points to place 1: 500"},
             {9, 9, {500, 400}, ""},
         }) {
        auto& saved = SaveLoadData::Data;
        saved.lastRankRace = shown;
        // Forgets the distances of the case before, so that they cannot silence this one.
        saved.distanceNextPointRace = saved.distancePreviousPointRace = -1;
        race.targetPoint = session->RaceConfigRespondData->targetPoint = 1000;
        std::vector<std::pair<std::string, int>> racers;
        // Lan goes to the place given by the rank, which is the size before the insertion plus
        // one. Rank 9 among two racers leaves him out.
        for (const int score : scores)
            racers.emplace_back(std::ssize(racers) + 1 == rank ? "Lan" : "Other", score);
        race.myRank = rank;
        const auto tell = [&] {
            std::string told;
            const Ref owner(listener);
            // The callback writes to a local variable of this lambda, so it has to be unregistered
            // before the lambda returns.
            const GameEventCallback hearNotice{
                owner, [&told](const Any& notice) { told = TakeRaceNotice(*notice.As<RankChangeNotice>()); }};
            GameEventHub::Register(GameEvent::Rank_Change, hearNotice);
            race.RequestStandings({});
            TellStandings(racers);
            GameEventHub::Unregister(GameEvent::Rank_Change, hearNotice);
            // Takes out the markup between < and >, so that the plain words can be compared.
            for (auto tag = told.find('<'); tag != told.npos; tag = told.find('<'))
                told.erase(tag, told.find('>') + 1 - tag);
            return told;
        };
        UiManager::Instance->GetPopup<LobbyPanel>()->object->SetActive(false);  // it listens too
        const auto told = tell();
        EXPECT_EQ(told.substr(0, text.size()), text) << shown << " " << rank;
        // An empty text is the beginning of any notice, so the check above would pass whatever was
        // told. This one demands silence.
        EXPECT_EQ(told.empty(), text.empty()) << told;
        // After a change of place the next notice may tell a distance, so silence the second time
        // is demanded only where the place was the same.
        if (shown != rank) continue;
        EXPECT_EQ(tell(), "") << "a second time: " << text;
    }
}

TEST_F(RaceTest, IsEnteredFromTheLobby) {
    // In 3 hours, 10 minutes and 20 seconds. The 20 seconds to spare keep the display at " 3h 10m"
    // through the short waits, and the 30 seconds further down bring it to " 3h 9m".
    Follow("", 3 * 3600 + 10 * 60 + 20, 9 * 3600);
    race.isReminderOff = false;
    finger.Tap("LobbyPanel/Race");
    Wait();
    EXPECT_EQ(TextOf("RaceIsCommingPopup/Rest/Left"), " 3h 10m");
    EXPECT_FALSE(IsShown("RaceIsCommingPopup/Running"));
    finger.Tap("RaceIsCommingPopup/Info");
    Wait(0.2f);
    EXPECT_TRUE(IsShown("RaceIsCommingPopup/Help"));
    // One tap does two things here: it closes the help and also ticks the box below it.
    finger.Tap("RaceIsCommingPopup/Check");
    EXPECT_FALSE(IsShown("RaceIsCommingPopup/Help")) << "a tap elsewhere closes it";
    EXPECT_TRUE(race.isReminderOff);

    finger.Tap("RaceIsCommingPopup/Join");
    Wait();
    EXPECT_TRUE(HasAsked(NetworkKey::JoinRace));
    ReceiveRefusal(NetworkKey::JoinRace, R"({"EC":42})");
    Wait();
    // A refused request must leave him outside the race, and the invitation can be opened again.
    EXPECT_FALSE(race.isJoined);
    finger.Tap("ConfirmPopup/Confirm");
    Wait();

    finger.Tap("LobbyPanel/Race");
    Wait();
    finger.Tap("RaceIsCommingPopup/Check");
    EXPECT_FALSE(race.isReminderOff) << "it was still ticked";
    UiManager::Instance->ShowPopup<CharacterLevelUpPanel>();  // as after a match
    // The invitation stays away as long as the level panel is open, and its countdown must have
    // gone on when it returns.
    Wait(30);
    EXPECT_FALSE(IsShown("RaceIsCommingPopup"));
    finger.Tap("CharacterLevelUpPanel");
    Wait();
    EXPECT_EQ(TextOf("RaceIsCommingPopup/Rest/Left"), " 3h 9m");
    race.showIndicator = true;  // for who is invited before he has tapped there
    finger.Tap("RaceIsCommingPopup/Join");
    Receive(NetworkKey::JoinRace, R"({"EC":0,"gold":20})");
    Wait();
    EXPECT_FALSE(race.showIndicator);
    EXPECT_EQ(player->G, 20);
    EXPECT_EQ(race.joinedName, "Lan");
    // No standings have come yet, so he is the only one with a name, but the ten places and their
    // prizes are there.
    EXPECT_EQ(Column("RacePopup/List", "Stage/Name"), "Lan ");
    EXPECT_EQ(Column("RacePopup/List", "Stage/Place"), "1 2 3 4 5 6 7 8 9 10 ");
    EXPECT_EQ(Column("RacePopup/List", "Pay/Money/Amount"),
              "15,000 7,000 7,000 300 300 300 300 300 300 300 ");

    UiManager::Instance->ShowPopup<RaceIsCommingPopup>();  // it is shown to a racer, too
    EXPECT_TRUE(IsShown("RaceIsCommingPopup/Go"));
    EXPECT_FALSE(IsShown("RaceIsCommingPopup/Fee")) << "he has paid it";
}

TEST_F(RaceTest, IsNotShownAgainAfterATapOnTheseWords) {
    Follow("", -10, 3600);
    race.isReminderOff = false;
    UiManager::Instance->ShowPopup<RaceIsCommingPopup>();
    Wait();
    const auto words = Player::Find("RaceIsCommingPopup/Quiet/Label");
    // Sets the words by hand, so that they have a width and a centre to tap, whatever the language
    // gives.
    words->Get<Text>()->text = "Do not show again";
    Wait();
    const Vec2 place = words->Get<RectTransform>()->ScreenRect().Center();
    // The finger is put down and lifted at a point of the screen, with a frame for each, so what
    // lies under the words decides who gets the tap.
    for (const auto kind : {RawEvent::Kind::FingerDown, RawEvent::Kind::FingerUp}) {
        rawEvents.push_back({.kind = kind, .position = place});
        RunFrames(1);
    }
    EXPECT_TRUE(race.isReminderOff);
}

TEST_F(RaceTest, EachRaceHasItsDotUntilThePlayerHasLooked) {
    // This race ends after one second, within the wait below. The tap has taken its dot away, and
    // the following race must bring a new one.
    Follow("", -10, 1);
    EXPECT_TRUE(IsShown("Race/New"));
    finger.Tap("LobbyPanel/Race");
    Wait(2);
    EXPECT_FALSE(IsShown("Race/New"));
    Follow("", -1, 3600);
    EXPECT_TRUE(IsShown("Race/New"));
}

TEST_F(RaceTest, WhoHasJoinedBeforeTheConnectionBrokeFindsHisBoat) {
    // He is known as somebody who has not joined. With needRefresh the next tap must ask again
    // instead of inviting him on old knowledge.
    Follow("", -10, 3600);
    race.needRefresh = true;  // he has signed in anew
    ExpectHisBoat();
}

TEST_F(RaceTest, WhoHasJoinedIsNotInvitedAgainThoughAReplyWasLost) {
    race.RequestRaceInfo({});
    KnowRace(-10, 3600);
    // Only the first of the two answers has come. Once the time is up, a tap has to ask for
    // everything again and not take the missing name for "not joined".
    Wait(6);  // nothing comes
    ExpectHisBoat();
}

TEST_F(RaceTest, ABoardThatTheConnectionHasLostIsAskedForAgain) {
    Follow("Lan", -10, 3600);
    TellStandings({{"Lan", 0}});
    finger.Tap("LobbyPanel/Race");
    Wait();
    // Forgets the requests made so far, so the one found below must come from the reconnection.
    Asked();
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    EXPECT_TRUE(HasAsked(NetworkKey::RaceStandings));
    TellStandings({{"Lan", 0}});
    EXPECT_EQ(Column("RacePopup/List", "Stage/Name"), "Lan ");

    const auto lanes = Player::Find("RacePopup/Lanes")->Get<ScrollView>();
    // Scrolled to the middle, a place that filling the board anew would lose if it began at the
    // top.
    lanes->SetPosition({0, 0.5f});
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    TellStandings({{"Lan", 0}});
    EXPECT_NEAR(lanes->Position().y, 0.5f, 0.01f) << "he reads on where he was";
}

TEST_F(RaceTest, ABoardIsFilledThoughOthersAskForTheStandingsMeanwhile) {
    Follow("Lan", -10, 3600);
    TellStandings({{"Lan", 0}});
    finger.Tap("LobbyPanel/Race");
    Wait();
    // A second question for the standings while the board waits for its own. The one answer that
    // follows must still fill the board.
    RaceSystem::FollowOwnRace();
    TellStandings({{"Lan", 0}});
    EXPECT_EQ(Column("RacePopup/List", "Stage/Name"), "Lan ");
}

TEST_F(RaceTest, ABoardThatDoesNotComeIsToldAndAskedForAgain) {
    Follow("Lan", -10, 3600);
    TellStandings({{"Lan", 0}});
    finger.Tap("LobbyPanel/Race");
    // The board gets no standings, and six seconds are enough for the game to give up and say so.
    Wait(6);
    RunUntil([] { return IsShown("ConfirmPopup"); });
    Asked();
    finger.Tap("ConfirmPopup/Confirm");
    Wait();
    EXPECT_TRUE(HasAsked(NetworkKey::RaceStandings));
}

TEST_F(RaceTest, BeginsAndEndsWhileItsBoardIsOpen) {
    Follow("Lan", 3, 8);
    finger.Tap("LobbyPanel/Race");
    Wait();
    EXPECT_TRUE(IsShown("Time/Rest"));
    // With the half second before, 50 frames of 0.05 seconds make up the three seconds until the
    // start.
    RunFrames(50, 0.05f);  // the countdown ends a moment early
    EXPECT_FALSE(IsShown("Time/Ended")) << "it is about to begin";
    // By the server's clock half a second is left, and the board must take up this new countdown.
    KnowRace(0.5, 5.5);
    TellRacer("Lan");
    EXPECT_TRUE(IsShown("Time/Rest"));
    Wait(1);
    EXPECT_EQ(race.currentPhase, RacePhase::SCORE_RUNNING);
    // Twelve racers with equal points, Lan in second place, so his row is child 1 of the list.
    std::vector<std::pair<std::string, int>> racers(12, {"Other", 450});
    racers[1].first = "Lan";
    TellStandings(racers);
    EXPECT_TRUE(IsShown("Time/Running"));
    EXPECT_EQ(SaveLoadData::Data.lastRankRace, 2);
    const auto row = Player::Find("RacePopup/List")->Child(1);
    EXPECT_LT(row->Find("Way")->Get<Slider>()->Value(), 0.1f) << "all set off at the start";
    EXPECT_FALSE(row->Find("Way/Boat/Points")->IsActive()) << "the boat is on its way";
    Wait(3);
    // The slider runs from the start to the target: 450 of 1000 points are 0.45.
    EXPECT_FLOAT_EQ(row->Find("Way")->Get<Slider>()->Value(), 0.45f);
    EXPECT_TRUE(row->Find("Way/Boat/Points")->IsActive());
    EXPECT_FALSE(row->Find("Way/Boat/Paper")->IsActive());
    EXPECT_EQ(row->Find("Stage/Name")->Get<Text>()->color, (Color{1, 0.92156863f, 0.015686275f, 1}));

    // With the waits of one and three seconds this makes six, past the end at 5.5.
    Wait(2);  // until it ends
    EXPECT_TRUE(IsShown("Time/Ended"));
    KnowRace(-9, -1);
    TellRacer("Lan");
    TellStandings({});
    EXPECT_TRUE(IsShown("Time/Ended"));
    EXPECT_FALSE(IsShown("RacePopup/Hours"));
    // Clears the requests, so that ten quiet seconds show whether a race that is over is asked for
    // again and again.
    Asked();
    Wait(10);
    EXPECT_FALSE(HasAsked(NetworkKey::RaceConfig)) << "a closed race is asked for once";
    race.RequestRaceInfo({});
    KnowRace(3600, 7200);
    TellRacer("");
    // Called directly, to make the open board look at the race again. It must drop the names of
    // the old race.
    Player::Find("RacePopup")->Get<RacePopup>()->OnRevealed(nullptr);
    EXPECT_EQ(Column("RacePopup/List", "Stage/Name"), "") << "he has not joined the next one";
    finger.Tap("RacePopup/Back");
    Wait();
}

TEST_F(RaceTest, TheBoardHasARowForEverybodyAndNeverFewerThanTen) {
    Follow("Lan", -10, 3600);
    TellStandings({{"Lan", 0}});
    finger.Tap("LobbyPanel/Race");
    Wait();
    const auto shown = [] { return Column("RacePopup/List", "Stage/Place"); };
    const auto fill = [&](std::size_t count) {
        // Opens the board anew for each count, so rows of a longer list before it would show if
        // they were left over.
        Player::Find("RacePopup")->Get<RacePopup>()->Show(true, nullptr, {}, true);
        TellStandings(std::vector<std::pair<std::string, int>>(count, {"Other", 1000}));
        return Column("RacePopup/List", "Stage/Name");
    };
    // "Other " has six letters with its space, so the length counts the rows that have a name: 72
    // for twelve racers. With eight racers 48 are left, while the places still go up to 10.
    EXPECT_EQ(fill(12).size(), 12 * 6u);
    EXPECT_TRUE(shown().ends_with(" 12 "));
    EXPECT_EQ(fill(8).size(), 8 * 6u);
    EXPECT_TRUE(shown().ends_with(" 10 "));
    EXPECT_EQ(fill(0), "");
}

TEST_F(RaceTest, ThePlacesAreClearOfNotchesAndTheFlagStandsOverTheFinish) {
    Follow("Lan", -10, 3600);
    finger.Tap("LobbyPanel/Race");
    Wait();
    TellStandings({{"Lan", 0}});
    constexpr float notch = 90;
    // A wider screen with a notch. The places must keep clear of it on the left, and the prizes
    // keep the same distance on the right.
    Screen::width = 2400;
    Screen::notch = notch;
    Wait();
    const auto placeOf = [](const char* part) {
        return Player::Find(part)->Get<RectTransform>()->ScreenRect();
    };
    EXPECT_GE(placeOf("List/Stage/Place").xMin, notch);
    EXPECT_LE(placeOf("List/Pay/Money").XMax(), Screen::width - notch);
    // The flag is not part of the rows, so its centre is compared with the finish line in the
    // list, to within one pixel.
    EXPECT_NEAR(placeOf("RacePopup/Flag").Center().x, placeOf("List/Finish").Center().x, 1);
    // These values are static and would go on into the tests that follow.
    Screen::width = 1920;
    Screen::notch = {};
}
