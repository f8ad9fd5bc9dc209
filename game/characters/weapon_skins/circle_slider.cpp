/*
 * Bends a slider into a circle: a touch becomes an angle, the angle a share of the turn, and the
 * share a value between the two limits. SetValue is the gate that touches, animation and setters
 * pass through; it clamps, stores, redraws and can notify. Redraw goes the other way, from the
 * value to the filled share and the place of the handle. AngleFromPoint and PointFromAngle undo
 * each other and have to be changed together.
 */
#include "game/characters/weapon_skins/circle_slider.h"

#include <numbers>

#include "engine/canvas/canvas_group.h"
#include "engine/time/time.h"
#include "game/characters/weapon_skins/set_property_helper.h"

COMPONENT(CircleSlider, m_HandleRect, m_FillRect, m_MinValue, m_MaxValue, m_Value, m_FillOrigin, m_Radius,
          m_ClockWise, m_WholeNumbers, hasEnds, interactable)

namespace {

constexpr float degree = std::numbers::pi_v<float> / 180;

// Where angle 0 lies, from the right and against the clock.
float DegreesOf(CircleOrigin origin) {
    // Indexed by the value of the enum, so the order here has to follow the order there.
    constexpr float degrees[] = {270, 0, 90, 180};
    return degrees[static_cast<int>(origin)];
}

bool AreEqual(float a, float b) {
    // The tolerance grows with the numbers, and the tiny floor keeps it above zero. Without it two
    // zeros would not count as equal, and NormalizedValue would divide by zero.
    const float tolerance = std::max(0.000001f * std::max(std::abs(a), std::abs(b)),
                                     8 * std::numeric_limits<float>::denorm_min());
    return std::abs(a - b) < tolerance;
}

}  // namespace

// ---- The value

float CircleSlider::ClampValue(float value) const {
    // std::clamp is undefined if the upper limit is below the lower one; then the lower one wins.
    value = std::clamp(value, m_MinValue, std::max(m_MinValue, m_MaxValue));
    return m_WholeNumbers ? std::nearbyint(value) : value;  // halves go to the even neighbour
}

float CircleSlider::Value() const { return m_WholeNumbers ? std::nearbyint(m_Value) : m_Value; }

void CircleSlider::SetValue(float value, bool notify) {
    const float wanted = ClampValue(value);
    // An unchanged value ends here, without redrawing or notifying.
    if (wanted == m_Value) return;
    m_Value = wanted;
    Redraw();
    if (notify) onValueChanged(wanted);
}

float CircleSlider::NormalizedValue() const {
    if (AreEqual(m_MinValue, m_MaxValue)) return 0;
    return std::clamp((Value() - m_MinValue) / (m_MaxValue - m_MinValue), 0.f, 1.f);
}

void CircleSlider::SetNormalizedValue(float share) {
    SetValue(Mix(m_MinValue, m_MaxValue, std::clamp(share, 0.f, 1.f)));
}

void CircleSlider::AnimateValue(float target, float seconds, Callback<> done) {
    onAnimationDone = std::move(done);
    animationRoutine = Animate(target, seconds);
}

Routine CircleSlider::Animate(float target, float seconds) {
    const float before = Value();
    // Each frame counts from the starting value, so rounding to whole numbers does not add up.
    // From 10 to 20 in 2 seconds, the value after 0.5 is 12.5. With a duration of 0 the loop and
    // its division are skipped.
    for (float passed = 0; passed < seconds;) {
        passed += Time::Delta();
        SetValue(before + passed / seconds * (target - before));
        co_await NextFrame();
    }
    onAnimationDone();
    SetValue(target);
}

// ---- Properties

void CircleSlider::SetHandleRect(const Ref<RectTransform>& rect) {
    if (SetPropertyHelper::SetClass(m_HandleRect, rect)) Reset();
}
void CircleSlider::SetFillRect(const Ref<RectTransform>& rect) {
    if (SetPropertyHelper::SetClass(m_FillRect, rect)) Reset();
}
void CircleSlider::SetClockWise(bool isClockwise) {
    if (SetPropertyHelper::SetStruct(m_ClockWise, isClockwise)) Reset();
}
void CircleSlider::SetRadius(float radius) {
    if (SetPropertyHelper::SetStruct(m_Radius, radius)) Redraw();
}

