/*
 * Turns the place of a finger over the background, or a direction handed straight to Lean, into
 * the direction of the stick. Both ways meet in Lean, which limits the direction, moves the handle
 * and tells the listeners. Releasing centres the handle and ends the drag.
 */
#include "game/hud/joystick.h"

#include <numbers>

COMPONENT(Joystick, background, handle, handleRange, deadZone, axisOptions, snapX, snapY, onBeginDragCallback,
          onDragCallback, onEndDragCallback)

void Joystick::OnStarted() {
    handleRange = std::abs(handleRange);
    deadZone = std::abs(deadZone);
    CentreHandle();
}

void Joystick::CentreHandle() {
    input = {};
    if (handle) handle->anchoredPosition = {};
}

void Joystick::OnDrag(const Touch& touch) {
    const Rect ground = background->ScreenRect();
    const Vec2 way = touch.position - ground.Center();
    Lean({way.x / (ground.width / 2), way.y / (ground.height / 2)});
}

void Joystick::Lean(Vec2 direction) {
    if (axisOptions == AxisOptions::Horizontal) direction.y = 0;
    if (axisOptions == AxisOptions::Vertical) direction.x = 0;
    input = ApplyMagnitude(direction);
    // The size spans the whole ground, so half of it is the radius that handleRange counts in.
    handle->anchoredPosition = input * background->size * (handleRange / 2);
    output = Snap(input);
    onDragCallback(output);
}

Vec2 Joystick::ApplyMagnitude(Vec2 way) {
    const float length = Length(way);
    // A length of 0 always ends here, as the dead zone is never negative once started.
    if (length <= deadZone) return {};
    return length > 1 ? way * (1 / length) : way;
}

Vec2 Joystick::Snap(Vec2 direction) const {
    const bool isFree = axisOptions == AxisOptions::Both;
    const float fromUp = std::atan2(std::abs(direction.x), direction.y) * (180 / std::numbers::pi_v<float>);
    const auto sign = [](float value) { return value > 0 ? 1.0f : value < 0 ? -1.0f : 0.0f; };
    // The angle runs from 0 (up) to 180 (down), on either side. With both snaps on, 10 degrees to
    // the right of up gives (0, 1) and 30 degrees gives (1, 1).
    if (snapX) direction.x = isFree && (fromUp < 22.5f || fromUp > 157.5f) ? 0 : sign(direction.x);
    if (snapY) direction.y = isFree && fromUp > 67.5f && fromUp < 112.5f ? 0 : sign(direction.y);
    return direction;
}

void Joystick::Release() {
    // This clears input but not output, so LastOutput still gives the last direction told.
    CentreHandle();
    onEndDragCallback();
}
