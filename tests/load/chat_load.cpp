/*
 * Measures how long chat messages take between many simulated players, in calm rounds and in
 * rounds where one more player floods the world channel. Talkers come in pairs of friends, and
 * each text is the moment of its sending, from which the receiver computes the delay. Talk runs
 * one round on several threads and returns the collected Times; TestChat adds up the rounds,
 * prints them and decides whether enough messages arrived.
 */
#include "tests/load/chat_load.h"

#include <thread>

#include "engine/data/text.h"
#include "game/data/social_records.h"
#include "tests/client.h"

namespace {

using Clock = std::chrono::steady_clock;

constexpr auto world = "English_1";
constexpr int threadCount = 8, seconds = 10, rounds = 3;

// Steady time has no meaning outside this machine's run, but sender and receiver share one
// process, so the difference between two readings is the delay.
std::int64_t Now() {
    return std::chrono::duration_cast<std::chrono::microseconds>(Clock::now().time_since_epoch()).count();
}

/// How long messages took, in microseconds.
struct Times {
    std::vector<std::int64_t> world, direct;
    int sent = 0, refused = 0;

    void Add(const Times& other) {
        world.insert(world.end(), other.world.begin(), other.world.end());
        direct.insert(direct.end(), other.direct.begin(), other.direct.end());
        sent += other.sent;
        refused += other.refused;
    }
};

struct Talker {
    // Must stay first: id is built from client.device, and members are constructed in the order of
    // their declaration.
    Client client;
    std::string id, friendsId;

    // number ^ 1 pairs neighbours: 6 gets 7 and 7 gets 6. Ids are formed the same way on both
    // sides, so a talker knows his friend's before that one exists.
    Talker(const std::string& address, int number)
        : client(address, "talker" + std::to_string(number)),
          id("guest of " + client.device),
          friendsId("guest of talker" + std::to_string(number ^ 1)) {
        client.SignIn();
        client.CreateCharacter("Talker" + std::to_string(number));
        client.Ask(NetworkKey::FriendService, FriendServiceRequest{.FI = id, .FN = id});
        client.Ask(NetworkKey::JoinChannel, ChannelRequest{world});
    }

    void Write(bool toWorld) { Write(toWorld, std::to_string(Now())); }
    void Write(bool toWorld, const std::string& text) {
        // The condition picks the field as well as its value. A direct message has no channel
        // name, and by that Hear tells the two kinds apart.
        ServiceMessage message{.Text = text};
        (toWorld ? message.ChannelName : message.RecipientId) = toWorld ? world : friendsId;
        client.Send(NetworkKey::SendMessage, ToJson(message));
    }

