// Plays the whole game at random, without a window: taps, drags, types, turns the phone, loses the line,
// kills the server and the game. Tells what it did and, after "!!", what went wrong:
//     random_player [seconds = 300] [number: the same one does the same again] [speed = 3]
// Or kills game and server, each so many times at a random moment, and looks whether the player finds himself
// in his lobby again:
//     random_player killed [times = 100] [number] [speed]

#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <cstdio>

#include "engine/data/random.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/draw/sun.h"
#include "engine/input/key.h"
#include "engine/time/time.h"
#include "game/lobby/lobby_panel.h"
#include "game/match/gameplay.h"
#include "tests/journeys/network.h"
#include "tests/text_check.h"
#include "tools/wanderer/wanderer.h"

namespace {

int secondsToPlay = 300;
// Zero means one ordinary game; anything above makes the test run PlayAndDie.
int kills = 0;  // instead
unsigned number = 1;
double speed = 3;

// In seconds of the game, as they are compared with seconds_ in Watch.
constexpr double longestDeadScreen = 20, longestLoading = 40, longestMatch = 40;

/// What outlives a game that is killed.
struct Life {
    // Counted up by the game's process and read by the one that kills it, hence atomic.
    std::atomic<long> steps;  // of the last one
    // Stays 0 until a game first reaches the lobby.
    std::atomic<std::int64_t> user;
    std::atomic<int> arrivals, faults;
};

}  // namespace

class RandomPlayer : public Wanderer {
protected:
    // Numbers 6 and 7 both give index 3, Indonesia, and differ in that Play makes the player of an
    // odd number rich.
    RandomPlayer() : Wanderer(number) {
        constexpr const char* languages[]{"English", "Vietnamese", "Thailand", "Indonesia"};
        language = languages[number / 2 % std::size(languages)];
        speed_ = speed;
    }
    // LoseLine puts this back only at its own end; here it is put back however the run ends.
    ~RandomPlayer() override { isNetworkDown = false; }

    void Play() {
        SignIn();
        Tap("CreateCharacterPanel/Create");
        WaitFor("LobbyPanel/Battle");
        if (number % 2 == 1) BecomeRich();
        while (seconds_ < secondsToPlay) {
            DoSomething();
            Wait(0.1 + 0.1 * Below(6));
        }
        // A set, so each text is printed once, apart from the number of faults.
        for (const auto& fault : textFaults_) std::printf("text %s\n", fault.c_str());
        std::printf("%d faults in %.0f seconds, number %u\n", faults_, seconds_, number);
    }

