/*
 * Draws the world through the active cameras. DrawAll passes them to the static Draw, where each
 * adds its view to a shared RenderRound, the round uploads once, and then each camera draws. Those
 * without a target share one WorldPicture, which is shown at the end and, if it is kept,
 * remembered in last for frames in which areCovered is set. Blurred and still cameras draw into
 * own_ first, and a still one reuses that picture as long as HasFinishedPicture agrees.
 */
#include "engine/draw/camera.h"

#include <optional>

#include "engine/draw/mesh_renderer.h"
#include "engine/draw/render_quality.h"
#include "engine/draw/render_round.h"
#include "engine/draw/screen.h"
#include "engine/draw/screen_effect.h"
#include "engine/draw/world_picture.h"

COMPONENT(Camera, fieldOfView, halfHeight, nearest, farthest, layers, drawOrder, clear, background, blur,
          sharpUntil, isStill, lensDistortion, Refresh)

namespace {

std::vector<Camera*> cameras;  // active ones, in the order of drawing

// What the window has shown last.
struct {
    std::optional<WorldPicture> picture;
    int context = 0;

    // A picture belongs to the driver's context it was made in, so one from another context does
    // not count.
    bool IsThere() const { return context == Gpu::Context() && picture && picture->IsKept(); }
} last;

}  // namespace

void Camera::OnEnabled() {
    // Cameras of equal order draw in the order of their enabling. drawOrder is read only here, so
    // a change takes effect when the camera is enabled again.
    cameras.insert(std::ranges::upper_bound(cameras, drawOrder, {}, &Camera::drawOrder), this);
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
    return target_->texture->Size();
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
    // Dividing by w gives -1 to 1 across the picture, which is then stretched to pixels: 0.5 in a
    // width of 1920 becomes 1440. The last value is measured along the view direction, not
    // straight to the point.
    return {(at.x / at.w + 1) / 2 * width, (at.y / at.w + 1) / 2 * height,
            Dot(point - view.position, view.forward)};
}

Vec3 Camera::DirectionThrough(Vec2 pixel) const {
    const auto view = CurrentView();
    // Without perspective the ways through all pixels are parallel.
    if (halfHeight > 0) return view.forward;
    const auto [width, height] = PictureSize();
    // The middle pixel adds nothing to forward, and the edges add the whole of ToRight() or
    // ToTop(): pixel 1440 of 1920 gives 0.5, halfway to the right edge.
    const Vec3 way =
        view.forward + view.ToRight() * (pixel.x / width * 2 - 1) + view.ToTop() * (pixel.y / height * 2 - 1);
    return way / Length(way);
}

void Camera::Render() {
    if (Gpu::IsThere() && target_) Draw({this});
}

bool Camera::IsAnyMoving() {
    const Vec2 size = WorldPicture(0).Size();
    const bool isCovered = areCovered && last.IsThere();
    return std::ranges::any_of(cameras, [&](auto* camera) {
        // Covering spares only the window's cameras; one with a target still counts.
        return !(isCovered && !camera->target_) && !camera->HasFinishedPicture(size);
    });
}

void Camera::DrawAll() {
    static std::vector<Camera*> all;
    all = cameras;
    // Cameras with a target come first, so their pictures are drawn before the window's cameras
    // draw. The partition is stable to keep drawOrder within both groups; what it returns is the
    // second group, the window's.
    const auto ofWindow =
        std::ranges::stable_partition(all, [](auto* camera) { return bool(camera->target_); });
    const bool isCovered = areCovered && last.IsThere();
    if (isCovered) all.erase(ofWindow.begin(), ofWindow.end());
    if (!all.empty()) Draw(all);
    if (isCovered) last.picture->Show();
}

// Everything is gathered first, so that the driver gets its data at once.
void Camera::Draw(const std::vector<Camera*>& all) {
    float bend = 0;
    // The last camera with a bend other than 0 decides for the whole picture.
    for (const auto* camera : all) bend = camera->lensDistortion != 0 ? camera->lensDistortion : bend;
    WorldPicture world(bend);
    // back() needs at least one camera, which both callers see to.
    RenderRound round({all.back()->CurrentView(), world.Size(), all.back()->layers});
    for (auto* camera : all) camera->Gather(round, world.Size());
    round.Upload();
    for (auto* camera : all) camera->Draw(round, world);
    world.Show();
    if (world.IsKept()) last = {world, Gpu::Context()};
}

void Camera::Gather(RenderRound& round, Vec2 windowSize) {
    const auto view = CurrentView();
    if (target_) {
        view_ = round.Add({view.UpsideDown(), PictureSize(), layers});
        return;
    }
    // Draw makes the same test with the same size and then only shows own_, so no view is needed
    // in this round.
    if (HasFinishedPicture(windowSize)) return;
    view_ = round.Add({view, windowSize, layers, !isStill});
}

