#pragma once

#include "engine/object/object.h"

/// Hands the fingers to the objects of the canvases.
class TouchRouter {
public:
    /// A step of the frame, before all updates.
    static void Step();

    /// Lets go of what has been hidden. A step of the frame.
    static void ReleaseHidden();

    /// As if a finger had tapped the middle of it. False when something covers it.
    static bool Tap(const Ref<Object>& control);

    /// It shows something else than a moment ago, perhaps unasked. Taps on it or inside do not count until
    /// players can have seen that.
    static void HoldTaps(const Ref<Object>& object);
};
