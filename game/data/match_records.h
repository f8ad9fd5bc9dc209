#pragma once

#include "engine/data/math.h"
#include "engine/data/type.h"
#include "game/data/message_key.h"
#include "game/data/protocol_enumerations.h"
#include "game/data/respond.h"

// Positions, directions and numbers in texts are joined by "/".

/// Instead of a part of the body.
struct BodyPart {
    static constexpr std::uint8_t Shield = 200, ShieldWithoutDamage = 210;
    static constexpr std::uint8_t Whole = 254;    // a blow, or the bite of a poison
    static constexpr std::uint8_t None = 255;     // a blast or a push
    static constexpr std::uint8_t Machine = 255;  // what was stopped has hit a heal machine instead
};

/// Instead of a weapon, when a skill has hit.
inline constexpr int noWeapon = 255;

/// Where a player or a bot was since the last batch. Moments are joined by "_".
struct Request31 {
    std::string SP;  // "x/y/z&clock&deaths&team&SyncSpecialKey"
    std::string R;   // turns
    std::string V;   // velocities
    Local<std::string> spStringBuilder;
    Local<std::string> rStringBuilder;
    Local<std::string> vStringBuilder;
    std::string N;          // the bot; empty: the player himself
    int TI = 0;             // team
    std::vector<double> P;  // his last place, sent with two decimals
};
using MoveSamplesRequest = Request31;

/// A hit on a player. The server decides what it does.
struct Request32 {
    int W = 0;           // weapon, by its place in the hand, or noWeapon
    int I = 0;           // projectile; -1: none
    std::string PA;      // who was hit
    std::string SP;      // where; of a blast its centre
    std::uint8_t B = 0;  // part of the body, or one of BodyPart
    float D = 0;         // metres flown; of a blast those from its centre
    HitKind F = {};      // what has hit, or what was between
    std::string N;       // the bot that shot; empty: the player himself
};
using HitPlayerRequest = Request32;

/// A projectile that a shield or a heal machine has stopped, or that sticks in somebody.
struct Request33 {
    int I = 0;           // projectile; -1: a blow
    std::string PA;      // whose body, shield or machine it was
    std::string SP;      // where
    std::uint8_t B = 0;  // part of the body, or one of BodyPart
};
using BulletHitObstacleRequest = Request33;

/// Not sent.
struct Request35 {
    int BulletId = 0;
    std::string HitPosition;
    std::string Velocity;
};

/// The weapon that the player takes.
struct Request36 {
    int W = 0;  // its place in the hand
};
using SwitchWeaponRequest = Request36;

/// The weapon that he reloads.
struct Request37 {
    int W = 0;  // its place in the hand
};
using ReloadWeaponRequest = Request37;

/// The player has fallen.
struct Request42 {
    static constexpr std::uint8_t killZone = 255;  // below the map

    std::uint8_t H = 0;  // metres, or killZone
};
using FallRequest = Request42;

/// He uses an item.
struct Request43 {
    std::uint8_t K = 0;    // its place among those that he carries
    std::int64_t PID = 0;  // ItemRecord::PIID
};
using UseItemRequest = Request43;

/// The player has helped with a kill, or has taken revenge. The server has counted it already.
struct Request44 {
    static constexpr std::uint8_t assist = 1, revenge = 2;

    std::uint8_t T = 0;  // which of the two
};
using AssistOrRevengeRequest = Request44;

/// Not sent.
struct Request47 {
    std::uint8_t HI = 0;
};

/// Somebody enters the match, or comes back to life.
struct Respond35 : Respond {
    std::string P;  // player; empty: the one who is told
    std::string N;  // "x/y/z&yaw"
    int HP = 0;     // health
    Vec3 Position;
    Vec3 Rotation;
};
using PlayerSpawnedNews = Respond35;

/// Where another player was, as he has told in MoveSamplesRequest.
struct Respond36 : Respond {
    std::string N;   // player
    std::string SP;  // places
    std::string R;   // turns
    std::string V;   // velocities
};
using OtherPlayerMovedNews = Respond36;

/// A hit that the server has counted. What is not told here is as in HitPlayerRequest.
struct Respond37 : Respond {
    std::string N;        // who has hit
    int SI = 0;           // look of the weapon, or the negative SkillType
    int I = 0;            // projectile
    std::string PA;       // who was hit
    std::string SP;       // where
    std::uint8_t B = 0;   // part of the body
    int HP = 0;           // health after it
    int D = 0;            // damage
    HitKind F = {};       // what has hit, or what was between
    bool C = false;       // critical
    bool V = false;       // on a weak point
    std::int16_t KP = 0;  // points for the kill
    std::int16_t CP = 0;  // for the streak
    std::int16_t OP = 0;  // for the damage
    std::int16_t MP = 0;  // for the help
    std::string DP;       // kills of the teams with it: "7/12"
};
using PlayerHitNews = Respond37;

/// Another player's projectile was stopped, as he has told in BulletHitObstacleRequest.
struct Respond38 : Respond {
    std::string N;       // who has shot
    int I = 0;           // projectile
    std::string PA;      // whose body, shield or machine it was
    std::string SP;      // where
    std::uint8_t B = 0;  // part of the body
};
using OtherBulletHitObstacleNews = Respond38;

/// Not sent.
struct Respond40 : Respond {
    int BulletId = 0;
    std::string HitPosition;
    std::string Velocity;
};

/// The weapon is in the hand now.
struct Respond41 : Respond {
    static constexpr std::int64_t noTime = -1992;  // it is ready

    std::int64_t T = 0;  // when it was fired last, in ms since 1970, or noTime
};
using SwitchWeaponReply = Respond41;

