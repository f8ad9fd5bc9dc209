#pragma once

#include "engine/data/math.h"
#include "game/data/ranking_records.h"
#include "game/data/reward_records.h"

// Positions, directions and numbers in texts are joined by "/".

/// What has hit besides plain shots and blows; of blasts and snares also what was in between.
ENUM(HitKind, Plain, BehindShield, ByDash, ByBite, BySnare, BesideSnare, BehindGround, BySpurt)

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

/// A projectile that a shield or a heal machine has stopped, or that sticks in somebody.
struct Request33 {
    int I = 0;           // projectile; -1: a blow
    std::string PA;      // whose body, shield or machine it was
    std::string SP;      // where
    std::uint8_t B = 0;  // part of the body, or one of BodyPart
};

/// A hit on a heal machine.
struct Request34 {
    int W = 0;       // weapon, by its place in the hand
    int I = 0;       // projectile; -1: a blow
    std::string N;   // owner of the machine
    std::string SP;  // where
};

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

/// The weapon that he reloads.
struct Request37 {
    int W = 0;  // its place in the hand
};

/// The skill that he uses.
struct Request38 {
    std::uint8_t K = 0;  // SkillType
};

/// His heal machine has come to rest.
struct Request39 {
    int I = 0;      // machine
    std::string P;  // where
};

/// His snare has come to rest.
struct Request40 {
    int I = 0;      // snare
    std::string P;  // where
    std::string R;  // turned how
};

/// Somebody stands at a heal machine and wants to be healed.
struct Request41 {
    std::string N;  // owner of the machine
    std::string P;  // the bot that stands there; empty: the player himself
};

/// The player has fallen.
struct Request42 {
    static constexpr std::uint8_t killZone = 255;  // below the map

    std::uint8_t H = 0;  // metres, or killZone
};

/// He uses an item.
struct Request43 {
    std::uint8_t K = 0;    // its place among those that he carries
    std::int64_t PID = 0;  // Data3::PIID
};

/// The player has helped with a kill, or has taken revenge. The server has counted it already.
struct Request44 {
    static constexpr std::uint8_t assist = 1, revenge = 2;

    std::uint8_t T = 0;  // which of the two
};

/// Cards of a result that the player does not own yet.
struct Request45 {
    std::string IT;  // "item,1,MainItemType;..."
};

/// The player's snare has gone off.
struct Request46 {
    std::int64_t Id = 0;  // snare
};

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

/// Where another player was, as he has told in Request31.
struct Respond36 : Respond {
    std::string N;   // player
    std::string SP;  // places
    std::string R;   // turns
    std::string V;   // velocities
};

/// A hit that the server has counted. What is not told here is as in Request32.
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

/// Another player's projectile was stopped, as he has told in Request33.
struct Respond38 : Respond {
    std::string N;       // who has shot
    int I = 0;           // projectile
    std::string PA;      // whose body, shield or machine it was
    std::string SP;      // where
    std::uint8_t B = 0;  // part of the body
};

/// A heal machine was hit.
struct Respond39 : Respond {
    std::string N;   // who has hit it
    int I = 0;       // projectile
    std::string E;   // owner of the machine
    std::string SP;  // where
    std::string H;   // what it can still heal
};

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

/// How far a reload is.
struct Respond42 : Respond {
    std::int64_t T = 0;   // when the weapon was fired last, in ms since 1970, or Respond41::noTime
    int I = 0;            // weapon, by its place in the hand
    std::int64_t TC = 0;  // when the reload began, in ms since 1970
};

/// A skill has healed players, its caster first.
struct Respond43 : Respond {
    std::vector<std::string> N;  // "name/health/points of the caster"
};

/// A skill throws somebody back.
struct Respond44 : Respond {
    std::string N;         // who uses it
    std::uint8_t E = 0;    // its strength
    std::vector<float> P;  // x, y and z of its centre
    std::string A;         // who is thrown
};

/// Somebody is better or worse off for a while.
struct Respond45 : Respond {
    std::string S;       // who has done it
    std::string N;       // player
    std::uint8_t C = 0;  // BuffType
};

/// Another player's heal machine stands.
struct Respond46 : Respond {
    std::string N;       // owner
    int I = 0;           // machine
    std::string P;       // where
    std::int16_t H = 0;  // what it can heal
};

/// Another player's snare lies.
struct Respond47 : Respond {
    std::string N;  // owner
    int I = 0;      // snare
    std::string P;  // where
    std::string R;  // turned how
};

/// A heal machine has healed somebody.
struct Respond48 : Respond {
    std::string N;        // player
    std::int16_t HP = 0;  // his health after it
    std::string E;        // owner of the machine
    int HE = 0;           // what it can still heal
    std::int16_t OP = 0;  // points for the owner
};

/// Somebody has fallen.
struct Respond49 : Respond {
    std::string N;       // player
    std::int16_t H = 0;  // his health after it
};

/// The item was used.
struct Respond50 : Respond {
    std::int16_t HP = 0;  // health after it
    std::int64_t TC = 0;  // when the next one can be used, in ms since 1970
};

/// An item has healed somebody, or goes on healing him.
struct Respond51 : Respond {
    std::string N;        // player
    std::int16_t ST = 0;  // its kind within SubItemType::Region_Item
    int SI = 0;           // item
    std::int16_t HP = 0;  // his health after it
};

/// Somebody has left the room or the match.
struct Respond52 : Respond {
    std::string H;  // the host after it
    std::string N;  // player
};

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

/// Whether the skill works.
struct Respond56 : Respond {
    int SI = 0;           // SkillType
    std::int64_t TC = 0;  // when it was used last, in ms since 1970
};

/// A skill protects players.
struct Respond57 : Respond {
    std::vector<std::string> N;  // "name/strength of the shield"
};

