/*
 * Follows one clip by the clock of real time and gives it a source of the sound device where one
 * can be had. The clock alone decides when a voice is over, so one without a source ends too. Hear
 * makes the source when there is none for the present device, and otherwise only updates it. A
 * short clip is attached as one buffer, while a long one is fed by a stream in each call.
 */
#include "engine/sound/voice.h"

#include <AL/al.h>
#include <AL/alext.h>

#include <utility>

#include "engine/data/random.h"
#include "engine/sound/audio_device.h"
#include "engine/sound/audio_stream.h"
#include "engine/time/time.h"

Voice::Voice(std::shared_ptr<const AudioClip> clip, float scale, bool loops)
    : clip_(std::move(clip)), scale_(scale), loops_(loops), start_(Time::RealNow()) {}

// The other voice is left with source 0, so its destructor deletes nothing.
Voice::Voice(Voice&& other) noexcept
    : clip_(std::move(other.clip_)),
      scale_(other.scale_),
      loops_(other.loops_),
      start_(other.start_),
      pausedAt_(other.pausedAt_),
      source_(std::exchange(other.source_, 0)),
      device_(other.device_),
      stream_(std::move(other.stream_)) {}

// By swapping, the source that was held here goes to the other voice, whose destructor deletes it.
Voice& Voice::operator=(Voice&& other) noexcept {
    std::swap(clip_, other.clip_);
    std::swap(scale_, other.scale_);
    std::swap(loops_, other.loops_);
    std::swap(start_, other.start_);
    std::swap(pausedAt_, other.pausedAt_);
    std::swap(source_, other.source_);
    std::swap(device_, other.device_);
    std::swap(stream_, other.stream_);
    return *this;
}

Voice::~Voice() {
    // The source goes before the stream, which is destroyed after this body: OpenAL does not
    // delete buffers that a source still holds.
    if (const auto source = Source()) alDeleteSources(1, &source);
}

// A source of an earlier device counts as none, which lets Hear begin anew on the present one.
unsigned Voice::Source() const { return device_ == AudioDevice::Number() ? source_ : 0; }

bool Voice::IsOver() const { return !loops_ && !IsPaused() && Time::RealNow() >= start_ + clip_->Seconds(); }

void Voice::SetPaused(bool paused) {
    if (paused == IsPaused()) return;
    // The start moves on by the length of the pause: begun at 10, paused at 12 and resumed at 17,
    // it becomes 15, so 2 seconds count as played.
    if (pausedAt_) start_ += Time::RealNow() - *pausedAt_;
    pausedAt_ = paused ? std::optional(Time::RealNow()) : std::nullopt;
    if (const auto source = Source()) paused ? alSourcePause(source) : alSourcePlay(source);
}

void Voice::Hear(const Hearing& hearing) {
    if (!AudioDevice::IsThere() || IsPaused()) return;
    const bool isNew = !Source();
    if (isNew) Begin();
    // Without a source nothing is heard, and the next call tries again.
    if (!source_) return;
    const auto position = hearing.isSpatial ? hearing.position : Vec3();
    alSourcef(source_, AL_GAIN, hearing.gain * scale_);
    alSourcei(source_, AL_SOURCE_RELATIVE, !hearing.isSpatial);
    // OpenAL looks along negative z unless told otherwise, hence the sign.
    alSource3f(source_, AL_POSITION, position.x, position.y, -position.z);
    // As wide as it is far away: a point at the side would reach one ear only.
    alSourcef(source_, AL_SOURCE_RADIUS, hearing.isSpatial ? Length(position - AudioDevice::Ears()) : 0);
    alSourcef(source_, AL_REFERENCE_DISTANCE, hearing.minDistance);
    // A shot that is heard from afar stays so, whatever else sounds at its place meanwhile.
    if (isNew) alSourcef(source_, AL_MAX_DISTANCE, hearing.maxDistance);
    if (stream_) stream_->Feed(source_);
    if (!isNew) return;
    if (AudioDevice::onBegin) AudioDevice::onBegin(clip_->address, hearing);
    // No two shots or steps are quite alike.
    if (hearing.isSpatial) alSourcef(source_, AL_PITCH, Random::Between(0.96f, 1.04f));
    // A stream starts its source itself, in Feed, once a first part is queued.
    if (!stream_) alSourcePlay(source_);
}

// A device that has no voice left stays silent.
void Voice::Begin() {
    stream_.reset();
    device_ = AudioDevice::Number();
    alGenSources(1, &source_);
    if (alGetError() != AL_NO_ERROR) source_ = 0;
    if (!source_) return;
    if (clip_->IsLong()) {
        stream_ = std::make_unique<AudioStream>(clip_->File(), loops_);
        return;
    }
    const auto buffer = clip_->Buffer();
    alSourcei(source_, AL_BUFFER, static_cast<int>(buffer));
    // The device can repeat a clip that lies in one buffer; a stream repeats by reading its file
    // anew.
    alSourcei(source_, AL_LOOPING, loops_);
}
