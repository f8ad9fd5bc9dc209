/*
 * Owns the program's SDL window and its OpenGL context, and turns SDL's events into rawEvents and
 * calls to World. Open makes both, and Close undoes as much of that as was done. ReadEvents
 * empties SDL's queue, keeps Screen at the size of the window, and does not return while the
 * program is in the background, unless it is quit or waiting fails. Positions are converted here
 * to pixels from the lower left corner.
 */
#include "engine/draw/window.h"

#include <SDL.h>

#include <stdexcept>

#include "engine/data/text.h"
#include "engine/draw/gpu.h"
#include "engine/draw/screen.h"
#include "engine/input/raw_event.h"
#include "engine/object/world.h"
#include "engine/time/sleepless_clock.h"
#include "engine/time/time.h"

namespace {

// Kept apart from window, so that Close also ends SDL's video when the window could not be made.
bool hasDisplay = false;
SDL_Window* window = nullptr;
SDL_GLContext context = nullptr;
bool isInBackground = false;

[[noreturn]] void Fail(std::string_view what) { throw std::runtime_error(Join(what, ": ", SDL_GetError())); }

// Asks for OpenGL ES 3.0 or for core 3.3. The attributes count only for contexts made after them,
// and Gpu::Start comes last because it needs the context that SDL has just made current.
bool MakeContext(bool isPhone) {
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK,
                        isPhone ? SDL_GL_CONTEXT_PROFILE_ES : SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, isPhone ? 0 : 3);
    context = SDL_GL_CreateContext(window);
    if (context) Gpu::Start();
    return context;
}

void FollowSize() {
    int width, height;
    SDL_GL_GetDrawableSize(window, &width, &height);
    // At least 1, since sizes are divided by these, as in StartTyping.
    Screen::width = static_cast<float>(std::max(width, 1));
    Screen::height = static_cast<float>(std::max(height, 1));
}

// The window counts in its own units from the upper left corner.
Vec2 ToPixels(int x, int y) {
    // In a window of 800 by 600 units with 1600 by 1200 pixels, the point 100, 150 becomes 200,
    // 900.
    int width, height;
    SDL_GetWindowSize(window, &width, &height);
    return {static_cast<float>(x) * Screen::width / static_cast<float>(width),
            Screen::height - static_cast<float>(y) * Screen::height / static_cast<float>(height)};
}

void HandOn(const SDL_Event& event) {
    using Kind = RawEvent::Kind;
    switch (event.type) {
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP: {
            const auto& finger = event.tfinger;
            const auto kind = event.type == SDL_FINGERDOWN ? Kind::FingerDown
                              : event.type == SDL_FINGERUP ? Kind::FingerUp
                                                           : Kind::FingerMoved;
            // SDL gives fingers as shares of the window from its upper left corner, hence 1 - y.
            rawEvents.push_back({.kind = kind,
                                 .position = {finger.x * Screen::width, (1 - finger.y) * Screen::height},
                                 .finger = finger.fingerId});
            break;
        }
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            // SDL made this one from a touch, which arrives as a finger event too and would count
            // twice.
            if (event.button.which == SDL_TOUCH_MOUSEID) break;
            if (SDL_GetRelativeMouseMode()) {
                // The negative number keeps buttons apart from real keys: left is 1 in SDL and
                // becomes Key::MouseLeft, -1.
                rawEvents.push_back({.kind = event.type == SDL_MOUSEBUTTONDOWN ? Kind::KeyDown : Kind::KeyUp,
                                     .key = -event.button.button});
                break;
            }
            rawEvents.push_back({.kind = event.type == SDL_MOUSEBUTTONDOWN ? Kind::MouseDown : Kind::MouseUp,
                                 .position = ToPixels(event.button.x, event.button.y),
                                 .button = event.button.button});
            break;
        case SDL_MOUSEMOTION:
            if (event.motion.which == SDL_TOUCH_MOUSEID) break;
            if (SDL_GetRelativeMouseMode()) {
                // SDL counts y downwards; the sign is turned so that up is positive, as in
                // positions.
                rawEvents.push_back({.kind = Kind::MouseTurned,
                                     .position = {static_cast<float>(event.motion.xrel),
                                                  static_cast<float>(-event.motion.yrel)}});
                break;
            }
            rawEvents.push_back(
                {.kind = Kind::MouseMoved, .position = ToPixels(event.motion.x, event.motion.y)});
            break;
        case SDL_MOUSEWHEEL:
            rawEvents.push_back(
                {.kind = Kind::MouseWheel, .position = {event.wheel.preciseX, event.wheel.preciseY}});
            break;
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            // The Command or Windows key counts as Ctrl.
            rawEvents.push_back({.kind = event.type == SDL_KEYDOWN ? Kind::KeyDown : Kind::KeyUp,
                                 .key = event.key.keysym.sym,
                                 .isRepeated = event.key.repeat != 0,
                                 .hasCtrl = (event.key.keysym.mod & (KMOD_CTRL | KMOD_GUI)) != 0,
                                 .hasShift = (event.key.keysym.mod & KMOD_SHIFT) != 0});
            break;
        case SDL_TEXTINPUT:
            rawEvents.push_back({.kind = Kind::Text, .text = event.text.text});
            break;
        case SDL_TEXTEDITING:
            rawEvents.push_back({.kind = RawEvent::Kind::Composition, .text = event.edit.text});
            break;
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) World::ChangeFocus(true);
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) World::ChangeFocus(false);
            break;
        case SDL_APP_WILLENTERBACKGROUND:
            // From the next event on ReadEvents waits instead of polling, until the foreground
            // event or a quit resets this.
            isInBackground = true;
            World::ChangePause(true);
            break;
        case SDL_APP_DIDENTERFOREGROUND:
            isInBackground = false;
            World::ChangePause(false);
            break;
        case SDL_APP_LOWMEMORY:
            Window::lowMemory();
            break;
        case SDL_RENDER_DEVICE_RESET:  // the phone had taken the context away and SDL has made another one
            Gpu::Start();
            break;
    }
}

