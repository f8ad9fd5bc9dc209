#pragma once

#include "engine/data/math.h"

/// Thumbs that press all buttons of a match at random, and look at enemies now and then.
class Thumbs {
public:
    /// Before each frame.
    void Play(float seconds);

private:
    void Look() const;
    static void Press();

    float turnIn_ = 0, pressIn_ = 0, fireFor_ = 0;
    Vec2 way_;
    Vec3 view_;
    bool aims_ = false;
};