/// A skill makes players fast.
struct Respond58 : Respond {
    std::vector<std::string> N;  // "name/seconds"
};

/// A skill has healed its user, who was nearly dead.
struct Respond59 : Respond {
    std::string N;        // player
    std::int16_t HP = 0;  // his health after it
};

/// Somebody is poisoned. The device of the poisoner tells of each bite.
struct Respond60 : Respond {
    std::string AN;  // who suffers
    std::string SN;  // who has done it
};

/// A snare has gone off.
struct Respond61 : Respond {
    std::string N;        // owner
    std::int64_t Id = 0;  // snare
};

/// The score where teams fight for one zone.
struct Respond62 : Respond {
    std::int16_t TH1 = 0;        // tickets that team 1 has left
    std::int16_t TH2 = 0;        // team 2
    std::vector<std::string> N;  // who has just taken the zone
};

/// How far the teams have taken that zone, up to RCD::TNCZ.
struct Respond63 : Respond {
    std::int16_t TC1 = 0;  // team 1
    std::int16_t TC2 = 0;  // team 2
};

/// The score where teams fight for flags.
struct Respond64 : Respond {
    std::int16_t PO1 = 0;  // points of team 1
    std::int16_t PO2 = 0;  // team 2
};

/// How far the teams have taken each flag, up to RCD::TNOPZ.
struct Respond65 : Respond {
    std::vector<std::int16_t> TO1;  // team 1
    std::vector<std::int16_t> TO2;  // team 2
};

/// Who has just taken a flag.
struct Respond66 : Respond {
    std::vector<std::string> N;  // players
};

/// The match does not take place.
struct Respond67 : Respond {
    int STT = 0;  // unused
};

// Match result

struct Respond70;

/// The score of a player.
struct Data11 {
    /// From the player of the room with this name.
    void Initialize();
    void UpdateData(const Data2& player);
    void TakeReward(const Respond70& reward);

    std::int64_t PI = 0;  // character
    std::string N;        // name
    bool IsScoreLocalPlayer = false;
    int CID = 0;           // ClassType
    int TI = 0;            // team
    std::int16_t K = 0;    // kills
    std::int16_t D = 0;    // deaths
    std::int16_t A = 0;    // assists
    int MP = 0;            // points
    std::int16_t EXP = 0;  // experience earned
    std::int64_t G = 0;    // gold earned
    std::int16_t SP = 0;   // skill points earned
    std::uint8_t DUR = 2;  // what the match has cost worn things of their durability
    std::int16_t LG = 0;   // gold that the day can still bring
    std::string RW;        // cards: "item,MainItemType,units,UnitType,0/..."
    int LS = 0;            // star points after the match
    std::vector<Shared<Data3>> LuckyCardDatas;
    Shared<Data23> HighestLastRank = Share<Data23>();
    int VarnokStarPoint = 0;
};

/// How a match has ended, for all.
struct Respond53 : Respond {
    MatchWinner W = {};              // the team that has won
    std::vector<Shared<Data11>> LP;  // scores, the best first
    ::GameOverResult GameOverResult = {};
    std::string MW;  // best player of the winners
    std::string ML;  // best player of the others
    Shared<Data11> LocalPlayerScore;
};

/// He owns them now.
struct Respond54 : Respond {
    std::vector<Shared<Data3>> Items;
    std::vector<Shared<Data17>> LST;
};

/// Not sent.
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

/// Not sent.
struct Respond86 : Respond {
    std::string Game_Id;
    int Map_Id = 0;
    std::string Result;
    Local<std::vector<Shared<PlayerInfo>>> Infos;
    int LimitGold = 0;
};

/// A stack of items from which some were taken for the next match.
struct Data12 {
    std::int64_t Player_Item_Id = 0;
    std::int16_t Item_Type = 0;
    int Pack = 0;  // its slot, as in Data3::PK
    int Unit = 0;  // units taken
};

/// A stack of items after a match.
struct Data13 {
    std::int64_t Player_Item_Id = 0;
    int Unit = 0;  // units left
};

/// What the player did in a match against bots.
struct Data14 {
    std::int64_t PI = 0;                 // character
    std::string Player_Item_Id_Weapons;  // worn things that wear out: "id;id;"
    std::string Player_Item_Id_Consume;  // items and what is left of them: "id,units|id,units|"
    std::vector<Shared<Data13>> ItemLst;
    std::vector<Shared<Data12>> ItemPack;
    int MaxCombo = 0;
    int TeamID = 0;
    std::int64_t UserID = 0;
    std::string End_time;
    bool IsTut = false;  // always, against bots
    std::string N;       // character
    std::int16_t K = 0;  // kills
    std::int16_t D = 0;  // deaths
    std::int16_t A = 0;  // assists
    int MP = 0;          // points
    int DUR = 0;         // as in Data11
    std::string RW;      // unused, as the next two
    int ELO = 0;
    int LS = 0;
    std::vector<Shared<DailyQuestInfo>> DailyQuestsData;
};

/// How a match against bots has ended. The server checks whether it can be true.
struct Request49 {
    Shared<Data14> resultUser = Share<Data14>();
    int winner = 0;      // MatchWinner
    std::string MW;      // best player of the winners
    std::string ML;      // best player of the others
    std::string GameId;  // GameMode by name
    int MapId = 0;
    std::string Kills;   // of the teams: "7|12"
    std::string Result;  // the same
    std::string Start_time;
    std::string End_time;
};

/// What that match has brought. The names are those of Data11.
struct Respond70 : Respond {
    std::string RW;
    std::int16_t EXP = 0;
    std::int64_t G = 0;
    std::int16_t SP = 0;
    std::int16_t LG = 0;
    int LS = 0;
};
