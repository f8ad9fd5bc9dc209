#pragma once

#include <set>

#include "tools/neat/sight.h"

/// Sees what a screen tells otherwise than the game knows it: money, levels, and how many of a thing there
/// are.
class Figures {
public:
    explicit Figures(FaultReport report) : report_(std::move(report)) {}

    /// Now and then, while nothing loads.
    void Watch(const std::vector<Seen>& all);

private:
    FaultReport report_;
    std::set<std::string> doubtful_;  // the last time; they may have been on their way
};
