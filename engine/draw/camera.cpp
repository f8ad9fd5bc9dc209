#include "engine/draw/camera.h"

#include <cstring>

#include "engine/draw/render_quality.h"
#include "engine/draw/screen.h"
#include "engine/draw/screen_effect.h"
#include "engine/draw/sky.h"
#include "engine/draw/sun.h"
#include "engine/time/time.h"

COMPONENT(Camera, fieldOfView, halfHeight, nearest, farthest, layers, drawOrder, clear, background, blur,
          isStill, lensDistortion, Refresh)

namespace {

std::vector<Camera*> cameras;  // active ones, in the order of drawing

// The block that all shaders read; see frame.glsl.
struct Frame {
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
        if (!target_ || target_->texture->Width() != size)
            target_ = std::make_unique<RenderTarget>(size, size, RenderTarget::Holds::Depths);
        const float half = sun.shadowReach / 2;
        pixel_ = 1 / static_cast<float>(size);
        auto view = View::From(eye.position + eye.forward * half, sun.object->Rotation());
        const float step = sun.shadowReach * pixel_;
        const auto snap = [&](Vec3 axis) {
            const float at = Dot(view.position, axis);
            view.position = view.position + axis * (std::round(at / step) * step - at);
        };
        snap(view.right);
        snap(view.up);
        view.SetParallel(half, 1, -30, 30);
        for (int i = 0; i < 3; ++i) {
            const auto& row = view.rows[i];
            rows_[i] = {row.x / 2, row.y / 2, row.z / 2, row.w / 2 + 0.5f};
        }
        return view;
    }

    void Draw(DrawList& list) {
        target_->Use();
        ClearTarget({});
        list.Draw();
        Material::SetGlobal("_ShadowMap", target_->texture);
    }

    const std::array<Vec4, 3>& Rows() const { return rows_; }
    float Pixel() const { return pixel_; }

private:
    std::unique_ptr<RenderTarget> target_;
    std::array<Vec4, 3> rows_;
    float pixel_ = 0;
};
ShadowMap shadowMap;

Vec4 ToVec4(Color color) { return {color.r, color.g, color.b, color.a}; }

Frame MakeFrame(const View& view, Vec2 size) {
    const auto& [x, y, z] = view.position;
    Frame frame{.view = view.rows, .eye = {x, y, z, static_cast<float>(std::fmod(Time::Now(), 1000))}};
    frame.screen = {size.x, size.y, 1 / size.x, 1 / size.y};
    if (const auto sun = Sun::Current()) {
        const Vec3 towards = sun->object->Rotation() * Vec3{0, 0, -1};
        const bool hasShadow = sun->shadow > 0 && RenderQuality::current.shadowSize > 0;
        frame.shadow = shadowMap.Rows();
        frame.sun = {towards.x, towards.y, towards.z, hasShadow ? sun->shadow : 0};
        frame.sunColor = {sun->color.r, sun->color.g, sun->color.b, 1.5f * shadowMap.Pixel()};
        frame.skyLight = ToVec4(sun->skyLight);
        frame.groundLight = ToVec4(sun->groundLight);
    }
    if (const auto sky = Sky::Current(); sky && sky->hasFog) {
        const auto toLight = [](float c) { return c * (c * (c * 0.3053f + 0.6822f) + 0.0125f); };
        frame.fog = {toLight(sky->fog.r), toLight(sky->fog.g), toLight(sky->fog.b), sky->fogDensity};
    }
    return frame;
}

void DrawSky(const View& view) {
    static Program program("sky.glsl");
    const auto sky = Sky::Current();
    if (!sky || !program.Use()) return;
    const auto across = [&](Vec3 axis, const Vec4& row) {
        const Vec3 way = axis / Length({row.x, row.y, row.z});
        return Vec4{way.x, way.y, way.z};
    };
    program.Set("_Right", across(view.right, view.rows[0]));
    program.Set("_Up", across(view.up, view.rows[1]));
    program.Set("_Forward", Vec4{view.forward.x, view.forward.y, view.forward.z});
    program.Set("_Top", ToVec4(sky->top));
    program.Set("_Horizon", ToVec4(sky->horizon));
    FillTarget({.hide = Hide::Nothing, .writesDepth = false});
}

}  // namespace

