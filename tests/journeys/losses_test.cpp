/*
 * Cuts the player's connection at random moments and checks that he gets back to a state in which
 * he can go on. FightBots and FightPeople repeat BreakAndReturn, which waits, cuts, mends and then
 * polls FindsTheWay together with CanAct and IsInLobby. FindsTheWay presses the buttons that are
 * offered and notes in isTold_ that there was one, which is later the proof that a lost match was
 * explained. The drawn times are gathered in story_, because the failure messages are the one
 * record of a random run.
 */
#include <random>

#include "engine/time/time.h"
#include "game/data/match_records.h"
#include "game/lobby/lobby_panel.h"
#include "game/match/gameplay_controller.h"
#include "game/player/local_player_controller.h"
#include "game/startup/reconnect_popup.h"
#include "tests/journeys/company.h"
#include "tests/journeys/network.h"

/// The player's connection breaks again and again, at random moments. Each time he must soon find himself in
/// the match, able to act, or in the lobby, and whoever has lost a match must have been told why.
///     LOSSES=20 build/journeys '--gtest_filter=Losses.*'    many instead of a few
class Losses : public Company {
protected:
    ~Losses() override { isNetworkDown = false; }

    /// From the search to the result.
    void FightBots() {
        EnterLobby();
        // Stops at the first failure, so the story ends with the round that went wrong.
        for (int i = 0; i < losses && !HasFailure(); ++i) {
            if (IsInLobby()) Tap("LobbyPanel/Battle");
            // The server is killed in rounds 4, 9, 14 and so on, counted from 0. The usual three
            // rounds do not get that far; LOSSES=20 has four such rounds.
            BreakAndReturn(i % 5 == 4);
        }
        if (IsInLobby()) Tap("LobbyPanel/Battle");
        ASSERT_TRUE(WaitForLong([] { return CanAct(); }));
        // Must come before the next line, which overwrites the duration that is read here.
        server.Pass(TimeSpan::FromSeconds(NetworkManager::Instance->MatchDurationSeconds));
        NetworkManager::Instance->MatchDurationSeconds = 0;  // the time is up
        CutConnections(bobs);
        EXPECT_TRUE(WaitForLong([this] { return FindsTheWay() && IsInLobby(); }));
    }

    void FightPeople() {
        EnterLobby();
        for (int i = 0; i < losses && !HasFailure(); ++i) {
            // A round that led back into the match goes on with that match; Bob is fought anew
            // just from the lobby.
            if (IsInLobby()) FightBob();
            BreakAndReturn(false);
        }
        server.Kill();  // its matches are lost
        Live(1);
        server.Start();
        EXPECT_TRUE(WaitForLong([this] { return FindsTheWay() && IsInLobby(); })) << Story();
    }

private:
    void BreakAndReturn(bool isServerKilled) {
        // About half of the rounds have length 0: the connections are cut, but the network stays
        // up and a new connection is possible at once. The others keep it down for up to 14
        // seconds.
        const float before = Between(0, 5), length = Between(0, 1) < 0.5f ? 0 : Between(0, 14);
        Live(before);
        story_ += Join("after ", std::to_string(before), " s for ", std::to_string(length), " s",
                       isServerKilled ? " with the server killed" : "", "\n");
        // Has to be read before the cut, since the way back may end in the lobby and remove the
        // controller.
        const bool wasInMatch = bool(GameplayController::Instance);
        isTold_ = false;
        isNetworkDown = length > 0;
        if (isServerKilled) server.Kill();
        CutConnections(bobs);
        Live(length);
        if (isServerKilled) server.Start();
        isNetworkDown = false;
        // FindsTheWay comes first because it acts as well as tests: each poll may press a button,
        // and the state is judged when nothing is left to press.
        const bool isBack = WaitForLong([this] { return FindsTheWay() && (CanAct() || IsInLobby()); });
        if (!isBack) TakePicture("lost");
        ASSERT_TRUE(isBack) << Story();
        if (wasInMatch && IsInLobby()) {
            EXPECT_TRUE(isTold_) << Story();
        }
        // Being able to act is not enough: half a second later the match clock must have moved on,
        // or the match stands still.
        const float clock = Gameplay::Current->MatchClock;
        Live(0.5f);
        if (CanAct()) {
            EXPECT_GT(Gameplay::Current->MatchClock, clock) << Story();
        }
    }