    // The parent keeps the server and forks a game for each round, which counts its steps in
    // shared memory. At one step the parent restarts the server, at the same or a later one it
    // kills the game.
    void PlayAndDie() {
        constexpr int longestLife = 200;  // steps
        // Shared and anonymous, so parent and children see the same memory; an ordinary object
        // would be copied by the fork. Once life_ is set, other methods also behave as in a game
        // that will be killed.
        void* shared = mmap(nullptr, sizeof(Life), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
        life_ = new (shared) Life();
        for (int i = 0; i < kills; ++i) {
            // If the game is to end at step 120, the server ends at one of 0 to 120, so never
            // after it.
            const int endOfGame = Below(longestLife), endOfServer = Below(endOfGame + 1);
            const unsigned ownNumber = chance_();
            // Has to come before the fork, or the steps of the last game would count for the new
            // one.
            life_->steps = 0;
            const auto game = fork();
            // Live does not return, so the child never goes on with this loop.
            if (game == 0) Live(ownNumber);
            const bool isAlive = ReachesStep(game, endOfServer);
            server.Kill();
            server.Start();
            // When ReachesStep gives false it has already collected the process, so its number may
            // belong to another one and must not get the signal.
            if (!isAlive || !ReachesStep(game, endOfGame)) continue;
            kill(game, SIGKILL);
            // Collects the dead child, which would otherwise remain as a zombie.
            waitpid(game, nullptr, 0);
        }
        std::printf("%d faults, %d times in the lobby, after %d ends of game and server each, number %u\n",
                    life_->faults.load(), life_->arrivals.load(), kills, number);
    }

private:
    /// False when the game has ended before, by itself.
    bool ReachesStep(pid_t game, int step) {
        // Each round sleeps for at least one millisecond, so a game has two minutes or more to
        // reach its step.
        constexpr int patience = 120'000;  // milliseconds
        int status = 0, waited = 0;
        for (; life_->steps < step && waited < patience; ++waited) {
            // With WNOHANG the call gives 0 while the child runs and its number once it has ended.
            // The status is printed as waitpid packs it, so it is not the plain exit code.
            if (waitpid(game, &status, WNOHANG) == game) {
                ++life_->faults;
                std::printf("!! the game has ended with %d\n", status);
                return false;
            }
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        if (waited == patience) {
            ++life_->faults;
            std::puts("!! the game hangs");
        }
        // A game that hangs also gives true, so that the caller goes on to kill it.
        return true;
    }

    /// From the first frame on, until it is killed.
    [[noreturn]] void Live(unsigned ownNumber) {
        // The kernel kills the game when its parent ends, so no game is left behind if the run is
        // broken off.
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        // The fork copies the state of both generators; without new seeds the game's own would
        // begin alike in every round.
        chance_.seed(ownNumber);
        Random::engine.seed(ownNumber);
        // The same folder in each round, so a game finds what the killed one before it has stored.
        Preferences::Open(folder.path + "/player");
        SaveLoadData::Load();
        Begin();
        // Taps whichever of the first screens is there. If the lobby never comes, the loop lasts
        // until the parent kills the game.
        while (!Player::Find("LobbyPanel/Battle")) {
            for (const char* way :
                 {"SelectLanguagePopup/Close", "LoginPanel/Guest", "CreateCharacterPanel/Create"})
                TapIfThere(way);
            Wait(0.2);
        }
        // Stores the new user and gets the former one in a single step. The first arrival finds 0
        // and has nothing to compare.
        const auto user = NetworkManager::Instance->UserId, before = life_->user.exchange(user);
        if (before != 0 && before != user) Report("the player has another account than before");
        ++life_->arrivals;
        for (;;) {
            DoSomething();
            Wait(0.1);
        }
    }

    void BecomeRich() {
        ChangeAccount([](Account& account) {
            account.Characters.at(0).Gold = 1'000'000;
            account.Characters.at(0).Experience = 100'000;
            account.Gems = 50'000;
        });
        StartAgain();
    }

    // ---- What it does

    void DoSomething() {
        // Of 1000 throws 700 tap a control, 100 drag, 50 tap anywhere, 70 type, and 20 each press
        // a key, turn the phone or leave it. Then 10 lose the line, 5 kill the server, 3 kill the
        // game, and 998 and 999 do nothing. With 980 as the limit the last four cases cannot come
        // up.
        const int dice = Below(life_ ? 980 : 1000);  // who is killed anyway leaves the server alone
        if (dice < 700) return TapControl();
        if (dice < 800) return Drag();
        if (dice < 850) return Swipe("taps anywhere", {Across(), Up()}, {});
        if (dice < 920) return Type();
        if (dice < 940) return PressKey();
        if (dice < 960) return Turn();
        if (dice < 980) return LeaveForAMoment();
        if (dice < 990) return LoseLine();
        if (dice < 995) return KillServer();
        if (dice < 998) return KillGame();
    }

    void TapControl() {
        if (const auto control = ChooseControl()) Touch(*control);
    }

    void Drag() {
        const auto control = ChooseControl();
        // About half of the drags begin on a control, if there is one; the others begin anywhere.
        const Vec2 from =
            control && Below(2) ? control->Get<RectTransform>()->ScreenRect().Center() : Vec2{Across(), Up()};
        // The way is the target less the start, so the finger ends at a random place on the
        // screen.
        Swipe("drags", from, {Across() - from.x, Up() - from.y});
    }

    void Swipe(const std::string& what, Vec2 place, Vec2 way) {
        Note(what);
        Do({.kind = RawEvent::Kind::FingerDown, .position = place});
        // Five moves of a fifth each: from 100 to 600 the finger passes 200, 300, 400 and 500. A
        // way of zero skips the moves and makes a tap.
        for (int i = 0; i < 5 && way != Vec2{}; ++i) {
            place = place + way * 0.2f;
            Do({.kind = RawEvent::Kind::FingerMoved, .position = place});
        }
        Do({.kind = RawEvent::Kind::FingerUp, .position = place});
    }

    void Type() {
        // Besides plain words there are a number too large for 64 bits, a placeholder, a tag,
        // quotes, letters of several bytes, a lone space and a very long word.
        static const std::vector<std::string> texts{
            "Fox",   "1",    "0",   "-7", "99999999999999999999", "{0}", "<size=900>", "\"\\",
            "ทดสอบ", "🙂", "a b", " ",  std::string(300, 'W')};
        const auto& text = OneOf(texts);
        Note("types " + text.substr(0, 20));
        Do({.kind = RawEvent::Kind::Text, .text = text});
    }

    void PressKey() {
        static constexpr int keys[]{Key::Back, Key::Escape, Key::Return, Key::Backspace, Key::Delete};
        const int key = OneOf(keys);
        Note("presses key " + std::to_string(key));
        Do({.kind = RawEvent::Kind::KeyDown, .key = key});
        Do({.kind = RawEvent::Kind::KeyUp, .key = key});
    }

    void Turn() {
        static constexpr Vec2 sizes[]{{1920, 1080}, {1440, 1080}, {2400, 1080}, {1080, 1920}};
        const auto size = OneOf(sizes);
        Note(Join("turns the phone: ", std::to_string(static_cast<int>(size.x))));
        Screen::width = size.x;
        Screen::height = size.y;
    }

    /// A phone may keep the line meanwhile, or not.
    void LeaveForAMoment() {
        // The longest absence is over eleven hours.
        static constexpr int lengths[]{0, 2, 10, 40, 300, 40'000};
        const int seconds = OneOf(lengths);
        const bool isCut = Below(2);
        Note(Format("does something else for {0} seconds{1}", seconds, isCut ? " and loses the line" : ""));
        // Focus goes before the pause begins and returns after it has ended; the frame between
        // lets the game run once in that state.
        World::ChangeFocus(false);
        World::ChangePause(true);
        WaitOneFrame();
        if (isCut) CutConnections();
        // Server and game are moved on by the same number of seconds, so their clocks still agree
        // afterwards. The connections are cut before that, so the time passes without them.
        server.Pass(TimeSpan::FromSeconds(seconds));
        std::this_thread::sleep_for(std::chrono::milliseconds(300));  // the server hears of it
        Time::Skip(seconds);
        World::ChangePause(false);
        World::ChangeFocus(true);
    }

    void LoseLine() {
        const int seconds = 1 + Below(25);
        Note(Join("loses the line for ", std::to_string(seconds)));
        // Watch does not look for a dead screen while this is set.
        isNetworkDown = true;
        server.Pause(true);
        for (int i = 0; i < seconds; ++i) {
            Wait(1);
            if (Below(2)) TapControl();
        }
        isNetworkDown = false;
        server.Pause(false);
        // The line may be gone for 25 seconds, longer than the 20 allowed for a dead screen, so
        // the count begins anew.
        lastLife_ = seconds_;
    }

    void KillServer() {
        Note("kills the server");
        server.Kill();
        // From 0 to 9 seconds without a server; the taps go on only after it has started again.
        Wait(Below(10));
        server.Start();
        lastLife_ = seconds_;
    }

    void KillGame() override {
        Wanderer::KillGame();
        // The new game starts with fresh marks; otherwise the time before its end would count as
        // loading or as a dead screen.
        lastLife_ = lastRest_ = seconds_;
        matchBegin_ = 0;
    }

    // ---- What it can see

    Ref<Object> ChooseControl() {
        for (const auto& control : Controls()) {
            if (life_ && LeadsOut(*control)) continue;
            // Finding a control is the sign of life, whether or not it is touched afterwards.
            // Watch relies on this effect.
            lastLife_ = seconds_;
            return control;
        }
        return nullptr;
    }

    /// Who leaves his account does not find it again.
    static bool LeadsOut(const Object& control) {
        const auto path = control.Path();
        // Goes by parts of the path, so a control below an object with such a name is left out,
        // too.
        return path.find("LogOut") != path.npos || path.find("Delete") != path.npos;
    }

    // ---- Time goes by

    void Do(RawEvent event) {
        // One event for each frame, so the game sees a finger go down, move and rise one after the
        // other.
        rawEvents.push_back(std::move(event));
        WaitOneFrame();
    }

    void Watch() override {
        // These are the steps by which PlayAndDie chooses the moments of the ends.
        if (life_) ++life_->steps;
        textFaults_.merge(TextCheck::Faults());
        EndMatchInTime();
        const auto manager = GameManager::Instance;
        // Before there is a manager nothing counts as loading.
        if (!manager || manager->loadingCount <= 0) lastRest_ = seconds_;
        if (seconds_ - lastRest_ > longestLoading) return GiveUp("the loading overlay stays");
        if (!isNetworkDown && seconds_ - lastLife_ > longestDeadScreen) {
            // The mark may be old merely because nothing was chosen for a while, so the screen is
            // searched once more; a control found now renews the mark.
            if (ChooseControl()) return;
            return GiveUp("a dead screen");
        }
        CompareLobby();
    }

    // Called in each Watch. matchBegin_ is 0 outside of a match, the time of its first frame
    // within one, and 1e9 once its end was brought about.
    void EndMatchInTime() {
        if (Gameplay::Current->State != GameplayState::Playing) {
            matchBegin_ = 0;
        } else if (matchBegin_ == 0) {
            matchBegin_ = seconds_;
        } else if (seconds_ - matchBegin_ > longestMatch) {
            Note("the match ends");
            server.Pass(TimeSpan::FromSeconds(NetworkManager::Instance->MatchDurationSeconds));
            NetworkManager::Instance->MatchDurationSeconds = 0;
            // Makes the difference above negative, so the time is not passed a second time; the
            // first frame that is not Playing sets it back to 0.
            matchBegin_ = 1e9;
        }
    }

    /// What is switched on is the same each time that the lobby is at rest.
    void CompareLobby() {
        if (!IsHome()) {
            homeSince_ = seconds_;
            return;
        }
        // Two seconds at home without a break, so that what is still closing or opening does not
        // count.
        if (seconds_ - homeSince_ < 2) return;
        // Far in the future, so nothing is compared again until the player leaves the lobby and
        // the line above sets a real time.
        homeSince_ = 1e9;  // once for each visit
        std::string state;
        const auto list = [&](const auto& things) {
            for (const auto& thing : things)
                if (thing->object->IsActive()) state += " " + thing->object->Path();
        };
        list(World::Scene().GetAllBelow<Camera>());
        list(World::Scene().GetAllBelow<Sun>());
        list(World::Scene().GetAllBelow<GamePopup>());
        state += Join(" several fingers: ", std::to_string(Touches::allowsSeveral));
        // The first visit at rest becomes the measure for all later ones.
        if (home_.empty()) home_ = state;
        if (state != home_) Report(Join("the lobby is not as it was:", state, " instead of", home_));
    }

    void Report(const std::string& fault) override {
        // The count in shared memory remains when the game's own is lost with its process.
        if (life_) ++life_->faults;
        Wanderer::Report(fault);
    }

    // Takes the width at the time of the call, so it follows Turn. The highest value is 999
    // thousandths, just within the screen.
    float Across() { return Screen::width * static_cast<float>(Below(1000)) / 1000; }
    float Up() { return Screen::height * static_cast<float>(Below(1000)) / 1000; }

    double lastLife_ = 0, lastRest_ = 0, matchBegin_ = 0, homeSince_ = 0;
    std::string home_;
    std::set<std::string> textFaults_;
    // Null in an ordinary run, which is how the other methods tell the two kinds apart.
    Life* life_ = nullptr;  // of one who is killed
};

TEST_F(RandomPlayer, Plays) { kills > 0 ? PlayAndDie() : Play(); }

int main(int count, char** arguments) {
    if (count > 1 && std::string_view(arguments[1]) == "killed") {
        // Steps over the word, so number and speed have the same places in both forms: after
        // "killed 50 7 2" the words 1, 2 and 3 are 50, 7 and 2.
        ++arguments;
        --count;
        kills = count > 1 ? std::atoi(arguments[1]) : 100;
    } else if (count > 1) {
        secondsToPlay = std::atoi(arguments[1]);
    }
    // Has to be set before the tests run, since the constructor of the player reads it.
    number = count > 2 ? std::atoi(arguments[2]) : std::random_device()() % 10'000;
    if (count > 3) speed = std::atof(arguments[3]);
    testing::InitGoogleTest();
    return RUN_ALL_TESTS();
}
