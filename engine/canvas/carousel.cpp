/*
 * Moves a row or wheel of children by one number, place_, counted in children. Drags change it
 * directly; Turn and the end of a drag only set goal_, which LateUpdate approaches before it
 * places the children and reports changes. In an endless carousel both numbers run on without
 * limit, and only Focused and PlaceChildren wrap them.
 */
#include "engine/canvas/carousel.h"

#include "engine/canvas/rect_transform.h"
#include "engine/time/time.h"

COMPONENT(Carousel, spacing, isEndless, shrinking, wheel, focusChanged, stopped, Turn, Focus)

int Carousel::Count() const {
    // Children that are switched off take no place. The least is 1, so that the remainder and the
    // clamp in Focused stay valid.
    int count = 0;
    object->ForEachChild([&](const Object& child) { count += child.IsSwitchedOn(); });
    return std::max(count, 1);
}

int Carousel::Focused() const {
    const int count = Count();
    const int nearest = static_cast<int>(std::round(place_));
    // The remainder of a negative number is negative: with 5 children -1 gives -1, plus 5 is 4,
    // the last child.
    return isEndless ? (nearest % count + count) % count : std::clamp(nearest, 0, count - 1);
}

void Carousel::Turn(int steps) {
    goal_ = std::round(goal_) + static_cast<float>(steps);
    if (!isEndless) goal_ = std::clamp(goal_, 0.0f, static_cast<float>(Count() - 1));
}

void Carousel::Focus(int child) {
    place_ = goal_ = static_cast<float>(child);
    // Stored here so that LateUpdate sees no new focus and focusChanged stays silent for this
    // call.
    focused_ = Focused();
    PlaceChildren();
}

void Carousel::OnDrag(const Touch& touch) {
    // With a spacing of 300 and a scale of 1, a finger that goes 150 to the left moves the place
    // on by half a child.
    const float way = -touch.movement.x / object->Scale().x / spacing;
    place_ += way;
    speed_ = Mix(speed_, way / std::max(Time::RealDelta(), 0.001f), 0.5f);
}

void Carousel::OnDragEnd(const Touch&) {
    isDragged_ = false;
    const bool isFlick = std::abs(speed_) > 1.5f;
    // A flick of more than 1.5 children a second goes on to the next child its way: from 1.2
    // forward to 2, back to 1. A slow end takes the nearest, as Turn(0) rounds and clamps the
    // goal.
    goal_ = !isFlick ? place_ : speed_ > 0 ? std::ceil(place_) : std::floor(place_);
    Turn(0);
    speed_ = 0;
}

void Carousel::LateUpdate() {
    if (isDragged_) {
        speed_ *= std::exp(-Time::RealDelta() * 10);  // none is left of a finger that rests
    } else {
        // The share left after a second is the same at any frame rate. The approach alone would
        // hardly ever arrive, so the last bit is jumped and IsMoving can end.
        place_ = Mix(place_, goal_, 1 - std::exp(-Time::RealDelta() * 12));
        if (std::abs(goal_ - place_) < 0.005f) place_ = goal_;
    }
    PlaceChildren();
    if (const int focused = Focused(); focused != std::exchange(focused_, focused)) focusChanged(focused);
    // The exchange yields the former state and stores the new one, so stopped is sent once, when
    // movement ends.
    if (std::exchange(wasMoving_, IsMoving()) && !wasMoving_) stopped(focused_);
}

void Carousel::PlaceChildren() {
    const auto count = static_cast<float>(Count());
    float index = 0;
    object->ForEachChild([&](Object& child) {
        if (!child.IsSwitchedOn()) return;
        float way = index++ - place_;
        // Takes the shorter way round: of 5 children, the one 4 ahead stands at -1.
        if (isEndless) way -= std::round(way / count) * count;
        if (!wheel.empty()) return PlaceOnWheel(child, way);
        child.Get<RectTransform>()->anchoredPosition.x = way * spacing;
        const float scale = 1 - shrinking * std::min(std::abs(way), 1.0f);
        child.SetLocalScale({scale, scale, scale});
    });
}

void Carousel::PlaceOnWheel(Object& child, float way) const {
    const auto count = static_cast<float>(wheel.size());
    // On a wheel of 5 places, -0.3 becomes 4.7, which lies 0.7 of the way from the last place to
    // the first.
    const float place = way < 0 ? way + count : way;
    const auto before = static_cast<std::size_t>(place) % wheel.size();
    const Vec3 at = Mix(wheel[before], wheel[(before + 1) % wheel.size()], place - std::floor(place));
    child.Get<RectTransform>()->anchoredPosition = {at.x, at.y};
    child.SetLocalScale({at.z, at.z, at.z});
}
