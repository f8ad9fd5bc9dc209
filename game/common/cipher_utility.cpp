/*
 * Enciphers and deciphers with Triple DES, under the MD5 of either the caller's key or the shared
 * session key. SetSessionKey has to run before the first call with an empty key, which throws
 * otherwise. RsaEncrypt and RandomString do not touch the session key.
 */
#include "game/common/cipher_utility.h"

#include <boost/locale/encoding_utf.hpp>
#include <boost/property_tree/xml_parser.hpp>
#include <mutex>
#include <sstream>

#include "engine/crypto/crypto.h"
#include "engine/crypto/rsa_key.h"
#include "engine/data/text.h"

namespace {

// Messages are deciphered on the network thread.
std::mutex mutex;
std::string sessionKey;

std::string KeyFrom(std::string_view text) {
    if (!text.empty()) return Md5(text);
    // Held while the key is read and hashed, so another thread cannot replace it halfway. A key
    // given by the caller needs no lock.
    const std::lock_guard lock(mutex);
    if (sessionKey.empty()) throw std::logic_error("there is no session key yet");
    return Md5(sessionKey);
}

}  // namespace

void CipherUtility::SetSessionKey(std::string_view first, std::string_view second, std::string_view third) {
    const std::lock_guard lock(mutex);
    // The order counts: the other end must join the same three the same way, or neither can read
    // the other.
    sessionKey = Join(first, second, third);
}

std::string CipherUtility::RandomString(int length) {
    static constexpr std::string_view alphabet =
        "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";
    std::string text;
    // Four random bytes go into each character; a negative length gives an empty text.
    const auto bytes = RandomBytes(std::size_t(4) * std::max(length, 0));
    for (std::size_t i = 0; i < bytes.size(); i += 4) {
        std::uint32_t number = 0;
        for (int j = 3; j >= 0; --j) number = number << 8 | static_cast<unsigned char>(bytes[i + j]);
        text += alphabet[number % alphabet.size()];
    }
    return text;
}

std::string CipherUtility::RsaEncrypt(std::string_view publicKey, std::string_view text) {
    std::istringstream stream{std::string(publicKey)};
    boost::property_tree::ptree document;
    read_xml(stream, document);
    const auto& key = document.get_child("RSAParameters");
    const auto part = [&](const char* name) { return FromBase64(Trim(key.get<std::string>(name))); };
    // The text is encrypted as UTF-16 in the machine's byte order, not as UTF-8, so "ab" becomes
    // four bytes. The reader has to decode it the same way.
    const auto letters = boost::locale::conv::utf_to_utf<char16_t>(text.data(), text.data() + text.size());
    const std::string_view bytes(reinterpret_cast<const char*>(letters.data()), letters.size() * 2);
    return ToBase64(RsaKey::FromPublic(part("Modulus"), part("Exponent")).Encrypt(bytes));
}

std::string CipherUtility::Encrypt(std::string_view data, std::string_view key) {
    return EncryptTripleDes(data, KeyFrom(key));
}
std::string CipherUtility::Decrypt(std::string_view data, std::string_view key) {
    return DecryptTripleDes(data, KeyFrom(key));
}
