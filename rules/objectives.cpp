/*
 * Runs the fight for zones in ticks. The public Advance finds who stands in which zone, moves the
 * progress of each, rewards captors, and counts the scores once a second. The News it returns says
 * what changed, and Tell turns that into messages with the state of that moment, so it belongs
 * before the next Advance. Winner and Rank read the scores by the mode's Scoring.
 */
#include "rules/objectives.h"

#include <algorithm>
#include <cmath>

#include "engine/data/text.h"
#include "game/data/match_result_records.h"

namespace {

constexpr int ticksOfASecond = 5;

bool IsInside(Vec3 zone, Vec3 player) {
    constexpr float radius = 3, height = 5, tolerance = 0.3f;  // positions travel rounded
    const Vec3 way = player - zone;
    // An upright cylinder: the distance is measured on the ground, and the tolerance applies to
    // feet slightly below the zone.
    return way.y >= -tolerance && way.y <= height && way.x * way.x + way.z * way.z <= radius * radius;
}

}  // namespace

Objectives::Rules Objectives::RulesFor(Goal goal, const RCD& settings) {
    if (goal == Goal::Zone) {
        // Points are negative because holding the zone counts the score down to 0.
        return {.zones = 1,
                .full = settings.TNCZ,
                .seconds = settings.TNCZIS,
                .decay = settings.SCZF,
                .points = -1};
    }
    return {
        .zones = settings.NZCO, .full = settings.TNOPZ, .seconds = 10, .decay = settings.SCZF, .points = 3};
}

// Each member is built from those before it, so their order in the class matters. The gain is at
// least 1, or a zone could never be taken: full 100 in 10 seconds gives 100 / 50 = 2 a tick.
Objectives::Objectives(GameMode mode, const std::vector<Vec3>& places, const RCD& settings)
    : goal_(GoalOf(mode)),
      rules_(RulesFor(goal_, settings)),
      scoring_(ScoringOf(mode, settings)),
      gain_(std::max(rules_.full / std::max(rules_.seconds * ticksOfASecond, 1), 1)),
      scores_{scoring_.start, scoring_.start} {
    for (const Vec3 place : places) {
        // Places beyond the number of zones are ignored.
        if (std::ssize(zones_) < rules_.zones) zones_.push_back({place});
    }
}

Objectives::News Objectives::Advance(const std::vector<Player>& players) {
    News news;
    for (auto& zone : zones_) {
        std::array<std::vector<std::size_t>, 2> inside;  // by team
        for (std::size_t i = 0; i < players.size(); ++i) {
            // Teams must be 1 or 2, as they serve as an index.
            if (IsInside(zone.place, players[i].position)) inside[players[i].team - 1].push_back(i);
        }
        const int owner = zone.owner;
        if (Advance(zone, static_cast<int>(inside[0].size()), static_cast<int>(inside[1].size())))
            news.isCapture = true;
        // Only a new owner earns points; a zone that was kept or became free brings none.
        if (zone.owner == owner || zone.owner == 0) continue;
        for (const auto captor : inside[zone.owner - 1]) {
            constexpr int points = 50;
            // The record is shared, so the points appear wherever else it is held.
            auto& score = *players[captor].score;
            score.MP += points;
            news.captors.push_back(Join(score.N, "/", std::to_string(score.MP)));
        }
    }
    // Counted after the zones have moved, so one taken in this tick already scores.
    if (++ticks_ % ticksOfASecond == 0) news.isScore = CountScores();
    return news;
}

/// A team that is alone in a zone first undoes what the others have done, the faster the more they are. One
/// that belongs to somebody waits for him; another one forgets. Whether it is news: anything has changed, or
/// the teams hold each other up.
bool Objectives::Advance(Zone& zone, int team1, int team2) const {
    const auto before = zone.progress;
    const int all = team1 + team2, full = rules_.full;
    if (all > 0 && (team1 == 0 || team2 == 0)) {
        auto& own = zone.progress[team1 > 0 ? 0 : 1];
        auto& other = zone.progress[team1 > 0 ? 1 : 0];
        // With a gain of 2, three players move 6 a tick. If the others have 4 left, these fall to
        // 0 and the spare 2 are lost; own progress starts with the next tick.
        const int gain = gain_ * all;
        (other > 0 ? other : own) += other > 0 ? -std::min(gain, other) : std::min(gain, full - own);
    } else if (all == 0 && zone.owner == 0) {
        for (int& progress : zone.progress) progress = std::max(progress - rules_.decay, 0);
    }
    // An owner keeps the zone until his progress is used up, not merely reduced.
    if (zone.owner != 0 && zone.progress[zone.owner - 1] == 0) zone.owner = 0;
    for (const int team : {1, 2}) {
        if (zone.progress[team - 1] >= full) zone.owner = team;
    }
    return zone.progress != before || (team1 > 0 && team2 > 0);
}

/// A flag shows the colours of those who have begun to take it, and is theirs as long as it does.
int Objectives::HolderOf(const Zone& zone) const {
    if (goal_ == Goal::Zone) return zone.owner;
    // At most one team has progress, since one gains only when the other is at 0, so the order of
    // these tests does not matter.
    return zone.progress[0] > 0 ? 1 : zone.progress[1] > 0 ? 2 : 0;
}

bool Objectives::CountScores() {
    const auto before = scores_;
    for (const auto& zone : zones_) {
        const int holder = HolderOf(zone);
        if (holder == 0) continue;
        int& score = scores_[holder - 1];
        // Keeps the score between 0 and the larger end of its run: 3 points on 1999 of 2000 give
        // 2000.
        score = std::clamp(score + rules_.points, 0, std::max(scoring_.start, scoring_.end));
    }
    return scores_ != before;
}

ContentionCaptureNews Objectives::ZoneState() const { return {.TC1 = Progress(0, 1), .TC2 = Progress(0, 2)}; }

OccupyFlagsNews Objectives::FlagStates() const {
    OccupyFlagsNews flags;
    // Both lists follow the order of the zones, so the same index means the same flag.
    for (std::size_t zone = 0; zone < zones_.size(); ++zone) {
        flags.TO1.push_back(Progress(zone, 1));
        flags.TO2.push_back(Progress(zone, 2));
    }
    return flags;
}

int Objectives::Winner() const {
    // Team 1 is asked first and wins if both arrive in the same count.
    for (const int team : {1, 2}) {
        if (scoring_.IsWon(Score(team))) return team;
    }
    return 0;
}
