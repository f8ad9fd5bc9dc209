#pragma once

#include "engine/canvas/rect_transform.h"
#include "engine/time/routine.h"

/// Slides an element of the HUD to a marker, and puts it back at once.
class LerpAnimUI : public Component {
public:
    void MoveToDestination(float duration);
    void ResetPosition();

private:
    void OnCreated() override { startPosition = object->Position(); }
    Routine MoveRoutine(float arriveTime, Ref<RectTransform> endPoint);

    Vec3 startPosition;
    Ref<RectTransform> destinationPos;
};
