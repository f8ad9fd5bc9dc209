#pragma once

#include "engine/canvas/rect_transform.h"
#include "engine/draw/camera.h"

/// Shows the middle of a stage in its rectangle of the interface, whatever the shape of the screen: the
/// rectangle is as high as the camera's view would be.
class StageView : public Component {
private:
    void OnCreated() override;
    void OnEnabled() override { LateUpdate(); }  // the updates begin with the next frame
    void LateUpdate() override;

    Ref<Camera> camera;
    float distance = 5;  // of what it shows

    std::vector<Ref<Camera>> cameras;  // what draws the hero alone sees as much as the one above it
    float fieldOfView = 0;             // from the lower to the upper edge of the rectangle
    Vec3 position;
};
