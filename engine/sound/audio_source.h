#pragma once

#include <optional>

#include "engine/object/object.h"
#include "engine/sound/voice.h"

/// Plays sounds where its object is, or everywhere alike. It falls silent when its object is deactivated.
class AudioSource : public Component {
public:
    std::string clip;                    // its address
    std::string group = "Sound Effect";  // of the mixer
    float volume = 1;
    bool loop = false;
    bool playOnEnable = false;
    bool isSpatial = false;   // else the place does not matter
    float minDistance = 1;    // as loud as it gets
    float maxDistance = 500;  // no longer heard

    /// Plays its clip from the beginning, or from where it was paused.
    void Play();
    void Pause();
    void Stop();
    bool IsPlaying() const;

    /// Plays a clip once, over all that it plays already.
    void PlayOneShot(const std::string& clip, float volumeScale = 1);
    std::vector<std::string> OneShots() const;  // those that still sound

private:
    void OnEnabled() override;
    void LateUpdate() override;
    void OnDisabled() override { Stop(); }

    std::optional<Voice> Start(const std::string& address, float scale, bool loops) const;
    void Hear(Voice& voice) const;

    std::optional<Voice> main_;
    std::vector<Voice> oneShots_;
};
