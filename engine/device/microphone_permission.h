#pragma once

#include <functional>

/// What a phone asks its owner before a program may listen. A phone build fills it; a desktop asks nobody.
struct MicrophonePermission {
    static inline std::function<bool()> isGranted = [] { return true; };
    /// Shows the phone's question, which takes the focus until it is answered.
    static inline std::function<void()> request = [] {};
    /// Shows what the phone has noted about this program, where the owner can change his mind.
    static inline std::function<void()> openSettings = [] {};
};
