#pragma once

#include "engine/sound/audio_source.h"
#include "game/data/sound_data.h"

/// Plays a sound of the game where its object is, whenever that is shown.
class AutoPlaySound : public Component {
private:
    void OnCreated() override;
    void OnEnabled() override;
    void PlaySound();

    Ref<AudioSource> audioSource;        // its own when not set, or a new one
    std::string audioMixerGroupDefault;  // empty: that of the source
    SoundId soundPlayType = SoundId::None;
    bool playOnEnable = true;
    bool isPlayLoop = false;
    Shared<SoundData> soundData = Share<SoundData>();
};
