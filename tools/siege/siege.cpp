// Guests who send whatever they like at any moment, beside honest players who must not notice it.
//     siege [seconds = 300] [guests = 10]
// The guests search, enter rooms and matches, delete heroes and accounts, sign in twice, hang up, and fill
// all requests with what they have seen in replies, or with nonsense. It ends with 1 when the server dies,
// when an honest player is refused something or waits for seconds, or when money is not what the book of
// money says.

#include <atomic>
#include <iostream>
#include <mutex>
#include <thread>

#include "game/data/account_records.h"
#include "game/data/inventory_records.h"
#include "game/data/ranking_records.h"
#include "game/data/reward_records.h"
#include "game/data/room_records.h"
#include "game/data/shop_records.h"
#include "game/data/social_records.h"
#include "server/account_store.h"
#include "server/tables.h"
#include "tests/journeys/local_server.h"
#include "tests/money_check.h"
#include "tests/temporary_folder.h"
#include "tools/siege/hostile_guest.h"

namespace {

using Clock = std::chrono::steady_clock;

constexpr const char* unreadable[] = {": expected ", "the number is too large", "this is no time"};

std::atomic<bool> isOver = false;
std::atomic<int> faults = 0;
std::mutex output;

// Counts each fault but prints no more than the first 20, so that a broken server does not flood
// the output. Main takes its exit code from the count, so the unprinted ones matter too.
void Complain(const std::string& what) {
    const std::lock_guard lock(output);
    if (++faults <= 20) std::cout << "FAULT: " << what << std::endl;
}

/// Replies that honest players have waited for.
class Times {
public:
    void Add(double milliseconds) {
        const std::lock_guard lock(mutex_);
        all_.push_back(milliseconds);
    }
    // Sums up the replies since the last call, then forgets them, so that the time alone and each
    // stretch under siege stand for themselves.
    void Print(const std::string& title) {
        const std::lock_guard lock(mutex_);
        // Without replies there is no line; size() - 1 would wrap round to a huge index.
        if (all_.empty()) return;
        std::ranges::sort(all_);
        // Takes the value at a share of the sorted list, rounded down: of 51 replies, 0.5 takes
        // index 25, 0.99 takes 49 and 1 takes the last, 50.
        const auto at = [this](double share) {
            return all_[static_cast<std::size_t>(share * (all_.size() - 1))];
        };
        std::printf("%-22s %6zu replies; half within %.1f ms, 99 of 100 within %.1f, all within %.1f\n",
                    title.c_str(), all_.size(), at(0.5), at(0.99), at(1));
        std::fflush(stdout);
        all_.clear();
    }

private:
    std::mutex mutex_;
    std::vector<double> all_;
};

/// Plays with a friend all the time, and looks at everything in between.
class HonestPair {
public:
    HonestPair(const std::string& address, const std::string& name, Times& times)
        : host_(address, name + "a"), guest_(address, name + "b"), times_(times) {
        for (auto* client : {&host_, &guest_}) {
            client->SignIn();
            client->CreateCharacter(client->device);
        }
    }

    void Play() {
        LookAround(host_);
        PlayInARoom();
        LookAround(guest_);
        FindAMatch(guest_);
    }

private:
    // Measures the whole call to the client. A refusal is a fault, but the reply goes back all the
    // same and the round goes on; an exception skips both the time and the check.
    template <class Reply = Respond, class Request = std::string>
    Reply Ask(Client& client, int key, const Request& request = {}) {
        const auto begin = Clock::now();
        const auto reply = client.Ask<Reply>(key, request);
        times_.Add(std::chrono::duration<double, std::milli>(Clock::now() - begin).count());
        if (reply.EC != 0)
            Complain(Join("request ", std::to_string(key), " was refused with ", std::to_string(reply.EC)));
        return reply;
    }

