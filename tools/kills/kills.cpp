// Kills servers and players at random moments, again and again. Each player writes down what his server has
// confirmed, and compares it with his account when he comes back: nothing may be lost or done twice. In the
// end all money must be what the book of money says.
//     kills [of servers = 100] [of players = 100] [number: the same one does the same again] [servers = 4]
// It ends with 1 when something is wrong.

#include <sys/wait.h>

#include <chrono>
#include <thread>

#include "engine/data/text.h"
#include "server/tables.h"
#include "tests/journeys/local_server.h"
#include "tests/money_check.h"
#include "tests/temporary_folder.h"
#include "tools/kills/careful_player.h"
#include "tools/lines/fork.h"

namespace {

constexpr int playersOfAServer = 3;

void Wait(int milliseconds) { std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds)); }

/// A server and its players.
class World {
public:
    World(unsigned number, Tally& tally) : chance_(number), tally_(tally) {
        for (int i = 0; i < playersOfAServer; ++i) {
            // Accounts and heroes must exist before MakeRich, which changes the accounts 1 to 3
            // and their first heroes. The players are forked last, when the server runs again.
            Client client(server_.Address(), NameOf(i));
            client.SignIn();
            client.CreateCharacter(NameOf(i));
        }
        MakeRich();
        for (int i = 0; i < playersOfAServer; ++i) StartPlayer(i);
    }
    ~World() {
        for (const auto player : players_) EndPlayer(player);
    }

    void KillServer() {
        WaitForDeeds(Below(30));
        server_.Kill();
        // One time in four, and after that again one time in four, the server is launched and
        // killed within 150 ms, so it also has to cope with a start cut short.
        while (Below(4) == 0) {  // also while it starts
            const int output = server_.Launch();
            Wait(Below(150));
            server_.Kill();
            close(output);
        }
        server_.Start();
    }

    void KillPlayer() {
        WaitForDeeds(Below(10));
        const int player = Below(playersOfAServer);
        // The old process has to be gone before the new one starts, because both would write the
        // same book.
        EndPlayer(players_[player]);
        StartPlayer(player);
    }

    /// That the players may do until then; how long it takes is the machine's business.
    void WaitForDeeds(int count) {
        // The tally lies in memory shared with the players' processes, so it grows here while they
        // play. The limit of 5000 rounds lets the world go on even if nothing more is confirmed.
        const long end = tally_.confirmed + count;
        for (int i = 0; i < 5000 && tally_.confirmed < end; ++i) {
            if (i % 20 == 0) server_.Pass(TimeSpan::FromSeconds(1));
            Wait(1);
        }
        std::this_thread::sleep_for(std::chrono::microseconds(Below(5000)));
    }

    void BeginAnotherDay() { server_.Pass(TimeSpan::FromDays(1)); }

    /// Empty when all is well.
    std::string FaultsOfStorage() {
        // With the server killed, it cannot change the accounts while they are read. It is not
        // started again, so this has to be the last thing asked of a world.
        server_.Kill();
        Database database(folder_.path + "/server/accounts.db");
        auto rows = database.Ask("PRAGMA integrity_check");
        const bool isWhole = rows.Next() && rows.Text(0) == "ok";
        return isWhole ? MoneyFaults(database) : "the storage is damaged";
    }

private:
    static std::string NameOf(int player) { return "Player" + std::to_string(player); }

    void MakeRich() {
        server_.Kill();
        {
            // In a block of its own, so that the database is closed before the server starts
            // again.
            Database database(folder_.path + "/server/accounts.db");
            for (int id = 1; id <= playersOfAServer; ++id) {
                ChangeAccount(database, id, [](Account& account) {
                    account.Gems = 1'000'000;
                    account.Characters.at(0).Gold = 100'000'000;
                    account.Characters.at(0).Experience = 100'000;
                });
            }
        }
        server_.Start();
    }

