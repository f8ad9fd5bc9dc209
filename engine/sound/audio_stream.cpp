/*
 * Plays a long clip through eight small buffers that go round. A task on another thread decodes
 * the next half second; Feed takes back the buffers that were played, queues the decoded part and
 * starts the next task. One task at most runs at a time, so the reader needs no lock.
 */
#include "engine/sound/audio_stream.h"

#include <AL/al.h>

#include "engine/sound/audio_device.h"

AudioStream::AudioStream(std::string_view file, bool loops)
    : file_(file), loops_(loops), device_(AudioDevice::Number()) {
    alGenBuffers(static_cast<int>(buffers_.size()), buffers_.data());
    free_.assign(buffers_.begin(), buffers_.end());
    DecodeNext();
}

AudioStream::~AudioStream() {
    // Buffers made under another device number are left alone, as their names may mean others now.
    if (device_ == AudioDevice::Number()) alDeleteBuffers(static_cast<int>(buffers_.size()), buffers_.data());
}

void AudioStream::DecodeNext() {
    // The task uses this object. As next_ is the last member, it is destroyed first, and its
    // destructor waits for the task while the reader still exists.
    next_ = std::async(std::launch::async, [this] {
        // In bytes: 22050 moments of two channels with 2 bytes each, at 44100 Hz.
        constexpr std::size_t halfSecond = 88200;
        if (!reader_) reader_.emplace(file_);
        auto samples = reader_->Read(halfSecond);
        // An empty part is the end of the file: a loop opens it anew, otherwise Feed gets the
        // empty part.
        if (!samples.bytes.empty() || !loops_) return samples;
        reader_.emplace(file_);
        return reader_->Read(halfSecond);
    });
}

void AudioStream::Feed(unsigned source) {
    int played = 0, state = 0;
    alGetSourcei(source, AL_BUFFERS_PROCESSED, &played);
    for (; played > 0; --played) alSourceUnqueueBuffers(source, 1, &free_.emplace_back());
    if (free_.empty() || !next_.valid()) return;
    // With seven of eight free, only one is still queued, so Feed waits for the task rather than
    // let the source run dry.
    const bool isUrgent = free_.size() + 1 == buffers_.size();
    if (!isUrgent && next_.wait_for(std::chrono::seconds(0)) == std::future_status::timeout) return;

    const auto samples = next_.get();
    // The call of get has left next_ invalid, so later calls only take back buffers.
    if (samples.bytes.empty()) return;
    alBufferData(free_.back(), static_cast<int>(samples.Format()), samples.bytes.data(),
                 static_cast<int>(samples.bytes.size()), samples.rate);
    alSourceQueueBuffers(source, 1, &free_.back());
    free_.pop_back();
    DecodeNext();
    alGetSourcei(source, AL_SOURCE_STATE, &state);
    if (state != AL_PLAYING) alSourcePlay(source);  // at the beginning, or when a frame took too long
}
