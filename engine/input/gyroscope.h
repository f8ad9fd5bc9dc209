#pragma once

#include "engine/data/math.h"

/// How fast the phone is being turned. On a machine without such a sensor the arrow keys turn it.
class Gyroscope {
public:
    static bool IsThere();

    /// It is off at the beginning, to save power.
    static void SetOn(bool isOn);

    /// Radians a second around the axes of the screen: x to the right, y up, z to the player.
    static Vec3 Rate();
    /// Without what the sensor reports while the phone lies still.
    static Vec3 UnbiasedRate();

    /// Brings it up to date. A step of the frame.
    static void Read();
};
