#pragma once

#include <string>
#include <string_view>

/// The parts of "https://host:port/path?query".
struct Address {
    /// Throws when the text is none.
    explicit Address(std::string_view text);

    bool isSecure = false;
    std::string server;  // host and port as they were given
    std::string host, port, path;
};
