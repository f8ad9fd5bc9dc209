// Plays the real game against the real server by chance, without a window: buys, sells, wears, enhances,
// combines, paints, shares, claims and uses up, with several heroes and full bags, over midnight, while
// replies are late or lost, game and server are killed, the network is gone and somebody calls.
//     books [seconds of the game = 600] [number: much the same again]
// After each visit of a screen the game must show what the server keeps, the book of money must say the same,
// and a match must have taken what was used in it. Now and then its screens are compared with those of a game
// that has just started. Tells after "!!" what differs, with the way there.

#include "engine/canvas/text.h"
#include "engine/data/lookup.h"
#include "engine/time/time.h"
#include "game/common/common_utils.h"
#include "game/data/match_records.h"
#include "game/data/match_result_records.h"
#include "game/data/reasons.h"
#include "game/lobby/lobby_panel.h"
#include "game/match/gameplay.h"
#include "server/tables.h"
#include "tests/journeys/network.h"
#include "tests/money_check.h"
#include "tools/wanderer/belongings.h"
#include "tools/wanderer/onlooker.h"

namespace {

int secondsToPlay = 600;
unsigned number = 0;

}  // namespace

class Bookkeeper : public Onlooker {
protected:
    Bookkeeper() : Onlooker(number) { speed_ = 50; }

    void Play() {
        EnterLobbyWith([this](Account& account) { Endow(account, number); });
        GoHome();
        for (const double end = seconds_ + secondsToPlay; seconds_ < end; ++visits_) {
            isDisturbed_ = false;
            Visit();
            CheckBalances();
            if (Below(isDisturbed_ ? 4 : 12) == 0) {
                if (Below(2)) LetHoursPass();
                CompareWithNewProgram();
            }
            GoHome();
            Compare();
        }
        CompareWithNewProgram();
        std::printf("%d faults in %d visits, %d matches and %d comparisons, number %u\n", faults_, visits_,
                    matches_, comparisons_, number);
        EXPECT_EQ(faults_, 0);
    }

private:
    // ---- What he does

    void Visit() {
        if (Below(12) == 0) LetHoursPass();
        for (const auto step : Parts(OneOf(LobbyDeeds()), ' ')) {
            const bool isReplyLost = Below(15) == 0;
            if (isReplyLost) server.Pause(true);
            speed_ = 8;  // screens ask the server for what they show
            Wait(1.5, [&] { return !IsBusy() && TakeStep(std::string(step)); });
            speed_ = 50;
            if (isReplyLost) LoseReply();
            Wait(0.2 * Below(8));
            if (LobbyPanel::IsAutoMatching) return FindMatch();
        }
    }

    void LetHoursPass() {
        const int hours = 1 + Below(30);
        Note(Format("{0} hours pass", hours));
        server.Pass(TimeSpan::FromSeconds(hours * 3600));
        HearsTheServer();
        // The lobby asks for the new day after some minutes, for the race and the rankings when he comes
        // back.
        GoHome();
        Wait(310);
        for (int i = 0; i < 3; ++i, GoHome()) TapIfThere("LobbyPanel/Mode");
    }

    /// The server's clock keeps pace with the game's.
    void Watch() override {
        const auto now = std::chrono::steady_clock::now();
        const std::chrono::duration<double> passed = now - watchedAt_;
        const double ahead = seconds_ - watchedSeconds_ - passed.count();
        if (ahead < 1) return;
        server.Pass(TimeSpan::FromSeconds(ahead));
        watchedAt_ = now;
        watchedSeconds_ = seconds_;
    }

    /// Of what he has just asked for, and the server does not answer yet.
    void LoseReply() {
        static constexpr const char* ends[]{"then it comes",       "the line is cut",
                                            "the game is killed",  "the server is killed",
                                            "there is no network", "somebody calls"};
        const int seconds = Below(8), end = Below(std::size(ends));
        Note(Format("hears nothing for {0} seconds; {1}", seconds, ends[end]));
        isDisturbed_ = true;
        Wait(seconds);
        if (end == 1) CutConnections();
        if (end == 3) {
            server.Kill();
            server.Start();
        } else {
            server.Pause(false);
        }
        if (end == 2) KillGame();
        if (end == 4) LoseNetwork(5 + Below(60));
        if (end == 5) TakeCall(Below(2) ? Below(300) : Below(20 * 3600));
    }

    void LoseNetwork(double seconds) {
        isNetworkDown = true;
        CutConnections();
        Wait(seconds);
        isNetworkDown = false;
    }

    /// The phone stops the game meanwhile, and the connection does not outlast it.
    void TakeCall(double seconds) {
        World::ChangePause(true);
        CutConnections();
        Time::Skip(seconds);
        server.Pass(TimeSpan::FromSeconds(seconds));
        World::ChangePause(false);
    }

    // ---- Matches

    void FindMatch() {
        if (Below(5) == 0) {
            Wait(0.5 * Below(30));  // he searches, or it loads
            server.Pause(true);
            LoseReply();
        }
        Wait(60, [] { return Gameplay::Current->State == GameplayState::Playing || IsHome(); });
    }

