// Plays matches in a row, each with a visit to the lobby. Tells of each how much memory the game and the server have
// and how long the ways into both take; neither may grow:
//     rounds [matches = 100]
//     rounds 20 1280x720          with a window and sound

#include <unistd.h>

#include <cstdio>

#include "engine/device/device.h"
#include "engine/sound/audio_device.h"
#include "game/lobby/lobby_panel.h"
#include "game/match/gameplay.h"
#include "tests/journeys/journey.h"
#include "tests/load/process.h"

static int matches = 100;

class Rounds : public Journey {
protected:
    void Play() {
        EnterLobbyWith([](Account& account) {
            account.Characters.at(0).Experience = 100'000'000;  // no new level is on the way
            for (auto& item : account.Characters.at(0).Items) item.Durability = 1'000'000;
        });
        std::puts("match | MB in it | MB in the lobby | server MB | s into the match | s into the lobby");
        for (int match = 1; match <= matches && !HasFailure(); ++match) {
            const auto toMatch = SecondsOf([this] { EnterMatch(); });
            Pass(3);
            const auto inMatch = MegabytesOf(getpid(), "VmRSS");
            const auto toLobby = SecondsOf([this] { EndMatch(); });
            Pass(3);
            std::printf("%5d | %8.1f | %15.1f | %9.1f | %16.2f | %16.2f\n", match, inMatch,
                        MegabytesOf(getpid(), "VmRSS"), MegabytesOf(server.Process(), "VmRSS"), toMatch, toLobby);
            std::fflush(stdout);
        }
    }

private:
    void EnterMatch() {
        for (const auto& weapon : NetworkManager::PlayerData->WE) weapon->DUR = 100;  // as if just repaired
        UiManager::Instance->GetPopup<LobbyPanel>()->Click_AutoMatching();  // a notice may lie above it
        ASSERT_TRUE(WaitUntil([] { return Gameplay::Current->State == GameplayState::Playing; }));
    }

    /// Its time is over.
    void EndMatch() {
        auto& length = NetworkManager::Instance->MatchDurationSeconds;
        server.Pass(TimeSpan::FromSeconds(length));
        length = 0;
        LeaveResult();
    }

    template <class Step>
    static double SecondsOf(const Step& step) {
        const auto begin = std::chrono::steady_clock::now();
        step();
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
    }
};

TEST_F(Rounds, StayTheSame) { Play(); }

int main(int count, char** arguments) {
    Device::KeepLittleMemory();  // as the game does
    if (count > 1) matches = std::atoi(arguments[1]);
    if (int width = 0, height = 0; count > 2 && std::sscanf(arguments[2], "%dx%d", &width, &height) == 2) {
        Window::Open("Boltyard", width, height);
        AudioDevice::Open();
    }
    testing::InitGoogleTest();
    const int result = RUN_ALL_TESTS();
    AudioDevice::Close();
    return result;
}
