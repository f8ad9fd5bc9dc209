#pragma once

#include "engine/data/math.h"
#include "game/data/ranking_records.h"
#include "game/data/reward_records.h"

// Positions, directions and numbers in texts are joined by "/".

struct Request31 {
    std::string SP;  // positions since the last batch
    std::string R;   // rotations
    std::string V;   // velocities
    Local<std::string> spStringBuilder;
    Local<std::string> rStringBuilder;
    Local<std::string> vStringBuilder;
    std::string N;
    int TI = 0;
    std::vector<double> P;  // sent with two decimals
};

/// A hit on a player.
struct Request32 {
    int W = 0;
    int I = 0;           // projectile
    std::string PA;      // who was hit
    std::string SP;      // where
    std::uint8_t B = 0;  // body part
    float D = 0;         // distance flown
    std::uint8_t F = 0;
    std::string N;  // the bot that shot
};

struct Request33 {
    int I = 0;
    std::string PA;
    std::string SP;
    std::uint8_t B = 0;
};

struct Request34 {
    int W = 0;
    int I = 0;
    std::string N;
    std::string SP;
};

struct Request35 {
    int BulletId = 0;
    std::string HitPosition;
    std::string Velocity;
};

struct Request36 {
    int W = 0;
};

struct Request37 {
    int W = 0;
};

struct Request38 {
    std::uint8_t K = 0;
};

struct Request39 {
    int I = 0;
    std::string P;
};

struct Request40 {
    int I = 0;
    std::string P;
    std::string R;
};

struct Request41 {
    std::string N;
    std::string P;
};

struct Request42 {
    std::uint8_t H = 0;
};

struct Request43 {
    std::uint8_t K = 0;
    std::int64_t PID = 0;
};

struct Request44 {
    std::uint8_t T = 0;  // 1 assist, 2 revenge
};

struct Request45 {
    std::string IT;
};

struct Request46 {
    std::int64_t Id = 0;
};

struct Request47 {
    std::uint8_t HI = 0;
};

struct Respond35 : Respond {
    std::string P;  // player
    std::string N;  // position
    int HP = 0;
    Vec3 Position;
    Vec3 Rotation;
};

struct Respond36 : Respond {
    std::string N;
    std::string SP;
    std::string R;
    std::string V;
};

/// A hit that the server has counted.
struct Respond37 : Respond {
    std::string N;
    int SI = 0;
    int I = 0;
    std::string PA;
    std::string SP;
    std::uint8_t B = 0;
    int HP = 0;  // health after it
    int D = 0;   // damage
    std::uint8_t F = 0;
    bool C = false;
    bool V = false;
    std::int16_t KP = 0;
    std::int16_t CP = 0;
    std::int16_t OP = 0;
    std::int16_t MP = 0;
    std::string DP;
};

struct Respond38 : Respond {
    std::string N;
    int I = 0;
    std::string PA;
    std::string SP;
    std::uint8_t B = 0;
};

struct Respond39 : Respond {
    std::string N;
    int I = 0;
    std::string E;  // owner of the machine
    std::string SP;
    std::string H;  // its health
};

struct Respond40 : Respond {
    int BulletId = 0;
    std::string HitPosition;
    std::string Velocity;
};

struct Respond41 : Respond {
    std::int64_t T = 0;
};

struct Respond42 : Respond {
    std::int64_t T = 0;
    int I = 0;
    std::int64_t TC = 0;
};

struct Respond43 : Respond {
    std::vector<std::string> N;
};

struct Respond44 : Respond {
    std::string N;
    std::uint8_t E = 0;
    std::vector<float> P;
    std::string A;
};

struct Respond45 : Respond {
    std::string S;
    std::string N;
    std::uint8_t C = 0;
};

struct Respond46 : Respond {
    std::string N;
    int I = 0;
    std::string P;
    std::int16_t H = 0;
};

struct Respond47 : Respond {
    std::string N;
    int I = 0;
    std::string P;
    std::string R;
};

struct Respond48 : Respond {
    std::string N;
    std::int16_t HP = 0;
    std::string E;  // owner of the machine
    int HE = 0;     // what it can still heal
    std::int16_t OP = 0;
};

struct Respond49 : Respond {
    std::string N;
    std::int16_t H = 0;
};

struct Respond50 : Respond {
    std::int16_t HP = 0;
    std::int64_t TC = 0;
};

struct Respond51 : Respond {
    std::string N;
    std::int16_t ST = 0;
    int SI = 0;
    std::int16_t HP = 0;
};

struct Respond52 : Respond {
    std::string H;  // the host after it
    std::string N;
};

