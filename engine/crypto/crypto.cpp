/*
 * Wraps OpenSSL's digests, Base64, random source and TripleDES so that bytes go in and come out as
 * std::string. Each result is first made large enough for OpenSSL to write into, and cut
 * afterwards where fewer bytes may count. Both directions of the cipher share TripleDes, and both
 * digests share Digest.
 */
#include "engine/crypto/crypto.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include "engine/crypto/openssl.h"

namespace {

std::string TripleDes(std::string_view data, std::string_view key, bool encrypt) {
    static const EVP_CIPHER* cipher = EVP_CIPHER_fetch(nullptr, "DES-EDE-ECB", nullptr);
    // OpenSSL gets only a pointer to the key and reads 16 bytes from it, past the end of a shorter
    // one.
    if (key.size() != 16) throw std::invalid_argument("a TripleDES key has 16 bytes");
    const OpenSslPtr<EVP_CIPHER_CTX> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    // Padding adds 1 to 8 bytes: 13 bytes become 16, and 16 become 24.
    std::string result(data.size() + 8, '\0');
    int length = 0, rest = 0;
    const char* step = encrypt ? "encrypting" : "decrypting";
    Check(EVP_CipherInit_ex2(context.get(), cipher, Bytes(key.data()), nullptr, encrypt, nullptr), step);
    Check(EVP_CipherUpdate(context.get(), Bytes(result.data()), &length, Bytes(data.data()),
                           static_cast<int>(data.size())),
          step);
    // Writes the padded last block behind what the update wrote or, when decrypting, checks the
    // padding and leaves it out; hence the sum of both lengths.
    Check(EVP_CipherFinal_ex(context.get(), Bytes(result.data()) + length, &rest), step);
    result.resize(length + rest);
    return result;
}

std::string Digest(std::string_view data, const EVP_MD* algorithm) {
    std::string digest(EVP_MD_get_size(algorithm), '\0');
    Check(EVP_Digest(data.data(), data.size(), Bytes(digest.data()), nullptr, algorithm, nullptr),
          "a digest");
    return digest;
}

}  // namespace

std::string Md5(std::string_view data) { return Digest(data, EVP_md5()); }
std::string Sha256(std::string_view data) { return Digest(data, EVP_sha256()); }

std::string ToHex(std::string_view data) {
    static constexpr char digits[] = "0123456789abcdef";
    std::string text;
    text.reserve(data.size() * 2);
    // Unsigned, since a negative char would index before the digits; 0xAF gives "af".
    for (const unsigned char byte : data) text.append({digits[byte >> 4], digits[byte & 15]});
    return text;
}

std::string ToBase64(std::string_view data) {
    // Each 3 bytes begun take 4 letters: 4 bytes need 8, and one more for the zero.
    std::string text((data.size() + 2) / 3 * 4 + 1, '\0');  // OpenSSL ends it with a zero
    const int length = EVP_EncodeBlock(Bytes(text.data()), Bytes(data.data()), static_cast<int>(data.size()));
    text.resize(length);
    return text;
}

std::string FromBase64(std::string_view text) {
    // Without any '=' find gives npos, so the end is the text's size and the padding 0.
    const auto end = std::min(text.size(), text.find('='));
    const auto padding = text.size() - end;
    std::string data(text.size() / 4 * 3, '\0');
    const int length = EVP_DecodeBlock(Bytes(data.data()), Bytes(text.data()), static_cast<int>(text.size()));
    // OpenSSL passes over blanks around the text and does not look where the padding stands.
    const bool isWhole = text.size() % 4 == 0 && length == static_cast<int>(data.size());
    // The last test refuses a '=' with letters after it, as in "AB=C". For an empty text npos + 1
    // wraps to 0, which equals end.
    if (!isWhole || padding > 2 || text.find_last_not_of('=') + 1 != end)
        throw std::invalid_argument("the text is no Base64");
    // OpenSSL counts padding as bytes: "QQ==" gives 3, and taking off 2 leaves "A".
    data.resize(data.size() - padding);
    return data;
}

std::string RandomBytes(std::size_t count) {
    std::string bytes(count, '\0');
    Check(RAND_bytes(Bytes(bytes.data()), static_cast<int>(count)) == 1, "drawing random bytes");
    return bytes;
}

std::string EncryptTripleDes(std::string_view data, std::string_view key) {
    return TripleDes(data, key, true);
}
std::string DecryptTripleDes(std::string_view data, std::string_view key) {
    return TripleDes(data, key, false);
}