    // Empties what has arrived without waiting for more. Answers to his own messages raise sent
    // and refused; messages from others give a delay.
    void Hear(Times& times) {
        while (client.HasMessage()) {
            const auto message = client.Receive();
            if (message.key == NetworkKey::SendMessage) {
                ++times.sent;
                times.refused += FromJson<Respond>(message.text).EC != 0;
            }
            if (message.key != NetworkKey::MessageReceived) continue;
            const auto heard = FromJson<ServiceMessage>(message.text);
            // Stays 0 for a text that is no time, such as that of the flood, and then no delay is
            // recorded.
            std::int64_t sentAt = 0;
            ReadNumber(heard.Text, sentAt);
            if (sentAt != 0)
                (heard.ChannelName.empty() ? times.direct : times.world).push_back(Now() - sentAt);
        }
    }
};
using Talkers = std::vector<std::unique_ptr<Talker>>;

/// Does it for all players, on several threads.
void ForEach(Talkers& talkers, const std::function<void(std::unique_ptr<Talker>&, int)>& step) {
    // Thread 2 of 8 takes talkers 2, 10, 18 and so on, so no talker is shared between threads. The
    // vector joins its threads when it is destroyed, so every step is done when the call returns.
    std::vector<std::jthread> threads;
    for (int thread = 0; thread < threadCount; ++thread) {
        threads.emplace_back([&, thread] {
            for (auto i = thread; i < std::ssize(talkers); i += threadCount) step(talkers[i], i);
        });
    }
}

/// Each writes to his friend once a second, and in turn one of them to all.
Times Talk(Talkers& talkers) {
    Times all;
    std::mutex mutex;
    const auto begin = Now();
    std::vector<std::jthread> threads;
    for (int thread = 0; thread < threadCount; ++thread) {
        threads.emplace_back([&, thread] {
            Times times;
            std::vector<int> written(talkers.size());
            // Writing ends within the first 10 seconds; the 2 more are for hearing what is still
            // on its way.
            for (auto now = begin; now < begin + (seconds + 2) * 1'000'000; now = Now()) {
                for (auto i = thread; i < std::ssize(talkers); i += threadCount) {
                    // Spreads the writers over each second: of 200, number 50 writes at 0.25,
                    // 1.25, 2.25 and so on.
                    const auto due = written[i] + static_cast<double>(i) / talkers.size();
                    if (written[i] < seconds && (now - begin) / 1e6 >= due) {
                        // Number 0 sends his first message to the world, number 1 his second, up
                        // to number 9 his tenth. This makes one world message a second, each in
                        // place of a direct one.
                        talkers[i]->Write(written[i] == i);
                        ++written[i];
                    }
                    talkers[i]->Hear(times);
                }
                std::this_thread::sleep_for(std::chrono::microseconds(200));
            }
            const std::lock_guard lock(mutex);
            all.Add(times);
        });
    }
    // Joins the threads, which add to all as they end; returning earlier would lose their times.
    threads.clear();
    return all;
}

void Tell(const char* title, std::vector<std::int64_t>& times) {
    std::ranges::sort(times);
    // Needs the sorted order. Of 250 times, 0.5 picks index 125 and 0.99 index 247; with none it
    // gives 0.
    const auto at = [&](double share) { return times.empty() ? 0 : times[share * times.size()] / 1000.0; };
    std::printf("%-34s %6zu arrived; half within %.1f ms, 99 of 100 within %.1f ms\n", title, times.size(),
                at(0.5), at(0.99));
}

}  // namespace

bool TestChat(const std::string& address, int players) {
    // Rounded down to an even number, as 7 to 6, so that nobody lacks a partner.
    Talkers talkers(players / 2 * 2);
    ForEach(talkers, [&](auto& talker, int number) { talker = std::make_unique<Talker>(address, number); });
    // First the even numbers ask and then the odd ones, so the two friends of a pair never ask at
    // the same time.
    for (const bool isSecond : {false, true}) {
        ForEach(talkers, [&](auto& talker, int number) {
            if (number % 2 == isSecond)
                talker->client.Ask(NetworkKey::AddFriend, Relationship{.MemberId = talker->friendsId});
        });
    }

    // In turns, for what else the machine does slows both.
    Times calm, flooded, flood;
    for (int round = 0; round < rounds; ++round) {
        calm.Add(Talk(talkers));
        // A number above those of the talkers, and a new one each round: with 200 players 202, 203
        // and 204.
        Talker flooder(address, players + 2 + round);
        std::atomic<bool> isOver = false;
        std::jthread flooding([&] {
            while (!isOver) {
                flooder.Write(true, "flood");  // how long his own messages take does not count
                flooder.Hear(flood);
            }
        });
        flooded.Add(Talk(talkers));
        // Ends the flood; flooding is joined at the end of the round, before isOver and flooder
        // are destroyed, and would otherwise wait for ever.
        isOver = true;
    }
    Tell("world channel:", calm.world);
    Tell("between friends:", calm.direct);
    Tell("world channel, one floods it:", flooded.world);
    Tell("between friends meanwhile:", flooded.direct);
    std::printf("the flood: %d messages, %d of them refused\n", flood.sent, flood.refused);
    double load = 0;
    getloadavg(&load, 1);
    std::printf("%.0f threads wanted one of the machine's %u processors\n", load,
                std::thread::hardware_concurrency());

    // 200 talkers give 6,000 messages. In the flooded rounds only direct ones are counted, so the
    // 10 world messages of each round, 30 in all, are taken off; a refused message counts as
    // accounted for.
    const auto expected = talkers.size() * seconds * rounds;
    return calm.world.size() + calm.direct.size() >= expected &&
           flooded.direct.size() + flooded.refused >= expected - seconds * rounds;
}
