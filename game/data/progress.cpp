/*
 * Finds by binary search the step on which a total stands.
 */
#include "game/data/progress.h"

Progress ProgressOn(const std::vector<int>& thresholds, int total) {
    if (thresholds.empty()) return {.gained = total};
    // With {0, 100, 250} and 120 this finds 250; one back is 100, so gained is 20 and span 150.
    const auto above = std::ranges::upper_bound(thresholds, total);
    const auto step = above == thresholds.begin() ? above : above - 1;
    const bool isLast = step + 1 == thresholds.end();
    return {
        .step = static_cast<int>(step - thresholds.begin()),
        .gained = std::max(total, 0) - *step,
        .span = isLast ? 1 : step[1] - *step,
        .isLast = isLast,
    };
}
