#pragma once

#include <array>

#include "engine/canvas/rect.h"
#include "engine/draw/program.h"
#include "engine/draw/texture.h"
#include "engine/draw/vertex_stream.h"

/// Colours of the corners of a rectangle, blended between them.
struct Gradient {
    Color topLeft, topRight, bottomLeft, bottomRight;

    Gradient() = default;
    Gradient(Color topLeft, Color topRight, Color bottomLeft, Color bottomRight)
        : topLeft(topLeft), topRight(topRight), bottomLeft(bottomLeft), bottomRight(bottomRight) {}
    Gradient(Color all) : Gradient(all, all) {}
    Gradient(Color top, Color bottom)
        : topLeft(top), topRight(top), bottomLeft(bottom), bottomRight(bottom) {}
    bool operator==(const Gradient&) const = default;
    Gradient operator*(Color tint) const;
};

/// One rectangle as the graphics card gets it: see canvas.glsl.
struct Quad {
    enum Kind { Box, Letter, Ring, Picture };
    using Bytes = std::array<std::uint8_t, 4>;

    Vec2 center, halfSize;
    Vec2 right{1, 0}, up{0, 1};
    Vec4 corners;
    float rim = 0, drop = 0, softness = 0, kind = Box;
    float arcBegin = 0, arcShare = 1, maskRadius = 0, isTiled = 0;
    Vec4 part{0, 0, 1, 1};
    Vec4 clip;
    Vec4 mask;
    Bytes topLeft, topRight, bottomLeft, bottomRight, rimColor{};

    void SnapToPixels();
};

/// Sends rectangles to the graphics card in as few draws as their pictures allow.
class QuadBatch {
public:
    void Clear();
    void Add(const Quad& quad) { quads_.push_back(quad); }
    void Add(Quad quad, const Shared<Texture>& picture);

    void Draw(Texture& letters);

private:
    static constexpr std::size_t maxPictures = 8;
    struct Part {
        std::size_t end;
        std::vector<Shared<Texture>> pictures;
    };

    std::vector<Quad> quads_;
    std::vector<Part> parts_;
};
