#pragma once

#include <functional>

/// Giving the driver a picture or building a shader takes longer than a frame has. So what has been loaded is
/// handed over little by little, and mostly before it is seen.
class Preparation {
public:
    static void Add(std::function<void()> work);

    /// A few milliseconds of it. A step of the frame.
    static void Step();
};
