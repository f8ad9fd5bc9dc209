#pragma once

#include "game/data/data3.h"
#include "game/data/message_key.h"
#include "game/data/respond.h"

class Texture;

/// An entry of the shop.
struct Data7 {
    static constexpr int paidInGold = 1, paidInGems = 2;

    /// Prepares it; false: it must not be shown.
    bool Initialize();
    void BuyItemSuccess();
    /// Looks whether a daily free entry can be taken again.
    void ResetFreeItem();

    std::int64_t ID = 0;  // the entry
    int SID = 0;          // item
    std::string RES;      // number of its look, when that is another item's
    int ResourceAssetId = 0;
    std::uint8_t IT = 0;  // MainItemType
    int IST = 0;          // kind within the main type
    int G = 1;            // grade
    int CU = 0;           // paidInGold or paidInGems
    std::string PR;       // price
    int UT = 0;           // UnitType
    int UN = 0;           // units
    int SS = 0;           // ShopTab
    ::ShopTab ShopTab = {};
    int RP = 0;       // percent taken off the price; above 100: what the offer is worth instead
    bool DI = false;  // has a discount, or brings more the first time
    int RN = 0;       // unused
    bool IR = false;  // unused
    std::string ST;   // start
    std::string ET;   // end; empty: none
    int RD = 0;       // unused
    int AC = 0;       // purchases allowed in a period
    bool FR = false;  // free
    float RO = 0;     // unused
    int DT = 0;       // ShopItemLayout
    ShopItemLayout Type = {};
    std::string LI;  // banner
    Local<Shared<Texture>> lobbyBackground;
    Local<Shared<Texture>> shopBackground;
    Local<Shared<Texture>> iconBackground;
    int QT = 0;  // purchases in this period
    int lastQT = 0;
    std::string LB;  // last purchase
    int GoldGemPackIconIndex = 0;
    std::vector<Shared<ItemRecord>> ItemsInBox;
    Shared<ItemRecord> Information;  // the entry as an item
};
using OfferRecord = Data7;

/// All that is for sale.
struct Respond68 : Respond {
    std::vector<Shared<OfferRecord>> Items;
    OrderedMap<ShopTab, std::vector<Shared<OfferRecord>>> ShopItems;
    int NumberItemFreeInShop = 0;
};
using ShopListReply = Respond68;

/// A purchase.
struct Request48 {
    std::int64_t I = 0;  // OfferRecord::ID
    bool RC = false;     // unused
};
using PurchaseRequest = Request48;

/// A line of what was bought.
struct Data8 {
    int Id = 0;
    std::int16_t Type = 0;  // MainItemType
    int Quantity = 0;
    int UnitType = 0;
    int Grade = 1;
    std::string Resource;
};
using PurchaseLineRecord = Data8;

/// What the purchase has brought.
struct Respond15 : Respond {
    std::vector<Shared<ItemRecord>> I;          // items
    std::int64_t G = 0;                         // gold balance
    std::int64_t D = 0;                         // gem balance
    std::uint8_t F = 0;                         // 1: the items are in the mailbox
    std::vector<Shared<PurchaseLineRecord>> L;  // what was bought, as the player shall see it
    std::vector<Shared<AvatarRecord>> AV;       // avatars
    std::vector<Shared<SkinTextureRecord>> ST;  // skin textures
};
using PurchaseReply = Respond15;

/// The offer whose contents are asked for.
struct Request13 {
    std::int64_t Id = 0;  // OfferRecord::ID
};
using BoxContentsRequest = Request13;

/// Something that a box may hold, or a pack holds.
struct Data9 {
    int SID = 0;          // item
    float R = 0;          // chance, up to 1
    std::string RES;      // number of its look, when that is another item's
    int UT = 0;           // UnitType
    int UN = 0;           // units
    int G = 1;            // grade
    std::uint8_t IT = 0;  // MainItemType
};
using BoxContentRecord = Data9;

/// What is in the box.
struct Respond16 : Respond {
    std::int64_t Id = 0;
    std::vector<Shared<BoxContentRecord>> I;  // contents
    std::vector<Shared<ItemRecord>> ItemsInBox;
};
using BoxContentsReply = Respond16;

namespace NetworkKey {
inline constexpr MessageKey<void, ShopListReply> ShopList{42};
inline constexpr MessageKey<PurchaseRequest, PurchaseReply> Purchase{43};
inline constexpr MessageKey<BoxContentsRequest, BoxContentsReply> BoxContents{46};
}  // namespace NetworkKey
