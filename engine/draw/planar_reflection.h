#pragma once

#include "engine/draw/camera.h"

/// Still water or a polished floor at the height of its object: a second camera sees the world from below,
/// and the surface shows its picture.
class PlanarReflection : public Renderer {
public:
    static constexpr int order = 100;  // after the cameras

    Ref<Camera> cameraMain;  // none: that of the scene
    Ref<Camera> reflectionCamera;
    int reflectionResloution = 512;  // the height of its picture

    Vec2 size{1, 1};             // of the surface, along x and z
    Color color{1, 1, 1, 0.5f};  // alpha: how much of what lies below is hidden

    void Draw(DrawList& list) override;

private:
    void OnStarted() override;
    void LateUpdate() override;
    void OnDestroyed() override;

    std::shared_ptr<RenderTarget> reflectionRenderTexture;
    Vec3 mirroredPosition;
    Material material_;
};
