#include "engine/draw/camera.h"

#include "engine/draw/mirror.h"
#include "engine/draw/render_quality.h"
#include "engine/draw/render_round.h"
#include "engine/draw/screen.h"
#include "engine/draw/screen_effect.h"

COMPONENT(Camera, fieldOfView, halfHeight, nearest, farthest, layers, drawOrder, clear, background, blur,
          isStill, lensDistortion, Refresh)

namespace {

std::vector<Camera*> cameras;  // active ones, in the order of drawing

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

void Camera::Draw(const std::vector<Camera*>& all) {
    const auto& quality = RenderQuality::current;
    float bend = 0;
    for (const auto* camera : all) bend = camera->lensDistortion != 0 ? camera->lensDistortion : bend;
    const bool hasPicture = quality.smoothsEdges || quality.renderScale != 1 || bend != 0;
    const float scale = hasPicture ? quality.renderScale : 1;
    const Vec2 window{std::round(Screen::width * scale), std::round(Screen::height * scale)};

    struct Pass {
        Camera* camera;
        Mirror* mirror;
        int view;
    };
    static std::vector<Pass> passes;
    passes.clear();
    RenderRound round(all.back()->CurrentView());
    int count = 0;
    for (auto* camera : all) {
        if (camera->HasFinishedPicture(window)) {
            passes.push_back({camera, nullptr, -1});
            continue;
        }
        const auto view = camera->CurrentView();
        if (!camera->target_) {
            for (auto* mirror : Mirror::All()) {
                if (!(camera->layers >> mirror->layer & 1) || !mirror->IsSeenBy(view)) continue;
                const auto& picture = *mirror->Picture(window).texture;
                round.Add(mirror->Reflect(view), picture.Size(), camera->layers);
                passes.push_back({camera, mirror, count++});
            }
        }
        round.Add(view, camera->target_ ? camera->PictureSize() : window, camera->layers);
        passes.push_back({camera, nullptr, count++});
    }
    round.Upload();

    static std::unique_ptr<RenderTarget> picture;
    bool isWindowUsed = false;
    for (const auto& [camera, mirror, view] : passes) {
        const auto draw = [&, camera = camera, view = view](RenderTarget& target) {
            target.Use();
            camera->DrawWorld(round, view);
        };
        if (mirror) {
            draw(mirror->Picture(window));
        } else if (camera->target_) {
            draw(*camera->target_);
        } else {
            if (camera->NeedsOwnPicture() && view >= 0) {
                draw(FitTarget(camera->own_, window.x, window.y));
                camera->SoftenOwnPicture();
            }
            hasPicture ? FitTarget(picture, window.x, window.y).Use() : RenderTarget::UseWindow();
            if (!std::exchange(isWindowUsed, true)) ClearTarget({0, 0, 0, 1});
            camera->NeedsOwnPicture() ? ScreenEffect().Draw(*camera->own_->texture)
                                      : camera->DrawWorld(round, view);
        }
    }
    if (!hasPicture || !isWindowUsed) return;
    RenderTarget::UseWindow();
    ScreenEffect{.smoothsEdges = quality.smoothsEdges, .lensDistortion = bend}.Draw(*picture->texture);
}

bool Camera::HasFinishedPicture(Vec2 window) const {
    return isStill && isDrawn_ && own_ && own_->texture->Size() == window;
}

void Camera::SoftenOwnPicture() {
    isDrawn_ = true;
    if (blur <= 0) return;
    static std::unique_ptr<RenderTarget> between;
    const auto [width, height] = own_->texture->Size();
    const float step = blur / 1080 / 3;  // of the height; the samples reach three steps
    FitTarget(between, width, height).Use();
    ScreenEffect{.blur = {step * height / width, 0}}.Draw(*own_->texture);
    own_->Use();
    ScreenEffect{.blur = {0, step}}.Draw(*between->texture);
}

void Camera::DrawWorld(RenderRound& round, int view) const {
    clear == CameraClear::Depth ? ClearDepths() : ClearTarget(background);
    round.Draw(view, clear == CameraClear::Sky);
}