void CircleSlider::SetMinValue(float value) {
    if (!SetPropertyHelper::SetStruct(m_MinValue, value)) return;
    SetValue(m_Value);
    // Needed even if the value stays, because its share of the range has changed: 5 is half of 0
    // to 10, but a ninth of 4.5 to 9.
    Redraw();
}
void CircleSlider::SetMaxValue(float value) {
    if (!SetPropertyHelper::SetStruct(m_MaxValue, value)) return;
    SetValue(m_Value);
    Redraw();
}
void CircleSlider::SetWholeNumbers(bool areWhole) {
    if (!SetPropertyHelper::SetStruct(m_WholeNumbers, areWhole)) return;
    SetValue(m_Value);
    Redraw();
}
void CircleSlider::SetFillOrigin(CircleOrigin origin) {
    if (!SetPropertyHelper::SetStruct(m_FillOrigin, origin)) return;
    SetValue(m_Value);
    Redraw();
}

// ---- Looks

void CircleSlider::OnEnabled() {
    SetupFillImage();
    SetValue(m_Value);
}

void CircleSlider::Reset() {
    SetupFillImage();
    Redraw();
}

void CircleSlider::SetupFillImage() {
    if (!m_FillRect) return;
    fillImage = m_FillRect->object->Get<Image>();
    if (!fillImage) return;
    fillImage->fillMethod = ImageFill::Radial;
    // 450 is 360 + 90, which moves the zero from the right to the top and keeps the result
    // positive. An origin of 270, the bottom, gives 180 / 360, half a turn.
    fillImage->fillOrigin = std::fmod(450 - DegreesOf(m_FillOrigin), 360.f) / 360;  // clockwise from the top
    fillImage->isClockwise = m_ClockWise;
}

void CircleSlider::Redraw() {
    const float share = NormalizedValue();
    if (fillImage) fillImage->fillAmount = share;
    if (m_HandleRect) m_HandleRect->anchoredPosition = PointFromAngle(share * 360);
}

Vec2 CircleSlider::PointFromAngle(float degrees) const {
    // With the origin at 90, the top, a clockwise quarter turn gives 0 degrees, the point on the
    // right.
    const float angle = (DegreesOf(m_FillOrigin) + (m_ClockWise ? -degrees : degrees)) * degree;
    return {m_Radius * std::cos(angle), m_Radius * std::sin(angle)};
}

float CircleSlider::AngleFromPoint(Vec2 point) const {
    const float turn = std::atan2(point.y, point.x) / degree, origin = DegreesOf(m_FillOrigin);
    // Clockwise from the top, a finger on the left has a turn of 180: 90 - 180 is -90, which wraps
    // to 270, three quarters.
    const float angle = m_ClockWise ? origin - turn : turn + std::fmod(360 - origin, 360.f);
    return angle > 360 ? angle - 360 : angle < 0 ? angle + 360 : angle;
}

// ---- Fingers

/// From the middle.
Vec2 CircleSlider::PointOf(const Touch& touch) const {
    // Needs m_FillRect; the callers test it first.
    return m_FillRect->FromScreen(touch.position) - m_FillRect->LocalRect().Center();
}

void CircleSlider::Follow(const Touch& touch) {
    if (!interactable || !m_FillRect || !CanvasGroup::AllowUse(*object)) return;
    constexpr float leap = 0.75f;  // less is a finger that goes across the middle
    const float share = AngleFromPoint(PointOf(touch)) / 360, before = NormalizedValue();
    // From 0.95 a finger that slides past the start to 0.05 leaps by 0.9, so the value stops at
    // the near end, 1. Crossing the middle leaps by about a half and is let through.
    const bool isBeyondEnd = hasEnds && isDragging && std::abs(share - before) > leap;
    SetNormalizedValue(isBeyondEnd ? std::round(before) : share);
}

// Neither the handle nor what stands in the middle is another value.
void CircleSlider::OnPointerClick(const Touch& touch) {
    if (!m_FillRect || Length(PointOf(touch)) < m_Radius / 2) return;
    if (!m_HandleRect || !m_HandleRect->ScreenRect().Contains(touch.position)) Follow(touch);
}

void CircleSlider::OnDragBegin(const Touch& touch) {
    OnPointerClick(touch);
    // Set after the first touch has been handled, so that this touch may still jump to a far
    // value.
    isDragging = true;
}

void CircleSlider::OnDrag(const Touch& touch) {
    if (isDragging) Follow(touch);
}

void CircleSlider::OnDragEnd(const Touch&) {
    isDragging = false;
    onDragEnded();
}
