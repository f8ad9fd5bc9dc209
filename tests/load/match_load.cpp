/*
 * Fills a running game-server with matches of simulated players and judges what comes back. A
 * Fight signs in ten Fighters, brings them into one room and starts the match; ForEach spreads
 * such fights over threads. PlayWholeMatches then lets Play move and shoot until each player has
 * heard a result, which IsRight compares. MeasureMatches keeps its fights busy for half a minute
 * instead: Move writes the time of sending into each message, and listening threads read it back
 * to get the delay. Both ends take that time from Now, so they must run in one process.
 */
#include "tests/load/match_load.h"

#include <thread>

#include "engine/data/random.h"
#include "engine/data/text.h"
#include "game/data/match_records.h"
#include "game/data/match_result_records.h"
#include "game/data/room_records.h"
#include "tests/client.h"
#include "tests/load/process.h"

namespace {

constexpr int playersOfAMatch = 10, threadCount = 8;

/// Since the first call: it travels in place of an angle, and the server takes no large ones.
double Now() {
    using Clock = std::chrono::steady_clock;
    // The first caller fixes the beginning, whichever thread it is on; the language makes this
    // initialisation safe between threads.
    static const auto begin = Clock::now();
    return std::chrono::duration<double>(Clock::now() - begin).count();
}

std::string TextOf(Vec3 place) {
    return Join(std::to_string(place.x), "/", std::to_string(place.y), "/", std::to_string(place.z));
}

/// One who runs to a goal and shoots on the way. He does not look at the map.
struct Fighter {
    Fighter(const std::string& address, const std::string& name) : client(address, name), name(name) {
        client.SignIn();
        client.CreateCharacter(name);
    }

    // Goes as far as the time since the last step allows: after 0.1 s that is 0.35 units. A goal
    // nearer than this is taken as it is, so nobody runs past it.
    void Move() {
        constexpr float speed = 3.5f;
        const double now = Now();
        const Vec3 way = goal - position;
        const auto step = static_cast<float>(now - std::exchange(movedAt, now)) * speed;
        position = Length(way) <= step ? goal : position + Unit(way) * step;
        const auto clock = std::to_string(now - start);
        // The first part of R is the time of sending. MeasureMatches reads it back from what the
        // others receive, so its place in the text must stay the same there and here.
        client.Send(NetworkKey::MoveSamples,
                    ToJson(MoveSamplesRequest{
                        .SP = Join(TextOf(position), "&", clock, "&0&", std::to_string(team), "&0&0&False"),
                        .R = std::to_string(now) + "/0/0",
                        .V = Join(TextOf(Unit(way) * speed), "&", TextOf(goal))}));
    }
    // Claims a hit without looking whether anything is in the way. The call that finds the
    // magazine empty only asks for a reload, and calls within the next two seconds do nothing.
    void Shoot(const Fighter& target) {
        if (ammo == 0) {
            client.Send(NetworkKey::ReloadWeapon, ToJson(ReloadWeaponRequest{.W = 0}));
            reloadedAt = Now() + 2;
            // Filled at once, so that the reload is asked for a single time; reloadedAt holds back
            // the shots until then.
            ammo = 30;
        }
        if (Now() < reloadedAt) return;
        --ammo;
        client.Send(NetworkKey::Fire);
        client.Send(NetworkKey::HitPlayer, ToJson(HitPlayerRequest{.W = 0,
                                                                   .I = ++bullet,
                                                                   .PA = target.name,
                                                                   .SP = TextOf(target.position),
                                                                   .B = 3,
                                                                   .D = Length(target.position - position)}));
    }

    /// The server takes no moves from elsewhere.
    void HearOfPlace() {
        // What has already been pushed is heard first, since the spawn may be among it. The
        // exchange empties the list, so nothing is heard twice.
        for (const auto& message : std::exchange(client.pushes, {})) Hear(message);
        while (aliveAt == 0) Hear(client.Receive());
    }

    void Hear(const MessageFrame& message) {
        if (message.key == NetworkKey::PlayerSpawned) {
            const auto spawn = FromJson<PlayerSpawnedNews>(message.text);
            if (spawn.P != name) return;
            // The place stands before the first "&": "1/0/5&..." gives x 1, y 0 and z 5.
            const auto parts = Parts(std::string_view(spawn.N).substr(0, spawn.N.find('&')), '/');
            ReadNumber(parts.at(0), position.x);
            ReadNumber(parts.at(1), position.y);
            ReadNumber(parts.at(2), position.z);
            aliveAt = Now() + 1;
        } else if (message.key == NetworkKey::PlayerHit) {
            const auto hit = FromJson<PlayerHitNews>(message.text);
            // Later than any clock here will show, so he waits until news of his next spawn sets a
            // real time.
            if (hit.PA == name && hit.HP == 0) aliveAt = 1e300;
        } else if (message.key == NetworkKey::MatchResult) {
            result = FromJson<MatchResultNews>(message.text);
        }
    }

