#pragma once

#include <string>

#include "engine/object/callback.h"

/// Voice and text chat. There is no such service yet.
class VivoxManager {
public:
    static void Init() {}
    static void Logout() {}

    /// A desktop asks nobody.
    static bool HasMicPermission() { return true; }
    static void EnsureMicPermission(const Callback<bool>& onAnswer) { onAnswer(HasMicPermission()); }

    static bool IsInChannel(const std::string&) { return false; }
    static void JoinChannel(const std::string&) {}
    static void LeaveChannel(const std::string&) {}

    // -50 to 10; 0 leaves the sound as it is.
    static inline int InputVolume = 0;
    static inline int OutputVolume = 0;
};
