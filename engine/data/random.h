#pragma once

#include <algorithm>
#include <random>

#include "engine/data/math.h"

/// Chance for play; secrets come from the cipher.
class Random {
public:
    static float Between(float low, float high) {
        return std::uniform_real_distribution(low, std::max(low, high))(engine);
    }
    /// Without the upper end; the lower one when there is nothing between them.
    static int Between(int low, int end) {
        return end <= low + 1 ? low : std::uniform_int_distribution(low, end - 1)(engine);
    }
    static Vec2 InUnitCircle() {
        const float angle = Between(0.f, 6.2831853f), radius = std::sqrt(Between(0.f, 1.f));
        return {std::cos(angle) * radius, std::sin(angle) * radius};
    }
    template <class List>
    static void Shuffle(List& list) {
        std::ranges::shuffle(list, engine);
    }

    static inline std::mt19937 engine{std::random_device()()};
};
