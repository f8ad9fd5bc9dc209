/*
 * Runs the zones that two teams fight for. Each call of Advance sorts the players into the zones
 * by position, moves the progress of each zone, and on every fifth tick lets owned zones change
 * the scores. In contention there is one zone and scores count down to 0; otherwise there may be
 * several and scores count up to a goal. Winner compares the scores with that end.
 */
#include "server/objectives.h"

#include <algorithm>
#include <cmath>

#include "server/tables.h"

namespace {

constexpr int ticksOfASecond = 5;
constexpr int pointsOfAFlag = 5;  // each second

bool IsInside(Vec3 zone, Vec3 player) {
    constexpr float radius = 3, height = 5, tolerance = 0.3f;  // positions travel rounded
    const Vec3 way = player - zone;
    // The zone is an upright cylinder: a player 2 away in both x and z is inside, as 4 + 4 = 8 is
    // not above 9.
    return way.y >= -tolerance && way.y <= height && way.x * way.x + way.z * way.z <= radius * radius;
}

}  // namespace

Objectives::Objectives(GameMode mode, std::vector<Vec3> places)
    : isContention_(mode == GameMode::CONTENTION || mode == GameMode::CONTENTION_PRACTICE) {
    const auto& settings = Settings();
    constexpr int secondsOfAFlag = 10;
    full_ = isContention_ ? settings.TNCZ : settings.TNOPZ;
    const int seconds = isContention_ ? settings.TNCZIS : secondsOfAFlag;
    // This is the gain of one player in one tick: 100 points in 10 seconds make 100 / 50 = 2. The
    // division rounds down, so at least 1 is kept to let small goals move at all.
    gain_ = std::max(full_ / std::max(seconds * ticksOfASecond, 1), 1);
    decay_ = isContention_ ? settings.SCZF : 1;
    if (isContention_) scores_ = {settings.THCZTW, settings.THCZTW};
    places.resize(std::min<std::size_t>(places.size(), isContention_ ? 1 : settings.NZCO));
    for (const Vec3 place : places) zones_.push_back({place});
}

Objectives::News Objectives::Advance(const std::vector<Player>& players) {
    News news;
    for (auto& zone : zones_) {
        std::array<std::vector<std::size_t>, 2> inside;  // by team
        for (std::size_t i = 0; i < players.size(); ++i) {
            // Teams must be 1 or 2, as they serve as index here.
            if (IsInside(zone.place, players[i].position)) inside[players[i].team - 1].push_back(i);
        }
        const int owner = zone.owner;
        // isCapture reports any change of progress, not only a new owner.
        if (Advance(zone, static_cast<int>(inside[0].size()), static_cast<int>(inside[1].size())))
            news.isCapture = true;
        // Captors are named only when the zone has just gone to a team, not when it becomes free.
        if (zone.owner != owner && zone.owner != 0) news.captors = inside[zone.owner - 1];
    }
    if (++ticks_ % ticksOfASecond == 0) news.isScore = CountScores();
    return news;
}

/// A team that is alone in a zone first undoes what the others have done, the faster the more they are. One
/// that belongs to somebody waits for him; another one forgets. Whether anything has changed.
bool Objectives::Advance(Zone& zone, int team1, int team2) const {
    const auto before = zone.progress;
    const int all = team1 + team2;
    if (all > 0 && (team1 == 0 || team2 == 0)) {
        auto& own = zone.progress[team1 > 0 ? 0 : 1];
        auto& other = zone.progress[team1 > 0 ? 1 : 0];
        // With a gain of 2, three players move 6 points a tick. If the others have 4 left, these
        // fall to 0 and the own progress starts with the next tick.
        const int gain = gain_ * all;
        (other > 0 ? other : own) += other > 0 ? -std::min(gain, other) : std::min(gain, full_ - own);
    } else if (all == 0 && zone.owner == 0) {
        for (int& progress : zone.progress) progress = std::max(progress - decay_, 0);
    }
    // An owner keeps his zone until his progress is wholly undone, even though it is no longer
    // full.
    if (zone.owner != 0 && zone.progress[zone.owner - 1] == 0) zone.owner = 0;
    for (const int team : {1, 2}) {
        if (zone.progress[team - 1] >= full_) zone.owner = team;
    }
    return zone.progress != before;
}

bool Objectives::CountScores() {
    const auto before = scores_;
    for (const auto& zone : zones_) {
        if (zone.owner == 0) continue;
        int& score = scores_[zone.owner - 1];
        // Scores stop exactly at the end value, 998 + 5 becoming 1000 if that is the goal, because
        // Winner tests for equality.
        score = isContention_ ? std::max(score - 1, 0) : std::min(score + pointsOfAFlag, Settings().THOZTW);
    }
    return scores_ != before;
}

int Objectives::Winner() const {
    const int goal = isContention_ ? 0 : Settings().THOZTW;
    // Team 1 is asked first and wins if both are at the goal.
    for (const int team : {1, 2}) {
        if (Score(team) == goal) return team;
    }
    return 0;
}
