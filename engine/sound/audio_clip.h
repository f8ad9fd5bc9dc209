#pragma once

#include <memory>
#include <string>

/// A sound of a file in Ogg Vorbis.
class AudioClip {
public:
    /// None when the file cannot be read; the log says why, once. Short clips stay in memory.
    static std::shared_ptr<const AudioClip> Named(const std::string& address);
    ~AudioClip();
    /// Nobody plays them; they are read again when somebody does.
    static void FreeUnused();

    const std::string address;
    double Seconds() const { return seconds_; }

    /// Those are decoded while they play.
    bool IsLong() const { return seconds_ > 10; }
    const std::string& File() const;

    /// All samples of a short clip, for the sound device.
    unsigned Buffer() const;

private:
    explicit AudioClip(const std::string& address);

    double seconds_ = 0;
    mutable std::string file_;  // until it is decoded
    mutable unsigned buffer_ = 0;
    mutable int device_ = 0;  // that holds the buffer
};
