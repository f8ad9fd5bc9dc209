/*
 * Plays a phone call to the running game and checks that it falls silent, stands still and then
 * goes on where it was. Take queues the events for the background and starts a second thread,
 * which cuts the connections, moves the clock and finally queues the events for the return, while
 * the main thread is held in Window::ReadEvents. Sound goes to a wave file, whose time of writing
 * shows whether the game is heard.
 */
#include <SDL.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <thread>

#include "engine/sound/audio_device.h"
#include "engine/time/time.h"
#include "game/match/gameplay_controller.h"
#include "game/player/local_player_controller.h"
#include "game/startup/reconnect_popup.h"
#include "tests/journeys/company.h"
#include "tests/journeys/network.h"

namespace {
constexpr long nap = 3;  // seconds
// Written by the thread of the call and read by whichever thread asks for the time.
std::atomic<long> slept = 0;
}  // namespace

// Takes the place of the C library's function for the whole program. A phone that sleeps stops steady clocks.
extern "C" int clock_gettime(clockid_t clock, timespec* time) {
    // Asks the kernel directly, since the library's function is this one and would call itself.
    const auto result = syscall(SYS_clock_gettime, clock, time);
    // Only the clock that counts sleep moves ahead; the others seem to have stood still.
    if (clock == CLOCK_BOOTTIME) time->tv_sec += slept;
    return static_cast<int>(result);
}

/// Somebody calls: the phone sends the game to the background, and loses its connection meanwhile.
class Call : public Company {
protected:
    Call() {
        // The sound library reads its settings from these places when it starts, so they are
        // written before the device is opened.
        std::ofstream(folder.path + "/sound.conf") << "[wave]\nfile = " << sound << "\n";
        setenv("ALSOFT_CONF", (folder.path + "/sound.conf").c_str(), 1);
        setenv("ALSOFT_DRIVERS", "wave", 1);
        AudioDevice::Open();
        // A test before this one may have left the window open.
        if (Window::IsOpen()) return;
        setenv("SDL_VIDEODRIVER", "offscreen", 1);
        Window::Open("Call", 480, 270);
    }
    /// The window stays: what its driver keeps is lost when that is unloaded.
    ~Call() override {
        Application::Close();
        AudioDevice::Close();
    }

    void Take() {
        // Silence during the call would prove nothing if there had been no sound before it.
        ExpectSound();
        Tell({News(SDL_WINDOWEVENT, SDL_WINDOWEVENT_FOCUS_LOST), News(SDL_APP_WILLENTERBACKGROUND)});
        std::atomic<bool> isOver = false;
        std::thread call([&] {
            std::this_thread::sleep_for(std::chrono::seconds(1));
            // The game gets a second to fall silent. From then on the file must stay untouched for
            // two more.
            const auto heard = LastHeard();
            // Bob's connections are spared, as only the phone loses its own.
            CutConnections(bobs);
            slept += nap;
            std::this_thread::sleep_for(std::chrono::seconds(2));
            EXPECT_TRUE(LastHeard() == heard) << "the game is heard during the call";
            // Set before the events of the return are queued, so that it is true whenever
            // ReadEvents comes back because of them.
            isOver = true;
            Tell({News(SDL_APP_DIDENTERFOREGROUND), News(SDL_WINDOWEVENT, SDL_WINDOWEVENT_FOCUS_GAINED)});
        });
        const double before = Time::RealNow();
        Window::ReadEvents();
        EXPECT_TRUE(isOver) << "the game goes on in the background";
        // The thread sleeps 1 + 2 seconds and the clock jumps by 3, so about 6 have passed where
        // more than 5.5 are asked for.
        EXPECT_GT(Time::RealNow(), before + 2.5 + nap) << "who asks for the time at once counts the call in";
        call.join();
    }
    void ExpectSound() const {
        const auto heard = LastHeard();
        EXPECT_TRUE(WaitUntil([&] { return LastHeard() != heard; }));
    }

private:
    /// What writes the file begins at its head again after a pause: its size tells nothing.
    std::filesystem::file_time_type LastHeard() const { return std::filesystem::last_write_time(sound); }
    static SDL_Event News(SDL_EventType type, SDL_WindowEventID ofWindow = SDL_WINDOWEVENT_NONE) {
        SDL_Event event{.type = static_cast<Uint32>(type)};
        event.window.event = static_cast<Uint8>(ofWindow);
        return event;
    }
    static void Tell(std::vector<SDL_Event> events) {
        // Puts the events straight at the end of the queue, which SDL allows from any thread.
        SDL_PeepEvents(events.data(), static_cast<int>(events.size()), SDL_ADDEVENT, 0, 0);
    }

    const std::string sound = folder.path + "/sound.wav";
    // Noted when Company has already connected Bob, and before the test brings the player into the
    // lobby.
    const std::set<int> bobs = Connections();
};

TEST_F(Call, SilencesAlsoTheFirstScreen) {
    Begin();
    // The call comes before the game has its manager, so pausing must not depend on it.
    EXPECT_FALSE(GameManager::Instance);
    Take();
}

TEST_F(Call, LeavesTheScreenAndTheMatchAsTheyWere) {
    EnterLobby();
    Tap("LobbyPanel/Places/Bag");
    WaitFor("InventoryPanel/Back");
    Take();
    ExpectSound();
    EXPECT_TRUE(WaitUntil(HearsTheServer));
    Tap("InventoryPanel/Back");
    WaitFor("LobbyPanel/Battle");

    FightBob();
    const auto isPlaying = [] {
        return GameplayController::Instance && Gameplay::Current->State == GameplayState::Playing &&
               !ReconnectPopup::IsReconnecting;
    };
    ASSERT_TRUE(WaitUntil(isPlaying) || WaitUntil(isPlaying));  // the countdown takes 10 seconds
    // The same hero must be there afterwards: a match that was built anew would have another
    // object.
    const auto hero = Gameplay::Current->LocalPlayer;
    const auto place = hero->object->Position();
    Take();
    ExpectSound();
    EXPECT_TRUE(WaitUntil(HearsTheServer));
    EXPECT_TRUE(WaitUntil(isPlaying));
    EXPECT_EQ(Gameplay::Current->LocalPlayer, hero);
    EXPECT_EQ(hero->LifeState, PlayerLifeState::Alive);
    EXPECT_LT(Length(hero->object->Position() - place), 0.1f);
    EXPECT_EQ(NetworkManager::Instance->PlayersInRoom.size(), 2u);
    EXPECT_FALSE(Player::Find("ConfirmPopup"));

    EXPECT_FALSE(SDL_IsScreenSaverEnabled());
    // Just over ten minutes without a touch let the screen go dark again, even in a match.
    Time::Skip(601);  // the phone lies on a table
    RunFrame(0.1f);
    EXPECT_TRUE(SDL_IsScreenSaverEnabled());
}
