#pragma once

#include "engine/object/object.h"

/// An area of the map that teams fight for.
class AutoCheckPlayerTriggerZone : public Component {
public:
    static inline int CurrentZoneId = -1;  // the one that the local player stands in

    /// The owner is 0, or the number of a team; the index chooses the effect on the ground.
    void SetZoneState(int ownerFlag, Color color, int vfxIndex);
    Vec3 GetIndicatorPosition() const { return indicatorPoint->Position(); }

    int zoneId = -1;

private:
    Ref<Object> indicatorPoint;
};