    // The order matters: the hero is tested for being there before his state is read.
    static bool CanAct() {
        return GameplayController::Instance && Gameplay::Current->IsPlaying() &&
               Gameplay::Current->LocalPlayer &&
               Gameplay::Current->LocalPlayer->LifeState == PlayerLifeState::Alive &&
               NetworkManager::Instance->IsConnected();
    }
    static bool IsInLobby() {
        return ChangeSceneManager::CurrentSceneType == SceneType::Main_Menu && !IsBusy() &&
               Player::Find("LobbyPanel") && !LobbyPanel::IsAutoMatching && GameManager::MapIndex == -1;
    }

    /// Presses what he is offered. True: there is nothing more.
    bool FindsTheWay() {
        // Sent for Bob at most every two real seconds, and just in a match without bots. It stands
        // before the early returns, so Bob also keeps moving while the program is busy or a popup
        // is open.
        if (Time::RealNow() - lastSign_ > 2) {  // Bob is still there
            lastSign_ = Time::RealNow();
            if (GameplayController::Instance && NetworkManager::Instance->BotCount == 0)
                bob.Send(NetworkKey::MoveSamples,
                         ToJson(MoveSamplesRequest{.SP = "0/0/0&0&0&1", .R = "0/0/0", .V = "&0/0/0"}));
        }
        if (IsBusy()) return false;
        if (Player::Find("CharacterLevelUpPanel")) {  // what he was paid
            player.Tap("CharacterLevelUpPanel");
            return false;
        }
        // One press for each call, in this order of preference. The false that follows makes the
        // caller poll again and see what the press has led to.
        for (const char* button : {"ReconnectPopup/Again", "DisconnectPopup/Restart", "ConfirmPopup/Confirm",
                                   "ScoreboardPanel/Lobby", "ScoreboardPanel/Next"}) {
            if (!Player::Find(button)) continue;
            isTold_ = true;
            player.Tap(button);
            return false;
        }
        // A reconnect or disconnect popup without its button still counts as unfinished, so the
        // caller waits on.
        return !Player::Find("ReconnectPopup") && !Player::Find("DisconnectPopup");
    }

    void Live(float seconds) {
        const double end = Time::RealNow() + seconds;
        WaitUntil([=] { return Time::RealNow() >= end; });
    }
    // Up to six waits in a row, for what may take longer than a single WaitUntil allows.
    static bool WaitForLong(const std::function<bool()>& isSo) {
        for (int i = 0; i < 6; ++i) {
            if (WaitUntil(isSo)) return true;
        }
        return false;
    }
    float Between(float least, float most) {
        return std::uniform_real_distribution<float>(least, most)(random_);
    }
    std::string Story() const {
        // Must work at any stage of a failure, so a missing popup or hero gets words of its own.
        const auto top = GamePopup::GetTop();
        const auto hero = Gameplay::Current->LocalPlayer;
        return Join("The connection broke\n", story_, "The match is at ", NameOf(Gameplay::Current->State),
                    ", the hero is ", hero ? NameOf(hero->LifeState) : "not there", ", the player sees ",
                    top ? top->object->name : "no popup",
                    ReconnectPopup::IsReconnecting ? " and waits for the connection" : "");
    }

    // A value that does not start with a number becomes 0 through atoi, and then no round is
    // played before the final part.
    const int losses = getenv("LOSSES") ? std::atoi(getenv("LOSSES")) : 3;
    // Read while the fixture is built, before a test brings the player into the lobby, so his
    // later connections are not among them.
    const std::set<int> bobs = Connections();
    std::mt19937 random_{std::random_device()()};
    std::string story_;
    bool isTold_ = false;
    double lastSign_ = 0;
};

TEST_F(Losses, LeadBackIntoAMatchAgainstBots) { FightBots(); }
TEST_F(Losses, LeadBackIntoAMatchBetweenPeople) { FightPeople(); }
