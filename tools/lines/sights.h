#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/data/math.h"

/// Where somebody was, or was shown, from frame to frame.
struct Track {
    struct Point {
        double time;  // by the clock of the machine
        Vec3 place;
    };
    std::vector<Point> points;

    /// Between two frames.
    Vec3 At(double time) const;
};

/// How somebody is shown on another device, compared with his true way.
struct Sight {
    double late = 0;  // seconds
    float wrong = 0;  // metres from where he was so long before, 95 of 100 times less
    float jump = 0;   // most metres in one frame that he has not gone about then
};
Sight Compare(const Track& truth, const Track& shown);
