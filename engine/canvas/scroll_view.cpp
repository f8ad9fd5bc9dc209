#include "engine/canvas/scroll_view.h"

#include "engine/time/time.h"

COMPONENT(ScrollView, isHorizontal, isVertical, content, changed, touched, StopMovement)

namespace {

constexpr float slowing = 0.135f;    // the part of its speed that is left after a second
constexpr float springTime = 0.08f;  // in which two thirds of the way back are gone
constexpr float wheelStep = 120;
constexpr float blurring = 200;  // the speed from which on nobody taps on what he aims at

// The view and its content along one axis, as seen from the view.
struct Axis {
    float viewMin, view, contentMin, content, pivot;

    Axis(float viewMin, float view, float contentMin, float content, float pivot)
        : viewMin(viewMin), view(view), contentMin(contentMin), content(content), pivot(pivot) {
        if (content >= view) return;  // a short one lies where it begins
        this->contentMin -= (view - content) * pivot;
        this->content = view;
    }
    float WayBack() const {
        if (contentMin > viewMin) return viewMin - contentMin;
        return std::max(viewMin + view - contentMin - content, 0.0f);
    }
    float Hidden() const { return content - view; }
    float Position() const { return Hidden() > 0 ? (viewMin - contentMin) / Hidden() : pivot; }
    float WayTo(float position) const { return viewMin - position * Hidden() - contentMin; }
};

struct Axes {
    Axis x, y;
};
Axes AxesOf(const ScrollView& view, Vec2 moved = {}) {
    const Rect content = view.content->LocalRect();  // brings the view up to date too
    const Rect room = view.object->Get<RectTransform>()->SolvedRect();
    const Vec3 place = view.content->object->LocalPosition();
    return {
        {room.xMin, room.width, place.x + content.xMin + moved.x, content.width, view.content->pivot.x},
        {room.yMin, room.height, place.y + content.yMin + moved.y, content.height, view.content->pivot.y}};
}

// Lets the content go on by itself, and back when it has left its bounds.
void Glide(float wayBack, float view, float& speed, float& place, float seconds) {
    speed *= wayBack != 0 ? std::exp(-seconds / springTime) : std::pow(slowing, seconds);
    if (std::abs(speed) < 10) speed = 0;
    const bool isSeen = std::abs(wayBack) > 0.5f && std::abs(wayBack) < view;
    place += speed * seconds + (isSeen ? wayBack * (1 - std::exp(-seconds / springTime)) : wayBack);
}

// A finger moves content that has left its bounds less and less.
float Resist(float wayBack, float room) {
    const float beyond = std::abs(wayBack);
    return std::copysign((1 - 1 / (beyond * 0.55f / room + 1)) * room, wayBack);
}

}  // namespace

Vec2 ScrollView::Position() const {
    const auto axes = AxesOf(*this);
    return {axes.x.Position(), axes.y.Position()};
}

void ScrollView::SetPosition(Vec2 position) {
    const auto axes = AxesOf(*this);
    if (isHorizontal) content->anchoredPosition.x += axes.x.WayTo(position.x);
    if (isVertical) content->anchoredPosition.y += axes.y.WayTo(position.y);
}

Vec2 ScrollView::WayBack(Vec2 moved) const {
    const auto axes = AxesOf(*this, moved);
    return {isHorizontal ? axes.x.WayBack() : 0, isVertical ? axes.y.WayBack() : 0};
}

bool ScrollView::Stop() {
    touched();
    return Length(std::exchange(velocity, {})) > blurring;
}

bool ScrollView::TakesDrag(Vec2 way) const {
    return std::abs(way.x) > std::abs(way.y) ? isHorizontal : isVertical;
}

void ScrollView::OnDragBegin(const Touch&) {
    isDragged_ = true;
    finger_ = shown_ = content->anchoredPosition;
}

void ScrollView::OnDrag(const Touch& touch) {
    const float unitsInPixel = 1 / object->Scale().x;
    finger_ = finger_ + (content->anchoredPosition - shown_);  // code may have moved it on
    if (isHorizontal) finger_.x += touch.movement.x * unitsInPixel;
    if (isVertical) finger_.y += touch.movement.y * unitsInPixel;
    const Vec2 now = content->anchoredPosition;
    const Vec2 back = WayBack({finger_.x - now.x, finger_.y - now.y});
    const Rect view = object->Get<RectTransform>()->SolvedRect();
    content->anchoredPosition = {finger_.x + back.x - Resist(back.x, view.width),
                                 finger_.y + back.y - Resist(back.y, view.height)};
    shown_ = content->anchoredPosition;
}

void ScrollView::OnWheel(Vec2 steps) {
    const Vec2 way{isHorizontal ? (isVertical ? steps.x : -steps.y) * wheelStep : 0,
                   isVertical ? -steps.y * wheelStep : 0};
    const Vec2 back = WayBack(way);
    content->anchoredPosition.x += way.x + back.x;
    content->anchoredPosition.y += way.y + back.y;
    StopMovement();
}

void ScrollView::OnDisabled() {
    isDragged_ = false;
    StopMovement();
}

void ScrollView::LateUpdate() {
    const float seconds = Time::RealDelta();
    if (!content || seconds <= 0) return;
    if (isDragged_) {
        const auto follow = [&](float& speed, float way) {
            speed = Mix(speed, way / seconds, std::min(seconds * 10, 1.0f));
        };
        follow(velocity.x, content->anchoredPosition.x - before_.x);
        follow(velocity.y, content->anchoredPosition.y - before_.y);
    } else {
        if (content->anchoredPosition != shown_) StopMovement();  // code shows another place, or another list
        const Vec2 back = WayBack();
        const Rect view = object->Get<RectTransform>()->SolvedRect();
        Glide(back.x, view.width, velocity.x, content->anchoredPosition.x, seconds);
        Glide(back.y, view.height, velocity.y, content->anchoredPosition.y, seconds);
        shown_ = content->anchoredPosition;
    }
    if (content->anchoredPosition == before_) return;
    before_ = content->anchoredPosition;
    changed(Position());
}
