#pragma once

#include "engine/canvas/rect_transform.h"
#include "engine/time/routine.h"

/// Slides an element of the HUD to a marker, and puts it back at once.
class LerpAnimUI : public Component {
public:
    void MoveToDestination(float duration);
    void ResetPosition();
    /// On the screen, where the marker is.
    Vec2 Destination() const { return destinationPos->ScreenRect().Center(); }

private:
    void OnCreated() override { startPosition = Rectangle()->anchoredPosition; }
    Ref<RectTransform> Rectangle() const { return object->Get<RectTransform>(); }
    Routine MoveRoutine(float arriveTime, Ref<RectTransform> endPoint);

    Vec2 startPosition;  // as seen from its anchors, which move with the window
    Ref<RectTransform> destinationPos;
};
