#pragma once

#include <map>

#include "tools/neat/answers.h"
#include "tools/neat/figures.h"
#include "tools/neat/lists.h"
#include "tools/neat/texts.h"

/// Sees in what is on the screen what no player should see.
class Judge {
public:
    explicit Judge(FaultReport report) : report_(std::move(report)) {}

    /// After each frame, with the seconds since the first one.
    void Watch(double now);

private:
    /// Something that looks the same since its first frame.
    struct Thing {
        std::string screen;
        int begin;
        double restsSince;
        Rect place;
        bool hasMoved = false, hasLeapt = false;
    };

    void Follow();
    void CheckWay(const std::string& name, Thing& thing, const Rect& place);
    void CheckButtons();

    FaultReport report_;
    Answers answers_{report_};
    Lists lists_{report_};
    Figures figures_{report_};
    Texts texts_{report_};
    double now_ = 0, looked_ = 0, lifted_ = 0;
    int frame_ = 0, liftFrame_ = 0;  // of the last finger
    std::vector<Seen> all_;
    std::map<std::string, Thing> things_;  // by path and text
    std::map<std::string, int> screens_;   // since which frame they are seen
    struct Gone {
        int frame;
        Rect place;
    };
    std::map<std::string, Gone> gone_;  // a moment ago
};
