#pragma once

#include "game/data/data2.h"
#include "game/data/message_key.h"
#include "game/data/respond.h"

/// A player of a room.
struct Respond27 : Respond {
    /// Finds his best rank.
    void ResolvePreviousRanking();

    static constexpr std::uint8_t bot = 2;

    std::string N;                              // name
    std::uint8_t CID = 0;                       // ClassType
    int TI = 0;                                 // team, 1 or 2
    bool SR = false;                            // ready
    std::int16_t HP = 0;                        // health
    std::string WE;                             // weapons: "item|enhance experience|instance,..."
    std::vector<Shared<WeaponSkinRecord>> LWS;  // skins of the weapons
    int SIW = 0;                                // wing
    std::uint8_t SX = 0;                        // a bot, or a person
    std::string SIR;                            // rings: "item|enhance experience,..."
    std::int64_t SIA = 0;                       // unused
    std::int64_t AVI = 0;                       // avatar
    std::string EP;                             // experience
    std::int16_t NK = 0;                        // kills
    std::int16_t ND = 0;                        // deaths
    std::int16_t NA = 0;                        // assists
    std::int16_t KP = 0;                        // points; all four kinds together count
    std::int16_t CP = 0;
    std::int16_t OP = 0;
    std::int16_t MP = 0;
    int VarnokStarPoint = 0;
    std::vector<Shared<AchievementRecord>> lstRankPrevious;
    Shared<AchievementRecord> HighestLastRank = Share<AchievementRecord>();
};
using RoomPlayerRecord = Respond27;

/// A room, told whenever it changes in a way that has no message of its own.
struct Respond29 : Respond {
    void UpdateGameMode();

    std::int64_t TId = 0;                     // room
    std::string Uuid;                         // its name in the chat, never used twice
    std::string TN;                           // unused
    std::string H;                            // host
    std::vector<Shared<RoomPlayerRecord>> P;  // players
    std::string T;                            // start of the match
    int TM = 0;                               // its length in seconds
    int MId = 0;                              // map
    std::string SC;                           // score at its start: "0-0"
    RoomState S = {};                         // what happens in it
    std::int64_t TS = 0;                      // when the match starts, in ms since 1970
    std::string M;                            // game mode
    ::GameMode GameMode = ::GameMode::RANDOM;
    std::string Password;
};
using RoomRecord = Respond29;

/// A line of the room list.
struct Data18 {
    void UpdateGameMode();

    std::int64_t RID = 0;  // room
    std::string H;         // host
    std::string GID;       // game mode
    ::GameMode GameMode = {};
    int MID = 0;        // map
    int NP = 0;         // players
    bool RP = false;    // has a password
    RoomState ST = {};  // what happens in it
};
using ListedRoomRecord = Data18;

/// The rooms that one may enter.
struct Respond78 : Respond {
    std::vector<Shared<ListedRoomRecord>> LR;  // open ones first
};
using RoomListReply = Respond78;

/// The room whose number the player knows.
struct FindRoomRequest {
    std::int64_t RID = 0;
};

/// A room to open.
struct Request57 {
    std::string GID;  // game mode
    int MID = 0;      // map
    std::string PS;   // password; empty: none
};
using CreateRoomRequest = Request57;

/// The room to enter.
struct Request59 {
    std::int64_t RID = 0;  // room
    std::string PS;        // password
};
using JoinRoomRequest = Request59;

/// What the host makes of his room.
struct Request60 {
    std::string GID;  // game mode
    int MID = 0;      // map
    std::string PS;   // password; empty: none
};
using RoomSettingsRequest = Request60;

/// What the host has made of the room.
struct Respond79 : Respond {
    std::string GID;  // game mode
    int MID = 0;      // map
    std::string PS;   // password; empty: none
};
using RoomSettingsChangedNews = Respond79;

/// The friend to invite.
struct Request58 {
    std::int64_t UID = 0;  // user
};
using InviteFriendRequest = Request58;

/// An invitation.
struct Respond77 : Respond {
    std::string N;         // who invites
    std::int64_t RID = 0;  // room
    std::string PS;        // password
};
using RoomInvitationNews = Respond77;

/// The player whom the host sends away.
struct Request61 {
    std::string N;  // name
};
using KickPlayerRequest = Request61;

/// The player who shall be host.
struct Request62 {
    std::string N;  // name
};
using ChangeHostRequest = Request62;

/// Who is host now.
struct Respond80 : Respond {
    std::string H;  // name
};
using HostChangedNews = Respond80;

/// The mode in which the player looks for a match.
struct Request25 {
    std::string GameID = "PRACTICE";  // GameMode by name
};
using AutoMatchRequest = Request25;

/// The match to come back to.
struct Request26 {
    std::int64_t TId = 0;  // LoginReply::TId
};
using EnterRoomRequest = Request26;

/// The team that the player wants to be in.
struct Request27 {
    int TI = 0;  // 1 or 2
};
using ChangeTeamRequest = Request27;

