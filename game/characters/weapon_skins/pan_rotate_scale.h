#pragma once

#include "engine/canvas/gesture.h"
#include "engine/canvas/touch_handlers.h"
#include "engine/draw/camera.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/physics/body.h"

ENUM(GestureObjectMode, On_Source, On_Any_Object)
ENUM(DoubleTapReset, Off, ResetScaleRotation, ResetScaleRotationPosition)

/// Moves, turns and sizes the pattern on the weapon that is being painted, with one finger or two, or with
/// the mouse and its wheel.
class PanRotateScale : public Component, public PressHandler, public WheelHandler {
public:
    bool TakeTarget(Gesture* gesture, const Ref<Object>& object, bool force);
    void ReleaseTarget();

    void OnPanGesture(Gesture* gesture);
    void OnScaleGesture(Gesture* gesture);
    void OnRotateGesture(Gesture* gesture);
    void OnDoubleTapGesture(const Touch& touch);

    void OnPointerClick(const Touch& touch) override;
    void OnWheel(Vec2 steps) override;

    Event<Gesture*> StateUpdated;

private:
    struct TargetStartState {
        Vec3 LocalScale;
        Quat WorldRotation;
        Vec3 WorldPosition;
    };

    void OnEnabled() override;
    void OnDisabled() override;
    void Update() override;

    bool IsOnSource(const Touch& touch) const;
    Ref<Object> ObjectUnder(Vec2 pixel) const;
    bool BeginsOnObject(Gesture* gesture);

    std::vector<Ref<Camera>> Cameras;  // to look for objects with; none: the main one
    Ref<Object> Source;                // where gestures begin; none: here
    Ref<Object> Target;
    bool BringToFront = true;
    GestureObjectMode Mode = GestureObjectMode::On_Source;
    Vec2 MinMaxScale;                   // one below 0: fingers do not change the size
    float ScaleThresholdUnits = 0.15f;  // inches
    DoubleTapReset DoubleTapResetMode = DoubleTapReset::Off;
    bool AllowPan = true;
    bool AllowScale = true;
    bool AllowRotate = true;
    float DPI = 400;  // of screens that do not tell

    std::vector<Shared<Gesture>> gestures;
    std::vector<std::int64_t> fingers;  // that came down on the source
    Ref<Body> targetRigidbody;
    Ref<SpriteRenderer> targetSpriteRenderer;
    int startSortOrder = 0;
    Ref<Object> currentTarget;
    std::optional<Vec3> startScale;
    std::vector<std::pair<Ref<Object>, TargetStartState>> savedStates;
    double lastTap = -1;
    bool allowedSeveral = false;
};
