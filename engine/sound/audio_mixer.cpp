/*
 * Works out how loud each group of sounds is: the gain of the player's volume times that of the
 * snapshot. Groups and snapshots are read from a JSON file when the mixer is first used. Both
 * gains are computed from the clock when Gain asks, so nothing needs an update in each frame;
 * SetVolume and TransitionTo only note where a change starts, where it leads and when it began.
 */
#include "engine/sound/audio_mixer.h"

#include <algorithm>
#include <vector>

#include "engine/data/content_file.h"
#include "engine/data/json.h"
#include "engine/data/math.h"
#include "engine/data/record.h"
#include "engine/log/log.h"
#include "engine/time/time.h"

struct MixSnapshot {
    std::string name;
    std::vector<float> gains;  // of the groups, in their order
};
RECORD(MixSnapshot, name, gains)

struct SoundMix {
    std::vector<std::string> groups;
    std::vector<MixSnapshot> snapshots;  // it begins with the first
};
RECORD(SoundMix, groups, snapshots)

namespace {

constexpr double glide = 0.25;  // seconds that a new volume takes

struct Group {
    std::string name, parameter;
    float decibels = 0;
    float before = 1;  // the gain that the player's volume leaves, which glides
    // Negative while there is no glide.
    double setAt = -1;
    double heardAt = -1;
    float from = 1, to = 1;  // the gains of the last two snapshots
};

struct Mixer {
    Mixer() {
        try {
            SoundMix mix;
            FromJson(ReadContent("sounds/mixer.json"), mix);
            // A group called "Music" gets the parameter "Music Volume".
            for (const auto& name : mix.groups) groups.push_back({name, name + " Volume"});
            snapshots = std::move(mix.snapshots);
            // Without any snapshot this throws and is logged, but the groups are already there and
            // their volumes work.
            current = snapshots.at(0).name;
        } catch (...) {
            LogException("the mix of the sounds");
        }
    }

    Group* Find(const std::string& name, std::string Group::*field) {
        const auto found = std::ranges::find(groups, name, field);
        return found == groups.end() ? nullptr : &*found;
    }

    static float VolumeOf(const Group& group) {
        const double passed = Time::RealNow() - group.setAt;
        // 0 decibels are a gain of 1, and -20 decibels are 0.1.
        const float wanted = std::pow(10.f, group.decibels / 20);
        return group.setAt < 0 || passed >= glide
                   ? wanted
                   : Mix(group.before, wanted, static_cast<float>(passed / glide));
    }

    float GainOf(const Group& group) const {
        const double passed = Time::RealNow() - changedAt;
        // With 0 seconds the test fails, so the new gain holds at once and nothing is divided by
        // zero.
        return Mix(group.from, group.to, passed < seconds ? static_cast<float>(passed / seconds) : 1);
    }

    std::vector<Group> groups;
    std::vector<MixSnapshot> snapshots;
    std::string current;
    double changedAt = 0, seconds = 0;
};

Mixer& Current() {
    static Mixer mixer;
    return mixer;
}

}  // namespace

void AudioMixer::SetVolume(const std::string& parameter, float decibels) {
    auto* group = Current().Find(parameter, &Group::parameter);
    if (!group || group->decibels == decibels) return;
    // Must come before setAt and decibels change: it takes the gain of this moment, even in the
    // middle of a glide, so that the sound does not jump.
    group->before = Mixer::VolumeOf(*group);
    const double now = Time::RealNow();
    // Gain renews heardAt, so a group that nobody has asked about for 0.25 seconds takes its new
    // volume without a glide.
    const bool isHeard = now - group->heardAt < glide;  // else it begins as the player has set it
    group->setAt = isHeard ? now : -1;
    group->decibels = decibels;
}

float AudioMixer::Volume(const std::string& parameter) {
    const auto* group = Current().Find(parameter, &Group::parameter);
    return group ? group->decibels : 0;
}

void AudioMixer::TransitionTo(const std::string& snapshot, float seconds) {
    auto& mixer = Current();
    const auto found = std::ranges::find(mixer.snapshots, snapshot, &MixSnapshot::name);
    if (found == mixer.snapshots.end()) return LogError("the mix has no snapshot " + snapshot);
    for (std::size_t i = 0; i < mixer.groups.size(); ++i) {
        auto& group = mixer.groups[i];
        // GainOf still needs the old changedAt and seconds, so those are set after the loop. A
        // transition cut short goes on from the gain it has reached.
        group.from = mixer.GainOf(group);
        // A group for which the snapshot lists no gain gets 1.
        group.to = i < found->gains.size() ? found->gains[i] : 1;
    }
    mixer.current = snapshot;
    mixer.changedAt = Time::RealNow();
    mixer.seconds = seconds;
}

const std::string& AudioMixer::Snapshot() { return Current().current; }

float AudioMixer::Gain(const std::string& name) {
    auto& mixer = Current();
    auto* group = mixer.Find(name, &Group::name);
    // An unknown group leaves the sound as loud as it is.
    if (!group) return 1;
    group->heardAt = Time::RealNow();
    return Mixer::VolumeOf(*group) * mixer.GainOf(*group);
}
