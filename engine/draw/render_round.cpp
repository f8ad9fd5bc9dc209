/*
 * Gathers what several views show, sends it to the driver in one go, then draws it. A view's
 * number picks both its DrawList and its block of shader values; number 0 is the sun's view for
 * the shadow map. The order is constructor, every Add, Upload, then Draw. Lists, blocks and the
 * shadow map are shared by all rounds, so a new round wipes what the last one gathered.
 */
#include "engine/draw/render_round.h"

#include <cstring>

#include "engine/draw/gl.h"
#include "engine/draw/render_quality.h"
#include "engine/draw/render_target.h"
#include "engine/draw/screen_effect.h"
#include "engine/draw/sky.h"
#include "engine/draw/sun.h"
#include "engine/time/time.h"

namespace {

// The block that all shaders read; see frame.glsl.
struct Frame {
    // Order and sizes have to match the block in frame.glsl, as the bytes are copied over as they
    // are.
    std::array<Vec4, 4> view;
    std::array<Vec4, 3> shadow;
    Vec4 eye, sun, sunColor, skyLight, groundLight, fog, screen;
};
constexpr std::size_t frameStride = 256;  // what any driver accepts
static_assert(sizeof(Frame) <= frameStride);
GpuBuffer frameBuffer{GpuBuffer::Use::Uniforms};

// The map of the sun's shadow. It moves in whole pixels, or its edges would swim.
class ShadowMap {
public:
    View Follow(const Sun& sun, const View& eye) {
        const int size = RenderQuality::current.shadowSize;
        // Made anew when the player picks another quality.
        if (!target_ || target_->texture->Width() != size)
            target_ = std::make_unique<RenderTarget>(size, size, RenderTarget::Holds::Shadows);
        const float half = sun.shadowReach / 2;
        // The middle lies half the reach ahead of the eye, so little of the map is spent on what
        // is behind it.
        auto view = View::From(eye.position + eye.forward * half, sun.object->Rotation());
        const float step = sun.shadowReach / static_cast<float>(size);
        const auto snap = [&](Vec3 axis) {
            // With a reach of 32 and 512 pixels a step is 0.0625; a place at 1.1 along the axis
            // moves to 18 steps, 1.125.
            const float at = Dot(view.position, axis);
            view.position = view.position + axis * (std::round(at / step) * step - at);
        };
        snap(view.right);
        snap(view.up);
        view.SetParallel(half, 1, -30, 30);
        for (int i = 0; i < 3; ++i) {
            const auto& row = view.rows[i];
            // Turns -1..1 into the 0..1 of a texture: -1 / 2 + 0.5 is 0, and 1 / 2 + 0.5 is 1.
            // Three rows do, since w stays 1 in a parallel view.
            rows_[i] = {row.x / 2, row.y / 2, row.z / 2, row.w / 2 + 0.5f};
        }
        return view;
    }

    void Draw(DrawList& list) {
        target_->Use();
        // Before the scissor is on, which would keep glClear away from the border too.
        ClearTarget({});
        const int inside = target_->texture->Width() - 2;  // without its border, which goes on and on
        glEnable(GL_SCISSOR_TEST);
        glScissor(1, 1, inside, inside);
        list.Draw();
        glDisable(GL_SCISSOR_TEST);
        Material::SetGlobal("_ShadowMap", target_->texture);
    }

