#pragma once

#include "engine/draw/window.h"
#include "tests/world_test.h"

/// Draws with the software driver, into a window that nobody sees.
class DrawTest : public WorldTest {
protected:
    DrawTest() {
        setenv("SDL_VIDEODRIVER", "offscreen", 1);
        Window::Open("test", 320, 180);
    }
    ~DrawTest() override { Window::Close(); }
};
