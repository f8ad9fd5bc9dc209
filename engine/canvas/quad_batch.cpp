#include "engine/canvas/quad_batch.h"

#include <algorithm>

#include "engine/draw/screen.h"
#include "engine/draw/texture_atlas.h"

void Quad::SnapToPixels() {
    const auto snap = [](float& center, float& half) {
        const float begin = std::round(center - half), end = std::round(center + half);
        center = (begin + end) / 2;
        half = (end - begin) / 2;
    };
    snap(center.x, halfSize.x);
    snap(center.y, halfSize.y);
}

void QuadBatch::Clear() {
    quads_.clear();
    parts_.clear();
    pictures_.clear();
    isSent_ = false;
}

bool QuadBatch::IsPlain(const Quad& quad) {
    constexpr float large = 150 * 150;
    return quad.halfSize.x * quad.halfSize.y > large && quad.corners == Vec4() && quad.rimColor[3] == 0 &&
           quad.softness == 0 && quad.arcShare == 1 && quad.maskRadius == 0 && !quad.isTiled &&
           quad.kind == static_cast<float>(Quad::Box);
}

// What has no picture goes with any.
void QuadBatch::Begin(Look look, const Shared<Texture>& picture) {
    if (parts_.empty() || parts_.back().look != look ||
        (picture && parts_.back().picture && parts_.back().picture != picture)) {
        if (!parts_.empty()) parts_.back().end = quads_.size();
        parts_.push_back({look, picture});
    }
    if (picture) parts_.back().picture = picture;
}

Quad& QuadBatch::Add(const Quad& quad) {
    Begin(IsPlain(quad) ? Look::Plain : Look::Any, nullptr);
    return quads_.emplace_back(quad);
}

void QuadBatch::Add(Quad quad, const Shared<Texture>& picture) {
    static TextureAtlas atlas;
    pictures_.push_back(picture);
    const auto place = quad.isTiled ? std::nullopt : atlas.Find(picture);
    if (place) {
        const auto& [left, top, right, bottom] = *place;
        quad.part = {Mix(left, right, quad.part.x), Mix(top, bottom, quad.part.y),
                     Mix(left, right, quad.part.z), Mix(top, bottom, quad.part.w)};
    }
    Begin(IsPlain(quad) ? Look::PlainPicture : Look::Any, place ? atlas.Get() : picture);
    quad.kind = Quad::Picture;
    quads_.push_back(quad);
}

void QuadBatch::Draw(Texture& letters) {
    static std::array<Program, 3> programs{Program("canvas.glsl"), Program("canvas.glsl", "PLAIN"),
                                           Program("canvas.glsl", "PLAIN PICTURE")};
    static VertexStream stream({{VertexField::Kind::Float, 4},
                                {VertexField::Kind::Float, 4},
                                {VertexField::Kind::Float, 4},
                                {VertexField::Kind::Float, 4},
                                {VertexField::Kind::Float, 4},
                                {VertexField::Kind::Float, 4},
                                {VertexField::Kind::Float, 4},
                                {VertexField::Kind::Float, 4},
                                {VertexField::Kind::Share, 4},
                                {VertexField::Kind::Share, 4},
                                {VertexField::Kind::Share, 4},
                                {VertexField::Kind::Share, 4},
                                {VertexField::Kind::Share, 4}});
    static const Property screenSize = "_ScreenSize", lettersName = "_Letters", pictureName = "_Picture";

    if (quads_.empty()) return;
    parts_.back().end = quads_.size();
    if (!std::exchange(isSent_, true)) stream.Fill(quads_);
    DrawState{.blend = Blend::Over, .hide = Hide::Nothing, .testsDepth = false, .writesDepth = false}.Use();
    std::size_t begin = 0;
    for (const auto& part : parts_) {
        auto& program = programs[static_cast<int>(part.look)];
        if (!program.Use()) return;
        program.Set(screenSize, Vec2{Screen::width, Screen::height});
        program.Set(lettersName, letters);
        program.Set(pictureName, part.picture ? *part.picture : *Texture::White());
        stream.DrawSingles(begin, part.end - begin);
        begin = part.end;
    }
}
