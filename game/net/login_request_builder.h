#pragma once

#include <string>

class LoginRequestBuilder {
public:
    /// What the game server wants to know of the account that the player used last.
    static std::string BuildLoginJson();
};
