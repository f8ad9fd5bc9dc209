#pragma once

#include <string>

/// The volumes of all sounds. Each belongs to a group, whose volume has two parts: what the player has set,
/// in decibels, and what the current snapshot of the mix lets through. content/sounds/mixer.json lists both.
class AudioMixer {
public:
    /// Sets what the player hears of a group: "Music Volume" is that of the group "Music".
    static void SetVolume(const std::string& parameter, float decibels);
    static float Volume(const std::string& parameter);

    /// Leads all groups to the gains of a snapshot, in real time.
    static void TransitionTo(const std::string& snapshot, float seconds);
    static const std::string& Snapshot();

    /// How loud a group is now, 0 to 1. What belongs to no group is always heard in full.
    static float Gain(const std::string& group);
};
