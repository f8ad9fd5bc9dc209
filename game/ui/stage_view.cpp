/*
 * Fits the cameras to the rectangle in every LateUpdate: it widens their angle until the rectangle
 * alone spans the original fieldOfView, then shifts the camera so that the middle of the stage
 * lies in the middle of the rectangle.
 */
#include "game/ui/stage_view.h"

#include <numbers>

COMPONENT(StageView, camera, distance)

static constexpr float halfDegrees = std::numbers::pi_v<float> / 360;

void StageView::OnCreated() {
    cameras = camera->object->GetAllBelow<Camera>();
    fieldOfView = camera->fieldOfView;
    position = camera->object->LocalPosition();
}

void StageView::LateUpdate() {
    const auto room = object->Get<RectTransform>()->ScreenRect();
    const Vec2 screen = camera->PictureSize();
    if (room.height <= 0 || screen.y <= 0) return;
    const float unit = 2 * distance * std::tan(fieldOfView * halfDegrees) / room.height;  // of a pixel, there
    // For a rectangle half as high as the screen the tangent doubles: 60 degrees become about 98.
    for (const auto& each : cameras)
        each->fieldOfView = std::atan(unit * screen.y / 2 / distance) / halfDegrees;
    const Vec2 aside = (screen * 0.5f - room.Center()) * unit;
    const auto turn = camera->object->LocalRotation();
    // Starts from the stored position, so the shifts do not add up.
    camera->object->SetLocalPosition(position + turn * Vec3{aside.x, aside.y, 0});
}
