/*
 * Builds a device's key from three parts: the token it gives, 16 random characters that Begin
 * returns, and the secret that Finish deciphers with the private RSA key. An entry holds what was
 * begun beside the finished key, so an older key keeps working until Finish replaces both. KeyOf
 * leaves the key in place, while TakeKey empties it.
 */
#include "server/handshakes.h"

#include <boost/locale/encoding_utf.hpp>
#include <cstring>

#include "engine/crypto/crypto.h"
#include "engine/data/text.h"
#include "game/common/cipher_utility.h"

static constexpr std::size_t mostDevices = 20000;  // the oldest must begin anew

Handshakes::Handshakes()
    : publicKey_(Join("<RSAParameters><Exponent>", ToBase64(key_.Exponent()), "</Exponent><Modulus>",
                      ToBase64(key_.Modulus()), "</Modulus></RSAParameters>")) {}

std::string Handshakes::Begin(const std::string& device, const std::string& token) {
    const auto own = CipherUtility::RandomString(16);
    auto key = KeyOf(device);  // stays good until the new one is agreed upon
    // Erased first, the device comes last in the map when added again, and a known one pushes
    // nobody out at the limit.
    devices_.erase(device);
    if (devices_.size() >= mostDevices) devices_.erase(devices_.begin());
    devices_[device] = {token + own, std::move(key)};
    return own;
}

bool Handshakes::Finish(const std::string& device, const std::string& secret) {
    const auto entry = devices_.find(device);
    // A success empties what was begun, so each Begin allows one.
    if (entry == devices_.end() || entry->second.begun.empty()) return false;
    try {
        const auto sealed = FromBase64(secret);
        if (sealed.size() != key_.Modulus().size()) return false;
        // Nobody may learn whether a secret was padded rightly: with enough such answers others can be read.
        auto bytes = RandomBytes(32);
        try {
            bytes = key_.Decrypt(sealed);
        } catch (const std::exception&) {
        }
        // Two bytes make a UTF-16 letter, so 32 bytes give 16, and an odd last byte is dropped.
        std::u16string letters(bytes.size() / 2, u'\0');
        std::memcpy(letters.data(), bytes.data(), letters.size() * 2);
        entry->second = {"", entry->second.begun + boost::locale::conv::utf_to_utf<char>(letters)};
        return true;
    } catch (const std::exception&) {
        return false;
    }
}

std::string Handshakes::KeyOf(const std::string& device) const {
    const auto entry = devices_.find(device);
    return entry == devices_.end() ? "" : entry->second.key;
}

std::string Handshakes::TakeKey(const std::string& device) {
    const auto entry = devices_.find(device);
    return entry == devices_.end() ? "" : std::exchange(entry->second.key, "");  // the next may have begun
}
