#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/data/math.h"

/// Something that a player did, as the window reports it.
struct RawEvent {
    enum class Kind {
        FingerDown,
        FingerMoved,
        FingerUp,
        MouseDown,
        MouseMoved,
        MouseUp,
        MouseWheel,
        MouseTurned,  // a captured mouse has moved so far
        KeyDown,
        KeyUp,
        Text,
        Composition,  // what an input method has not finished yet
    };

    Kind kind;
    Vec2 position;            // in pixels of the screen from its lower left corner; for the wheel: its steps
    std::int64_t finger = 0;  // the same until it is lifted
    int button = 0;           // 1 left, 2 middle, 3 right
    int key = 0;              // the letter on it, or SDL's code of a key without one
    bool isRepeated = false;  // a key that is held down
    bool hasCtrl = false, hasShift = false;
    std::string text;  // typed
};

/// Those that nobody has handled yet. Each frame begins with them.
inline std::vector<RawEvent> rawEvents;

/// Most components look once a frame, so whatever is pressed stays so for a whole one. Takes away a release
/// that comes too early, and all that follows it: they belong to the next frame.
std::vector<RawEvent> TakeEarlyReleases();
