#pragma once

#include "engine/draw/camera.h"
#include "engine/draw/sprite_renderer.h"

/// Makes a flat background wide enough for a camera that looks at it; once, at the start.
class AutoFitToScreen : public Component {
private:
    void OnStarted() override;

    Ref<Camera> cameraRender;            // the main one when not set
    Ref<SpriteRenderer> spriteRenderer;  // its own when not set
    Vec2 defaultSize{16, 9};             // fills a screen of this shape
};
