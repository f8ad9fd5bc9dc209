/*
 * Step matches each touch to a Finger that is kept between frames, and leads it through PutDown,
 * Move and Lift. A finger starts with a target and perhaps a pressed control; once it has gone far
 * enough, BeginDrag trades the target for a dragged object and may end the press. Lift releases
 * first, then clicks, then ends the drag. Clicks go through ClickOn, which uses lastClick and
 * changes, fed by WatchLastClick and HoldTaps, to drop taps on what players can hardly have seen
 * yet.
 */
#include "engine/canvas/touch_router.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/touch_handlers.h"
#include "engine/draw/screen.h"
#include "engine/input/raw_event.h"
#include "engine/log/log.h"
#include "engine/time/time.h"

namespace {

// A finger and the objects that it has to do with.
struct Finger {
    Touch touch;
    Ref<Object> target;   // what it came down on, until it is dragged
    Ref<Object> pressed;  // until it is released
    Ref<Object> dragged;
    bool isTap = true;  // it has dragged nothing by more than fingers tremble
    // Objects that were told of the entering and are still owed the leaving.
    std::vector<Ref<Object>> over;
};
std::vector<Finger> fingers;

constexpr double secondsToSee = 0.35;  // what has come or changed

struct Click {
    Ref<Object> object;
    Vec2 place;
    double time = -1;        // of the last tap of those that follow each other quickly
    Ref<Object> below;       // lies in that place now
    double changeTime = -1;  // since when
};
Click lastClick;

struct Change {
    Ref<Object> object;
    double time;
    bool IsFresh() const { return object && Time::RealNow() - time < secondsToSee; }
};
std::vector<Change> changes;

// Calls a method of all handlers on an object.
template <class Handler, class Value>
void Call(const Ref<Object>& object, void (Handler::*method)(Value), std::type_identity_t<Value> value) {
    for (int i = 1; const auto handler = object ? object->Get<Handler>(i) : nullptr; ++i) {
        // An exception is logged here and goes no further, so the other handlers are still called
        // and the finger's own steps are completed.
        try {
            ((*handler).*method)(value);
        } catch (...) {
            LogException("touching " + object->Path());
        }
    }
}

void Hover(Finger& finger, Ref<Object> target) {
    std::vector<Ref<Object>> over;
    for (auto object = FindAbove<HoverHandler>(target); object;
         object = FindAbove<HoverHandler>(object->Parent()))
        over.push_back(object);
    // Stored before the calls, which go only to the difference: from {A, B} to {B, C}, A is left,
    // C is entered and B hears nothing.
    const auto before = std::exchange(finger.over, over);
    for (const auto& object : before) {
        if (std::ranges::find(over, object) == over.end())
            Call(object, &HoverHandler::OnTouchExit, finger.touch);
    }
    for (const auto& object : over) {
        if (std::ranges::find(before, object) == before.end())
            Call(object, &HoverHandler::OnTouchEnter, finger.touch);
    }
}

// Whether any finger presses or drags it.
bool IsHeld(const Ref<Object>& object, Ref<Object> Finger::*hold) {
    return object && std::ranges::find(fingers, object, hold) != fingers.end();
}

void Press(Finger& finger, const Ref<Object>& object) {
    // Asked before finger.pressed is set; afterwards the finger would find itself and no press
    // would be told.
    const bool isFirst = !IsHeld(object, &Finger::pressed);
    finger.pressed = object;
    if (isFirst) Call(object, &PressHandler::OnPointerDown, finger.touch);
}

void Release(Finger& finger) {
    // Emptied first, so that IsHeld looks only at the other fingers and the last one to go calls
    // OnPointerUp.
    const auto object = std::exchange(finger.pressed, nullptr);
    if (!IsHeld(object, &Finger::pressed)) Call(object, &PressHandler::OnPointerUp, finger.touch);
}

void BeginDrag(Finger& finger) {
    const Vec2 way = finger.touch.position - finger.touch.start;
    DragManner manner;
    const auto object = FindAbove<DragHandler>(finger.target, [&](const DragHandler& handler) {
        // The search ends at the handler that accepts, so its manner is the one that stays.
        manner = handler.Manner();
        return handler.TakesDrag(way);
    });
    const bool endsPress = finger.pressed && finger.pressed != object;
    // Taking a finger away from a pressed control needs a longer way: on a screen 1000 high, 20
    // instead of the usual 10.
    const float slack = endsPress ? std::max(manner.slack, trembling) : manner.slack;
    const bool isFirst = !IsHeld(object, &Finger::dragged);
    if (Length(way) < slack * Screen::height || (!isFirst && !manner.takesSeveral)) return;
    finger.dragged = object;
    // The first way that is long enough decides. When nobody wants it the target goes too, so a
    // finger that still presses something does not ask again in another direction.
    finger.target = nullptr;
    if (!object) return;
    if (endsPress) Release(finger);
    if (isFirst) Call(object, &DragHandler::OnDragBegin, finger.touch);
}

void EndDrag(Finger& finger) {
    const auto object = std::exchange(finger.dragged, nullptr);
    if (!IsHeld(object, &Finger::dragged)) Call(object, &DragHandler::OnDragEnd, finger.touch);
}

bool StopAbove(const Ref<Object>& target) {
    bool hasStopped = false;
    FindAbove<DragHandler>(target, [&](DragHandler& handler) {
        hasStopped |= handler.Stop();
        return false;  // those above it, too
    });
    return hasStopped;
}

void PutDown(Finger& finger) {
    finger.target = Canvas::ObjectAt(finger.touch.start);
    Hover(finger, finger.target);
    // A touch that stops something moving presses nothing, and so cannot become a click later.
    if (!StopAbove(finger.target)) Press(finger, Canvas::ControlAt(finger.touch.start));
}

// What the finger came down on has gone, or was not there yet.
void TakeUp(Finger& finger) {
    const auto object = Canvas::ObjectAt(finger.touch.start);
    const auto isWanted = [](const DragHandler& handler) { return handler.Manner().takesLate; };
    if (FindAbove<DragHandler>(object, isWanted)) finger.target = object;
}

void Move(Finger& finger) {
    if (!finger.target && !finger.pressed && !finger.dragged) TakeUp(finger);
    Hover(finger, Canvas::ObjectAt(finger.touch.position));
    // Comes before OnDrag below, so that in the frame where a drag begins its handlers get
    // OnDragBegin first.
    if (finger.target) BeginDrag(finger);
    // A drag may begin at 0.01 of the height, but the finger stays a tap up to 0.02, so a slight
    // drag on the pressed control still clicks. Coming back does not make it a tap again.
    if (finger.dragged && WayOf(finger.touch) != Vec2()) finger.isTap = false;
    Call(finger.dragged, &DragHandler::OnDrag, finger.touch);
}

bool HasJustChanged(const Ref<Object>& object) {
    return std::ranges::any_of(
        changes, [&](const Change& each) { return each.IsFresh() && object->IsIn(*each.object); });
}

/// What the last tap brings may come late.
void WatchLastClick() {
    if (!lastClick.object) return;
    const auto below = Canvas::ControlAt(lastClick.place);
    // The time moves only when another control has come to lie there, not at each look.
    if (below != std::exchange(lastClick.below, below)) lastClick.changeTime = Time::RealNow();
}

/// Who taps twice, or on and on, does not mean what the first tap has brought below his finger, such as the
/// next row of a list. Only the way back through several screens lies always in one place.
bool IsMeant(const Ref<Object>& object, const Touch& touch) {
    const auto& first = lastClick.object;
    const double now = Time::RealNow();
    const bool goesOn = now - lastClick.time < secondsToSee,
               isNew = now - lastClick.changeTime < secondsToSee;
    // Renewed even when the tap is then ignored: after a click at 0 s, taps at 0.3 s and 0.6 s
    // both go on, as neither comes 0.35 s after the one before.
    if (goesOn) lastClick.time = now;
    const bool isSecond =
        (goesOn || isNew) && Length(touch.position - lastClick.place) < 3 * trembling * Screen::height;
    if (!isSecond || !first || object == first) return true;
    if (Canvas::ControlAt(lastClick.place) == first) return true;  // nothing has come, this is its neighbour
    return first->name == "Back" && object->name == "Back";
}

void ClickOn(const Ref<Object>& object, const Touch& touch) {
    if (HasJustChanged(object) || !IsMeant(object, touch)) return;
    // Written before the handlers run: they may put something else in this place, which
    // WatchLastClick then notices as different from the tapped object.
    lastClick = {object, touch.position, Time::RealNow(), object};
    Call(object, &PressHandler::OnPointerClick, touch);
}

void Lift(Finger& finger) {
    const auto pressed = finger.pressed;
    // Judged before Release, which empties finger.pressed and whose handlers may change what lies
    // here.
    const bool isClick = finger.isTap && pressed && Canvas::ControlAt(finger.touch.position) == pressed;
    Release(finger);
    if (isClick) ClickOn(pressed, finger.touch);
    EndDrag(finger);
    // With no target, everything the finger was over is told that it leaves.
    Hover(finger, nullptr);
}

void TurnWheel(Vec2 steps) {
    if (const auto object = FindAbove<WheelHandler>(Canvas::ObjectAt(Touches::mouse)))
        Call(object, &WheelHandler::OnWheel, steps);
}

}  // namespace

