#pragma once

#include "engine/draw/render_target.h"

/// What the cameras of the window draw into: the window itself, or a picture that is scaled, smoothed,
/// bent and greyed on its way there.
class WorldPicture {
public:
    static inline float greyness = 0;  // 1: the world has no colour left

    explicit WorldPicture(float lensDistortion);

    Vec2 Size() const { return size_; }

    /// From now on all drawing goes there; the first time it is black.
    void Use();
    /// Brings it into the window.
    void Show();

private:
    const float lensDistortion_;
    bool isDirect_;
    Vec2 size_;
    bool isUsed_ = false;
};
