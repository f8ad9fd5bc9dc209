/*
 * Loads Ogg Vorbis clips by address and shares them. Named looks among the kept clips, then among
 * those still in use, and only then reads the file; long clips are not kept and last as long as
 * somebody holds them. Buffer decodes a clip when the present device does not have it yet.
 */
#include "engine/sound/audio_clip.h"

#include <AL/al.h>

#include <cstring>
#include <map>

#include "engine/data/content_file.h"
#include "engine/log/log.h"
#include "engine/sound/audio_device.h"
#include "engine/sound/vorbis_reader.h"

namespace {

using Clip = std::shared_ptr<const AudioClip>;
std::map<std::string, Clip, std::less<>> kept;

// The last page of a file says how many samples lie before its end.
double SecondsOf(const std::string& file) {
    const auto page = file.rfind("OggS");
    std::int64_t samples = 0;
    if (page == file.npos || page + 14 > file.size()) throw std::runtime_error("this is no Ogg Vorbis");
    // The eight bytes from offset 6 are the sample position: 441000 samples at a rate of 44100 are
    // 10 seconds, which IsLong still takes as short.
    std::memcpy(&samples, &file[page + 6], sizeof samples);
    return static_cast<double>(samples) / VorbisReader(file).Rate();
}

}  // namespace

std::shared_ptr<const AudioClip> AudioClip::Named(const std::string& address) {
    static std::map<std::string, std::weak_ptr<const AudioClip>, std::less<>> known;
    if (const auto found = kept.find(address); found != kept.end()) return found->second;
    if (auto clip = known[address].lock()) return clip;
    try {
        std::shared_ptr<const AudioClip> clip(new AudioClip(address));
        if (!clip->IsLong()) kept[address] = clip;
        known[address] = clip;
        return clip;
    } catch (...) {
        LogException("sound " + address);
        // The empty entry stops further attempts and further log lines.
        return kept[address] = nullptr;
    }
}

void AudioClip::FreeUnused() {
    // A count of 1 means that only this map holds the clip. Empty entries count 0, so failures
    // stay remembered.
    std::erase_if(kept, [](const auto& entry) { return entry.second.use_count() == 1; });
}

AudioClip::AudioClip(const std::string& address) : address(address), file_(ReadContent(address)) {
    seconds_ = SecondsOf(file_);
    // Swapping with a temporary frees the memory, which clear would not promise; File reads the
    // bytes again when asked.
    if (!AudioDevice::IsThere()) std::string().swap(file_);
}

AudioClip::~AudioClip() {
    // A buffer of an earlier device went with it, and its number may now belong to another clip.
    if (buffer_ && device_ == AudioDevice::Number()) alDeleteBuffers(1, &buffer_);
}

const std::string& AudioClip::File() const {
    if (file_.empty()) file_ = ReadContent(address);
    return file_;
}

unsigned AudioClip::Buffer() const {
    if (device_ == AudioDevice::Number()) return buffer_;
    device_ = AudioDevice::Number();
    const auto samples = VorbisReader(File()).Read();
    std::string().swap(file_);
    alGenBuffers(1, &buffer_);
    alBufferData(buffer_, static_cast<int>(samples.Format()), samples.bytes.data(),
                 static_cast<int>(samples.bytes.size()), samples.rate);
    return buffer_;
}