// Nothing may be drawn in the background. The clocks go on, for who hears of the return asks them.
bool AwaitEvent(SDL_Event& event) {
    using Clock = SleeplessClock;
    const auto start = Clock::now();
    const bool isThere = SDL_WaitEvent(&event) != 0;
    // Each wait is reported by itself, so the time spent handling the events in between is not
    // skipped.
    Time::Skip(std::chrono::duration<double>(Clock::now() - start).count());
    return isThere;
}

}  // namespace

void Window::Open(const std::string& title, int width, int height) {
    // Has to be set before SDL starts. Otherwise SDL would catch SIGINT and SIGTERM and turn them
    // into quit events.
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    // HandOn handles the mouse itself, so SDL should not make finger events of it as well.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");
    SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1");  // a thumb that comes from the edge ends no match
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) Fail("there is no display");
    hasDisplay = true;
    // The window gets its pixel format when it is created, so depth and stencil must be asked for
    // before.
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
    const int covers = SDL_HasScreenKeyboardSupport() ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0;  // a phone's bars
    window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                              SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | covers);
    // The preferred dialect is tried first, then the other. Without a window neither is tried.
    if (!window || (!MakeContext(prefersPhoneDialect) && !MakeContext(!prefersPhoneDialect))) {
        // Copied before Close, whose own calls to SDL could replace the message.
        const std::string reason = SDL_GetError();
        Close();
        throw std::runtime_error("there is no window to draw in: " + reason);
    }
    SDL_GL_SetSwapInterval(1);
    // SDL begins with text input on where there is no on-screen keyboard. It stays off until
    // StartTyping, so that keys pressed in play give no Text events.
    SDL_StopTextInput();
    // Gives Screen its size before the first ReadEvents.
    FollowSize();
}

void Window::Close() {
    // A second call, or one without a successful start of the video, does nothing.
    if (!std::exchange(hasDisplay, false)) return;
    // The order is the reverse of Open: Gpu stops while its context still exists, and the context
    // goes before its window.
    Gpu::Stop();
    if (context) SDL_GL_DeleteContext(std::exchange(context, nullptr));
    if (window) SDL_DestroyWindow(std::exchange(window, nullptr));
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

bool Window::IsOpen() { return window; }

bool Window::ReadEvents() {
    bool goesOn = true;
    SDL_Event event;
    while (isInBackground ? AwaitEvent(event) : SDL_PollEvent(&event) != 0) {
        // Leaving the background mode lets the loop poll the rest of the queue and end; otherwise
        // it would wait for an event that may not come.
        if (event.type == SDL_QUIT) goesOn = isInBackground = false;
        HandOn(event);
    }
    // The size is asked for on every call, so HandOn needs no case for resizing.
    FollowSize();
    return goesOn;
}

float Window::DotsPerInch() {
    float dots = 0;
    return window && SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(window), &dots, nullptr, nullptr) == 0 ? dots
                                                                                                        : 0;
}

void Window::Show() { SDL_GL_SwapWindow(window); }

void Window::StartTyping(Vec2 lowerLeft, Vec2 size) {
    int width = 0, height = 0;
    if (window) SDL_GetWindowSize(window, &width, &height);
    const auto scaled = [&](float pixels) {
        // The way back from pixels to window units. With 600 units for 1200 pixels, a field at y =
        // 200 that is 100 high gets a height of 50 and begins at 600 - 150 = 450 from the top.
        return static_cast<int>(pixels * static_cast<float>(height) / Screen::height);
    };
    const SDL_Rect place{scaled(lowerLeft.x), height - scaled(lowerLeft.y + size.y), scaled(size.x),
                         scaled(size.y)};
    SDL_SetTextInputRect(&place);
    SDL_StartTextInput();
}

void Window::StopTyping() { SDL_StopTextInput(); }

void Window::CaptureMouse(bool isCaptured) { SDL_SetRelativeMouseMode(isCaptured ? SDL_TRUE : SDL_FALSE); }

void Window::LoseContext() {
    // Gpu::Stop is left out, for a phone takes the context without asking. MakeContext starts Gpu
    // again on the new one, while the window stays.
    SDL_GL_DeleteContext(context);
    MakeContext(prefersPhoneDialect);
}
