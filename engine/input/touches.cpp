/*
 * Turns the events of a frame into a list of touches, with the left mouse button as a further
 * finger. Read first drops what was lifted last time and then applies the new events in order, so
 * a lifted touch stays visible until the next Read. While Ctrl is held, released mouse touches
 * stay down, which gives several fingers with one mouse.
 */
#include "engine/input/touches.h"

#include <algorithm>

#include "engine/data/record.h"
#include "engine/input/key.h"
#include "engine/input/raw_event.h"

RECORD(Touch, finger, position, start, movement, isNew, isLifted)

namespace {

constexpr std::int64_t firstMouseFinger = -1;  // windows count up from 0

std::vector<Touch> touches;
// The number of the current or next mouse touch. It counts down for each one left standing.
std::int64_t mouseFinger = firstMouseFinger;
bool isHolding = false;

Touch* Find(std::int64_t finger) {
    // Lifted touches are passed over, so the same finger can come down again within a frame.
    const auto found = std::ranges::find_if(
        touches, [&](const Touch& touch) { return touch.finger == finger && !touch.isLifted; });
    return found == touches.end() ? nullptr : &*found;
}

void Press(std::int64_t finger, Vec2 position) {
    if (Find(finger) || (!Touches::allowsSeveral && Touches::Count() > 0)) return;
    touches.push_back({.finger = finger, .position = position, .start = position});
}

void Move(std::int64_t finger, Vec2 position) {
    auto* touch = Find(finger);
    if (!touch) return;
    // Adds up over a frame: from 10 to 13 and on to 18 gives 8.
    touch->movement.x += position.x - touch->position.x;
    touch->movement.y += position.y - touch->position.y;
    touch->position = position;
}

void Lift(std::int64_t finger, Vec2 position) {
    // Moves first, because Find no longer sees a lifted touch.
    Move(finger, position);
    if (auto* touch = Find(finger)) touch->isLifted = true;
}

void HoldMouse(bool holds) {
    isHolding = holds;
    if (holds) return;
    // With mouseFinger at -3 this lifts -1 and -2, which were left standing, but not -3, whose
    // button may still be down.
    for (auto& touch : touches) touch.isLifted |= touch.finger > mouseFinger && touch.finger < 0;
}

}  // namespace

const std::vector<Touch>& Touches::All() { return touches; }

int Touches::Count() { return static_cast<int>(std::ranges::count(touches, false, &Touch::isLifted)); }

void Touches::Read() {
    std::erase_if(touches, [](const Touch& touch) { return touch.isLifted; });
    for (auto& touch : touches) {
        touch.isNew = false;
        touch.movement = {};
    }
    for (const auto& event : rawEvents) {
        using Kind = RawEvent::Kind;
        switch (event.kind) {
            case Kind::FingerDown:
                Press(event.finger, event.position);
                break;
            case Kind::FingerMoved:
                // It came down while only one was allowed.
                if (Touches::allowsSeveral) Press(event.finger, event.position);
                Move(event.finger, event.position);
                break;
            case Kind::FingerUp:
                Lift(event.finger, event.position);
                break;
            case Kind::MouseDown:
            case Kind::MouseMoved:
            case Kind::MouseUp:
                mouse = event.position;
                if (event.kind == Kind::MouseMoved) Move(mouseFinger, mouse);
                // Moves carry button 0 and end here; other buttons make no touch.
                if (event.button != 1) break;
                if (event.kind == Kind::MouseDown) Press(mouseFinger, mouse);
                // While Ctrl is held the touch stays where it is, and the next press gets a new
                // number.
                if (event.kind == Kind::MouseUp) isHolding ? void(--mouseFinger) : Lift(mouseFinger, mouse);
                break;
            case Kind::KeyDown:
            case Kind::KeyUp:
                if (event.key == Key::LeftCtrl || event.key == Key::RightCtrl)
                    HoldMouse(event.kind == Kind::KeyDown);
                break;
            default:
                break;
        }
    }
}
