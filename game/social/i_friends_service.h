#pragma once

#include "engine/time/task.h"
#include "game/data/social_records.h"

/// Where friendships, requests and the presence of each player are kept. A task that fails throws.
class IFriendsService {
public:
    virtual Task<> Initialize() = 0;
    /// Friends and requests, as they are now.
    virtual const std::vector<Relationship>& Relationships() const = 0;

    /// Sends a request, or accepts the one that is there. Gives what the two are now.
    virtual Task<Relationship> AddFriend(std::string id) = 0;
    /// Only accepts. Gives None when the other one has taken his request back.
    virtual Task<Relationship> AcceptRequest(std::string id) = 0;
    virtual Task<> DeleteIncomingRequest(std::string id) = 0;
    virtual Task<> DeleteOutgoingRequest(std::string id) = 0;
    virtual Task<> DeleteFriend(std::string id) = 0;
    virtual Task<> SetPresence(Availability availability, FriendActivity activity) = 0;

    // What others do
    Event<Relationship> relationshipAdded;
    Event<Relationship> relationshipDeleted;
    Event<Relationship> presenceChanged;

protected:
    ~IFriendsService() = default;
};