/// The player has changed his team.
struct Respond31 : Respond {
    RoomState S = {};  // what happens in the room
};
using ChangeTeamReply = Respond31;

/// The player to tell about.
struct Request28 {
    std::string N;  // name
};
using PlayerInfoRequest = Request28;

/// What is known of him.
struct Respond30 : Respond {
    Shared<RoomPlayerRecord> P;  // as in the room
};
using PlayerInfoReply = Respond30;

/// Somebody has changed his team.
struct Respond32 : Respond {
    std::string N;  // player
    int TI = 0;     // his team
};
using TeamChangedNews = Respond32;

/// Somebody is ready, or is so no more.
struct Respond33 : Respond {
    std::string N;    // player
    bool SR = false;  // ready
};
using ReadyChangedNews = Respond33;

/// The host starts the match.
struct Request29 {
    int MI = 0;  // map
};
using StartMatchRequest = Request29;

/// The match will start soon.
struct Respond34 : Respond {
    int CD = 0;           // in so many ms
    std::int64_t TS = 0;  // now, in ms since 1970
    int MI = 0;           // map
};
using MatchCountdownNews = Respond34;

/// The match has started.
struct Respond28 : Respond {
    int TimeMatch = 0;  // its length in seconds
    std::string T;      // its start
};
using MatchTimeNews = Respond28;

/// The player leaves the room or the match.
struct Request30 {
    static constexpr std::int16_t LeaveRoomType_AppPaused = 0;
    static constexpr std::int16_t LeaveRoomType_KickAfk = 1;
    static constexpr std::int16_t LeaveRoomType_PlayerLeave = 2;
    static constexpr std::int16_t LeaveRoomType_LoadDataGameplayFailed = -1;

    std::int16_t L = 0;      // why: one of these
    OrderedMap<int, int> U;  // units of each kind that he has used up in a match against bots
};
using LeaveRoomRequest = Request30;

/// Somebody has left the room or the match.
struct Respond52 : Respond {
    std::string H;  // the host after it
    std::string N;  // player
};
using PlayerLeftNews = Respond52;

/// The match does not take place.
struct Respond67 : Respond {
    int STT = 0;  // unused
};
using MatchCancelledNews = Respond67;

/// The player's device cannot go on with this match.
struct Request66 {
    std::string UUID;  // RoomRecord::Uuid
};
using CloseMatchRequest = Request66;

namespace NetworkKey {
inline constexpr MessageKey<void, Respond> StopMatching{32};
inline constexpr MessageKey<AutoMatchRequest, Respond> AutoMatch{100};
inline constexpr MessageKey<ChangeTeamRequest, ChangeTeamReply> ChangeTeam{101};
inline constexpr MessageKey<void, Respond> Ready{102};
inline constexpr MessageKey<StartMatchRequest, Respond> StartMatch{103};
inline constexpr MessageKey<LeaveRoomRequest, Respond> LeaveRoom{104};
inline constexpr MessageKey<PlayerInfoRequest, PlayerInfoReply> PlayerInfo{111};
inline constexpr MessageKey<EnterRoomRequest, Respond> EnterRoom{121};
inline constexpr MessageKey<CreateRoomRequest, Respond> CreateRoom{126};
inline constexpr MessageKey<InviteFriendRequest, Respond> InviteFriend{127};
inline constexpr MessageKey<JoinRoomRequest, Respond> JoinRoom{128};
inline constexpr MessageKey<void, RoomListReply> RoomList{129};
inline constexpr MessageKey<RoomSettingsRequest, Respond> RoomSettings{130};
inline constexpr MessageKey<KickPlayerRequest, Respond> KickPlayer{131};
inline constexpr MessageKey<ChangeHostRequest, Respond> ChangeHost{132};
inline constexpr MessageKey<CloseMatchRequest, Respond> CloseMatch{133};
inline constexpr MessageKey<FindRoomRequest, RoomListReply> FindRoom{135};
// pushes
inline constexpr MessageKey<void, RoomRecord> Room{151};
inline constexpr MessageKey<void, RoomPlayerRecord> PlayerJoined{152};
inline constexpr MessageKey<void, MatchCountdownNews> MatchCountdown{153};
inline constexpr MessageKey<void, MatchTimeNews> MatchTime{154};
inline constexpr MessageKey<void, TeamChangedNews> TeamChanged{155};
inline constexpr MessageKey<void, ReadyChangedNews> ReadyChanged{156};
inline constexpr MessageKey<void, Respond> MatchFound{161};
inline constexpr MessageKey<void, PlayerLeftNews> PlayerLeft{173};
inline constexpr MessageKey<void, MatchCancelledNews> MatchCancelled{183};
inline constexpr MessageKey<void, RoomInvitationNews> RoomInvitation{184};
inline constexpr MessageKey<void, RoomSettingsChangedNews> RoomSettingsChanged{185};
inline constexpr MessageKey<void, HostChangedNews> HostChanged{186};
}  // namespace NetworkKey
