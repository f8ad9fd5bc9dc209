#include "game/ui/background_music.h"

#include <map>

#include "engine/sound/audio_mixer.h"
#include "engine/sound/voice.h"
#include "engine/time/time.h"

COMPONENT(BackgroundMusic, clip, volume)

namespace {

struct Piece {
    explicit Piece(const std::string& clip) {
        if (const auto found = AudioClip::Named(clip)) voice.emplace(found, 1.f, true);
    }
    std::optional<Voice> voice;  // none when it cannot be read
    float volume = 1;
    float share = 0;  // of the volume that is heard now
};
std::map<std::string, Piece> pieces;

}  // namespace

void BackgroundMusic::OnEnabled() {
    playing.push_back(this);
    pieces.try_emplace(clip, clip).first->second.volume = volume;
}

// Where another piece plays on, it lets this one fade; between two scenes there is none.
void BackgroundMusic::OnDisabled() {
    std::erase(playing, this);
    if (!playing.empty()) return;
    for (auto& [name, piece] : pieces) {
        piece.share = 0;
        if (piece.voice) piece.voice->SetPaused(true);
    }
}

void BackgroundMusic::Update() {
    if (playing.back() != this) return;
    constexpr float secondsOfChange = 0.6f;
    const float step = Time::RealDelta() / secondsOfChange;
    for (auto& [name, piece] : pieces) {
        piece.share = std::clamp(piece.share + (name == clip ? step : -step), 0.f, 1.f);
        if (!piece.voice) continue;
        piece.voice->SetPaused(piece.share == 0);
        piece.voice->Hear({.gain = piece.volume * piece.share * AudioMixer::Gain("Music")});
    }
}

bool BackgroundMusic::IsHeard(const std::string& clip) {
    const auto piece = pieces.find(clip);
    return piece != pieces.end() && piece->second.share > 0;
}
