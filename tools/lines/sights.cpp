#include "tools/lines/sights.h"

#include <algorithm>
#include <cmath>

namespace {

auto After(const Track& track, double time) {
    return std::ranges::lower_bound(track.points, time, {}, &Track::Point::time);
}

/// From the nearest place of his way about that time.
Vec3 OffWay(const Track& truth, Vec3 place, double from, double to) {
    Vec3 nearest{1e9f};
    for (auto point = After(truth, from); point != truth.points.end() && point->time < to; ++point) {
        if (point == truth.points.begin()) continue;
        const Vec3 begin = (point - 1)->place, way = point->place - begin;
        const float length = Dot(way, way);
        const float share = length > 0 ? std::clamp(Dot(place - begin, way) / length, 0.f, 1.f) : 0;
        const Vec3 off = place - begin - way * share;
        if (Length(off) < Length(nearest)) nearest = off;
    }
    return nearest;
}

/// By which his way fits best to what is shown.
double LatenessOf(const Track& truth, const std::vector<Track::Point>& shown) {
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
    sight.wrong = wrong[wrong.size() * 95 / 100];
    Vec3 before;
    for (std::size_t i = 0; i < points.size(); ++i) {
        const double then = points[i].time - sight.late;
        const Vec3 off = OffWay(truth, points[i].place, then - 1, then + 1);
        if (i > 0) sight.aside = std::max(sight.aside, Length(off - before));
        before = off;
    }
    const std::vector end(points.end() - static_cast<std::ptrdiff_t>(points.size() / 10), points.end());
    sight.lateAtEnd = LatenessOf(truth, end);
    return sight;
}