    void StartPlayer(int player) {
        // Drawn here and not in the child: the child has a copy of chance_, so the parent's would
        // not move on, and players started one after the other could get the same number.
        const unsigned number = chance_();
        players_[player] = Fork([&]() -> int {
            CarefulPlayer(server_.Address(), NameOf(player), Join(folder_.path, "/", NameOf(player)), number,
                          tally_)
                .Play();
        });
    }
    static void EndPlayer(pid_t player) {
        // SIGKILL cannot be caught, so the player has no chance to tidy up; waitpid returns when
        // he is gone and leaves no zombie.
        kill(player, SIGKILL);
        waitpid(player, nullptr, 0);
    }

    int Below(int end) { return static_cast<int>(chance_() % end); }

    // Members are destroyed in reverse order, so the server goes before the folder in which its
    // files lie.
    const TemporaryFolder folder_;
    LocalServer server_{folder_.path + "/server"};
    std::mt19937 chance_;
    Tally& tally_;
    pid_t players_[playersOfAServer]{};
};

void Run(int servers, int players, unsigned number, Tally& tally) {
    World world(number, tally);
    std::mt19937 chance(number);
    while (servers + players > 0) {
        // Drawn in proportion to what is left: with 1 server and 3 players the chance of a server
        // is 1 in 4. Both numbers reach 0 exactly.
        const bool isServer = static_cast<int>(chance() % (servers + players)) < servers;
        isServer ? world.KillServer() : world.KillPlayer();
        --(isServer ? servers : players);
        if (chance() % 50 == 0) world.BeginAnotherDay();
    }
    Wait(1000);  // the last ones look too
    if (const auto faults = world.FaultsOfStorage(); !faults.empty()) {
        ++tally.faults;
        std::puts(Join("!! ", faults).c_str());
    }
}

}  // namespace

int main(int count, char** words) {
    const auto number = [&](int place, int otherwise) {
        return count > place ? std::atoi(words[place]) : otherwise;
    };
    const int servers = number(1, 100), players = number(2, 100),
              seed = number(3, static_cast<int>(std::random_device()() % 10'000)),
              worlds = std::max(number(4, 4), 1);
    LoadTables();
    // Anonymous shared memory stays common after a fork, so what the worlds and their players
    // count can be summed up here; ordinary memory would be copied.
    void* shared =
        mmap(nullptr, sizeof(Tally) * worlds, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    auto* tallies = new (shared) Tally[worlds];
    const auto begin = std::chrono::steady_clock::now();
    for (int i = 0; i < worlds; ++i) {
        // Divides whole numbers without loss: 100 among 3 worlds gives 33, 33 and 34.
        const auto share = [&](int all) { return all * (i + 1) / worlds - all * i / worlds; };
        Fork([&] { return Run(share(servers), share(players), seed * 100 + i, tallies[i]), 0; });
    }
    bool areAllWell = true;
    // wait fails once no child is left. A status other than 0 is an exit code or a signal, so a
    // world that crashes without counting a fault still fails the run.
    for (int status = 0; wait(&status) > 0;) areAllWell = areAllWell && status == 0;
    const auto sum = [&](std::atomic<long> Tally::*count) {
        long all = 0;
        for (int i = 0; i < worlds; ++i) all += tallies[i].*count;
        return all;
    };
    const std::chrono::duration<double> seconds = std::chrono::steady_clock::now() - begin;
    std::printf(
        "number %d: %d servers and %d players killed in %.0f s; %ld visits, %ld deeds confirmed, %ld refused,"
        " %ld done without an answer, %ld not done; %ld faults\n",
        seed, servers, players, seconds.count(), sum(&Tally::visits), sum(&Tally::confirmed),
        sum(&Tally::refused), sum(&Tally::doneUnanswered), sum(&Tally::notDone), sum(&Tally::faults));
    return areAllWell && sum(&Tally::faults) == 0 ? 0 : 1;
}
