#pragma once

#include <map>
#include <set>

#include "engine/canvas/scroll_view.h"
#include "tools/neat/sight.h"

/// Sees lists that lose the place to which a player has scrolled them, though they show the same as before.
class Lists {
public:
    explicit Lists(FaultReport report) : report_(std::move(report)) {}

    /// After each frame.
    void Watch();
    /// A finger moves them: they may be anywhere.
    void Forget() { known_.clear(); }

private:
    struct List {
        Vec2 place;
        std::set<std::string> rows;
        bool rests = false, hasLeapt = false;
    };

    FaultReport report_;
    void Compare(const std::string& path, List& list, const ScrollView& view);

    int frame_ = 0;
    std::map<std::string, List> known_;  // in popups that are open, by path
};
