#pragma once

#include <string>
#include <string_view>

/// Enciphers what travels between the game and its servers. Data that cannot be right throws.
class CipherUtility {
public:
    /// The key of the session with the game server is these three, joined.
    static void SetSessionKey(std::string_view first, std::string_view second, std::string_view third);

    /// Letters and digits from a secure source.
    static std::string RandomString(int length);

    /// The public key is an RSAParameters document in XML; the result is Base64.
    static std::string RsaEncrypt(std::string_view publicKey, std::string_view text);

    /// An empty key stands for the session key.
    static std::string Encrypt(std::string_view data, std::string_view key = {});
    static std::string Decrypt(std::string_view data, std::string_view key = {});
};
