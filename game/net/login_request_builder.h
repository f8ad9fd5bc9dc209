#pragma once

#include "game/data/sign_in_records.h"

class LoginRequestBuilder {
public:
    /// What each server wants to know first.
    static DeviceSessionRequest BuildDevice();
    /// What the game server wants to know of the account that the player used last.
    static std::string BuildLoginJson();
};
