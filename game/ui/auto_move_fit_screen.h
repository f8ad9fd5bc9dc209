#pragma once

#include "engine/draw/camera.h"

/// Moves a background below a camera to the distance at which it fills the view; once, at the start.
class AutoMoveFitScreen : public Component {
private:
    void OnStarted() override;

    Ref<Camera> cameraRender;  // the nearest one above when not set
    float height = -1;         // half of the background; both -1: that of the sprite
    float width = -1;
    Ref<Object> backgroundRenderer;  // a child that holds the background beside its axis
};
