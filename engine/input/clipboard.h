#pragma once

#include <string>

/// What the player has copied, here or in another program.
class Clipboard {
public:
    static std::string Get();
    static void Set(const std::string& text);
};
