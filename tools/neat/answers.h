#pragma once

#include <map>
#include <set>

#include "engine/input/touches.h"
#include "tools/neat/sight.h"

/// Sees buttons that answer a tap with nothing at all.
class Answers {
public:
    explicit Answers(FaultReport report) : report_(std::move(report)) {}

    /// After each frame, with all that is on the screen.
    void Watch(double now, const std::vector<Seen>& all);

private:
    using Look = std::set<std::string>;
    void Begin(double now, const Touch& touch, const std::vector<Seen>& all);

    FaultReport report_;
    Ref<Object> button_;  // that was tapped last
    Look before_;
    double liftedAt_ = 0;
    bool isLifted_ = false;
    std::map<std::string, int> silent_;  // taps in a row, by path
};
