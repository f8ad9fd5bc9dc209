#pragma once

#include "engine/canvas/touch_handlers.h"
#include "engine/object/object.h"

/// Hands drags to methods that a scene file names.
class DragEvents : public Component, public DragHandler {
public:
    Event<Touch> begin, drag, end;

    void OnDragBegin(const Touch& touch) override { begin(touch); }
    void OnDrag(const Touch& touch) override { drag(touch); }
    void OnDragEnd(const Touch& touch) override { end(touch); }
};
