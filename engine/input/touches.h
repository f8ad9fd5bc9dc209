#pragma once

#include <cstdint>
#include <vector>

#include "engine/data/math.h"

/// A finger on the screen; on the desktop also the left mouse button.
struct Touch {
    std::int64_t finger = 0;  // the same until it is lifted
    Vec2 position;            // in pixels from the lower left corner
    Vec2 start;               // where it came down
    Vec2 movement;            // since the last frame
    bool isNew = true;        // it has come down in this frame
    bool isLifted = false;    // in this frame, the last one with this touch
};

/// The fingers on the screen. With the mouse there can be several too: one that is released while a Ctrl key
/// is held stays where it is until the key is released.
class Touches {
public:
    static const std::vector<Touch>& All();
    static int Count();  // of those that are not lifted

    /// When off, only one finger counts at a time.
    static inline bool allowsSeveral = true;

    /// Where the mouse is, pressed or not.
    static inline Vec2 mouse;

    /// Brings them up to date with rawEvents. A step of the frame.
    static void Read();
};