    void LookAround(Client& client) {
        for (const int key :
             std::vector<int>{NetworkKey::ServerTime, NetworkKey::Inventory, NetworkKey::ShopList,
                              NetworkKey::MailList, NetworkKey::DailyQuests, NetworkKey::RoomList,
                              NetworkKey::StarPoints, NetworkKey::Relationships}) {
            Ask(client, key);
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
        }
    }

    /// Waits for a push of this kind.
    template <class Record>
    Record Hear(Client& client, int key) {
        const auto end = Clock::now() + std::chrono::seconds(30);  // a search takes up to 20
        for (;;) {
            // The search comes before the look at the clock, so a push that arrived last is still
            // found when time is up.
            const auto push = std::ranges::find(client.pushes, key, &MessageFrame::key);
            if (push != client.pushes.end()) {
                // The text is copied first, because push points into the list that the next line
                // empties. Pushes of other kinds are lost with it, so one client cannot be asked
                // for two that have come together.
                const auto text = push->text;
                client.pushes.clear();
                return FromJson<Record>(text);
            }
            if (Clock::now() > end) throw std::runtime_error("nothing is heard of " + std::to_string(key));
            client.HasMessage() ? client.pushes.push_back(client.Receive())
                                : std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
    }

    void PlayInARoom() {
        // Old pushes must go, or Hear would take the room of an earlier round for the new one.
        for (auto* client : {&host_, &guest_}) client->pushes.clear();
        const std::string password = "4711";
        Ask(host_, NetworkKey::CreateRoom, CreateRoomRequest{"TEAM_DEATH_PRACTICE", 0, password});
        // The guest joins by the TId out of this push; the reply to CreateRoom is not used for it.
        const auto room = Hear<RoomRecord>(host_, NetworkKey::Room).TId;
        Ask(guest_, NetworkKey::JoinRoom, JoinRoomRequest{room, password});
        Ask(host_, NetworkKey::ChangeTeam, ChangeTeamRequest{1});
        Ask(guest_, NetworkKey::ChangeTeam, ChangeTeamRequest{2});
        Ask(guest_, NetworkKey::Ready);
        Ask(host_, NetworkKey::StartMatch, StartMatchRequest{0});
        Hear<MatchTimeNews>(guest_, NetworkKey::MatchTime);
        for (auto* client : {&host_, &guest_})
            Ask(*client, NetworkKey::LeaveRoom, LeaveRoomRequest{.L = goesOn});
    }

    /// With whoever comes; the hostile ones search too.
    void FindAMatch(Client& client) {
        // PlayInARoom brings Room pushes too; without this, one of them could pass for the match
        // that was found.
        client.pushes.clear();
        Ask(client, NetworkKey::AutoMatch, AutoMatchRequest{"TEAM_DEATH"});
        if (Hear<RoomRecord>(client, NetworkKey::Room).P.size() < 2) Complain("a match with nobody else");
        Ask(client, NetworkKey::LeaveRoom, LeaveRoomRequest{.L = goesOn});
    }

    // No offence, also when the match has begun before he came.
    static constexpr auto goesOn = LeaveRoomRequest::LeaveRoomType_LoadDataGameplayFailed;

    Client host_, guest_;
    Times& times_;
};

/// What the accounts hold must be what the book says, line by line.
void CheckMoney(const std::string& folder) {
    Database database(folder + "/accounts.db");
    if (const auto wrong = MoneyFaults(database); !wrong.empty()) Complain(wrong);
    std::puts("money, by request:");
    // Column 1 is 1 for gems and 0 for gold. Changes of 50, -30 and 20 make 3 times, 70 came, -30
    // went, at most 50. With one argument max goes over the group, with two it compares within a
    // row.
    auto sums = database.Ask(
        "SELECT request, purse = 'gems', count(*), sum(max(change, 0)), sum(min(change, 0)), max(change) "
        "FROM money"
        " GROUP BY 1, 2 ORDER BY 4 DESC");
    while (sums.Next()) {
        std::printf("  %3ld %s %6ld times, %9ld came and %9ld went, at most %ld at once\n", sums.Number(0),
                    sums.Number(1) ? "gems" : "gold", sums.Number(2), sums.Number(3), sums.Number(4),
                    sums.Number(5));
    }
}

/// What requests have failed with, besides records that could not be read: the server has gone on, but nobody
/// has thought of it.
void PrintErrors(const std::string& folder) {
    std::map<std::string, int> errors;
    for (const auto* file : {"/log.txt", "/log.1.txt"}) {
        std::ifstream log(folder + file);
        for (std::string line; std::getline(log, line);) {
            const auto sign = line.find("[error] ");
            const auto isThere = [&](const char* text) { return line.find(text) != line.npos; };
            // An error is known by the text after the sign, whose 8 characters are skipped, cut to
            // 200: messages that differ later than that count as one kind.
            if (sign != line.npos && std::ranges::none_of(unreadable, isThere))
                ++errors[line.substr(sign + 8, 200)];
        }
    }
    std::printf("%zu kinds of errors in its log\n", errors.size());
    for (const auto& [text, count] : errors) std::printf("  %5d %s\n", count, text.c_str());
}

}  // namespace

int main(int count, char** words) {
    int seconds = 300, guests = 10;
    if ((count > 1 && !ReadNumber(words[1], seconds)) || (count > 2 && !ReadNumber(words[2], guests))) {
        std::cerr << "siege [seconds] [guests]\n";
        return 2;
    }
    LoadTables();
    const TemporaryFolder folder;
    LocalServer server(folder.path + "/server");
    Times times;
    std::vector<std::thread> threads;
    // Sleeps second by second and looks after the server each time. Signal 0 just asks whether the
    // process exists, and one that has ended still does until waitpid collects it. waitpid gives 0
    // while it runs; otherwise the raw status is printed, where an exit code of 1 shows as 256.
    const auto wait = [&](int length) {
        for (int i = 0; i < length && kill(server.Process(), 0) == 0; ++i) {
            std::this_thread::sleep_for(std::chrono::seconds(1));
            int status = 0;
            if (waitpid(server.Process(), &status, WNOHANG) == 0) continue;
            Complain("the server has ended with status " + std::to_string(status));
            // Leaves without joining: std::exit does not destroy main's locals, among them threads
            // whose destructors would terminate the program while they can still be joined.
            std::exit(1);
        }
    };
    for (const std::string name : {"Honest1", "Honest2"}) {
        // The name is copied, since the loop variable is gone before the thread ends. An error
        // ends the pair, and the outer loop makes a new one with the same names; errors after the
        // end are not counted.
        threads.emplace_back([&, name] {
            while (!isOver) {
                try {
                    HonestPair pair(server.Address(), name, times);
                    while (!isOver) pair.Play();
                } catch (const std::exception& error) {
                    if (!isOver) Complain(Join(name, ": ", error.what()));
                }
            }
        });
    }
    // The honest pairs play alone first, for times to compare with. This comes on top of the
    // seconds asked for: 300 make 320 in all.
    wait(std::min(seconds, 20));
    times.Print("alone:");
    std::atomic<long> sent = 0;
    for (int i = 0; i < guests; ++i) {
        threads.emplace_back([&, i] {
            HostileGuest guest(server.Address(), i);
            while (!isOver) sent += guest.Act();
        });
    }
    // Cuts the siege into minutes with a line of times for each: 130 seconds make 60, 60 and 10.
    for (int left = seconds; left > 0; left -= 60) {
        wait(std::min(left, 60));
        times.Print("under siege:");
    }
    // The order matters: first the sign to stop, then the joins while the server still answers,
    // since honest players finish their round. Then the server goes, and its database and log are
    // read when it no longer writes them.
    isOver = true;
    for (auto& thread : threads) thread.join();
    server.Kill();
    std::printf("%ld hostile messages\n", sent.load());
    CheckMoney(folder.path + "/server");
    PrintErrors(folder.path + "/server");
    std::cout << (faults == 0 ? "the server has held" : std::to_string(faults) + " faults") << std::endl;
    return faults == 0 ? 0 : 1;
}