    Client client;
    std::string name;
    int team = 0, ammo = 30, bullet = 0;
    Vec3 position, goal;
    // All in seconds of Now. An aliveAt of 0 means that he has not spawned yet, and HearOfPlace
    // waits for as long as it is.
    double start = 0, movedAt = 0, reloadedAt = 0, aliveAt = 0;
    std::optional<MatchResultNews> result;
};

struct Fight {
    /// They meet in a room, and the match begins in 10 seconds.
    Fight(const std::string& address, int number, const std::string& mode) : mode(mode) {
        // 0 until the server has told the number of the room, which the other nine need in order
        // to join.
        std::int64_t room = 0;
        for (int i = 0; i < playersOfAMatch; ++i) {
            // The number of the match keeps the names apart: F12x3 is the fourth player of match
            // 12.
            const auto name = Join("F", std::to_string(number), "x", std::to_string(i));
            auto& fighter = *players.emplace_back(std::make_unique<Fighter>(address, name));
            auto& client = fighter.client;
            if (i == 0) {
                client.Ask(NetworkKey::CreateRoom, CreateRoomRequest{mode});
                while (room == 0) {
                    const auto message = client.Receive();
                    if (message.key == NetworkKey::Room) room = FromJson<RoomRecord>(message.text).TId;
                }
            } else {
                client.Ask(NetworkKey::JoinRoom, JoinRoomRequest{room});
                client.Ask(NetworkKey::Ready);
            }
            // Even places are team 1, odd ones team 2. Play and MeasureMatches count on this when
            // they choose flags and targets by index.
            fighter.team = i % 2 + 1;
            client.Ask(NetworkKey::ChangeTeam, ChangeTeamRequest{fighter.team});
        }
        // Comes after the loop, when all the others have joined and said that they are ready.
        if (players[0]->client.Ask(NetworkKey::StartMatch, StartMatchRequest{}).EC != 0)
            throw std::runtime_error("a match does not begin");
        for (const auto& player : players) {
            player->HearOfPlace();
            player->start = player->movedAt = Now() + 10;
        }
    }

