#pragma once

#include "game/data/friend_records.h"

class FriendManager {
public:
    static void SetPresence(Availability) {}
    static void SignUpFriendService() {}
};
