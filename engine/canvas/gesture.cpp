/*
 * Turns the fingers of each frame into a gesture that begins once its way reaches the threshold.
 * Follow drives the states and calls onUpdated for Began, Executing and Ended; Measure fills the
 * public values before that, so listeners read those of the current frame.
 */
#include "engine/canvas/gesture.h"

#include <numbers>

void Gesture::Enter(State next) {
    state = next;
    onUpdated(this);
}

void Gesture::Follow(const std::vector<Touch>& fingers) {
    if (fingers.size() < (kind == Kind::Pan ? 1 : 2)) {
        if (state == State::Began || state == State::Executing) Enter(State::Ended);
        // Listeners see Ended only during the call above. Lifting the fingers is also what
        // releases a gesture that Reset has failed.
        state = State::Possible;
        way_ = 0;
        panned_ = {};
        return;
    }
    if (state == State::Failed) return;
    Measure(fingers);
    if (state != State::Possible) return Enter(State::Executing);
    // The way is signed for pinches and turns, so movement to and fro cancels out. The second
    // condition keeps a threshold of 0 from beginning without movement.
    if (std::abs(way_) >= threshold && way_ != 0) Enter(State::Began);
}

void Gesture::Measure(const std::vector<Touch>& fingers) {
    const auto& first = fingers.front();
    // A single finger stands in for both, so the means below are its own position and movement.
    const auto& second = fingers[std::min<std::size_t>(fingers.size(), 2) - 1];
    focus = (first.position + second.position) * 0.5f;
    pan = (first.movement + second.movement) * 0.5f;
    panned_ = panned_ + pan;
    if (kind == Kind::Pan) {
        way_ = Length(panned_);
        return;
    }
    const Vec2 now = second.position - first.position, before = now - (second.movement - first.movement);
    // Fingers this close give no usable direction, and the division needs a length.
    if (Length(now) < 1 || Length(before) < 1) return;
    scale = Length(now) / Length(before);
    // The angle from the cross and dot products: from (1, 0) to (0, 1) they are 1 and 0, which
    // gives +90.
    degrees = std::atan2(before.x * now.y - before.y * now.x, before.x * now.x + before.y * now.y) * 180 /
              std::numbers::pi_v<float>;
    way_ += kind == Kind::Pinch ? Length(now) - Length(before) : degrees;
}