/// How the local player enters the match.
struct Respond55 : Respond {
    std::int16_t HP = 0;
    int WI = 0;
    std::string WE;
    std::string IE;
    std::vector<float> SP;
    std::string TS;  // start of the match
    int TId = 0;
    int TM = 0;  // its length in seconds
    int MId = -1;
};

struct Respond56 : Respond {
    int SI = 0;
    std::int64_t TC = 0;
};

struct Respond57 : Respond {
    std::vector<std::string> N;
};

struct Respond58 : Respond {
    std::vector<std::string> N;
};

struct Respond59 : Respond {
    std::string N;
    std::int16_t HP = 0;
};

struct Respond60 : Respond {
    std::string AN;
    std::string SN;
};

struct Respond61 : Respond {
    std::string N;
    std::int64_t Id = 0;
};

struct Respond62 : Respond {
    std::int16_t TH1 = 0;
    std::int16_t TH2 = 0;
    std::vector<std::string> N;
};

struct Respond63 : Respond {
    std::int16_t TC1 = 0;
    std::int16_t TC2 = 0;
};

struct Respond64 : Respond {
    std::int16_t PO1 = 0;
    std::int16_t PO2 = 0;
};

struct Respond65 : Respond {
    std::vector<std::int16_t> TO1;
    std::vector<std::int16_t> TO2;
};

struct Respond66 : Respond {
    std::vector<std::string> N;
};

struct Respond67 : Respond {
    int STT = 0;
};

// Match result

struct Respond70;

/// The score of a player.
struct Data11 {
    /// From the player of the room with this name.
    void Initialize();
    void UpdateData(const Data2& player);
    void TakeReward(const Respond70& reward);

    std::int64_t PI = 0;
    std::string N;
    bool IsScoreLocalPlayer = false;
    int CID = 0;
    int TI = 0;
    std::int16_t K = 0;
    std::int16_t D = 0;
    std::int16_t A = 0;
    int MP = 0;  // points
    std::int16_t EXP = 0;
    std::int64_t G = 0;
    std::int16_t SP = 0;
    std::uint8_t DUR = 2;
    std::int16_t LG = 0;
    std::string RW;
    int LS = 0;  // star points after the match
    std::vector<Shared<Data3>> LuckyCardDatas;
    Shared<Data23> HighestLastRank = Share<Data23>();
    int VarnokStarPoint = 0;
};

struct Respond53 : Respond {
    MatchWinner W = {};
    std::vector<Shared<Data11>> LP;
    ::GameOverResult GameOverResult = {};
    std::string MW;
    std::string ML;
    Shared<Data11> LocalPlayerScore;
};

struct Respond54 : Respond {
    std::vector<Shared<Data3>> Items;
    std::vector<Shared<Data17>> LST;
};

struct PlayerInfo {
    std::string Name;
    int Team_Id = 0;
    int Result = 0;
    int Kill = 0;
    int Death = 0;
    int Assist = 0;
    int MP = 0;
    int EXP = 0;
    int Gold = 0;
    int Skill_Point = 0;
    std::string Reward;
};

struct Respond86 : Respond {
    std::string Game_Id;
    int Map_Id = 0;
    std::string Result;
    Local<std::vector<Shared<PlayerInfo>>> Infos;
    int LimitGold = 0;
};

struct Data12 {
    std::int64_t Player_Item_Id = 0;
    std::int16_t Item_Type = 0;
    int Pack = 0;
    int Unit = 0;
};

struct Data13 {
    std::int64_t Player_Item_Id = 0;
    int Unit = 0;
};

/// What the player did in a match against bots.
struct Data14 {
    std::int64_t PI = 0;
    std::string Player_Item_Id_Weapons;
    std::string Player_Item_Id_Consume;
    std::vector<Shared<Data13>> ItemLst;
    std::vector<Shared<Data12>> ItemPack;
    int MaxCombo = 0;
    int TeamID = 0;
    std::int64_t UserID = 0;
    std::string End_time;
    bool IsTut = false;
    std::string N;
    std::int16_t K = 0;
    std::int16_t D = 0;
    std::int16_t A = 0;
    int MP = 0;
    int DUR = 0;
    std::string RW;
    int ELO = 0;
    int LS = 0;
    std::vector<Shared<DailyQuestInfo>> DailyQuestsData;
};

struct Request49 {
    Shared<Data14> resultUser = Share<Data14>();
    int winner = 0;
    std::string MW;
    std::string ML;
    std::string GameId;
    int MapId = 0;
    std::string Kills;
    std::string Result;
    std::string Start_time;
    std::string End_time;
};

struct Respond70 : Respond {
    std::string RW;
    std::int16_t EXP = 0;
    std::int64_t G = 0;
    std::int16_t SP = 0;
    std::int16_t LG = 0;
    int LS = 0;
};
