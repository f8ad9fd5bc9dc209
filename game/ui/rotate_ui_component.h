#pragma once

#include "engine/canvas/touch_handlers.h"
#include "engine/time/tween.h"

/// Turns an object of a preview by drags on this area, and tells of taps and swipes.
class RotateUiComponent : public Component, public PressHandler, public DragHandler {
public:
    void SetTarget(Ref<Object> target);

    Event<Touch> pointerDownEvent, dragEvent, pointerUpEvent, pointerClickEvent;
    Event<float>
        swipeEvent;  // degrees from the right, upwards positive; only with handlers from the scene file

    void OnPointerDown(const Touch& touch) override;
    void OnPointerUp(const Touch& touch) override;
    void OnPointerClick(const Touch& touch) override;
    void OnDragBegin(const Touch&) override { isDragging = true; }
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch&) override { isDragging = false; }

private:
    void OnCreated() override;
    void LateUpdate() override;
    void OnDisabled() override;
    void TellOfSwipe(Vec2 way) const;

    Ref<Object> transformAssign;
    Vec2 rotateSpeed{-0.5f, -1};  // degrees in a canvas unit: pitch, yaw
    Vec2 rotateAxist{0, 1};       // whether it turns at all: pitch, yaw
    bool isRotateBackToOriginAngles = false;
    float rotateBackToOriginAnglesTime = 1;
    Ease rotateBackToOriginAnglesEase = Ease::OutQuart;
    float minSwipeDistanceDetect = 100;  // pixels

    Vec3 originAngles;
    Vec3 currentAngles;
    Vec2 targetAngles;
    Vec3 angleVelocity;
    Vec2 pointerDownPosition;
    bool isDragging = false;
    Tween returnTween;
};
