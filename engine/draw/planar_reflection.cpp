/*
 * Mirrors the world in a level surface with a second camera that draws into a texture. OnStarted
 * makes the target and hands it to that camera, LateUpdate puts the camera under the surface
 * opposite the main eye, and Draw lays the texture over the surface as one quad.
 */
#include "engine/draw/planar_reflection.h"

#include "engine/draw/quads.h"
#include "engine/log/log.h"

COMPONENT(PlanarReflection, cameraMain, reflectionCamera, reflectionResloution, size, color)

void PlanarReflection::OnStarted() {
    if (reflectionCamera) reflectionCamera->SetEnabled(false);  // or it could pass for the main one
    if (!cameraMain) cameraMain = Camera::Main();
    if (!cameraMain || !reflectionCamera) {
        LogError(object->Path() + " has no two cameras");
        return SetEnabled(false);
    }
    // Without a height there is no target: the camera stays off and Draw returns early.
    if (reflectionResloution <= 0) return;
    const auto [width, height] = cameraMain->PictureSize();
    // The width follows the shape of the main picture: 1000 by 500 with a height of 512 gives
    // 1024.
    const float fitting = std::nearbyint(width / height * static_cast<float>(reflectionResloution));
    reflectionRenderTexture =
        std::make_shared<RenderTarget>(std::max(static_cast<int>(fitting), 1), reflectionResloution);
    reflectionCamera->SetTarget(reflectionRenderTexture);
    reflectionCamera->SetEnabled(true);
}

void PlanarReflection::LateUpdate() {
    const auto& eye = *cameraMain->object;
    mirroredPosition = eye.Position();
    // As far below the surface as the eye is above it: surface at 1, eye at 3, mirrored at -1.
    mirroredPosition.y = 2 * object->Position().y - mirroredPosition.y;
    reflectionCamera->fieldOfView = cameraMain->fieldOfView;
    const Vec3 angles = ToAngles(eye.Rotation());
    reflectionCamera->object->SetPosition(mirroredPosition);
    // Looking down becomes looking up, the heading stays, and any roll is dropped.
    reflectionCamera->object->SetRotation(FromAngles({-angles.x, angles.y, 0}));
}

void PlanarReflection::OnDestroyed() {
    if (!reflectionCamera) return;
    reflectionCamera->SetEnabled(false);
    reflectionCamera->SetTarget(nullptr);
}

void PlanarReflection::Draw(DrawList& list) {
    const Vec3 middle = object->Position();
    if (!reflectionRenderTexture || list.view.isUpsideDown || list.view.position.y < middle.y) return;
    material_.switches = "MIRROR";
    material_.state = {.blend = Blend::Over, .hide = Hide::Nothing, .writesDepth = false};
    material_.queue = 15;  // over what lies in the water
    material_.Set("_MainTex", reflectionRenderTexture->texture);
    material_.Set("_Color", color);
    Quads::Set(list.AddQuads(material_, 1, middle), middle, {size.x / 2, 0, 0}, {0, 0, size.y / 2},
               Quads::ToBytes({}));
}
