/*
 * Turns drags into pitch and yaw. OnDrag only moves targetAngles; LateUpdate eases currentAngles
 * after them and writes the rotation, as long as the drag lasts. A press starts again from the
 * angles the object has at that moment, and a release may start returnTween, which leads back to
 * originAngles.
 */
#include "game/ui/rotate_ui_component.h"

#include <numbers>

#include "engine/time/time.h"
#include "game/ui/ui_manager.h"

COMPONENT(RotateUiComponent, transformAssign, rotateSpeed, rotateAxist, isRotateBackToOriginAngles,
          rotateBackToOriginAnglesTime, rotateBackToOriginAnglesEase, minSwipeDistanceDetect,
          pointerDownEvent, dragEvent, pointerUpEvent, pointerClickEvent, swipeEvent)

namespace {

Vec3 PitchAndYaw(const Ref<Object>& target) {
    const Vec3 angles = ToAngles(target->LocalRotation());
    return {angles.x, angles.y, 0};
}

}  // namespace

void RotateUiComponent::OnCreated() {
    if (transformAssign) SetTarget(transformAssign);
}

void RotateUiComponent::SetTarget(Ref<Object> target) {
    transformAssign = target;
    // The pose of this moment becomes the one to return to.
    originAngles = currentAngles = PitchAndYaw(target);
    targetAngles = {originAngles.x, originAngles.y};
}

void RotateUiComponent::OnPointerDown(const Touch& touch) {
    isDragging = false;
    angleVelocity = {};  // the hand has stopped it
    pointerDownPosition = touch.position;
    if (transformAssign) {
        // The object may be halfway back to its origin; without this the next drag would make it
        // jump.
        currentAngles = PitchAndYaw(transformAssign);
        targetAngles = {currentAngles.x, currentAngles.y};
    }
    // Otherwise the tween and LateUpdate would both write the rotation.
    returnTween.Kill();
    pointerDownEvent(touch);
}

void RotateUiComponent::OnDrag(const Touch& touch) {
    if (transformAssign) {
        targetAngles.x += touch.movement.y * UiManager::uiScale * rotateSpeed.x * rotateAxist.x;
        // With the default speed and axis, 10 canvas units to the right turn the yaw by 10 * -1 *
        // 1 = -10 degrees, and the pitch stays.
        targetAngles.y += touch.movement.x * UiManager::uiScale * rotateSpeed.y * rotateAxist.y;
    }
    dragEvent(touch);
}

void RotateUiComponent::LateUpdate() {
    if (!isDragging || !transformAssign) return;
    currentAngles =
        SmoothDamp(currentAngles, {targetAngles.x, targetAngles.y, 0}, angleVelocity, 0.2f, Time::Delta());
    transformAssign->SetLocalRotation(FromAngles(currentAngles));
}

void RotateUiComponent::OnPointerUp(const Touch& touch) {
    TellOfSwipe(touch.position - pointerDownPosition);
    if (transformAssign && isRotateBackToOriginAngles) {
        returnTween =
            Tween::Turn(transformAssign, FromAngles(originAngles),
                        {.seconds = rotateBackToOriginAnglesTime, .ease = rotateBackToOriginAnglesEase});
    }
    pointerUpEvent(touch);
}

void RotateUiComponent::TellOfSwipe(Vec2 way) const {
    if (swipeEvent.handlers.empty() || std::hypot(way.x, way.y) < minSwipeDistanceDetect) return;
    // A way of (100, 0) gives 0 degrees, (0, 100) gives 90 and (-100, 0) gives 180.
    swipeEvent(std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>);
}

void RotateUiComponent::OnPointerClick(const Touch& touch) {
    if (!isDragging) pointerClickEvent(touch);
}

void RotateUiComponent::OnDisabled() {
    // A return under way ends at once at the origin, so the object is not left between two poses.
    if (!isRotateBackToOriginAngles || !transformAssign || !returnTween.IsRunning()) return;
    returnTween.Kill();
    transformAssign->SetLocalRotation(FromAngles(originAngles));
}
