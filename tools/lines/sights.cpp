/*
 * Compares the way somebody was shown with the way he noted himself. First the one lateness is
 * sought by which both fit best; distances and jumps are then measured against the true way moved
 * by it.
 */
#include "tools/lines/sights.h"

#include <algorithm>
#include <cmath>

namespace {

auto After(const Track& track, double time) {
    return std::ranges::lower_bound(track.points, time, {}, &Track::Point::time);
}

/// By which his way fits best to what is shown.
double LatenessOf(const Track& truth, const std::vector<Track::Point>& shown) {
    // Tries each hundredth of a second up to 20 s on every fifth point. A distance counts as 3 m
    // at most, so that a few leaps do not decide.
    constexpr double longest = 20, step = 0.01;
    double best = 0, least = 1e9;
    for (double late = 0; late < longest; late += step) {
        double sum = 0;
        for (std::size_t i = 0; i < shown.size(); i += 5)
            sum += std::min(Length(truth.At(shown[i].time - late) - shown[i].place), 3.f);
        if (sum < least) least = sum, best = late;
    }
    return best;
}

}  // namespace

Vec3 Track::At(double time) const {
    // Needs at least one point. Before the first and after the last it stands still.
    const auto next = After(*this, time);
    if (next == points.begin()) return next->place;
    if (next == points.end()) return points.back().place;
    const auto& last = *(next - 1);
    return Mix(last.place, next->place, static_cast<float>((time - last.time) / (next->time - last.time)));
}

Sight Compare(const Track& truth, const Track& shown) {
    const auto& points = shown.points;
    Sight sight{.late = LatenessOf(truth, points)};
    std::vector<float> wrong;
    for (const auto& [time, place] : points) wrong.push_back(Length(truth.At(time - sight.late) - place));
    std::ranges::sort(wrong);
    // Of 200 sorted distances this is number 190, counted from 0.
    sight.wrong = wrong[wrong.size() * 95 / 100];
    for (std::size_t i = 1; i < points.size(); ++i) {
        const auto& [before, from] = points[i - 1];
        const auto& [now, to] = points[i];
        // Lateness may sway by 0.2 s, so the true step that fits best counts.
        float jump = 1e9f;
        for (double late = sight.late - 0.2; late < sight.late + 0.2; late += 0.02) {
            const Vec3 step = truth.At(now - late) - truth.At(before - late);
            jump = std::min(jump, Length(to - from - step));
        }
        sight.jump = std::max(sight.jump, jump);
    }
    return sight;
}
