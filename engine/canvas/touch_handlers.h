#pragma once

#include "engine/draw/screen.h"
#include "engine/input/touches.h"
#include "engine/object/object.h"

// What components implement to be touched. A touch goes to the topmost graphic below the finger that is a
// touch target, and from there up to the nearest object with such a component; all of them on that object are
// called.

/// How far a finger goes that means to tap or to rest, in heights of the screen: 1.3 mm on a phone.
constexpr float trembling = 0.02f;

/// From where the finger came down; none while it only trembles.
inline Vec2 WayOf(const Touch& touch) {
    const Vec2 way = touch.position - touch.start;
    return Length(way) < trembling * Screen::height ? Vec2() : way;
}

/// Is pressed and released, also when the finger has moved away or the object has been hidden. Of several
/// fingers the first one presses and the last one releases.
class PressHandler {
public:
    virtual void OnPointerDown(const Touch&) {}
    virtual void OnPointerUp(const Touch&) {}
    /// After the release, when the finger is still here and has dragged nothing.
    virtual void OnPointerClick(const Touch&) {}

protected:
    ~PressHandler() = default;
};

/// The nearest object from this one upwards whose handlers are wanted. Components that are switched off take no
/// touches.
template <class Handler>
Ref<Object> FindAbove(Ref<Object> object, const auto& isWanted) {
    for (; object; object = object->Parent()) {
        for (int i = 1; const auto handler = object->Get<Handler>(i); ++i) {
            if (handler.template As<Component>()->IsEnabled() && isWanted(*handler)) return object;
        }
    }
    return nullptr;
}

template <class Handler>
Ref<Object> FindAbove(Ref<Object> object) {
    return FindAbove<Handler>(object, [](const Handler&) { return true; });
}

/// How fingers drag something. What steers wants more than a list does.
struct DragManner {
    float slack = 0.01f;        // how far a finger goes until its drag begins, in heights of the screen
    bool takesSeveral = false;  // fingers at a time; else the others wait until the first one is lifted
    bool takesLate = false;     // also fingers that were on the screen before it was
};

/// Is dragged. It takes the finger away from whatever was pressed on another object: that is released without
/// a click.
class DragHandler {
public:
    virtual DragManner Manner() const { return {}; }
    /// A finger has come down on it or inside. True: that has only stopped it, and presses nothing.
    virtual bool Stop() { return false; }
    /// Whether it wants a drag that begins in this direction; else those above it are asked.
    virtual bool TakesDrag(Vec2 /*direction*/) const { return true; }
    virtual void OnDragBegin(const Touch&) {}
    virtual void OnDrag(const Touch&) {}
    virtual void OnDragEnd(const Touch&) {}

protected:
    ~DragHandler() = default;
};

/// Is told of every finger that comes over it or leaves it, wherever it was put down.
class HoverHandler {
public:
    virtual void OnTouchEnter(const Touch&) {}
    virtual void OnTouchExit(const Touch&) {}

protected:
    ~HoverHandler() = default;
};

/// Takes the turns of the mouse wheel.
class WheelHandler {
public:
    virtual void OnWheel(Vec2 steps) = 0;

protected:
    ~WheelHandler() = default;
};
