#pragma once

#include <future>
#include <memory>
#include <string>

/// A sound of a file in Ogg Vorbis.
class AudioClip {
public:
    /// None when the file cannot be read; the log says why, once. Short clips stay in memory.
    static std::shared_ptr<const AudioClip> Named(const std::string& address);
    ~AudioClip();

    const std::string address;
    double Seconds() const { return seconds_; }

    /// The samples for the sound device. A long clip is decoded while the game goes on; until then it is 0.
    unsigned Buffer() const;

private:
    struct Samples {
        int format = 0, rate = 0;
        std::string bytes;
    };
    explicit AudioClip(const std::string& address);
    static Samples Decode(const std::string& file);

    double seconds_ = 0;
    mutable std::future<Samples> samples_;
    mutable unsigned buffer_ = 0;
};
