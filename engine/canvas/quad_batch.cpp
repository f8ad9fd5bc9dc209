/*
 * Collects the rectangles of a canvas in painting order and draws them with few calls. Add appends
 * them to parts that have at most one picture each. The first Draw after Clear hands the parts to
 * DrawCalls, which groups rectangles by what they need of the shader wherever that does not change
 * what lies on top, and writes them back in that order for the vertex stream. Later draws send
 * nothing again. All Add calls therefore come between Clear and the first Draw.
 */
#include "engine/canvas/quad_batch.h"

#include <algorithm>
#include <numbers>

#include "engine/draw/preparation.h"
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
    // Half sizes are multiplied, so the bound is an area of 300 by 300 pixels: 400 by 200 gives
    // 20000, which is below 22500.
    constexpr float large = 150 * 150;
    return quad.halfSize.x * quad.halfSize.y > large && quad.corners == Vec4() && quad.rimColor[3] == 0 &&
           quad.softness == 0 && quad.arcShare == 1 && quad.maskRadius == 0 && !quad.isTiled &&
           quad.kind == static_cast<float>(Quad::Box);
}

// What has no picture goes with any.
void QuadBatch::Begin(Look look, const Shared<Texture>& picture) {
    if (parts_.empty() || parts_.back().look != look ||
        (picture && parts_.back().picture && parts_.back().picture != picture)) {
        // Ends are positions in quads_, not counts. The last part stays open until Draw closes it.
        if (!parts_.empty()) parts_.back().end = quads_.size();
        parts_.push_back({look, picture});
    }
    if (picture) parts_.back().picture = picture;
}

// The reference lets the caller change the rectangle afterwards, but holds only until the next
// Add, which may move the whole vector.
Quad& QuadBatch::Add(const Quad& quad) {
    Begin(IsPlain(quad) ? Look::Plain : Look::Any, nullptr);
    return quads_.emplace_back(quad);
}

void QuadBatch::Add(Quad quad, const Shared<Texture>& picture) {
    static TextureAtlas atlas;
    pictures_.push_back(picture);
    // A tiled picture needs a texture of its own: in a shared one its repeats would run into the
    // neighbours.
    const auto place = quad.isTiled ? std::nullopt : atlas.Find(picture);
    if (place) {
        // The part was meant within the picture and is now within the atlas: 0.5 between a left of
        // 0.25 and a right of 0.5 becomes 0.375.
        const auto& [left, top, right, bottom] = *place;
        quad.part = {Mix(left, right, quad.part.x), Mix(top, bottom, quad.part.y),
                     Mix(left, right, quad.part.z), Mix(top, bottom, quad.part.w)};
    }
    // IsPlain accepts only a Box, so it has to be asked before the kind becomes Picture.
    Begin(IsPlain(quad) ? Look::PlainPicture : Look::Any, place ? atlas.Get() : picture);
    quad.kind = Quad::Picture;
    quads_.push_back(quad);
}

namespace {

// What a rectangle asks of the shader: most ask little.
enum Need { Letter, Plain, Round, Arc, PlainPicture, RoundPicture, ArcPicture };

Need NeedOf(const Quad& quad) {
    if (quad.kind == static_cast<float>(Quad::Letter)) return Letter;
    const bool isPicture = quad.kind == static_cast<float>(Quad::Picture);
    // A share other than 1 makes an arc of boxes and pictures too; a negative one also counts.
    if (quad.kind == static_cast<float>(Quad::Ring) || quad.arcShare != 1)
        return isPicture ? ArcPicture : Arc;
    const bool isPlain = quad.corners == Vec4() && quad.rimColor[3] == 0 && quad.softness == 0 &&
                         quad.maskRadius == 0 && !quad.isTiled;
    if (isPicture) return isPlain ? PlainPicture : RoundPicture;
    return isPlain ? Plain : Round;
}

// What it covers at most.
Rect Bounds(const Quad& quad) {
    const float more = 1 + quad.softness * 1.1f;
    const Vec2 half = quad.halfSize + Vec2{more, more};
    // The upright box around a turned rectangle: half 10 by 4, with a margin of 1 and a quarter
    // turn, reaches 5 to each side and 11 up and down.
    const float x = std::abs(quad.right.x) * half.x + std::abs(quad.up.x) * half.y;
    const float y = std::abs(quad.right.y) * half.x + std::abs(quad.up.y) * half.y;
    const auto& [left, bottom, right, top] = quad.clip;
    return Common({quad.center.x - x, quad.center.y - y, x * 2, y * 2},
                  {left, bottom, right - left, top - bottom});
}

// Most arcs are short: of the rest of their rectangle nothing would be seen.
void CutToArc(Quad& quad) {
    const float share = std::abs(quad.arcShare);
    if (quad.kind != static_cast<float>(Quad::Ring) || share >= 1 || quad.right != Vec2{1, 0} ||
        quad.up != Vec2{0, 1})
        return;
    const float begin = quad.arcBegin, end = begin + share;
    const float outside = quad.halfSize.x, inside = outside - quad.rim;
    // Begins inside out, so that the first point sets all four bounds.
    Vec2 low{outside, outside}, high{-outside, -outside};
    const auto reach = [&](float turn, float radius) {  // clockwise from the top
        const float angle = turn * 2 * std::numbers::pi_v<float>;
        const Vec2 at{std::sin(angle) * radius, std::cos(angle) * radius};
        low = {std::min(low.x, at.x), std::min(low.y, at.y)};
        high = {std::max(high.x, at.x), std::max(high.y, at.y)};
    };
    for (const float turn : {begin, end}) {
        reach(turn, inside);
        reach(turn, outside);
    }
    // Between its ends an arc reaches farthest where it crosses a quarter. From 0.2 to 0.6 these
    // are 0.25 and 0.5, the rightmost and the lowest point, which the ends alone would miss.
    for (float quarter = std::ceil(begin * 4); quarter < end * 4; ++quarter) reach(quarter / 4, outside);
    // A negative share stands for round ends, which go beyond the arc by half the line: a rim of
    // 12 needs 2 + 6 pixels.
    const float more = quad.arcShare < 0 ? 2 + quad.rim / 2 : 2;  // for smooth edges and round ends
    const auto& [x, y] = quad.center;
    quad.clip = {std::max(quad.clip.x, x + low.x - more), std::max(quad.clip.y, y + low.y - more),
                 std::min(quad.clip.z, x + high.x + more), std::min(quad.clip.w, y + high.y + more)};
}

bool Touch(const Rect& a, const Rect& b) {
    // Neighbours that only share an edge do not touch, so they can still change their order.
    return a.xMin < b.XMax() && b.xMin < a.XMax() && a.yMin < b.YMax() && b.yMin < a.YMax();
}

/// The rectangles in the order in which the driver gets them: those with the same need together.
class DrawCalls {
public:
    struct Call {
        Need need;
        Texture* picture;
        std::vector<Quad> quads;
        std::vector<Rect> bounds;  // of each
    };

