#pragma once

#include <vector>

/// How far a total has come on a ladder of rising thresholds.
struct Progress {
    int step = 0;
    int gained = 0;  // since the threshold of this step
    int span = 1;    // up to the next one
    bool isLast = true;
};

/// The step whose threshold the total has reached, the first one below that. A ladder without steps has one.
Progress ProgressOn(const std::vector<int>& thresholds, int total);
