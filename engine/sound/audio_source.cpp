/*
 * Turns requests to play into voices and tells them where and how loud they are heard. Play keeps
 * one main voice, which can be paused; PlayOneShot adds voices to a list beside it. Both go
 * through Start, which may refuse, so an empty optional is a normal result. LateUpdate then passes
 * on the current volume, group gain and position, and drops the one-shots that are over.
 */
#include "engine/sound/audio_source.h"

#include <functional>
#include <unordered_map>

#include "engine/sound/audio_mixer.h"
#include "engine/time/time.h"

COMPONENT(AudioSource, clip, group, volume, loop, playOnEnable, isSpatial, minDistance, maxDistance)

namespace {

/// The pellets of a shot strike at once, cards turn over together: eight times the same sound would be one
/// sound, eight times as loud. What is heard everywhere may begin anew, but is not heard from a place too.
bool SoundsAlready(const AudioClip& clip, const AudioSource& source) {
    // In seconds of real time: a like sound 0.02 after the last begin is dropped, one 0.04 after
    // it is heard.
    constexpr double together = 0.03;
    constexpr float near = 4;
    struct Begin {
        double time = -1;
        Vec3 place;
        Identity source;
        bool isSpatial = false;
    };
    static std::unordered_map<const AudioClip*, Begin> begun;
    auto& last = begun[&clip];
    const Vec3 place = source.object->Position();
    // After a spatial begin, a spatial one nearer than 4 counts as the same, even from the same
    // source. After one that is heard everywhere, only another source does.
    const bool isSame = last.isSpatial ? source.isSpatial && Length(place - last.place) < near
                                       : last.source != source.identity;
    if (Time::RealNow() - last.time < together && isSame) return true;
    // A dropped sound does not get here, so it does not prolong the wait: of begins at 0, 0.02 and
    // 0.04 the third is heard.
    last = {Time::RealNow(), place, source.identity, source.isSpatial};
    return false;
}

}  // namespace

void AudioSource::OnEnabled() {
    if (playOnEnable) Play();
}

void AudioSource::Play() {
    if (main_ && main_->IsPaused()) return main_->SetPaused(false);
    // A refused Start leaves no main voice, and the former one ends either way.
    main_ = Start(clip, 1, loop);
}

void AudioSource::Pause() {
    if (main_ && !main_->IsOver()) main_->SetPaused(true);
}

void AudioSource::PlayOneShot(const std::string& clip, float volumeScale) {
    if (auto voice = Start(clip, volumeScale, false)) oneShots_.push_back(std::move(*voice));
}

std::vector<std::string> AudioSource::OneShots() const {
    std::vector<std::string> clips;
    for (const auto& voice : oneShots_) clips.push_back(voice.Clip());
    return clips;
}

void AudioSource::Stop() {
    main_.reset();
    oneShots_.clear();
}

bool AudioSource::IsPlaying() const {
    return (main_ && !main_->IsOver() && !main_->IsPaused()) ||
           std::ranges::any_of(oneShots_, std::not_fn(&Voice::IsOver));
}

std::optional<Voice> AudioSource::Start(const std::string& address, float scale, bool loops) const {
    const auto found = address.empty() || !object->IsActive() ? nullptr : AudioClip::Named(address);
    // Loops skip the comparison, and so are not entered as a begin either.
    if (!found || (!loops && SoundsAlready(*found, *this))) return std::nullopt;
    Voice voice(found, scale, loops);
    // Heard at once, not only from the next LateUpdate on.
    Hear(voice);
    return voice;
}

void AudioSource::LateUpdate() {
    if (main_) Hear(*main_);
    std::erase_if(oneShots_, std::mem_fn(&Voice::IsOver));
    for (auto& voice : oneShots_) Hear(voice);
}

void AudioSource::Hear(Voice& voice) const {
    voice.Hear({volume * AudioMixer::Gain(group), isSpatial, object->Position(), minDistance, maxDistance});
}
