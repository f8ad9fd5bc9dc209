#pragma once

#include "engine/time/routine.h"

/// Slides an element of the HUD to a marker, and puts it back at once.
class LerpAnimUI : public Component {
public:
    void MoveToDestination(float duration);
    void ResetPosition();

private:
    void OnCreated() override { startPosition = object->Position(); }
    Routine MoveRoutine(float arriveTime, Ref<Object> endPoint);

    Vec3 startPosition;
    Ref<Object> destinationPos;
};
