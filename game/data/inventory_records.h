#pragma once

#include "game/data/data3.h"
#include "game/data/respond.h"

struct Respond22 : Respond {
    std::vector<Shared<Data3>> Items;
};

struct Request18 {
    std::int16_t IT = 0;  // MainItemType
    std::string S;        // display order of its items, by their ids: "2,1,3"
};

/// Which item is worn in which slot.
struct Request20 {
    OrderedMap<std::int64_t, int> Items;
};

struct Respond23 : Respond {
    std::vector<Shared<Data3>> WE;
};

struct Request22 {
    std::vector<std::int64_t> Items;
};

struct Respond24 : Respond {
    std::int64_t G = 0;
};

struct Request21 {
    std::vector<std::int64_t> Items;
};

struct Request51 {
    std::vector<std::int64_t> Items;
};

struct Respond72 : Respond {
    std::int64_t G = 0;
};

struct Request52 {
    std::vector<std::int64_t> Items;
};

struct Respond73 : Respond {
    std::vector<Shared<Data3>> Items;
};

struct Respond71 : Respond {
    std::vector<Shared<Data3>> Items;
};

struct Request23 {
    std::int64_t Id = 0;
};

struct Respond25 : Respond {
    Shared<Data3> Ide;  // none when the server does not know it
    Shared<Data4> Refit;
};

struct Request6 {
    std::vector<std::int64_t> GID;
};

struct Request7 {
    std::int64_t Id = 0;
    std::int64_t MId = 0;  // material
    std::uint8_t FT = 0;
    std::uint8_t FL = 0;
};

struct Respond10 : Respond {
    Shared<Data3> GE;
    std::vector<std::string> IT;  // what the items have become, for Data3::UpdateNewSIID
    Local<std::vector<Shared<Data3>>> MaterialItems;
    int RE = -1;
    std::string PLU;
};

struct Request5 {
    std::int64_t Id = 0;
    std::uint8_t PK = 0;  // socket; 0 takes the gem out
};

/// Of the configuration server.
struct Respond26 : Respond {
    std::vector<Shared<Data3>> LI;
};

// Weapon skins

struct Request53 {
    std::int64_t SSTID = 0;
    std::int64_t PIID = 0;
    std::uint8_t G = 0;
    std::string CO;
    std::string TI;
    std::string OF;
    std::string RO;
};

struct Request54 {
    std::int64_t WSID = 0;
    std::string CO;
    std::string TI;
    std::string OF;
    std::string RO;
};

struct Respond76 : Respond {
    std::int64_t G = 0;
    std::int64_t WSID = 0;
};

struct Request55 {
    std::int64_t WSID = 0;
};

struct Request56 {
    std::vector<std::int64_t> Items;
};

struct Respond74 : Respond {
    std::vector<Shared<Data15>> lstSkinTexture;
};

struct Respond75 : Respond {
    std::vector<Shared<Data16>> lstWeaponSkin;
};
