#pragma once

#include <array>

#include "engine/canvas/rect.h"
#include "engine/draw/program.h"
#include "engine/draw/texture.h"
#include "engine/draw/vertex_stream.h"

/// One rectangle as the graphics card gets it: see canvas.glsl. All lengths are pixels.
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
    Vec4 mask{0, 0, 1e5f, 1e5f};  // none
    Bytes topLeft, topRight, bottomLeft, bottomRight, rimColor{};

    void SnapToPixels();
    /// False when all of it is clear, as of what only takes touches.
    bool IsSeen() const {
        return topLeft[3] || topRight[3] || bottomLeft[3] || bottomRight[3] || rimColor[3];
    }
};

/// Sends rectangles to the graphics card. Small pictures share a texture, so that only large ones need a draw
/// of their own.
class QuadBatch {
public:
    void Clear();
    Quad& Add(const Quad& quad);
    void Add(Quad quad, const Shared<Texture>& picture);

    void Draw(Texture& letters);

private:
    // Large plain rectangles, such as the ground of a screen, have shaders of their own that cost little.
    enum class Look { Any, Plain, PlainPicture };
    struct Part {
        Look look;
        Shared<Texture> picture;
        std::size_t end = 0;
    };
    static bool IsPlain(const Quad& quad);
    void Begin(Look look, const Shared<Texture>& picture);

    std::vector<Quad> quads_;
    std::vector<Part> parts_;
    std::vector<Shared<Texture>> pictures_;  // kept, so that no other picture takes their place
    bool isSent_ = false;                    // to the graphics card
};
