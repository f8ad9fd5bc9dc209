#include "engine/draw/world_picture.h"

#include "engine/draw/render_quality.h"
#include "engine/draw/screen.h"
#include "engine/draw/screen_effect.h"

namespace {

RenderTarget& Target(Vec2 size) {
    static std::unique_ptr<RenderTarget> target;
    const bool hasSamples = RenderQuality::current.smoothing == Smoothing::Samples;
    return FitTarget(target, size.x, size.y,
                     hasSamples ? RenderTarget::Holds::SmoothColors : RenderTarget::Holds::Colors);
}

}  // namespace

WorldPicture::WorldPicture(float lensDistortion) : lensDistortion_(lensDistortion) {
    const auto& quality = RenderQuality::current;
    isDirect_ = quality.smoothing == Smoothing::None && quality.renderScale == 1 && lensDistortion == 0 &&
                greyness == 0;
    size_ = {std::round(Screen::width * quality.renderScale),
             std::round(Screen::height * quality.renderScale)};
}

void WorldPicture::Use() {
    isDirect_ ? RenderTarget::UseWindow() : Target(size_).Use();
    if (!std::exchange(isUsed_, true)) ClearTarget({0, 0, 0, 1});
}

void WorldPicture::Show() {
    if (isDirect_ || !isUsed_) return;
    auto& target = Target(size_);
    target.Finish();
    RenderTarget::UseWindow();
    ScreenEffect{.smoothsEdges = RenderQuality::current.smoothing == Smoothing::Filter,
                 .lensDistortion = lensDistortion_,
                 .greyness = greyness}
        .Draw(*target.texture);
}
