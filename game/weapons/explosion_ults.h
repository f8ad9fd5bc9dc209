#pragma once

#include "engine/physics/physics.h"

/// The explosion of what is thrown or launched, and the mark that it leaves on what is around it.
class Explosion_Ults : public Component {
public:
    /// Looks for walls, floor and ceiling around the blast, and turns the mark towards them.
    void PlaceBlast(const Ref<Object>& at, float size);

private:
    void PlaceDecal(Vec3 position, Vec3 direction);

    Ref<Object> explosionDecalTransform;
    int wallCheckSensorCount = 16;
    float explosionYRad = 0.35f;    // how far floor and ceiling may be, as a share of the size
    float tiltAngle = 45;           // of the mark on floor or ceiling
    float cornerOffset_Pos = 2.5f;  // how far the mark is thrown from
    int nonVerticalHitCount = 0;
    bool decalPlaced = false;
};