void TouchRouter::Step() {
    WatchLastClick();
    for (const auto& touch : Touches::All()) {
        auto finger =
            std::ranges::find(fingers, touch.finger, [](const Finger& each) { return each.touch.finger; });
        const bool isNew = finger == fingers.end();
        if (isNew) finger = fingers.insert(finger, Finger());
        finger->touch = touch;
        if (isNew) PutDown(*finger);
        if (touch.movement != Vec2()) Move(*finger);
        // A touch that is new and lifted in the same step goes through PutDown and Lift, so a very
        // short tap still counts.
        if (!touch.isLifted) continue;
        Lift(*finger);
        fingers.erase(finger);
    }
    for (const auto& event : rawEvents) {
        if (event.kind == RawEvent::Kind::MouseWheel) TurnWheel(event.position);
    }
}

void TouchRouter::ReleaseHidden() {
    for (auto& finger : fingers) {
        if (finger.target && !finger.target->IsActive()) finger.target = nullptr;
        // Release also empties finger.pressed, so lifting the finger later makes no click.
        if (finger.pressed && !finger.pressed->IsActive()) Release(finger);
        if (finger.dragged && !finger.dragged->IsActive()) EndDrag(finger);
    }
}

bool TouchRouter::Tap(const Ref<Object>& control) {
    const Vec2 place = control->Get<RectTransform>()->ScreenRect().Center();
    if (Canvas::ControlAt(place) != control) return false;
    // Takes the same way as a finger's click, so ClickOn may still ignore it; the true below only
    // says that nothing covered the control.
    ClickOn(control, {.position = place, .start = place});
    return true;
}

void TouchRouter::HoldTaps(const Ref<Object>& object) {
    // Old entries go when a new one comes, which keeps the list short; readers check IsFresh
    // themselves.
    std::erase_if(changes, [](const Change& each) { return !each.IsFresh(); });
    changes.push_back({object, Time::RealNow()});
}
