// How many players can sign in at the same time? Starts a game-server of its own with empty accounts and
// sends it test clients, first 10 a second, then all at once; then as many talk to each other:
//     load_test [clients]        1000 without a number
// It ends with 1 when a client fails.

#include <sys/resource.h>

#include <chrono>
#include <filesystem>
#include <fstream>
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

namespace {

/// "VmRSS" now, "VmHWM" at its highest, in megabytes.
double MemoryOf(pid_t process, const std::string& kind) {
    std::ifstream status(Join("/proc/", std::to_string(process), "/status"));
    for (std::string line; std::getline(status, line);) {
        if (line.starts_with(kind)) return std::stod(line.substr(kind.size() + 1)) / 1024;
    }
    return 0;
}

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
        MemoryOf(server.Process(), "VmRSS"), MemoryOf(server.Process(), "VmHWM"));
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
    int clients = 1000;
    if (count > 2 || (count == 2 && (!ReadNumber(words[1], clients) || clients < 1))) {
        std::cerr << "load_test [clients]\n";
        return 2;
    }
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;  // each client is one
    setrlimit(RLIMIT_NOFILE, &files);

    const auto folder =
        std::filesystem::temp_directory_path() / ("load_test_" + CipherUtility::RandomString(8));
    bool isFine = false;
    {
        const LocalServer server(folder);
        Scene::Load("scenes/LoadTest.scene");
        Application::RunFrame(0);
        auto& test = *TestLoginServer::Instance;
        test.ipAddressServerTestConfig = "http://" + server.Address();
        test.serverTestRegisterUrl = Join("ws://", server.Address(), "/login");
        test.serverTestGameUrl = Join("ws://", server.Address(), "/game");
        isFine = SignIn(test, clients, 10, "10 a second:", server);
        isFine = SignIn(test, clients, 1'000'000, "all at once:", server) && isFine;
        isFine = TestChat(server.Address(), clients) && isFine;
    }
    std::filesystem::remove_all(folder);
    return isFine ? 0 : 1;
}
