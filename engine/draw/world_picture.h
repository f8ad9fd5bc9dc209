#pragma once

#include "engine/draw/render_target.h"

/// What the cameras of the window draw into: the window itself, or a picture that is scaled, smoothed,
/// bent and greyed on its way there.
class WorldPicture {
public:
    static inline float greyness = 0;  // 1: the world has no colour left

    explicit WorldPicture(float lensDistortion);

    Vec2 Size() const { return size_; }

    /// A part of the picture, whose sides lie at -1 and 1.
    struct Part {
        Vec2 from{1, 1}, to{-1, -1};
        void Add(const Part& other);
    };
    static constexpr Part whole{{-1, -1}, {1, 1}};

    /// From now on all drawing goes there; the first time it is black. What is drawn has edges to smooth in
    /// this part.
    void Use(const Part& edges);
    /// All drawing goes where the last one went, to prepare what will be drawn there.
    static void UseLast();
    /// Fills it with a finished picture of its size.
    void Show(const RenderTarget& picture);
    /// Whether it can be shown again, until another one is used.
    bool IsKept() const { return isUsed_ && !isDirect_ && size_ == WorldPicture(0).size_; }
    /// Brings it into the window.
    void Show();

private:
    float lensDistortion_;
    bool isDirect_;
    Vec2 size_;
    bool isUsed_ = false;
    Part edges_;
};