void Camera::OnEnabled() {
    cameras.insert(std::ranges::upper_bound(cameras, drawOrder, {}, &Camera::drawOrder), this);
    isDrawn_ = false;
}

void Camera::OnDisabled() { std::erase(cameras, this); }

Ref<Camera> Camera::Main() {
    for (auto* camera : cameras) {
        if (!camera->target_) return camera;
    }
    return nullptr;
}

Vec2 Camera::PictureSize() const {
    if (!target_) return {Screen::width, Screen::height};
    return {static_cast<float>(target_->texture->Width()), static_cast<float>(target_->texture->Height())};
}

View Camera::CurrentView() const {
    auto view = View::From(object->Position(), object->Rotation());
    const auto [width, height] = PictureSize();
    if (halfHeight > 0) {
        view.SetParallel(halfHeight, width / height, nearest, farthest);
    } else {
        view.SetPerspective(fieldOfView, width / height, nearest, farthest);
    }
    return view;
}

Vec3 Camera::WorldToScreen(Vec3 point) const {
    const auto view = CurrentView();
    const auto at = view.Project(point);
    const auto [width, height] = PictureSize();
    return {(at.x / at.w + 1) / 2 * width, (at.y / at.w + 1) / 2 * height,
            Dot(point - view.position, view.forward)};
}

Vec3 Camera::DirectionThrough(Vec2 pixel) const {
    const auto view = CurrentView();
    if (halfHeight > 0) return view.forward;
    const auto [width, height] = PictureSize();
    const auto across = [](Vec3 axis, const Vec4& row) { return axis / Length({row.x, row.y, row.z}); };
    const Vec3 way = view.forward + across(view.right, view.rows[0]) * (pixel.x / width * 2 - 1) +
                     across(view.up, view.rows[1]) * (pixel.y / height * 2 - 1);
    return way / Length(way);
}

void Camera::Render() {
    if (Gpu::IsThere()) Draw({this});
}

void Camera::DrawAll() {
    std::vector<Camera*> all;
    for (auto* camera : cameras) {
        if (camera->target_) all.push_back(camera);
    }
    for (auto* camera : cameras) {
        if (!camera->target_) all.push_back(camera);
    }
    if (!all.empty()) Draw(all);
}

namespace {

// A picture of this size, made when the old one does not fit.
RenderTarget& Fit(std::unique_ptr<RenderTarget>& target, Vec2 size) {
    const int width = std::max(1, static_cast<int>(size.x)), height = std::max(1, static_cast<int>(size.y));
    if (!target || target->texture->Width() != width || target->texture->Height() != height)
        target = std::make_unique<RenderTarget>(width, height);
    return *target;
}

DrawList& ListNumber(std::size_t index) {
    static std::vector<std::unique_ptr<DrawList>> lists;  // they keep their memory
    while (lists.size() <= index) lists.push_back(std::make_unique<DrawList>());
    return *lists[index];
}

std::vector<std::array<std::byte, frameStride>> frames;

void UseFrame(std::size_t index) { frameBuffer.BindBlock(FrameBlock, index * frameStride, frameStride); }

void AddFrame(const View& view, Vec2 size) {
    const auto frame = MakeFrame(view, size);
    std::memcpy(&frames.emplace_back(), &frame, sizeof(frame));
}

bool GatherShadow(DrawList& list, const View& eye) {
    static Material material = [] {
        Material depths;
        depths.switches = "SHADOW";
        depths.state.hide = Hide::Nothing;
        return depths;
    }();
    const auto sun = Sun::Current();
    if (!sun || sun->shadow <= 0 || RenderQuality::current.shadowSize <= 0) return false;
    list.Begin(shadowMap.Follow(*sun, eye));
    for (auto* renderer : Renderer::Shown()) {
        if (renderer->castsShadow) renderer->DrawShadow(list, material);
    }
    list.Finish();
    return true;
}

}  // namespace

