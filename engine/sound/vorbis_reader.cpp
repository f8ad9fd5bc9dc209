/*
 * Decodes Ogg Vorbis from memory into 16-bit samples. The library fetches its input through
 * ReadBytes, which cuts what it hands over from the front of rest_, so that view marks how far the
 * file is read.
 */
#include "engine/sound/vorbis_reader.h"

#include <AL/al.h>

#include <algorithm>
#include <cstring>
#include <stdexcept>

unsigned Samples::Format() const { return channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16; }

VorbisReader::VorbisReader(std::string_view file) : rest_(file) {
    // Without a callback for seeking, the file can only be read forwards; starting over takes a
    // new reader.
    const ov_callbacks callbacks{ReadBytes, nullptr, nullptr, nullptr};
    if (ov_open_callbacks(this, &file_, nullptr, 0, callbacks) != 0)
        throw std::runtime_error("this is no Ogg Vorbis");
}

Samples VorbisReader::Read(std::size_t bytes) {
    Samples samples{ov_info(&file_, -1)->channels, Rate(), {}};
    char part[16384];
    // Parts are added whole, so the result can exceed the wanted size, by less than 16384 bytes.
    while (samples.bytes.size() < bytes) {
        // The numbers ask for little-endian, 2 bytes for each sample, signed.
        const long count = ov_read(&file_, part, sizeof part, 0, 2, 1, nullptr);
        if (count == 0) break;
        if (count > 0) samples.bytes.append(part, count);  // a hole in the data is passed over
    }
    return samples;
}

std::size_t VorbisReader::ReadBytes(void* to, std::size_t size, std::size_t count, void* reader) {
    auto& rest = static_cast<VorbisReader*>(reader)->rest_;
    const auto length = std::min(size * count, rest.size());
    std::memcpy(to, rest.data(), length);
    rest.remove_prefix(length);
    return length / size;
}