    std::string mode;
    std::vector<std::unique_ptr<Fighter>> players;
};

/// Calls for each number, on several threads.
void ForEach(int count, const std::function<void(int)>& step) {
    // The threads join when this list goes out of scope, so the call returns after the last step,
    // and holding the step by reference is sound. With a count of 20, thread 3 takes 3, 11 and 19.
    std::vector<std::jthread> threads;
    for (int thread = 0; thread < threadCount; ++thread) {
        threads.emplace_back([=, &step] {
            for (int i = thread; i < count; i += threadCount) step(i);
        });
    }
}

/// The first team goes to the zones, the second one stays where it is. Everybody shoots.
void Play(Fight& fight) {
    // Of the first map
    const Vec3 flags[] = {{-7.6f, 0, 15.8f}, {17.2f, 1.8f, 0}, {-16.6f, 0, 0}, {-7.6f, 0, -15.8f}};
    const bool isOccupy = fight.mode == "OCCUPY_PRACTICE", isFight = fight.mode == "TEAM_DEATH_PRACTICE";
    auto& players = fight.players;
    const auto isOver = [&] {
        return std::ranges::all_of(players, [](const auto& each) { return each->result.has_value(); });
    };
    // A match without an end by then leaves results empty, and IsRight turns that into a failure.
    const double end = Now() + 330;
    for (int turn = 0; !isOver() && Now() < end; ++turn) {
        for (int i = 0; i < playersOfAMatch; ++i) {
            auto& player = *players[i];
            while (player.client.HasMessage()) player.Hear(player.client.Receive());
            if (player.result || Now() < std::max(player.start, player.aliveAt)) {
                // Keeps the time of waiting out of the next step; otherwise he would leap as far
                // as he could have run meanwhile.
                player.movedAt = Now();
                continue;
            }
            // The five of team 1 have the even indices, so they go to flags 0, 1, 2, 3 and 0
            // again. In the mode with one zone they go to the origin.
            player.goal =
                player.team == 1 && !isFight ? isOccupy ? flags[i / 2 % 4] : Vec3() : player.position;
            player.Move();
            const auto& target = *players[Random::Between(0, playersOfAMatch)];
            // Whoever draws somebody of his own team, or himself, lets the turn pass. Outside the
            // team fight only team 1 shoots.
            if (target.team != player.team && (isFight || player.team == 1)) player.Shoot(target);
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
}

bool IsRight(const Fight& fight) {
    const auto& first = fight.players[0]->result;
    if (!first) return false;
    const auto isPaid = [](const auto& row) { return row->EXP > 0; };
    const auto isSame = [&](const auto& player) {
        // Compared as JSON, so a difference in any written field counts, not just another winner.
        return player->result && ToJson(*player->result) == ToJson(*first);
    };
    return first->LP.size() == playersOfAMatch && std::ranges::all_of(first->LP, isPaid) &&
           std::ranges::all_of(fight.players, isSame);
}

}  // namespace

bool PlayWholeMatches(const std::string& address) {
    const std::string modes[] = {"TEAM_DEATH_PRACTICE", "CONTENTION_PRACTICE", "OCCUPY_PRACTICE"};
    bool isFine = true;
    std::mutex mutex;
    ForEach(3, [&](int i) {
        Fight fight(address, 9000 + i, modes[i]);
        // Leaves out the ten seconds before the match begins, so the printed time is that of the
        // fight.
        const double begin = Now() + 10;
        Play(fight);
        // Three matches end on threads of their own; the lock guards isFine and keeps the printed
        // lines whole.
        const std::lock_guard lock(mutex);
        const bool isRight = IsRight(fight);
        isFine = isFine && isRight;
        const auto& result = fight.players[0]->result;
        std::printf("%-20s %s after %.0f s; winner %d, best player %s with %d points\n", modes[i].c_str(),
                    isRight ? "ended for all ten" : "ENDED WRONGLY", Now() - begin,
                    result ? static_cast<int>(result->W) : -1, result ? result->MW.c_str() : "",
                    result && !result->LP.empty() ? result->LP[0]->MP : 0);
    });
    return isFine;
}

bool MeasureMatches(const std::string& address, int matches, int serverProcess) {
    constexpr double seconds = 30;
    const std::string modes[] = {"TEAM_DEATH_PRACTICE", "CONTENTION_PRACTICE", "OCCUPY_PRACTICE"};
    // Has its full size beforehand, so each thread fills its own places without a lock.
    std::vector<std::unique_ptr<Fight>> fights(matches);
    ForEach(matches, [&](int i) { fights[i] = std::make_unique<Fight>(address, i, modes[i % 3]); });
    // One second more than the countdown that each Fight sets for its players.
    std::this_thread::sleep_for(std::chrono::seconds(11));

    // Some are listened to as they speak; the others only take what comes.
    std::vector<double> times;
    std::mutex mutex;
    std::atomic<bool> isOver = false;
    std::vector<std::jthread> listeners;
    // About ten matches get a listener: of 100 each tenth, of 25 each second one, which makes 13,
    // and of fewer than 20 every one.
    const int every = std::max(matches / 10, 1);
    for (int i = 0; i < matches; i += every) {
        listeners.emplace_back([&, i] {
            auto& client = fights[i]->players[0]->client;
            // Collected without the lock and merged once at the end, so that listeners do not wait
            // for each other while they measure.
            std::vector<double> own;
            while (!isOver) {
                const auto message = client.Receive();
                if (message.key < 0) break;
                double sentAt = 0;
                if (message.key == NetworkKey::OtherPlayerMoved &&
                    ReadNumber(Parts(FromJson<OtherPlayerMovedNews>(message.text).R, '/').at(0), sentAt))
                    own.push_back(Now() - sentAt);
            }
            const std::lock_guard lock(mutex);
            times.insert(times.end(), own.begin(), own.end());
        });
    }
    std::atomic<int> received = 0;
    const double processorBefore = ProcessorSeconds(serverProcess), begin = Now();
    // With as many numbers as threads, each thread gets one and serves the same matches
    // throughout, so no two of them send for the same player.
    ForEach(threadCount, [&](int thread) {
        while (Now() < begin + seconds) {
            const double turn = Now();
            for (int i = thread; i < matches; i += threadCount) {
                for (int p = 0; p < playersOfAMatch; ++p) {
                    auto& player = *fights[i]->players[p];
                    if (p == 0 && i % every == 0) continue;  // the listeners only listen
                    while (player.client.HasMessage()) {
                        // Taken but not given to Hear: positions and lives stay as they were at
                        // the beginning.
                        player.client.ReceiveBytes();
                        ++received;
                    }
                    // He stays where he is, but still sends a move each turn for the others to
                    // see.
                    player.goal = player.position;
                    player.Move();
                    // Those of the own team stay alive, and everybody hears of it all the same.
                    if (p > 1 && Random::Between(0, 6) == 0) player.Shoot(*fights[i]->players[p % 2]);
                }
            }
            // Counts the work of the turn into its 0.1 s: after 30 ms it sleeps for 70. A late
            // turn gives a negative time, which does not wait at all.
            std::this_thread::sleep_for(std::chrono::duration<double>(turn + 0.1 - Now()));
        }
    });
    // Processor time per second of the measurement: 45 s used within 30 s are 1.5 processors.
    const double processor = (ProcessorSeconds(serverProcess) - processorBefore) / (Now() - begin);
    isOver = true;
    // Must follow isOver: a listener that got this message earlier would go back to waiting in
    // Receive.
    for (const auto& fight : fights) fight->players[1]->Move();  // one more message ends each listener
    // Joins the listeners, which add their times as they end; sorting has to wait for that.
    listeners.clear();
    std::ranges::sort(times);
    // Needs sorted times. Of 200, a share of 0.99 picks index 198; the factor turns seconds into
    // milliseconds.
    const auto at = [&](double share) { return times.empty() ? 0 : times[share * times.size()] * 1000; };
    std::printf(
        "%d matches of ten: %.0f messages a second to the players; a move is seen by others within %.1f ms "
        "by "
        "half of them, 99 of 100 within %.1f ms; the server has %.0f MB and uses %.2f processors\n",
        matches, received / seconds, at(0.5), at(0.99), MegabytesOf(serverProcess, "VmRSS"), processor);
    return !times.empty();
}