    /// Not before he has used things up.
    void LeaveMatch() override {
        if (Gameplay::Current->State != GameplayState::Playing) return;
        ++matches_;
        had_ = UnitsOf(Stored());
        const auto taken = UnitsTakenAlong();
        Wait(1 + Below(4));
        server.Pass(TimeSpan::FromSeconds(20));
        for (int i = Below(4); i > 0; --i) {
            UseSomething();
            Wait(6);
        }
        const auto left = UnitsTakenAlong();
        for (const auto& [kind, units] : taken) {
            used_[kind] = units - Lookup(left, kind);
            Note(Format("has used {0} of {1}, {2} left", used_[kind], kind, Lookup(left, kind)));
        }
        if (Below(12) == 0) {
            server.Pause(true);
            LoseReply();
        }
        if (Gameplay::Current->State != GameplayState::Playing) return;
        if (Below(4) == 0) {
            Note("leaves the match");
            return GameManager::Instance->QuitMatch();
        }
        Note("the match ends");
        server.Pass(TimeSpan::FromSeconds(NetworkManager::Instance->MatchDurationSeconds));
        Wait(0.5);
        const bool isResultLost = Below(6) == 0;
        if (isResultLost) server.Pause(true);
        NetworkManager::Instance->MatchDurationSeconds = 0;
        Wait(2);
        if (isResultLost) LoseReply();
    }

    static std::map<int, int> UnitsTakenAlong() {
        std::map<int, int> units;
        for (const auto& item : NetworkManager::PlayerData->WE)
            if (item->MainItemType == MainItemType::Items) units[item->SIID] += item->TU;
        return units;
    }
    static std::map<int, int> UnitsOf(const Account& account) {
        std::map<int, int> units;
        for (const auto& item : account.Current()->Items) units[item.Kind] += item.Units;
        return units;
    }

    /// The reward of a match brings things, too.
    void Hear(int key, const std::string& text) override {
        if (key != NetworkKey::OfflineResult) return;
        const auto reward = FromJson<OfflineResultReply>(text);
        if (reward.EC == Reason::BadRequest) Report("the match that he has played is not paid");
        for (const auto card : Parts(reward.RW, '/')) {
            const auto parts = Parts(card, ',');  // "item,type,units,..."
            int kind = 0, units = 0;
            const bool isRead = parts.size() > 2 && ReadNumber(parts[0], kind) && ReadNumber(parts[2], units);
            if (isRead && used_.contains(kind)) used_[kind] -= units;
        }
    }

    // ---- Comparing

    /// Those that the screen shows to which he has come.
    void CheckBalances() {
        Wait(20, [] { return !IsBusy() && !Player::Find("ReconnectPopup"); });
        if (IsBusy() || !NetworkManager::PlayerData || Player::Find("DisconnectPopup")) return;
        const auto check = [this](const char* place, std::int64_t amount) {
            const auto balance = Player::Find(place);
            const auto shown = balance ? balance->Get<Text>()->text : "";
            if (balance && shown != CommonUtils::FormatAmount(amount))
                Report(Format("{0} shows {1} instead of {2}", balance->Path(), shown, amount));
        };
        check("Money/Gold/Amount", NetworkManager::PlayerData->G);
        check("Money/Gems/Amount", GameManager::GemBalance);
    }

    void Compare() {
        std::string differences;
        for (int tries = 0; tries < 4; ++tries, GoHome()) {
            if (!HearsTheServer()) continue;
            differences = Differences();
            if (differences.empty()) break;
            Wait(2);  // the last news may be on its way
        }
        had_.clear();
        used_.clear();
        if (differences.empty()) return;
        Report(differences);
        KillGame();
        GoHome();
    }

    std::string Differences() {
        const auto account = Stored();
        auto text = DifferencesTo(account);
        const auto has = UnitsOf(account);
        for (const auto& [kind, units] : used_) {
            const int before = Lookup(had_, kind), now = Lookup(has, kind);
            if (!isDisturbed_ && now != before - units)
                text += Format("of kind {0} he had {1}, a match took {2}, and he has {3}\n", kind, before,
                               units, now);
        }
        Database database(folder.path + "/server/accounts.db");
        return text + MoneyFaults(database);
    }

    std::chrono::steady_clock::time_point watchedAt_ = std::chrono::steady_clock::now();
    double watchedSeconds_ = 0;
    int visits_ = 0, matches_ = 0;
    bool isDisturbed_ = false;
    std::map<int, int> had_, used_;  // in the last match, by kind
};

TEST_F(Bookkeeper, FindsNoDifference) { Play(); }

int main(int count, char** words) {
    if (count > 1) secondsToPlay = std::atoi(words[1]);
    number = count > 2 ? std::atoi(words[2]) : std::random_device()() % 10'000;
    testing::InitGoogleTest();
    return RUN_ALL_TESTS();
}
