// How many players can sign in at the same time? Starts a game-server of its own with empty accounts and
// sends it test clients, first 10 a second, then all at once; then as many talk to each other:
//     load_test [clients]        1000 without a number
// Or matches of people: one of each mode to its end, or so many at once for half a minute:
//     load_test matches
//     load_test crowd [matches]  100 without a number
// It ends with 1 when a client fails.

#include <sys/resource.h>

#include <chrono>
#include <filesystem>
#include <iostream>
#include <thread>

#include "engine/application.h"
#include "engine/content/scene.h"
#include "engine/data/text.h"
#include "engine/object/world.h"
#include "game/common/cipher_utility.h"
#include "game/devtools/test_login_server.h"
#include "tests/journeys/local_server.h"
#include "tests/load/chat_load.h"
#include "tests/load/match_load.h"
#include "tests/load/process.h"

namespace {

bool SignIn(TestLoginServer& test, int count, int perSecond, const std::string& title,
            const LocalServer& server) {
    using Clock = std::chrono::steady_clock;
    test.numberClientSpawnPerSecond = perSecond;
    test.SpawnClients(count);
    auto last = Clock::now();
    do {
        const auto now = Clock::now();
        Application::RunFrame(std::chrono::duration<float>(now - std::exchange(last, now)).count());
        std::this_thread::sleep_until(now + std::chrono::milliseconds(5));
    } while (test.successCount + test.failedCount < test.totalClients);

    auto& times = test.signInSeconds;
    std::ranges::sort(times);
    const auto after = [&](double share) {
        return times.empty() ? 0 : times[static_cast<int>(share * times.size())] * 1000;
    };
    std::printf(
        "%-14s %5d signed in, %d failed; half of them within %.0f ms, 99 of 100 within %.0f ms;"
        " server memory %.0f MB, at most %.0f MB\n",
        title.c_str(), test.successCount, test.failedCount, after(0.5), after(0.99),
        MegabytesOf(server.Process(), "VmRSS"), MegabytesOf(server.Process(), "VmHWM"));
    for (const auto& client : test.clients) {
        if (client && client->object->name.ends_with("(Failed)")) {
            std::cout << "one of the failures:\n" << client->totalLog;
            break;
        }
    }
    return test.failedCount == 0;
}

}  // namespace

int main(int count, char** words) {
    const std::string_view what = count > 1 ? words[1] : "";
    const bool isCrowd = what == "crowd", isMatches = what == "matches" && count == 2;
    int number = isCrowd ? 100 : 1000;
    const int place = isCrowd ? 2 : 1;  // of the number
    const bool isRead = count <= place || (count == place + 1 && ReadNumber(words[place], number));
    if (!isMatches && (!isRead || number < 1)) {
        std::cerr << "load_test [clients]\nload_test matches\nload_test crowd [matches]\n";
        return 2;
    }
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;  // each client is one
    setrlimit(RLIMIT_NOFILE, &files);

    const auto folder =
        std::filesystem::temp_directory_path() / ("load_test_" + CipherUtility::RandomString(8));
    bool isFine = false;
    if (isMatches) {
        isFine = PlayWholeMatches(LocalServer(folder).Address());
    } else if (isCrowd) {
        const LocalServer server(folder);
        isFine = MeasureMatches(server.Address(), number, server.Process());
    } else {
        const LocalServer server(folder);
        Scene::Load("scenes/LoadTest.scene");
        Application::RunFrame(0);
        auto& test = *TestLoginServer::Instance;
        test.ipAddressServerTestConfig = "http://" + server.Address();
        test.serverTestRegisterUrl = Join("ws://", server.Address(), "/login");
        test.serverTestGameUrl = Join("ws://", server.Address(), "/game");
        isFine = SignIn(test, number, 10, "10 a second:", server);
        isFine = SignIn(test, number, 1'000'000, "all at once:", server) && isFine;
        isFine = TestChat(server.Address(), number) && isFine;
    }
    std::filesystem::remove_all(folder);
    return isFine ? 0 : 1;
}
