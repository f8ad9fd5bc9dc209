/*
 * Moves the object along its z axis to the farthest distance at which its background still fills
 * the camera's view in both directions.
 */
#include "game/ui/auto_move_fit_screen.h"

#include <limits>
#include <numbers>

#include "engine/draw/sprite_renderer.h"

COMPONENT(AutoMoveFitScreen, cameraRender, height, width, backgroundRenderer)

void AutoMoveFitScreen::OnStarted() {
    if (!cameraRender) cameraRender = object->GetAbove<Camera>();
    if (height == -1 && width == -1) {
        // With both at -1 the sizes come from the texture. They are half extents, hence the 2.
        const Vec2 picture = object->Get<SpriteRenderer>()->texture->Size();
        height = picture.y / (2 * SpriteRenderer::pixelsPerUnit);
        width = picture.x / (2 * SpriteRenderer::pixelsPerUnit);
    }
    const Vec2 view = cameraRender->PictureSize();
    // The distance at which a half height of 1 fills the view: 1 for 90 degrees.
    const float distance = 1 / std::tan(cameraRender->fieldOfView / 2 * std::numbers::pi_v<float> / 180);
    const Vec3 scale = object->LocalScale();
    const Vec3 offset = backgroundRenderer ? backgroundRenderer->LocalPosition() : Vec3();

    // A side without a size sets no limit, so the minimum below ignores it.
    constexpr float endless = std::numeric_limits<float>::max();
    // A shifted background covers less on one side, so the shift is taken off.
    const float forHeight = height > 0 ? scale.y * (height - std::abs(offset.y)) * distance : endless;
    const float forWidth =
        width > 0 ? scale.x * (width - std::abs(offset.x)) / (view.x / view.y) * distance : endless;
    object->SetLocalPosition({0, 0, std::min(forHeight, forWidth) - offset.z * scale.z});
}
