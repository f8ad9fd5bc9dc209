// Plays whole matches without a window, by levels of the player and maps, and prints how they went on
// average:
//     matches [matches of each = 3] [levels = 1,5,11,21,30,46] [maps = 0,1,2,3, as the trial counts them]
//             [frames a second = 60]

#include <cstdio>

#include "engine/application.h"
#include "engine/data/text.h"
#include "engine/log/log.h"
#include "game/data/match_result_records.h"
#include "game/match/gameplay.h"
#include "game/net/network_manager.h"
#include "tests/whole_match.h"

namespace {

// Sums over all matches of one map and level; Print divides them by the number of matches. Only
// longestStand is a maximum.
struct Summary {
    int matches = 0, endedByClock = 0, unfit = 0;
    float seconds = 0, firstScore = 0, secondScore = 0, wins = 0, kills = 0, deaths = 0;
    std::map<SubItemType, int> weapons;
    std::map<ClassType, WholeMatch::Life> lives;
    float longestStand = 0;

    // To be called while the match still exists, because half of the figures come from the current
    // Gameplay.
    void Add(const WholeMatch& match) {
        const auto& person = *Gameplay::Current->Book.scores.at(NetworkManager::PlayerData->N);
        ++matches;
        // A first score below 30 means that time ran out before the goal was reached.
        endedByClock += match.FirstScore() < 30;
        // One reason is enough, and several count once: 30:20 after 200 seconds is unfit for being
        // short, 30:12 after 250 for being uneven.
        unfit += match.FirstScore() < 30 || match.SecondScore() < 15 || match.seconds < 210;
        seconds += match.seconds;
        firstScore += static_cast<float>(match.FirstScore());
        secondScore += static_cast<float>(match.SecondScore());
        // A draw is not a win.
        wins += Gameplay::Current->TeamScore1 > Gameplay::Current->TeamScore2;
        kills += person.K;
        deaths += person.D;
        longestStand = std::max(longestStand, match.longestStand);
        for (const auto& [weapon, count] : match.kills) weapons[weapon] += count;
        for (const auto& [type, life] : match.lives) {
            auto& all = lives[type];
            all.seconds += life.seconds, all.idle += life.idle, all.atWall += life.atWall;
        }
    }

    void Print(int map, int level) const {
        const auto count = static_cast<float>(matches);
        std::printf("%3d %5d  %4.0f  %4.1f:%-4.1f %4.0f  %4.1f/%-4.1f ", map, level, seconds / count,
                    firstScore / count, secondScore / count, 100 * wins / count, kills / count,
                    deaths / count);
        // Shares of the time lived, not of the match. The map is sorted by class, which keeps the
        // columns in the same order from row to row.
        for (const auto& [type, life] : lives)
            std::printf("  %4.1f/%-4.1f", 100 * life.idle / life.seconds, 100 * life.atWall / life.seconds);
        std::printf("  %5.1f  %5d  %5d ", longestStand, endedByClock, unfit);
        for (const auto& [weapon, killed] : weapons)
            std::printf("  %s %.1f", std::string(NameOf(weapon)).c_str(), static_cast<float>(killed) / count);
        std::printf("\n");
        // Shows each row at once, even in a pipe, as the next one can take long.
        std::fflush(stdout);
    }
};

std::vector<int> Numbers(std::string_view text) {
    std::vector<int> numbers;
    for (const auto part : Parts(text, ',')) numbers.push_back(std::stoi(std::string(part)));
    return numbers;
}

}  // namespace

int main(int count, char** arguments) {
    const std::vector<std::string> words(arguments + 1, arguments + count);
    const int matches = !words.empty() ? std::stoi(words[0]) : 3;
    const auto levels = Numbers(words.size() > 1 ? words[1] : "1,5,11,21,30,46");
    const auto maps = Numbers(words.size() > 2 ? words[2] : "0,1,2,3");
    // The argument is a rate, while RunFrame takes a duration.
    const float frame = 1 / (words.size() > 3 ? std::stof(words[3]) : 60.f);
    std::printf(
        "                                        idle / before a wall, %% of life    longest   ended  short "
        "or\n"
        "map level  secs  score     won%%  person    guardian   gunner     assassin   stand  by clock  uneven"
        "  kills by kind\n");
    int unfit = 0;
    for (const int map : maps) {
        for (const int level : levels) {
            Summary summary;
            for (int i = 0; i < matches; ++i) {
                // The player's class changes from match to match, 1, 2, 3 and then 1 again, so
                // multiples of 3 give each class an equal share.
                WholeMatch match(static_cast<ClassType>(i % 3 + 1), level, map);
                while (match.RunFrame(frame)) {
                }
                summary.Add(match);
            }
            summary.Print(map, level);
            unfit += summary.unfit;
        }
    }
    TakeLoggedErrors();
    Application::Close();
    // The exit code is 1 as soon as a single match was unfit, so that a script can notice it.
    return unfit > 0;
}
