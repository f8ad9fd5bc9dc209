#pragma once

#include "engine/object/event.h"
#include "game/data/message_key.h"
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
    std::int64_t UID = 0;  // user
    std::string FI;        // id in the friends service
    std::string FN;        // display name
    std::string CL;        // classes of his characters: "1,2,"
    std::string PN;        // character played last
    int PC = 0;            // its class
    int LS = 0;            // its star points
    std::string LL;        // last login
    std::string LO;        // last logout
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
using FriendRecord = Data19;

/// Who the player is elsewhere, for his friends. Told after each login.
struct Request9 {
    std::string FI;   // id in the friends service
    std::string FN;   // display name
    std::string FBI;  // id in the social network
    std::string AT;   // account type, as in FriendRecord
};
using FriendServiceRequest = Request9;

/// People of whom the friends service has told.
struct Request10 {
    std::vector<std::string> LFI;  // their ids there
};
using FriendListRequest = Request10;

/// Friends in the social network who may play too.
struct Request63 {
    std::vector<std::string> LFI;  // their ids there
};
using FriendsByIdRequest = Request63;

/// What the game knows of them.
struct Respond13 : Respond {
    std::vector<Shared<FriendRecord>> FRS;  // those who play it
    std::string CR;                         // favourites, by their ids in the friends service: "3,7"
};
using FriendListReply = Respond13;

/// A search for players.
struct Request12 {
    enum { ByAccountName, ByUserId, ByCharacterName };

    std::string S;       // text
    int T = 0;           // what the text is
    std::int16_t P = 0;  // page of the result, from 0
};
using FriendSearchRequest = Request12;

/// Who was found.
struct Respond14 : Respond {
    std::vector<Shared<FriendRecord>> FRS;  // a page of them
};
using FriendSearchReply = Respond14;

/// Makes a friend a favourite, or an ordinary friend again.
struct Request11 {
    std::string CR;      // id in the friends service
    std::uint8_t F = 0;  // 1: a favourite
};
using AnswerFriendRequest = Request11;

namespace NetworkKey {
inline constexpr MessageKey<FriendServiceRequest, Respond> FriendService{38};
inline constexpr MessageKey<FriendListRequest, FriendListReply> FriendList{39};
inline constexpr MessageKey<FriendSearchRequest, FriendSearchReply> FriendSearch{40};
inline constexpr MessageKey<AnswerFriendRequest, Respond> AnswerFriend{41};
inline constexpr MessageKey<FriendsByIdRequest, FriendListReply> FriendsById{45};
}  // namespace NetworkKey