    void Clear() { count_ = 0; }

    // It joins an earlier call when it touches nothing that is drawn since.
    void Add(Quad quad, Texture* picture) {
        CutToArc(quad);
        constexpr std::size_t farthest = 12;  // calls back
        const auto need = NeedOf(quad);
        // Relies on the order of Need: all that use a picture come last. Without one, different
        // pictures in the parts cannot keep equal rectangles from sharing a call.
        if (need < PlainPicture) picture = nullptr;
        const Rect bounds = Bounds(quad);
        const auto touches = [&](const Rect& other) { return Touch(bounds, other); };
        Call* found = nullptr;
        // Goes back from the newest call and keeps the earliest match. A match is noted before the
        // test for touching, since within a call the later rectangle still lies on top. Beyond a
        // touched call it must not go, or it would be drawn beneath what it covers. For example, a
        // letter joins the letters before a picture only if it does not touch that picture.
        for (std::size_t i = count_; i > 0 && i + farthest > count_; --i) {
            auto& call = calls_[i - 1];
            if (call.need == need && call.picture == picture) found = &call;
            if (std::ranges::any_of(call.bounds, touches)) break;
        }
        auto& joined = found ? *found : Begin(need, picture);
        joined.quads.push_back(quad);
        joined.bounds.push_back(bounds);
    }

    std::span<const Call> All() const { return {calls_.data(), count_}; }

private:
    Call& Begin(Need need, Texture* picture) {
        if (count_ == calls_.size()) calls_.emplace_back();
        auto& call = calls_[count_++];
        call.need = need;
        call.picture = picture;
        call.quads.clear();
        call.bounds.clear();
        return call;
    }

    std::vector<Call> calls_;
    std::size_t count_ = 0;  // the others keep their memory
};

/// The driver builds all of them soon after the first, or the first frame of some later screen would wait.
Program& ProgramFor(Need need) {
    // Need is the index here, so both have to keep the same order.
    static std::array<Program, 7> programs{Program("canvas.glsl", "LETTER"),
                                           Program("canvas.glsl", "PLAIN"),
                                           Program("canvas.glsl", "ROUND"),
                                           Program("canvas.glsl", "ROUND ARC"),
                                           Program("canvas.glsl", "PLAIN PICTURE"),
                                           Program("canvas.glsl", "ROUND PICTURE"),
                                           Program("canvas.glsl", "ROUND ARC PICTURE")};
    static int preparedIn = 0;  // context
    if (std::exchange(preparedIn, Gpu::Context()) != Gpu::Context()) {
        // The reference outlives this call because the programs are static.
        for (auto& program : programs) Preparation::Add([&program] { program.Use(); });
    }
    return programs[need];
}

}  // namespace

void QuadBatch::Draw(Texture& letters) {
    static DrawCalls calls;
    // Eight groups of four floats, then five of four bytes, follow the fields of Quad in their
    // order. Whoever changes one has to change the other.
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
    if (!std::exchange(isSent_, true)) {
        calls.Clear();
        // There is a part whenever there are rectangles, since both kinds of Add begin one first.
        parts_.back().end = quads_.size();
        auto quad = quads_.begin();
        for (const auto& part : parts_) {
            for (; quad != quads_.begin() + part.end; ++quad) calls.Add(*quad, part.picture.get());
        }
        // The stream must have the order of the calls, because the loop below finds each call only
        // by adding up the sizes of those before it.
        quads_.clear();
        for (const auto& call : calls.All())
            quads_.insert(quads_.end(), call.quads.begin(), call.quads.end());
        stream.Fill(quads_);
    }
    // Without depth, the order of drawing alone decides what lies on top.
    DrawState{.blend = Blend::Over, .hide = Hide::Nothing, .testsDepth = false, .writesDepth = false}.Use();
    std::size_t begin = 0;
    for (const auto& call : calls.All()) {
        auto& program = ProgramFor(call.need);
        // When a program cannot be used, the calls after it are left out too.
        if (!program.Use()) return;
        program.Set(screenSize, Vec2{Screen::width, Screen::height});
        program.Set(lettersName, letters);
        if (call.picture) program.Set(pictureName, *call.picture);
        stream.DrawSingles(begin, call.quads.size());
        begin += call.quads.size();
    }
}
