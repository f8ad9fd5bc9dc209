#pragma once

#include "game/data/data3.h"
#include "game/data/respond.h"

class Texture;

/// An entry of the shop.
struct Data7 {
    /// Prepares it; false: it must not be shown.
    bool Initialize();
    void BuyItemSuccess();
    /// Looks whether a daily free entry can be taken again.
    void ResetFreeItem();

    std::int64_t ID = 0;
    int SID = 0;  // item type
    std::string RES;
    int ResourceAssetId = 0;
    std::uint8_t IT = 0;
    int IST = 0;
    int G = 1;
    int CU = 0;
    std::string PR;
    int UT = 0;
    int UN = 0;
    int SS = 0;
    ::ShopTab ShopTab = {};
    int RP = 0;
    bool DI = false;
    int RN = 0;
    bool IR = false;
    std::string ST;  // start
    std::string ET;  // end; empty: none
    int RD = 0;
    int AC = 0;  // purchases allowed in a period
    bool FR = false;
    float RO = 0;
    int DT = 0;
    ShopItemLayout Type = {};
    std::string LI;  // banner
    Local<Shared<Texture>> lobbyBackground;
    Local<Shared<Texture>> shopBackground;
    Local<Shared<Texture>> iconBackground;
    int QT = 0;  // purchases in this period
    int lastQT = 0;
    std::string LB;  // last purchase
    int GoldGemPackIconIndex = 0;
    std::vector<Shared<Data3>> ItemsInBox;
    Shared<Data3> Information;  // the entry as an item
};

struct Respond68 : Respond {
    std::vector<Shared<Data7>> Items;
    OrderedMap<ShopTab, std::vector<Shared<Data7>>> ShopItems;
    int NumberItemFreeInShop = 0;
};

struct Request48 {
    std::int64_t I = 0;
    bool RC = false;
};

/// A line of what was bought.
struct Data8 {
    int Id = 0;
    std::int16_t Type = 0;  // MainItemType
    int Quantity = 0;
    int UnitType = 0;
    int Grade = 1;
    std::string Resource;
};

struct Respond15 : Respond {
    std::vector<Shared<Data3>> I;
    std::int64_t G = 0;  // gold balance
    std::int64_t D = 0;  // gem balance
    std::uint8_t F = 0;
    std::vector<Shared<Data8>> L;
    std::vector<Shared<Data1>> AV;
    std::vector<Shared<Data17>> ST;
};

struct Request13 {
    std::int64_t Id = 0;
};

/// What a box may hold.
struct Data9 {
    int SID = 0;
    float R = 0;  // chance
    std::string RES;
    int UT = 0;
    int UN = 0;
    int G = 1;
    std::uint8_t IT = 0;
};

struct Respond16 : Respond {
    std::int64_t Id = 0;
    std::vector<Shared<Data9>> I;
    std::vector<Shared<Data3>> ItemsInBox;
};
