#pragma once

#include "game/data/data3.h"
#include "game/data/message_key.h"
#include "game/data/respond.h"

/// All that the played character owns.
struct Respond22 : Respond {
    std::vector<Shared<ItemRecord>> Items;
};
using InventoryReply = Respond22;

/// The order in which the inventory shows the items of one main type.
struct Request18 {
    std::int16_t IT = 0;  // MainItemType
    std::string S;        // their places, by the items' ids: "2,1,3"
};
using InventoryOrderRequest = Request18;

/// Which item is worn in which slot. All others are taken off.
struct Request20 {
    OrderedMap<std::int64_t, int> Items;  // by ItemRecord::PIID; slots as in ItemRecord::PK
};
using EquipmentRequest = Request20;

/// What is worn now.
struct Respond23 : Respond {
    std::vector<Shared<ItemRecord>> WE;  // weapons, wing and rings
};
using EquipmentReply = Respond23;

/// Items to sell.
struct Request22 {
    std::vector<std::int64_t> Items;
};
using DeleteItemsRequest = Request22;

/// After a sale.
struct Respond24 : Respond {
    std::int64_t G = 0;  // new balance of gold
};
using DeleteItemsReply = Respond24;

/// Items to repair.
struct Request21 {
    std::vector<std::int64_t> Items;
};
using RepairItemsRequest = Request21;

/// Items to put into the storage that all characters of the account share.
struct Request51 {
    std::vector<std::int64_t> Items;
};
using ShareItemsRequest = Request51;

/// After that, which costs something.
struct Respond72 : Respond {
    std::int64_t G = 0;  // new balance of gold
};
using ShareItemsReply = Respond72;

/// Items to take from the shared storage.
struct Request52 {
    std::vector<std::int64_t> Items;
};
using TakeBackItemsRequest = Request52;

/// They belong to the played character now.
struct Respond73 : Respond {
    std::vector<Shared<ItemRecord>> Items;
};
using TakeBackItemsReply = Respond73;

/// What the shared storage holds.
struct Respond71 : Respond {
    std::vector<Shared<ItemRecord>> Items;
};
using SharedItemsReply = Respond71;

/// The item to tell about.
struct Request23 {
    std::int64_t Id = 0;  // ItemRecord::PIID
};
using ItemDetailRequest = Request23;

/// What is known of an item.
struct Respond25 : Respond {
    Shared<ItemRecord> Ide;            // none when the server does not know it
    Shared<EnhanceNeedsRecord> Refit;  // what its next enhancement takes
};
using ItemDetailReply = Respond25;

/// Gems to combine into one of the next grade.
struct Request6 {
    std::vector<std::int64_t> GID;  // the gems, in the order of the screen's slots
};
using CombineGemsRequest = Request6;

/// An enhancement of a weapon or ring.
struct Request7 {
    std::int64_t Id = 0;   // the item
    std::int64_t MId = 0;  // the one that it takes up
    std::uint8_t FT = 0;   // 1: with a transfuser, which keeps the other's experience
    std::uint8_t FL = 0;   // 1: with a stabilizer, which makes sure of the gain
};
using EnhanceRequest = Request7;

/// After an enhancement or a combination.
struct Respond10 : Respond {
    Shared<ItemRecord> GE;        // the new gem
    std::vector<std::string> IT;  // what the items have become, for ItemRecord::UpdateNewSIID
    Local<std::vector<Shared<ItemRecord>>> MaterialItems;
    int RE = -1;      // the item's new experience; -1: gems were combined
    std::string PLU;  // and its bonuses, as in ItemRecord::RP
};
using EnhanceReply = Respond10;

/// A gem to put into the character, or to take out.
struct Request5 {
    std::int64_t Id = 0;  // the gem
    std::uint8_t PK = 0;  // socket; 0 takes the gem out
};
using GemSocketRequest = Request5;

/// Kinds of items, as the configuration server tells them to whoever asks by number.
struct Respond26 : Respond {
    std::vector<Shared<ItemRecord>> LI;  // with their combat values
};
using ItemKindsReply = Respond26;

// Weapon skins

/// A new skin for a weapon. Its look is told as in WeaponSkinRecord.
struct Request53 {
    std::int64_t SSTID = 0;  // skin texture, of which it uses up one
    std::int64_t PIID = 0;   // weapon
    std::uint8_t G = 0;      // grade of the weapon
    std::string CO;
    std::string TI;
    std::string OF;
    std::string RO;
};
using CreateWeaponSkinRequest = Request53;

/// A new look for a skin, as in WeaponSkinRecord.
struct Request54 {
    std::int64_t WSID = 0;  // skin
    std::string CO;
    std::string TI;
    std::string OF;
    std::string RO;
};
using EditWeaponSkinRequest = Request54;

/// The skin that was made or changed.
struct Respond76 : Respond {
    std::int64_t G = 0;     // new balance of gold
    std::int64_t WSID = 0;  // skin
};
using WeaponSkinReply = Respond76;

/// The skin that its weapon shall wear.
struct Request55 {
    std::int64_t WSID = 0;  // skin
};
using WearWeaponSkinRequest = Request55;

/// Skins that their weapons take off.
struct Request56 {
    std::vector<std::int64_t> Items;
};
using TakeOffWeaponSkinsRequest = Request56;

/// Not sent.
struct Respond74 : Respond {
    std::vector<Shared<Data15>> lstSkinTexture;
};

/// Not sent.
struct Respond75 : Respond {
    std::vector<Shared<WeaponSkinRecord>> lstWeaponSkin;
};

namespace NetworkKey {
inline constexpr MessageKey<void, InventoryReply> Inventory{11};
inline constexpr MessageKey<ItemDetailRequest, ItemDetailReply> ItemDetail{12};
inline constexpr MessageKey<InventoryOrderRequest, Respond> InventoryOrder{13};
inline constexpr MessageKey<DeleteItemsRequest, DeleteItemsReply> DeleteItems{14};
inline constexpr MessageKey<RepairItemsRequest, Respond> RepairItems{15};
inline constexpr MessageKey<EquipmentRequest, EquipmentReply> Equipment{16};
inline constexpr MessageKey<void, SharedItemsReply> SharedItems{20};
inline constexpr MessageKey<GemSocketRequest, Respond> GemSocket{25};
inline constexpr MessageKey<ItemDetailRequest, ItemDetailReply> EnhanceNeeds{26};
inline constexpr MessageKey<EnhanceRequest, EnhanceReply> EnhanceWeapon{27};
inline constexpr MessageKey<EnhanceRequest, EnhanceReply> EnhanceRing{28};
inline constexpr MessageKey<CombineGemsRequest, EnhanceReply> CombineGems{29};
inline constexpr MessageKey<DeleteItemsRequest, DeleteItemsReply> DeleteSharedItems{49};
inline constexpr MessageKey<CreateWeaponSkinRequest, WeaponSkinReply> CreateWeaponSkin{57};
inline constexpr MessageKey<EditWeaponSkinRequest, WeaponSkinReply> EditWeaponSkin{58};
inline constexpr MessageKey<WearWeaponSkinRequest, Respond> WearWeaponSkin{59};
inline constexpr MessageKey<TakeOffWeaponSkinsRequest, Respond> TakeOffWeaponSkins{60};
inline constexpr MessageKey<ShareItemsRequest, ShareItemsReply> ShareItems{61};
inline constexpr MessageKey<TakeBackItemsRequest, TakeBackItemsReply> TakeBackItems{62};
inline constexpr MessageKey<ItemDetailRequest, ItemDetailReply> SharedItemDetail{63};
}  // namespace NetworkKey
