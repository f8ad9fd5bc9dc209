#pragma once

#include "engine/canvas/canvas_group.h"
#include "engine/time/tween.h"

/// Brings an object in whenever it is activated. It can be touched at once: only its looks come from
/// elsewhere.
class Entrance : public Component {
public:
    /// It is there at once.
    void Finish();
    /// Lets it fade and sink.
    void Leave();

private:
    void OnEnabled() override;
    void Come(float share);

    Vec2 from;  // away from its place
    float scale = 1;
    float seconds = 0.22f;
    float delay = 0;
    float apart = 0;  // each later sibling comes so much later than the one before
    Ease ease = Ease::OutQuart;

    Tween tween_;
};
