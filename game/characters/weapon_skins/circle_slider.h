#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/touch_handlers.h"
#include "engine/time/routine.h"

ENUM(CircleOrigin, Bottom, Right, Top, Left)

/// A value that is set by dragging round a circle. Its handle lies on the circle, its fill is an arc.
class CircleSlider : public Component, public PressHandler, public DragHandler {
public:
    float Value() const;
    void SetValue(float value, bool notify = true);
    float NormalizedValue() const;
    void SetNormalizedValue(float share);
    /// Leads the value to the target. One that runs already goes on.
    void AnimateValue(float target, float seconds, Callback<> done);

    const Ref<RectTransform>& HandleRect() const { return m_HandleRect; }
    void SetHandleRect(const Ref<RectTransform>& rect);
    const Ref<RectTransform>& FillRect() const { return m_FillRect; }
    void SetFillRect(const Ref<RectTransform>& rect);
    float MinValue() const { return m_MinValue; }
    void SetMinValue(float value);
    float MaxValue() const { return m_MaxValue; }
    void SetMaxValue(float value);
    CircleOrigin FillOrigin() const { return m_FillOrigin; }
    void SetFillOrigin(CircleOrigin origin);
    float Radius() const { return m_Radius; }
    void SetRadius(float radius);
    bool ClockWise() const { return m_ClockWise; }
    void SetClockWise(bool isClockwise);
    bool WholeNumbers() const { return m_WholeNumbers; }
    void SetWholeNumbers(bool areWhole);

    void OnPointerClick(const Touch& touch) override;
    void OnDragBegin(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch& touch) override;

    bool interactable = true;
    Callback<float> onValueChanged;
    Callback<> onDragEnded;
    Callback<> onAnimationDone;

private:
    void OnEnabled() override;
    float ClampValue(float value) const;
    void SetupFillImage();
    void Redraw();
    void Reset();
    Vec2 PointFromAngle(float degrees) const;
    float AngleFromPoint(Vec2 point) const;
    Vec2 PointOf(const Touch& touch) const;
    void Follow(const Touch& touch);
    Routine Animate(float target, float seconds);

    Ref<RectTransform> m_HandleRect;
    Ref<RectTransform> m_FillRect;  // also the place where touches are measured
    float m_MinValue = 0;
    float m_MaxValue = 1;
    float m_Value = 0;
    CircleOrigin m_FillOrigin = CircleOrigin::Bottom;
    float m_Radius = 0;  // on which the handle lies
    bool m_ClockWise = false;
    bool m_WholeNumbers = false;
    bool hasEnds = false;  // no drag leads from one to the other

    Ref<Image> fillImage;
    bool isDragging = false;
    Routine animationRoutine;
};
