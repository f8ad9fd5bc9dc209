#pragma once

#include <openssl/err.h>

#include <memory>
#include <stdexcept>
#include <string>

/// Throws what OpenSSL has to say when one of its calls has failed.
inline void Check(bool succeeded, const char* step) {
    if (succeeded) return;
    const char* reason = ERR_reason_error_string(ERR_get_error());
    ERR_clear_error();
    throw std::runtime_error(std::string(step) + " failed: " + (reason ? reason : "unknown reason"));
}

template <class T>
using OpenSslPtr = std::unique_ptr<T, void (*)(T*)>;

inline auto* Bytes(const char* data) { return reinterpret_cast<const unsigned char*>(data); }
inline auto* Bytes(char* data) { return reinterpret_cast<unsigned char*>(data); }
