#pragma once

#include "engine/physics/body.h"

/// What pulls on the bodies that the physics moves.
class Gravity {
public:
    static void Set(Vec3 pull);
    /// For this one alone, until that of all is set again.
    static void Set(const Body& body, Vec3 pull);
};
