#pragma once

#include <string>

#include "engine/object/callback.h"

/// Voice and text chat. There is no such service yet.
class VivoxManager {
public:
    /// A desktop asks nobody.
    static bool HasMicPermission() { return true; }
    static void EnsureMicPermission(const Callback<bool>& onAnswer) { onAnswer(HasMicPermission()); }

    // -50 to 10; 0 leaves the sound as it is.
    static inline int InputVolume = 0;
    static inline int OutputVolume = 0;
};