namespace {

// Only meshes have edges that want to be smoothed.
WorldPicture::Part EdgesBefore(const View& view, DrawLayers layers) {
    // Joins the boxes around the bounding spheres of the visible meshes, in units from -1 to 1
    // across the picture. The length of a row's first three numbers tells how much its result can
    // change per unit of way in the world.
    const auto& [across, up, depth, away] = view.rows;
    const auto scale = [](const Vec4& row) { return Length({row.x, row.y, row.z}); };
    WorldPicture::Part all;
    for (auto* renderer : Renderer::Shown()) {
        const auto* one = dynamic_cast<MeshRenderer*>(renderer);
        if (!one || !one->mesh || !(layers >> one->layer & 1)) continue;
        const Vec3 middle = one->Middle();
        const float radius = one->Radius();
        if (!view.Sees(middle, radius)) continue;
        const float nearest = Dot(away, middle) - radius * scale(away);
        // The sphere reaches the plane of the camera, where dividing by w gives no usable box.
        if (nearest <= 0) return WorldPicture::whole;
        // Dividing by the smallest w in the sphere, not by that of its middle, widens the box:
        // with radius 1, rows of length 1 and a middle at w 5, it reaches 0.25 to each side
        // instead of 0.2.
        const float x = radius * scale(across) / nearest, y = radius * scale(up) / nearest;
        const auto at = view.Project(middle);
        all.Add({{at.x / at.w - x, at.y / at.w - y}, {at.x / at.w + x, at.y / at.w + y}});
    }
    return all;
}

// Once, for a picture that is shown for long.
void SmoothEdges(std::unique_ptr<RenderTarget>& picture) {
    // Taken out of picture, so that FitTarget has to make a new target while the rough one lives
    // on as the source.
    const auto rough = std::exchange(picture, nullptr);
    const auto [width, height] = rough->texture->Size();
    FitTarget(picture, width, height).Use();
    ScreenEffect{.smoothsEdges = true}.Draw(*rough->texture);
}

}  // namespace

void Camera::Draw(RenderRound& round, WorldPicture& world) {
    if (target_) return DrawInto(*target_, round, view_);
    if (blur <= 0 && !isStill) {
        // A camera that clears only the depths leaves the colors of earlier ones standing, so only
        // the part where its own meshes lie is named.
        world.Use(clear == CameraClear::Depth ? EdgesBefore(CurrentView(), layers) : WorldPicture::whole);
        return DrawWorld(round, view_);
    }
    if (!HasFinishedPicture(world.Size())) {
        DrawOwnPicture(round, world.Size());
        if (isStill && RenderQuality::current.smoothing == Smoothing::Filter) SmoothEdges(own_);
    }
    world.Show(*own_);
    if (!isStill) world.Use(WorldPicture::whole);
}

void Camera::DrawInto(RenderTarget& target, RenderRound& round, int view) const {
    target.Use();
    DrawWorld(round, view);
    target.Finish();
}

void Camera::DrawWorld(RenderRound& round, int view) const {
    clear == CameraClear::Depth ? ClearDepths() : ClearTarget(background);
    round.Draw(view, clear == CameraClear::Sky);
}

bool Camera::HasFinishedPicture(Vec2 size) const {
    // The rows follow the camera's place, direction and lens, so a change in these asks for a new
    // picture; things that move before the camera do not. Refresh() sets drawnIn_ to 0 to make the
    // first comparison fail.
    return isStill && drawnIn_ == Gpu::Context() && own_ && own_->texture->Size() == size &&
           drawnRows_ == CurrentView().rows;
}

void Camera::DrawOwnPicture(RenderRound& round, Vec2 size) {
    drawnIn_ = Gpu::Context();
    drawnRows_ = CurrentView().rows;
    const bool isSmooth = RenderQuality::current.smoothing == Smoothing::Samples;
    using enum RenderTarget::Holds;
    FitTarget(own_, size.x, size.y, blur <= 0 && isSmooth ? SmoothColors : Colors);
    if (blur <= 0) return DrawInto(*own_, round, view_);
    // Several samples for each pixel, in their own way.
    const bool hasRoom = std::max(size.x, size.y) * 2 <= static_cast<float>(Gpu::LongestSide());
    // Twice the size each way gives four samples for a pixel. With a longest side of 4096, a width
    // of 1920 has room at 3840, while 2560 would need 5120 and stays at 1.
    const float detail = isStill && isSmooth && hasRoom ? 2 : 1;
    // The depths are kept along with the colors because Soften hands them to the effect.
    DrawInto(FitTarget(sharp_, size.x * detail, size.y * detail, ColorsAndDepths), round, view_);
    Soften();
    if (!isStill) return;
    // A still camera needs only own_ from here on; one that draws each frame keeps both for the
    // next.
    sharp_.reset();
    between_.reset();
}

// Two rounds with steps of different length leave no pattern.
void Camera::Soften() {
    const auto [width, height] = own_->texture->Size();
    FitTarget(between_, width, height);
    const auto* source = sharp_.get();
    // Each round blurs sideways into between_ and then upright into own_, so no target is read
    // while it is drawn into. The second round starts from the result of the first.
    for (const float share : {0.6f, 0.3f}) {
        // With blur 9 and share 0.6 this is 0.00167, or 1.8 pixels at a height of 1080; three
        // steps reach 5.4 pixels, 0.6 of the blur.
        const float step = blur / 1080 / 3 * share;  // of the height; the samples reach three steps
        ScreenEffect effect{.sharpUntil = sharpUntil, .nearest = nearest, .farthest = farthest};
        // Turned from a share of the height into one of the width, so that a step is as many
        // pixels sideways as upright.
        effect.blur = {step * height / width, 0};
        between_->Use();
        effect.Draw(*source->texture, sharp_->depths.get());
        effect.blur = {0, step};
        own_->Use();
        effect.Draw(*between_->texture, sharp_->depths.get());
        source = own_.get();
    }
}
