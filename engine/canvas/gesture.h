#pragma once

#include "engine/input/touches.h"
#include "engine/object/callback.h"

/// What one or two fingers do together. Its owner hands it the fingers in each frame.
class Gesture {
public:
    enum class Kind { Pan, Pinch, Turn };
    enum class State { Possible, Began, Executing, Ended, Failed };

    /// The threshold is the way until it begins: pixels, for turns degrees.
    Gesture(Kind kind, float threshold) : kind(kind), threshold(threshold) {}

    void Follow(const std::vector<Touch>& fingers);
    /// Is over until all fingers but those that it needs less have been lifted.
    void Reset() { state = State::Failed; }

    const Kind kind;
    const float threshold;
    State state = State::Possible;
    Callback<Gesture*> onUpdated;

    // Since the last frame
    Vec2 pan;           // pixels
    float scale = 1;    // how much farther apart the fingers are
    float degrees = 0;  // against the clock

    Vec2 focus;  // the middle of the fingers

private:
    void Enter(State next);
    void Measure(const std::vector<Touch>& fingers);

    float way_ = 0;
    Vec2 panned_;
};
