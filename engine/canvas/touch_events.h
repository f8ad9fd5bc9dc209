/*
 * Passes press, release and hover calls straight on to its events; only a click needs memory, the
 * time of the one before, to tell a double click.
 */
#pragma once

#include "engine/canvas/touch_handlers.h"
#include "engine/object/object.h"

/// Hands touches to methods that a scene file names.
class TouchEvents : public Component, public PressHandler, public HoverHandler {
public:
    Event<Touch> press, release, click, doubleClick, enter, exit;

    void OnPointerDown(const Touch& touch) override { press(touch); }
    void OnPointerUp(const Touch& touch) override { release(touch); }
    void OnPointerClick(const Touch& touch) override;
    void OnTouchEnter(const Touch& touch) override { enter(touch); }
    void OnTouchExit(const Touch& touch) override { exit(touch); }

private:
    // Back at -1 after a double click, so the next click begins a new pair.
    double lastClick_ = -1;
};
