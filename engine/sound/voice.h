#pragma once

#include <optional>

#include "engine/data/math.h"
#include "engine/sound/audio_clip.h"

class AudioStream;

/// How a sound is heard at the moment.
struct Hearing {
    float gain = 1;
    bool isSpatial = false;
    Vec3 position;
    float minDistance = 1, maxDistance = 500;
};

/// One clip that is being played.
class Voice {
public:
    Voice(std::shared_ptr<const AudioClip> clip, float scale, bool loops);
    Voice(Voice&& other) noexcept;
    Voice& operator=(Voice&& other) noexcept;
    ~Voice();

    const std::string& Clip() const { return clip_->address; }
    bool IsOver() const;
    /// It waits in the middle of its clip, and goes on from there.
    void SetPaused(bool paused);
    bool IsPaused() const { return pausedAt_.has_value(); }
    void Hear(const Hearing& hearing);

private:
    void Begin();
    unsigned Source() const;

    std::shared_ptr<const AudioClip> clip_;
    float scale_;
    bool loops_;
    double start_;
    std::optional<double> pausedAt_;
    unsigned source_ = 0;  // of the device, once it is heard
    int device_ = 0;
    std::unique_ptr<AudioStream> stream_;  // of a long clip
};
