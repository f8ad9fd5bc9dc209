#include "game/ui/background_music.h"

#include <map>

#include "engine/sound/audio_mixer.h"
#include "engine/sound/voice.h"
#include "engine/time/time.h"

COMPONENT(BackgroundMusic, clip, volume)

// None when the piece cannot be read.
static std::optional<Voice>& VoiceOf(const std::string& clip) {
    static std::map<std::string, std::optional<Voice>> voices;
    const auto [entry, isNew] = voices.try_emplace(clip);
    const auto piece = isNew ? AudioClip::Named(clip) : nullptr;
    if (piece) entry->second.emplace(piece, 1.f, true);
    return entry->second;
}

void BackgroundMusic::OnEnabled() { playing.push_back(this); }

void BackgroundMusic::OnDisabled() {
    std::erase(playing, this);
    share = 0;
    if (auto& voice = VoiceOf(clip)) voice->SetPaused(true);
}

void BackgroundMusic::Update() {
    constexpr float secondsOfChange = 0.6f;
    const float step = Time::RealDelta() / secondsOfChange;
    share = std::clamp(share + (playing.back()->clip == clip ? step : -step), 0.f, 1.f);
    auto& voice = VoiceOf(clip);
    if (!voice) return;
    voice->SetPaused(share == 0);
    voice->Hear({.gain = volume * share * AudioMixer::Gain("Music")});
}
