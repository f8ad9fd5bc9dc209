#pragma once

#include <functional>
#include <map>

#include "tools/neat/sight.h"

/// Sees in what is on the screen what no player should see.
class Judge {
public:
    using Report = std::function<void(const std::string& fault, const std::string& place)>;
    explicit Judge(Report report) : report_(std::move(report)) {}

    /// After each frame, with the seconds since the first one.
    void Watch(double now);

private:
    /// Something that looks the same since its first frame.
    struct Thing {
        int begin;
        double restsSince;
        Rect place;
        bool hasMoved = false, hasLeapt = false;
    };

    void Follow();
    void CheckWay(const std::string& name, Thing& thing, const Rect& place);
    void CheckTexts();
    void CheckButtons();
    /// A text may lie over what something solid hides.
    bool IsHidden(const Rect& place, std::size_t from, std::size_t to) const;

    Report report_;
    double now_ = 0, looked_ = 0, lifted_ = 0;
    int frame_ = 0, liftFrame_ = 0;  // of the last finger
    std::vector<Seen> all_;
    std::map<std::string, Thing> things_;  // by path and text
    struct Gone {
        int frame;
        Rect place;
    };
    std::map<std::string, Gone> gone_;  // a moment ago
};
