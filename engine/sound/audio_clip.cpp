#include "engine/sound/audio_clip.h"

#include <AL/al.h>
#include <vorbis/vorbisfile.h>

#include <cstring>
#include <map>

#include "engine/data/content_file.h"
#include "engine/log/log.h"
#include "engine/sound/audio_device.h"

namespace {

constexpr double longClip = 10;  // seconds

// A file in memory, opened for reading.
class VorbisReader {
public:
    explicit VorbisReader(const std::string& file) : rest_(file) {
        const ov_callbacks callbacks{ReadBytes, nullptr, nullptr, nullptr};
        if (ov_open_callbacks(this, &file_, nullptr, 0, callbacks) != 0)
            throw std::runtime_error("this is no Ogg Vorbis");
    }
    ~VorbisReader() { ov_clear(&file_); }

    const vorbis_info& Info() { return *ov_info(&file_, -1); }

    std::string ReadAll() {
        std::string bytes;
        char part[16384];
        for (;;) {
            const long count = ov_read(&file_, part, sizeof part, 0, 2, 1, nullptr);
            if (count == 0) return bytes;
            if (count > 0) bytes.append(part, count);  // a hole in the data is passed over
        }
    }

private:
    static std::size_t ReadBytes(void* to, std::size_t size, std::size_t count, void* reader) {
        auto& rest = static_cast<VorbisReader*>(reader)->rest_;
        const auto length = std::min(size * count, rest.size());
        std::memcpy(to, rest.data(), length);
        rest.remove_prefix(length);
        return length / size;
    }

    std::string_view rest_;
    OggVorbis_File file_;
};

// The last page of a file says how many samples lie before its end.
double SecondsOf(const std::string& file) {
    const auto page = file.rfind("OggS");
    std::int64_t samples = 0;
    if (page == file.npos || page + 14 > file.size()) throw std::runtime_error("this is no Ogg Vorbis");
    std::memcpy(&samples, &file[page + 6], sizeof samples);
    return static_cast<double>(samples) / VorbisReader(file).Info().rate;
}

}  // namespace

std::shared_ptr<const AudioClip> AudioClip::Named(const std::string& address) {
    static std::map<std::string, std::shared_ptr<const AudioClip>, std::less<>> kept;
    static std::map<std::string, std::weak_ptr<const AudioClip>, std::less<>> known;
    if (const auto found = kept.find(address); found != kept.end()) return found->second;
    if (auto clip = known[address].lock()) return clip;
    try {
        std::shared_ptr<const AudioClip> clip(new AudioClip(address));
        if (clip->Seconds() <= longClip) kept[address] = clip;
        known[address] = clip;
        return clip;
    } catch (...) {
        LogException("sound " + address);
        return kept[address] = nullptr;
    }
}

AudioClip::AudioClip(const std::string& address) : address(address) {
    auto file = ReadContent(address);
    seconds_ = SecondsOf(file);
    if (!AudioDevice::IsThere()) return;
    const auto when = seconds_ > longClip ? std::launch::async : std::launch::deferred;
    samples_ = std::async(when, [file = std::move(file)] { return Decode(file); });
}

AudioClip::~AudioClip() {
    if (buffer_ && AudioDevice::IsThere()) alDeleteBuffers(1, &buffer_);
}

AudioClip::Samples AudioClip::Decode(const std::string& file) {
    VorbisReader reader(file);
    const auto& info = reader.Info();
    return {info.channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, static_cast<int>(info.rate),
            reader.ReadAll()};
}

unsigned AudioClip::Buffer() const {
    if (!samples_.valid()) return buffer_;
    if (samples_.wait_for(std::chrono::seconds(0)) == std::future_status::timeout) return 0;
    const auto samples = samples_.get();
    alGenBuffers(1, &buffer_);
    alBufferData(buffer_, samples.format, samples.bytes.data(), static_cast<int>(samples.bytes.size()),
                 samples.rate);
    return buffer_;
}
