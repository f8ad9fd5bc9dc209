/*
 * Lets several processes run the tests of one program against a single server, each through a bad
 * line that is a process too. ReadWords has to come first, since the forks inherit the static
 * settings. PlayTogether then prepares the shared counters, forks a line and a game per player,
 * and drives the server's clock until the games have ended. Inside a game, the constructor joins
 * the common server, Meet keeps the players in step, and Report adds to the faults that the parent
 * returns.
 */
#include "tools/fellow/fellow.h"

#include "engine/canvas/input_field.h"
#include "tools/lines/bad_line.h"
#include "tools/lines/fork.h"

namespace {

/// What all of them know.
struct Party {
    // Each game raises only the entry at its own number and reads those of the others.
    std::atomic<int> steps[Fellow::most];
    std::atomic<int> faults;
};

Party* party;
std::string deployment;

/// For the server as fast as for the games.
void LetTimePass(LocalServer& server) {
    using Clock = std::chrono::steady_clock;
    static auto last = Clock::now();
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
    const auto now = Clock::now();
    const std::chrono::duration<double> passed = now - std::exchange(last, now);
    // The real time has passed for the server already, so only the rest is added: at speed 4, 10
    // ms bring 30 more, and at speed 1 nothing.
    server.Pass(TimeSpan::FromSeconds(passed.count() * (Fellow::speed - 1)));
}

}  // namespace

void Fellow::ReadWords(int count, char** words) {
    seed = static_cast<int>(std::random_device()() % 10'000);
    int* const values[]{&rounds, &players, &latest, &seed, &speed};
    for (int i = 1; i < count && i <= std::ssize(values); ++i) *values[i - 1] = std::atoi(words[i]);
    // Party::steps has room for this many, and a missing number, 0, becomes one player.
    players = std::clamp(players, 1, most);
    testing::InitGoogleTest();
}

int Fellow::PlayTogether(void (*makeContent)(const std::string& content)) {
    const TemporaryFolder folder;
    makeContent(folder.path + "/content");
    LocalServer server(folder.path + "/server", folder.path + "/content");
    return PlayTogether(server);
}

int Fellow::PlayTogether(LocalServer& server) {
    party = ShareWithForks<Party>();
    deployment = getenv("BOLTYARD_DEPLOYMENT");
    const auto address = server.Address();
    const int port = std::stoi(address.substr(address.find(':') + 1));
    const std::atomic<bool> isNarrow = false;
    std::vector<pid_t> games;
    for (number = 0; number < players; ++number) {
        // The line delays in real time while the games run faster, hence the division: 200 at
        // speed 4 gives a delay of 25.
        BadLine way({.delay = latest / 2.0 / speed, .jitter = 1}, port);
        const int ownPort = way.Port();
        line = Fork([&]() -> int { way.Run(isNarrow); });
        games.push_back(Fork([&] {
            BadLine::Take(ownPort, port);
            return RUN_ALL_TESTS();
        }));
    }
    for (const auto game : games) {
        // Asks without blocking, since the server's time has to go on while the games run.
        int status = 0;
        while (waitpid(game, &status, WNOHANG) == 0) LetTimePass(server);
        // A game that failed or crashed counts as one more fault, besides those it reported
        // itself.
        party->faults += status != 0;
    }
    std::printf("%d faults in %d rounds of %d players, number %d\n", party->faults.load(), rounds, players,
                seed);
    return party->faults;
}

// Numbers stay below 16, so no two players get the same seed, even with neighbouring ones: 3 gives
// 60 to 75, and 4 starts at 80.
Fellow::Fellow() : Wanderer(seed * 20 + number) {
    speed_ = speed;
    server.Kill();  // all play on the same one
    setenv("BOLTYARD_DEPLOYMENT", deployment.c_str(), 1);
}

void Fellow::EnterAs(const std::string& hero) {
    constexpr const char* classes[]{"Assassin", "Gunner", "Guardian"};
    SignIn();
    if (HasFatalFailure()) std::_Exit(1);
    Tap(Join("CreateCharacterPanel/", classes[number % 3]));
    Player::Find("CreateCharacterPanel/Who/Name")->Get<InputField>()->text = hero;
    Tap("CreateCharacterPanel/Create");
}

void Fellow::Meet() {
    // A barrier: at step 2 he waits until each entry is at least 2, and one who is already at 3
    // does not hold him up. All players must call it equally often, or the rest wait in vain and
    // leave with an error.
    const int step = ++party->steps[number];
    const auto isThere = [=](const auto& reached) { return reached >= step; };
    if (!Wait(400, [&] { return std::all_of(party->steps, party->steps + players, isThere); })) std::_Exit(1);
}

void Fellow::MeetAtHome() {
    GoHome();
    HearsTheServer();  // whose clock did not wait while a scene was loaded
    Meet();
}

void Fellow::Report(const std::string& fault) {
    ++party->faults;
    Wanderer::Report(fault);
}

int Fellow::CountFaults() { return party->faults; }
