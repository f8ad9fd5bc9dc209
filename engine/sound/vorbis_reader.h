#pragma once

#include <vorbis/vorbisfile.h>

#include <string>
#include <string_view>

/// What a sound device plays: 16 bits for each channel in turn.
struct Samples {
    int channels = 0, rate = 0;
    std::string bytes;

    unsigned Format() const;
};

/// An Ogg Vorbis file in memory, which stays with the caller. Throws when it is none.
class VorbisReader {
public:
    explicit VorbisReader(std::string_view file);
    ~VorbisReader() { ov_clear(&file_); }
    VorbisReader(const VorbisReader&) = delete;

    int Rate() { return static_cast<int>(ov_info(&file_, -1)->rate); }
    /// The next ones, about so many bytes or all; none at the end.
    Samples Read(std::size_t bytes = std::string::npos);

private:
    static std::size_t ReadBytes(void* to, std::size_t size, std::size_t count, void* reader);

    std::string_view rest_;
    OggVorbis_File file_;
};
