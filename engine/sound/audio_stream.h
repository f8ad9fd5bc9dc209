#pragma once

#include <array>
#include <future>
#include <optional>
#include <vector>

#include "engine/sound/vorbis_reader.h"

/// Another thread decodes a long clip while it plays, so that only some seconds of it lie in memory.
class AudioStream {
public:
    /// The file stays with the caller.
    AudioStream(std::string_view file, bool loops);
    ~AudioStream();

    /// Gives the source of the device what it plays next. Wants to be called in each frame.
    void Feed(unsigned source);

private:
    void DecodeNext();

    const std::string_view file_;
    const bool loops_;
    const int device_;
    std::array<unsigned, 8> buffers_{};  // half a second each
    std::vector<unsigned> free_;
    std::optional<VorbisReader> reader_;
    std::future<Samples> next_;  // none after the end; it uses the reader
};
