#pragma once

#include "engine/canvas/canvas_group.h"
#include "engine/time/routine.h"

/// What a backdrop leaves behind: the screen does not turn bright from one frame to the next, nor for the
/// moment until the popup comes that a dialog has asked for.
class Dusk : public Component {
public:
    /// Above all popups, and as dark as the backdrop was.
    void Begin(float darkness);
    bool IsDark() const { return object->IsActive() && group->alpha > 0.5f; }

private:
    Routine Brighten();

    Ref<CanvasGroup> group;
};
