#pragma once

#include <SDL.h>

#include "engine/draw/screen.h"
#include "engine/draw/window.h"
#include "tests/world_test.h"

/// Draws with the software driver, into a window that nobody sees.
class DrawTest : public WorldTest {
protected:
    DrawTest() {
        static const bool isDriverKept = KeepDriver();
        EXPECT_TRUE(isDriverKept);
        Window::Open("test", 320, 180);
    }
    ~DrawTest() override {
        Window::Close();
        Screen::width = 1920;
        Screen::height = 1080;
    }

private:
    // Loading it takes time, and what it leaves behind when it goes looks like our leaks.
    static bool KeepDriver() {
        setenv("SDL_VIDEODRIVER", "offscreen", 1);
        return SDL_InitSubSystem(SDL_INIT_VIDEO) == 0 && SDL_GL_LoadLibrary(nullptr) == 0;
    }
};
