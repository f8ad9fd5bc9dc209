#include "game/startup/social_network.h"

#include "game/net/network_manager.h"
#include "game/startup/authentication_service.h"

static const CharacterRecord& PlayerOfStandIn() {
    if (!AuthenticationService::hasStandIns || !NetworkManager::PlayerData)
        throw std::runtime_error("the social network cannot be asked here");
    return *NetworkManager::PlayerData;
}

Task<std::string> SocialNetwork::GetName() { co_return PlayerOfStandIn().N; }

Task<std::vector<std::string>> SocialNetwork::GetFriendIds() {
    // Called only for its check, so that an empty list means no friends rather than no answer.
    PlayerOfStandIn();
    co_return std::vector<std::string>();
}
