#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/data/math.h"

/// The loudspeakers. Without them all sounds take their time as usual, and nobody hears them.
class AudioDevice {
public:
    /// Asked for when a window opens; tests do without.
    static void Open();
    static void Close();

    /// Nobody hears it: whoever has opened it asks for what sounds next, two samples a frame, as loud as it
    /// is.
    static void OpenInMemory();
    static std::vector<float> Listen(float seconds);
    static constexpr int rate = 44100;
    /// And each sound as it begins.
    static inline std::function<void(const std::string& clip, const struct Hearing&)> onBegin;

    /// Of the device that is there now, 0 without one. What an earlier one held is gone with it.
    static int Number();
    static bool IsThere() { return Number() != 0; }

    /// Headphones take their device along when they go: then another one plays on. For each frame.
    static void Follow();

    /// Silent while another program is in front; then all sounds go on.
    static void Pause(bool isPaused);

    /// Where the ears are: at the main camera.
    static void SetListener(Vec3 position, Quat rotation);
    static Vec3 Ears() { return ears; }

private:
    static inline Vec3 ears;
};
