#pragma once

#include <string>

class RoomPanel {
public:
    static inline std::string RoomChatChannelName;  // empty: the player is in no room
};
