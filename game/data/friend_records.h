#pragma once

#include "engine/object/event.h"
#include "game/data/protocol_enumerations.h"
#include "game/data/respond.h"

class Texture;

/// What every player tells his friends.
struct FriendActivity {
    static constexpr int Status_Lobby = 0;
    static constexpr int Status_InGame = 1;
    static constexpr int Status_InParty = 2;

    int Status = 0;
    std::string ListCharacterId;
    std::uint8_t CharacterId = 0;
    std::string CharacterName;
    int CharacterLevel = 0;
    int VarnokStarPoint = 0;
};

ENUM(Availability, Unknown, Online, Busy, Away, Invisible, Offline)

/// What the friends service knows of a person.
struct FriendPresence {
    ::Availability Availability = {};
    DateTime LastSeen;
    Shared<FriendActivity> Activity;
};

/// A friend, or someone who may become one.
struct Data19 : std::enable_shared_from_this<Data19> {
    Data19() = default;

    void Initialize();
    void UpdateFriendType(FriendRelationType relation);
    void UpdateDataFromServer(const Data19& newer);
    void UpdatePresenceData(const Shared<FriendPresence>& presence);

    FriendRelationType DataType = {};
    Local<Event<>> OnFriendTypeChanged;
    std::int64_t UID = 0;
    std::string FI;  // id in the friends service
    std::string FN;
    std::string CL;  // classes of his characters: "1,2,"
    std::string PN;  // character played last
    int PC = 0;      // its class
    int LS = 0;      // its star points
    std::string LL;  // last login
    std::string LO;  // last logout
    bool IsOnline = false;
    std::string AT;  // account type: "0" to "3"
    Local<Shared<Texture>> AvatarTexture;
    std::string FBI;  // id in the social network
    int CurrentCharacterLevel = 0;
    Local<Event<>> OnPresenceChanged;
    Local<Shared<FriendPresence>> CurrentPresence;
    Local<Event<>> OnDataChanged;

private:
    void SetOnline(bool online);
};

struct Request9 {
    std::string FI;
    std::string FN;
    std::string FBI;
    std::string AT;
};

struct Request10 {
    std::vector<std::string> LFI;
};

struct Request63 {
    std::vector<std::string> LFI;
};

struct Respond13 : Respond {
    std::vector<Shared<Data19>> FRS;
    std::string CR;
};

struct Request12 {
    std::string S;
    int T = 0;
    std::int16_t P = 0;
};

struct Respond14 : Respond {
    std::vector<Shared<Data19>> FRS;
};

struct Request11 {
    std::string CR;
    std::uint8_t F = 0;
};
