#pragma once

#include "engine/data/type.h"

/// An avatar that a character owns.
struct Data1 {
    /// From the expiry date and the server's clock.
    void UpdateExpiredDayRemain();

    std::int64_t AID = 0;  // this very avatar
    std::string NA;        // unused
    std::uint8_t IT = 0;   // MainItemType
    int SU = 0;            // kind within the main type
    std::string PL;        // bonuses: "KEY=1;KEY=2"
    int LE = 0;            // level
    int SE = 0;            // display order
    std::int64_t SAI = 0;  // what kind of avatar it is
    std::int64_t DID = 0;  // unused
    std::string DN;        // unused
    bool INE = false;      // new
    float DU = 0;          // durability
    bool IDE = false;      // default
    bool IE = false;       // worn
    int UT = 0;            // UnitType
    int U = 0;             // units, as in ItemRecord
    std::string ED;        // expiry date
    int GR = 0;            // grade
    TimeSpan ExpiredDayRemain;
};
using AvatarRecord = Data1;

/// How much of each material the next enhancement of an item takes.
struct Data4 {
    std::int16_t CON = 0;  // supplies, for a ring
    std::int16_t STN = 0;  // supplies, for a weapon
    std::int16_t LUN = 0;  // stabilizers
    std::int16_t TLN = 0;  // transfusers
    int G = 0;             // unused
};
using EnhanceNeedsRecord = Data4;

/// Not sent.
struct Data10 {
    std::int64_t Id = 0;
    int PK = 0;
};

/// Not sent.
struct Data15 {
    std::int64_t SSTID = 0;
    int GR = 0;
    int QU = 0;
};

/// A skin that a player made for one of his weapons.
struct Data16 {
    std::int64_t WSID = 0;   // this very skin
    std::string CO;          // JSON list of three colours
    std::string TI;          // tiling: "1/1"
    std::string OF;          // offset: "0/0"
    std::string RO;          // rotation
    std::int64_t SSTID = 0;  // skin texture
    bool IDE = false;        // unused
    bool IE = false;         // worn
    int GR = 0;              // grade of the weapon
    bool CC = false;         // unused
    std::int64_t PIID = 0;   // weapon
    std::int64_t PID = 0;    // owner
};
using WeaponSkinRecord = Data16;

/// How many of one skin texture a player owns.
struct Data17 {
    std::int64_t SSTID = 0;  // skin texture
    int GR = 0;              // grade
    int QU = 0;              // how many
    std::int64_t PID = 0;    // owner
};
using SkinTextureRecord = Data17;
