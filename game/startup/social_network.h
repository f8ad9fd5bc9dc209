#pragma once

#include "engine/time/task.h"

/// What the social network tells of the signed-in player. Its SDK needs a phone; where servers stand in for
/// the providers, everybody has the name of his character and no friends there. Both throw when there is no
/// answer.
class SocialNetwork {
public:
    static Task<std::string> GetName();
    static Task<std::vector<std::string>> GetFriendIds();
};
