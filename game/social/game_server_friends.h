#pragma once

#include "engine/object/object.h"
#include "game/social/i_friends_service.h"

/// The friends service of our own game server, which knows the player from the session.
class GameServerFriends : public Component, public IFriendsService {
public:
    Task<> Initialize() override;
    const std::vector<Relationship>& Relationships() const override { return relationships; }
    Task<Relationship> AddFriend(std::string id) override;
    Task<Relationship> AcceptRequest(std::string id) override;
    Task<> DeleteIncomingRequest(std::string id) override;
    Task<> DeleteOutgoingRequest(std::string id) override;
    Task<> DeleteFriend(std::string id) override;
    /// The server itself knows what the player does.
    Task<> SetPresence(Availability availability, FriendActivity activity) override;

private:
    void OnStarted() override;

    void OnLogin(int key, const std::string& json);
    /// Tells what has changed unheard.
    Task<> CatchUp();
    Task<Relationship> Ask(FriendRelationType type, std::string id);
    template <class Reply>
    Task<Reply> Change(MessageKey<Relationship, Reply> key, Relationship wanted);
    void OnChangeReply();
    Task<> Remove(FriendRelationType type, std::string id);
    void Add(const Relationship& relationship);
    void Forget(const std::string& id);

    std::vector<Relationship> relationships;
    std::string playerId;    // whose they are
    bool isInDoubt = false;  // the server has not confirmed a change in time
};
