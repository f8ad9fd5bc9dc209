#pragma once

#include <string>

/// The room in which players wait for others. There is none yet.
class RoomPanel {
public:
    static inline std::string RoomChatChannelName;  // empty outside a room
};
