#include "engine/draw/camera.h"

#include "engine/draw/mirror.h"
#include "engine/draw/render_quality.h"
#include "engine/draw/render_round.h"
#include "engine/draw/screen.h"
#include "engine/draw/screen_effect.h"

COMPONENT(Camera, fieldOfView, halfHeight, nearest, farthest, layers, drawOrder, clear, background, blur,
          sharpUntil, isStill, lensDistortion, Refresh)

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
    const Vec3 way =
        view.forward + view.ToRight() * (pixel.x / width * 2 - 1) + view.ToTop() * (pixel.y / height * 2 - 1);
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
    const bool hasPicture = quality.smoothing != Smoothing::None || quality.renderScale != 1 || bend != 0;
    const float scale = hasPicture ? quality.renderScale : 1;
    const Vec2 window{std::round(Screen::width * scale), std::round(Screen::height * scale)};

    struct Pass {
        Camera* camera;
        Mirror* mirror;
        int view;
    };
    static std::vector<Pass> passes;
    passes.clear();
    RenderRound round({all.back()->CurrentView(), window, all.back()->layers});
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
                round.Add({mirror->Reflect(view), picture.Size(), camera->layers});
                passes.push_back({camera, mirror, count++});
            }
        }
        const auto size = camera->target_ ? camera->PictureSize() : window;
        round.Add({camera->target_ ? view.UpsideDown() : view, size, camera->layers, !camera->isStill});
        passes.push_back({camera, nullptr, count++});
    }
    round.Upload();

    static std::unique_ptr<RenderTarget> picture;
    const auto holds = quality.smoothing == Smoothing::Samples ? RenderTarget::Holds::SmoothColors
                                                               : RenderTarget::Holds::Colors;
    bool isWindowUsed = false;
    for (const auto& [camera, mirror, view] : passes) {
        const auto draw = [&, camera = camera, view = view](RenderTarget& target) {
            target.Use();
            camera->DrawWorld(round, view);
            target.Finish();
        };
        if (mirror) {
            draw(mirror->Picture(window));
        } else if (camera->target_) {
            draw(*camera->target_);
        } else {
            if (camera->NeedsOwnPicture() && view >= 0) {
                static std::unique_ptr<RenderTarget> sharp;
                auto& own = FitTarget(camera->own_, window.x, window.y);
                if (camera->blur > 0) {
                    draw(FitTarget(sharp, window.x, window.y, RenderTarget::Holds::ColorsAndDepths));
                    camera->Soften(*sharp);
                } else {
                    draw(own);
                }
                camera->isDrawn_ = true;
            }
            hasPicture ? FitTarget(picture, window.x, window.y, holds).Use() : RenderTarget::UseWindow();
            if (!std::exchange(isWindowUsed, true)) ClearTarget({0, 0, 0, 1});
            camera->NeedsOwnPicture() ? ScreenEffect().Draw(*camera->own_->texture)
                                      : camera->DrawWorld(round, view);
        }
    }
    if (!hasPicture || !isWindowUsed) return;
    picture->Finish();
    RenderTarget::UseWindow();
    ScreenEffect{.smoothsEdges = quality.smoothing == Smoothing::Filter, .lensDistortion = bend}.Draw(
        *picture->texture);
}

bool Camera::HasFinishedPicture(Vec2 window) const {
    return isStill && isDrawn_ && own_ && own_->texture->Size() == window;
}

// Two rounds with steps of different length leave no pattern.
void Camera::Soften(const RenderTarget& sharp) {
    static std::unique_ptr<RenderTarget> between;
    const auto [width, height] = own_->texture->Size();
    FitTarget(between, width, height);
    const auto* source = &sharp;
    for (const float share : {0.6f, 0.3f}) {
        const float step = blur / 1080 / 3 * share;  // of the height; the samples reach three steps
        ScreenEffect effect{.sharpUntil = sharpUntil, .nearest = nearest, .farthest = farthest};
        effect.blur = {step * height / width, 0};
        between->Use();
        effect.Draw(*source->texture, sharp.depths.get());
        effect.blur = {0, step};
        own_->Use();
        effect.Draw(*between->texture, sharp.depths.get());
        source = own_.get();
    }
}

void Camera::DrawWorld(RenderRound& round, int view) const {
    clear == CameraClear::Depth ? ClearDepths() : ClearTarget(background);
    round.Draw(view, clear == CameraClear::Sky);
}
