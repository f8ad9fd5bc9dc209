#pragma once

#include <string>
#include <string_view>

// Bytes travel in std::string. All of these throw when the data or the key cannot be right.

std::string Md5(std::string_view data);
std::string Sha256(std::string_view data);
std::string ToHex(std::string_view data);  // lower case

std::string ToBase64(std::string_view data);
std::string FromBase64(std::string_view text);

/// From the secure source of the system.
std::string RandomBytes(std::size_t count);

/// TripleDES with a key of 16 bytes, ECB, PKCS #7 padding.
std::string EncryptTripleDes(std::string_view data, std::string_view key);
std::string DecryptTripleDes(std::string_view data, std::string_view key);
