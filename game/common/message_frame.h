#pragma once

#include <string>
#include <string_view>

/// A message as it travels between game and server: a key, and the JSON of a record or nothing.
struct MessageFrame {
    int key = 0;
    std::string text;

    /// Both encipher with the key of the session, or with the one that is given.
    std::string Encipher(std::string_view sessionKey = {}) const;
    /// Throws when the bytes are none.
    static MessageFrame Decipher(std::string_view bytes, std::string_view sessionKey = {});
    /// One that is deciphered already.
    static MessageFrame Read(std::string plain);
};
