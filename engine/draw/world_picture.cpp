/*
 * Lets cameras draw straight into the window or into a picture that is brought there with effects.
 * Each camera calls Use with its part, which gathers the area with edges, and Show then ends the
 * frame, smoothing only that area where it can. The picture outlives the single WorldPicture,
 * since target belongs to the file.
 */
#include "engine/draw/world_picture.h"

#include "engine/draw/gl.h"
#include "engine/draw/render_quality.h"
#include "engine/draw/screen.h"
#include "engine/draw/screen_effect.h"

namespace {

std::unique_ptr<RenderTarget> target;

RenderTarget& Target(Vec2 size) {
    const bool hasSamples = RenderQuality::current.smoothing == Smoothing::Samples;
    return FitTarget(target, size.x, size.y,
                     hasSamples ? RenderTarget::Holds::SmoothColors : RenderTarget::Holds::Colors);
}

}  // namespace

WorldPicture::WorldPicture(float lensDistortion) : lensDistortion_(lensDistortion) {
    const auto& quality = RenderQuality::current;
    // Any one of these effects needs a picture. The choice is made here, so greyness must be set
    // before.
    isDirect_ = quality.smoothing == Smoothing::None && quality.renderScale == 1 && lensDistortion == 0 &&
                greyness == 0;
    size_ = {std::round(Screen::width * quality.renderScale),
             std::round(Screen::height * quality.renderScale)};
}

// An empty part runs from 1 to -1, so adding to it yields the other part, and adding it changes
// nothing.
void WorldPicture::Part::Add(const Part& other) {
    from = {std::min(from.x, other.from.x), std::min(from.y, other.from.y)};
    to = {std::max(to.x, other.to.x), std::max(to.y, other.to.y)};
}

void WorldPicture::Use(const Part& edges) {
    edges_.Add(edges);
    isDirect_ ? RenderTarget::UseWindow() : Target(size_).Use();
    // Only the first camera clears; the later ones draw over what is there.
    if (!std::exchange(isUsed_, true)) ClearTarget({0, 0, 0, 1});
}

void WorldPicture::UseLast() {
    if (target) target->Use();
}

void WorldPicture::Show(const RenderTarget& picture) {
    // The empty part adds no edges, as this picture is already finished.
    Use({});
    const bool areSmooth = RenderQuality::current.smoothing == Smoothing::Samples;
    areSmooth ? ScreenEffect().Draw(*picture.texture) : picture.Copy();
}

// Where there are no edges to smooth a copy is enough.
void WorldPicture::Show() {
    if (isDirect_ || !isUsed_) return;
    auto& picture = Target(size_);
    picture.Finish();
    RenderTarget::UseWindow();
    const ScreenEffect effect{.smoothsEdges = RenderQuality::current.smoothing == Smoothing::Filter,
                              .lensDistortion = lensDistortion_,
                              .greyness = greyness};
    const bool isPlain =
        lensDistortion_ == 0 && greyness == 0 && size_ == Vec2{Screen::width, Screen::height};
    // The short way needs pixels that match the window one to one and keep their colours;
    // otherwise the effect must cover everything.
    if (!effect.smoothsEdges || !isPlain) return effect.Draw(*picture.texture);
    const auto pixel = [](float place, float size) {
        // At a size of 800, 0.5 becomes 600, and -3 is clamped to 0.
        return static_cast<int>((std::clamp(place, -1.f, 1.f) + 1) / 2 * size);
    };
    const int left = pixel(edges_.from.x, size_.x), right = pixel(edges_.to.x, size_.x);
    const int bottom = pixel(edges_.from.y, size_.y), top = pixel(edges_.to.y, size_.y);
    const bool isWhole = left == 0 && bottom == 0 && Vec2{float(right), float(top)} == size_;
    if (isWhole) return effect.Draw(*picture.texture);
    picture.Copy();
    if (left >= right || bottom >= top) return;
    // The copy has filled the window, and the filter now redraws only the box with edges. The test
    // is switched off again, or it would limit later drawing too.
    glEnable(GL_SCISSOR_TEST);
    glScissor(left, bottom, right - left, top - bottom);
    effect.Draw(*picture.texture);
    glDisable(GL_SCISSOR_TEST);
}
