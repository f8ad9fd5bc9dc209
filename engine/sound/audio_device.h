#pragma once

#include "engine/data/math.h"

/// The loudspeakers. Without them all sounds take their time as usual, and nobody hears them.
class AudioDevice {
public:
    /// Asked for when a window opens; tests do without.
    static void Open();
    static void Close();
    static bool IsThere();

    /// Silent while another program is in front; then all sounds go on.
    static void Pause(bool isPaused);

    /// Where the ears are: at the main camera.
    static void SetListener(Vec3 position, Quat rotation);
};