// Everything is gathered first, so that the driver gets its data at once.
void Camera::Draw(const std::vector<Camera*>& all) {
    const auto& quality = RenderQuality::current;
    const bool isBent = std::ranges::any_of(all, [](auto* camera) { return camera->lensDistortion != 0; });
    const bool hasPicture = quality.smoothsEdges || quality.renderScale != 1 || isBent;
    const float scale = hasPicture ? quality.renderScale : 1;
    const Vec2 windowSize{std::round(Screen::width * scale), std::round(Screen::height * scale)};

    DrawList::Clear();
    frames.clear();
    const bool hasShadow = GatherShadow(ListNumber(0), all.back()->CurrentView());
    AddFrame(ListNumber(0).view, {1, 1});
    for (std::size_t i = 0; i < all.size(); ++i) {
        auto& list = ListNumber(i + 1);
        const auto& camera = *all[i];
        list.Begin(camera.CurrentView());
        AddFrame(list.view, camera.target_ ? camera.PictureSize() : windowSize);
        if (camera.IsFinished(windowSize)) continue;
        for (auto* renderer : Renderer::Shown()) {
            if (camera.layers >> renderer->layer & 1) renderer->Draw(list);
        }
        list.Finish();
    }
    DrawList::Upload();
    frameBuffer.Fill(frames.data(), frames.size() * frameStride);
    if (hasShadow) {
        UseFrame(0);
        shadowMap.Draw(ListNumber(0));
    }

    static std::unique_ptr<RenderTarget> picture;
    const auto useWindow = [&] { hasPicture ? Fit(picture, windowSize).Use() : RenderTarget::UseWindow(); };
    bool isFirst = true;
    float bend = 0;
    for (std::size_t i = 0; i < all.size(); ++i) {
        auto& camera = *all[i];
        auto& list = ListNumber(i + 1);
        UseFrame(i + 1);
        if (camera.target_) {
            camera.target_->Use();
            camera.DrawWorld(list, camera.background);
            continue;
        }
        if (camera.NeedsOwnPicture()) camera.DrawOwnPicture(list, windowSize);
        useWindow();
        if (std::exchange(isFirst, false)) ClearTarget({0, 0, 0, 1});
        camera.NeedsOwnPicture() ? ScreenEffect().Draw(*camera.own_->texture)
                                 : camera.DrawWorld(list, camera.background);
        if (camera.lensDistortion != 0) bend = camera.lensDistortion;
    }
    if (!hasPicture || isFirst) return;
    RenderTarget::UseWindow();
    ScreenEffect{.smoothsEdges = quality.smoothsEdges, .lensDistortion = bend}.Draw(*picture->texture);
}

bool Camera::IsFinished(Vec2 windowSize) const {
    return isStill && isDrawn_ && own_ && own_->texture->Width() == static_cast<int>(windowSize.x);
}

void Camera::DrawOwnPicture(DrawList& list, Vec2 windowSize) {
    if (IsFinished(windowSize)) return;
    isDrawn_ = true;
    auto& picture = Fit(own_, windowSize);
    picture.Use();
    DrawWorld(list, background);
    if (blur <= 0) return;
    static std::unique_ptr<RenderTarget> between;
    const float step = blur / 1080 / 3;  // of the height; the samples reach three steps
    for (const Vec2 direction : {Vec2{step * windowSize.y / windowSize.x, 0}, {0, step}}) {
        auto& source = direction.y == 0 ? picture : *between;
        (direction.y == 0 ? Fit(between, windowSize) : picture).Use();
        ScreenEffect{.blur = direction}.Draw(*source.texture);
    }
}

void Camera::DrawWorld(DrawList& list, Color behind) const {
    if (clear == CameraClear::Depth) {
        ClearDepths();
    } else {
        ClearTarget(behind);
    }
    if (clear == CameraClear::Sky) DrawSky(list.view);
    list.Draw();
}
