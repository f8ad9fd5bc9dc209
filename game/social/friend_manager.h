#pragma once

#include "game/data/friend_records.h"

/// The player's friends. There is no such service yet.
class FriendManager {
public:
    static void Init() {}
    static void ResetService() {}
    static void SetPresence(Availability) {}
    static void SignUpFriendService() {}
};
