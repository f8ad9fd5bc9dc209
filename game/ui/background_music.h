#pragma once

#include "engine/sound/audio_source.h"

/// Stands beside an AudioSource that repeats its piece. Of all that are there only the last one is heard:
/// what a screen brings along takes the place of the lobby's music for as long as the screen is open.
class BackgroundMusic : public Component {
private:
    void OnCreated() override;
    void OnEnabled() override;
    void Update() override;
    void OnDisabled() override;

    static inline std::vector<BackgroundMusic*> playing;

    Ref<AudioSource> source;
    float volume = 0;  // of the source when it is alone
    float share = 0;   // that is heard of it
};
