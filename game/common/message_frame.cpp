/*
 * Packs a number and a text into one enciphered string, and unpacks and checks it again. Eight
 * bytes lead: the number, then the size of the text, each with its lowest byte first.
 */
#include "game/common/message_frame.h"

#include <cstdint>
#include <stdexcept>

#include "game/common/cipher_utility.h"

namespace {

constexpr std::size_t headerSize = 8;

void AppendNumber(std::string& bytes, std::uint32_t number) {
    for (int shift = 0; shift < 32; shift += 8) bytes += static_cast<char>(number >> shift);
}

std::int32_t NumberAt(std::string_view bytes, std::size_t offset) {
    std::uint32_t number = 0;
    // Where char is signed, a byte from 0x80 up would spoil the higher bits without the cast. The
    // bytes 2C 01 00 00 give 300.
    for (int i = 3; i >= 0; --i) number = number << 8 | static_cast<unsigned char>(bytes[offset + i]);
    return static_cast<std::int32_t>(number);
}

}  // namespace

std::string MessageFrame::Encipher(std::string_view sessionKey) const {
    std::string bytes;
    bytes.reserve(headerSize + text.size());
    AppendNumber(bytes, static_cast<std::uint32_t>(key));
    AppendNumber(bytes, static_cast<std::uint32_t>(text.size()));
    bytes += text;
    return CipherUtility::Encrypt(bytes, sessionKey);
}

MessageFrame MessageFrame::Decipher(std::string_view bytes, std::string_view sessionKey) {
    return Read(CipherUtility::Decrypt(bytes, sessionKey));
}

MessageFrame MessageFrame::Read(std::string plain) {
    if (plain.size() < headerSize) throw std::runtime_error("a frame without a header");
    const auto length = NumberAt(plain, 4);
    // The check above keeps this subtraction from wrapping. Bytes beyond the stated length are
    // accepted and cut off below, before the header goes, because that cut counts from the
    // header's start.
    if (length < 0 || static_cast<std::size_t>(length) > plain.size() - headerSize)
        throw std::runtime_error("a frame with a wrong length");
    const auto key = NumberAt(plain, 0);
    plain.erase(headerSize + length);
    plain.erase(0, headerSize);
    return {key, std::move(plain)};
}
