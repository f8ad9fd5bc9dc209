#pragma once

#include "game/data/ranking_records.h"

/// A player of a room.
struct Respond27 : Respond {
    /// Finds his best rank.
    void ResolvePreviousRanking();

    std::string N;
    std::uint8_t CID = 0;  // class
    int TI = 0;            // team, 1 or 2
    bool SR = false;       // ready
    std::int16_t HP = 0;
    std::string WE;  // weapons: "item|enhance experience|instance,..."
    std::vector<Shared<Data16>> LWS;
    int SIW = 0;          // wing
    std::uint8_t SX = 0;  // 2: a bot
    std::string SIR;      // rings: "item|enhance experience,..."
    std::int64_t SIA = 0;
    std::int64_t AVI = 0;  // avatar
    std::string EP;
    std::int16_t NK = 0;  // kills
    std::int16_t ND = 0;  // deaths
    std::int16_t NA = 0;  // assists
    std::int16_t KP = 0;  // the four kinds of points
    std::int16_t CP = 0;
    std::int16_t OP = 0;
    std::int16_t MP = 0;
    int VarnokStarPoint = 0;
    std::vector<Shared<Data23>> lstRankPrevious;
    Shared<Data23> HighestLastRank = Share<Data23>();
};

struct Respond29 : Respond {
    void UpdateGameMode();

    std::int64_t TId = 0;
    std::string Uuid;
    std::string TN;
    std::string H;  // host
    std::vector<Shared<Respond27>> P;
    std::string T;  // start of the match
    int TM = 0;     // its length in seconds
    int MId = 0;    // map
    std::string SC;
    RoomState S = {};
    std::int64_t TS = 0;
    std::string M;  // game mode
    ::GameMode GameMode = ::GameMode::RANDOM;
    std::string Password;
};

/// A line of the room list.
struct Data18 {
    void UpdateGameMode();

    std::int64_t RID = 0;
    std::string H;    // host
    std::string GID;  // game mode
    ::GameMode GameMode = {};
    int MID = 0;      // map
    int NP = 0;       // players
    bool RP = false;  // has a password
    RoomState ST = {};
};

struct Respond78 : Respond {
    std::vector<Shared<Data18>> LR;
};

struct Request57 {
    std::string GID;
    int MID = 0;
    std::string PS;
};

struct Request59 {
    std::int64_t RID = 0;
    std::string PS;
};

struct Request60 {
    std::string GID;
    int MID = 0;
    std::string PS;
};

struct Respond79 : Respond {
    std::string GID;
    int MID = 0;
    std::string PS;
};

struct Request58 {
    std::int64_t UID = 0;
};

struct Respond77 : Respond {
    std::string N;
    std::int64_t RID = 0;
    std::string PS;
};

struct Request61 {
    std::string N;
};

struct Request62 {
    std::string N;
};

struct Respond80 : Respond {
    std::string H;
};

struct Request25 {
    std::string GameID = "PRACTICE";
};

struct Request26 {
    std::int64_t TId = 0;
};

struct Request27 {
    int TI = 0;
};

struct Respond31 : Respond {
    RoomState S = {};
};

struct Request28 {
    std::string N;
};

struct Respond30 : Respond {
    Shared<Respond27> P;
};

struct Respond32 : Respond {
    std::string N;
    int TI = 0;
};

struct Respond33 : Respond {
    std::string N;
    bool SR = false;
};

struct Request29 {
    int MI = 0;
};

struct Respond34 : Respond {
    int CD = 0;
    std::int64_t TS = 0;
    int MI = 0;
};

struct Respond28 : Respond {
    int TimeMatch = 0;
    std::string T;
};

struct Request30 {
    static constexpr std::int16_t LeaveRoomType_AppPaused = 0;
    static constexpr std::int16_t LeaveRoomType_KickAfk = 1;
    static constexpr std::int16_t LeaveRoomType_PlayerLeave = 2;
    static constexpr std::int16_t LeaveRoomType_LoadDataGameplayFailed = -1;

    std::int16_t L = 0;
};

struct Request66 {
    std::string UUID;
};