/// How far a reload is.
struct Respond42 : Respond {
    std::int64_t T = 0;   // when the weapon was fired last, in ms since 1970, or SwitchWeaponReply::noTime
    int I = 0;            // weapon, by its place in the hand
    std::int64_t TC = 0;  // when the reload began, in ms since 1970
};
using ReloadWeaponReply = Respond42;

/// Somebody has fallen.
struct Respond49 : Respond {
    std::string N;       // player
    std::int16_t H = 0;  // his health after it
};
using PlayerFellNews = Respond49;

/// The item was used.
struct Respond50 : Respond {
    std::int16_t HP = 0;  // health after it
    std::int64_t TC = 0;  // when the next one can be used, in ms since 1970
};
using UseItemReply = Respond50;

/// An item has healed somebody, or goes on healing him.
struct Respond51 : Respond {
    std::string N;        // player
    std::int16_t ST = 0;  // its kind within SubItemType::Region_Item
    int SI = 0;           // item
    std::int16_t HP = 0;  // his health after it
};
using ItemHealedNews = Respond51;

/// How the local player enters the match, or finds it when he comes back.
struct Respond55 : Respond {
    std::int16_t HP = 0;    // health; 0: he is dead
    int WI = 0;             // weapon in his hand, by its place
    std::string WE;         // "place/shots left/reload began/now,..." with times in ms since 1970
    std::string IE;         // items: "place/last used/units,..."
    std::vector<float> SP;  // x, y and z of where he stands
    std::string TS;         // start of the match
    int TId = 0;            // room
    int TM = 0;             // length of the match in seconds
    int MId = -1;           // map
};
using SpawnInfoReply = Respond55;

/// The score where teams fight for one zone.
struct Respond62 : Respond {
    std::int16_t TH1 = 0;        // tickets that team 1 has left
    std::int16_t TH2 = 0;        // team 2
    std::vector<std::string> N;  // who has just taken the zone
};
using ContentionScoreNews = Respond62;

/// How far the teams have taken that zone, up to RCD::TNCZ.
struct Respond63 : Respond {
    std::int16_t TC1 = 0;  // team 1
    std::int16_t TC2 = 0;  // team 2
};
using ContentionCaptureNews = Respond63;

/// The score where teams fight for flags.
struct Respond64 : Respond {
    std::int16_t PO1 = 0;  // points of team 1
    std::int16_t PO2 = 0;  // team 2
};
using OccupyScoreNews = Respond64;

/// How far the teams have taken each flag, up to RCD::TNOPZ.
struct Respond65 : Respond {
    std::vector<std::int16_t> TO1;  // team 1
    std::vector<std::int16_t> TO2;  // team 2
};
using OccupyFlagsNews = Respond65;

/// Who has just taken a flag.
struct Respond66 : Respond {
    std::vector<std::string> N;  // players
};
using OccupyScorersNews = Respond66;

namespace NetworkKey {
inline constexpr MessageKey<MoveSamplesRequest, void> MoveSamples{105};
inline constexpr MessageKey<void, void> Fire{106};
inline constexpr MessageKey<BulletHitObstacleRequest, void> BulletHitObstacle{107};
inline constexpr MessageKey<SwitchWeaponRequest, SwitchWeaponReply> SwitchWeapon{108};
inline constexpr MessageKey<ReloadWeaponRequest, ReloadWeaponReply> ReloadWeapon{109};
inline constexpr MessageKey<HitPlayerRequest, void> HitPlayer{110};
inline constexpr MessageKey<FallRequest, void> Fall{116};
inline constexpr MessageKey<UseItemRequest, UseItemReply> UseItem{117};
inline constexpr MessageKey<AssistOrRevengeRequest, void> AssistOrRevenge{118};
inline constexpr MessageKey<void, SpawnInfoReply> SpawnInfo{120};
inline constexpr MessageKey<void, Respond> PlayerIdle{125};
// pushes
inline constexpr MessageKey<void, OtherPlayerMovedNews> OtherPlayerMoved{158};
inline constexpr MessageKey<void, OtherBulletHitObstacleNews> OtherBulletHitObstacle{159};
inline constexpr MessageKey<void, void> LocalPlayerDied{160};
inline constexpr MessageKey<void, PlayerHitNews> PlayerHit{163};
inline constexpr MessageKey<void, PlayerSpawnedNews> PlayerSpawned{164};
inline constexpr MessageKey<void, PlayerFellNews> PlayerFell{171};
inline constexpr MessageKey<void, ItemHealedNews> ItemHealed{172};
inline constexpr MessageKey<void, ItemHealedNews> OtherItemHealed{174};
inline constexpr MessageKey<void, void> MatchNotice{175};
inline constexpr MessageKey<void, ContentionScoreNews> ContentionScore{201};
inline constexpr MessageKey<void, ContentionCaptureNews> ContentionCapture{202};
inline constexpr MessageKey<void, void> ContentionNotice{203};
inline constexpr MessageKey<void, OccupyScoreNews> OccupyScore{301};
inline constexpr MessageKey<void, OccupyFlagsNews> OccupyFlags{302};
inline constexpr MessageKey<void, OccupyScorersNews> OccupyScorers{303};
inline constexpr MessageKey<void, void> OccupyNotice{304};

// What the host tells for a bot; 1002, 1005, 1008 and 1009 are taken too
inline constexpr MessageKey<MoveSamplesRequest, void> BotMoved{1000};
inline constexpr MessageKey<HitPlayerRequest, void> BotHitPlayer{1001};
inline constexpr MessageKey<void, PlayerSpawnedNews> BotSpawned{1004};
}  // namespace NetworkKey