    const std::array<Vec4, 3>& Rows() const { return rows_; }

private:
    std::unique_ptr<RenderTarget> target_;
    std::array<Vec4, 3> rows_;
};
ShadowMap shadowMap;

Vec4 ToVec4(Color color) { return {color.r, color.g, color.b, color.a}; }

Frame MakeFrame(const RenderRound::Eye& eye, const Sun* shadowSun) {
    const auto& [view, size, layers, seesShadows] = eye;
    const auto& [x, y, z] = view.position;
    // Starts again every 1000 seconds, as a float that grows on and on gets too coarse for smooth
    // movement.
    Frame frame{.view = view.rows, .eye = {x, y, z, static_cast<float>(std::fmod(Time::Now(), 1000))}};
    frame.screen = {size.x, size.y, 1 / size.x, 1 / size.y};
    if (const auto sun = Sun::Over(layers)) {
        const Vec3 towards = sun->object->Rotation() * Vec3{0, 0, -1};
        // The map holds the shadows of one sun. A view under another one gets strength 0, as does
        // one that wants no shadows.
        const bool hasShadow = seesShadows && sun == shadowSun;
        frame.shadow = shadowMap.Rows();
        frame.sun = {towards.x, towards.y, towards.z, hasShadow ? sun->shadow : 0};
        frame.sunColor = ToVec4(sun->color);
        frame.skyLight = ToVec4(sun->skyLight);
        frame.groundLight = ToVec4(sun->groundLight);
    }
    if (const auto sky = Sky::Current(); sky && sky->hasFog) {
        // Close to the sRGB curve without a power: 0.5 becomes about 0.215, and 1 stays 1.
        const auto toLight = [](float c) { return c * (c * (c * 0.3053f + 0.6822f) + 0.0125f); };
        frame.fog = {toLight(sky->fog.r), toLight(sky->fog.g), toLight(sky->fog.b), sky->fogDensity};
    }
    return frame;
}

void DrawSky(const View& view) {
    static Program program("sky.glsl");
    const auto sky = Sky::Current();
    if (!sky || !program.Use()) return;
    const auto toVec4 = [](Vec3 way) { return Vec4{way.x, way.y, way.z}; };
    program.Set("_Right", toVec4(view.ToRight()));
    program.Set("_Up", toVec4(view.ToTop()));
    program.Set("_Forward", toVec4(view.forward));
    program.Set("_Top", ToVec4(sky->top));
    program.Set("_Horizon", ToVec4(sky->horizon));
    FillTarget({.hide = Hide::Nothing, .writesDepth = false});
}

DrawList& ListNumber(std::size_t index) {
    // Held by pointer, so a list stays in place when the vector grows and references to it remain
    // good.
    static std::vector<std::unique_ptr<DrawList>> lists;  // they keep their memory
    while (lists.size() <= index) lists.push_back(std::make_unique<DrawList>());
    return *lists[index];
}

std::vector<std::array<std::byte, frameStride>> frames;

// Block 2 begins at byte 512.
void UseFrame(std::size_t index) { frameBuffer.BindBlock(FrameBlock, index * frameStride, frameStride); }

void AddFrame(const RenderRound::Eye& eye, const Sun* shadowSun) {
    const auto frame = MakeFrame(eye, shadowSun);
    std::memcpy(&frames.emplace_back(), &frame, sizeof(frame));
}

// Null when none throws shadows.
const Sun* GatherShadow(DrawList& list, const RenderRound::Eye& eye) {
    static Material material = [] {
        Material depths;
        depths.switches = "SHADOW";
        return depths;
    }();
    const auto sun = Sun::Over(eye.layers);
    if (!sun || sun->shadow <= 0 || RenderQuality::current.shadowSize <= 0) return nullptr;
    list.Begin(shadowMap.Follow(*sun, eye.view));
    // Layers are not asked here: whatever is shown and casts goes into the map.
    for (auto* renderer : Renderer::Shown()) {
        if (renderer->castsShadow) renderer->DrawShadow(list, material);
    }
    list.Finish();
    return &*sun;
}

}  // namespace

RenderRound::RenderRound(const Eye& eye) {
    DrawList::Clear();
    frames.clear();
    shadowSun_ = GatherShadow(ListNumber(0), eye);
    // Added even when there is no shadow, so that the numbers of blocks and lists agree. A size of
    // 1 by 1 keeps 1 / size finite.
    AddFrame({ListNumber(0).view, {1, 1}, 0}, nullptr);
}

int RenderRound::Add(const Eye& eye) {
    auto& list = ListNumber(count_);
    list.Begin(eye.view);
    list.sun = shadowSun_ ? &ListNumber(0).view : nullptr;
    AddFrame(eye, shadowSun_);
    for (auto* renderer : Renderer::Shown()) {
        list.earliest = renderer->earliest;
        // The shift binds before the &: for layer 3 and a mask of 8, 8 >> 3 & 1 is 1.
        if (eye.layers >> renderer->layer & 1) renderer->Draw(list);
    }
    list.Finish();
    return count_++;
}

void RenderRound::Upload() {
    DrawList::Upload();
    frameBuffer.Fill(frames.data(), frames.size() * frameStride);
    if (!shadowSun_) return;
    // The map has to be ready before any eye reads it. Drawing it leaves its target bound, so bind
    // the wanted one after Upload.
    UseFrame(0);
    shadowMap.Draw(ListNumber(0));
}

void RenderRound::Draw(int eye, bool hasSky) {
    UseFrame(eye);
    ListNumber(eye).Draw(hasSky ? DrawSky : nullptr);
}
