#pragma once

#include <string>

#include "engine/data/math.h"
#include "engine/object/event.h"

/// The window of the program. Without one the program runs as it does with one and draws nothing.
class Window {
public:
    /// Throws when there is no display or no driver that can draw.
    static void Open(const std::string& title, int width, int height);
    /// Draw as on a phone, for those opened later.
    static inline bool prefersPhoneDialect = false;
    static void Close();
    static bool IsOpen();

    /// Puts what the player did into rawEvents, tells the objects about focus and pause, and follows the size
    /// of the window. False when the player closes it.
    static bool ReadEvents();

    /// The phone runs out of memory and may end the program.
    static inline Event<> lowMemory;

    /// Of the screen that it is on; 0: nobody knows.
    static float DotsPerInch();

    /// Shows the finished frame.
    static void Show();

    /// The on-screen keyboard of a phone, which leaves a field in sight.
    static void StartTyping(Vec2 lowerLeft, Vec2 size);
    static void StopTyping();

    /// A captured mouse touches nothing: it is unseen, and its buttons are keys.
    static void CaptureMouse(bool isCaptured);

    /// For tests: what a phone may do while the program is in the background.
    static void LoseContext();
};
