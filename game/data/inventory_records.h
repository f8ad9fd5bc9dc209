#pragma once

#include "game/data/data3.h"
#include "game/data/message_key.h"
#include "game/data/respond.h"

/// All that the played character owns.
struct Respond22 : Respond {
    std::vector<Shared<Data3>> Items;
};

/// The order in which the inventory shows the items of one main type.
struct Request18 {
    std::int16_t IT = 0;  // MainItemType
    std::string S;        // their places, by the items' ids: "2,1,3"
};

/// Which item is worn in which slot. All others are taken off.
struct Request20 {
    OrderedMap<std::int64_t, int> Items;  // by Data3::PIID; slots as in Data3::PK
};

/// What is worn now.
struct Respond23 : Respond {
    std::vector<Shared<Data3>> WE;  // weapons, wing and rings
};

/// Items to sell.
struct Request22 {
    std::vector<std::int64_t> Items;
};

/// After a sale.
struct Respond24 : Respond {
    std::int64_t G = 0;  // new balance of gold
};

/// Items to repair.
struct Request21 {
    std::vector<std::int64_t> Items;
};

/// Items to put into the storage that all characters of the account share.
struct Request51 {
    std::vector<std::int64_t> Items;
};

/// After that, which costs something.
struct Respond72 : Respond {
    std::int64_t G = 0;  // new balance of gold
};

/// Items to take from the shared storage.
struct Request52 {
    std::vector<std::int64_t> Items;
};

/// They belong to the played character now.
struct Respond73 : Respond {
    std::vector<Shared<Data3>> Items;
};

/// What the shared storage holds.
struct Respond71 : Respond {
    std::vector<Shared<Data3>> Items;
};

/// The item to tell about.
struct Request23 {
    std::int64_t Id = 0;  // Data3::PIID
};

/// What is known of an item.
struct Respond25 : Respond {
    Shared<Data3> Ide;    // none when the server does not know it
    Shared<Data4> Refit;  // what its next enhancement takes
};

/// Gems to combine into one of the next grade.
struct Request6 {
    std::vector<std::int64_t> GID;  // the gems, in the order of the screen's slots
};

/// An enhancement of a weapon or ring.
struct Request7 {
    std::int64_t Id = 0;   // the item
    std::int64_t MId = 0;  // the one that it takes up
    std::uint8_t FT = 0;   // 1: with a transfuser, which keeps the other's experience
    std::uint8_t FL = 0;   // 1: with a stabilizer, which makes sure of the gain
};

/// After an enhancement or a combination.
struct Respond10 : Respond {
    Shared<Data3> GE;             // the new gem
    std::vector<std::string> IT;  // what the items have become, for Data3::UpdateNewSIID
    Local<std::vector<Shared<Data3>>> MaterialItems;
    int RE = -1;      // the item's new experience; -1: gems were combined
    std::string PLU;  // and its bonuses, as in Data3::RP
};

/// A gem to put into the character, or to take out.
struct Request5 {
    std::int64_t Id = 0;  // the gem
    std::uint8_t PK = 0;  // socket; 0 takes the gem out
};

/// Kinds of items, as the configuration server tells them to whoever asks by number.
struct Respond26 : Respond {
    std::vector<Shared<Data3>> LI;  // with their combat values
};

// Weapon skins

/// A new skin for a weapon. Its look is told as in Data16.
struct Request53 {
    std::int64_t SSTID = 0;  // skin texture, of which it uses up one
    std::int64_t PIID = 0;   // weapon
    std::uint8_t G = 0;      // grade of the weapon
    std::string CO;
    std::string TI;
    std::string OF;
    std::string RO;
};

/// A new look for a skin, as in Data16.
struct Request54 {
    std::int64_t WSID = 0;  // skin
    std::string CO;
    std::string TI;
    std::string OF;
    std::string RO;
};

/// The skin that was made or changed.
struct Respond76 : Respond {
    std::int64_t G = 0;     // new balance of gold
    std::int64_t WSID = 0;  // skin
};

/// The skin that its weapon shall wear.
struct Request55 {
    std::int64_t WSID = 0;  // skin
};

/// Skins that their weapons take off.
struct Request56 {
    std::vector<std::int64_t> Items;
};

/// Not sent.
struct Respond74 : Respond {
    std::vector<Shared<Data15>> lstSkinTexture;
};

/// Not sent.
struct Respond75 : Respond {
    std::vector<Shared<Data16>> lstWeaponSkin;
};

namespace NetworkKey {
inline constexpr MessageKey<void, Respond22> Inventory{11};
inline constexpr MessageKey<Request23, Respond25> ItemDetail{12};
inline constexpr MessageKey<Request18, Respond> InventoryOrder{13};
inline constexpr MessageKey<Request22, Respond24> DeleteItems{14};
inline constexpr MessageKey<Request21, Respond> RepairItems{15};
inline constexpr MessageKey<Request20, Respond23> Equipment{16};
inline constexpr MessageKey<void, Respond71> SharedItems{20};
inline constexpr MessageKey<Request5, Respond> GemSocket{25};
inline constexpr MessageKey<Request23, Respond25> EnhanceNeeds{26};
inline constexpr MessageKey<Request7, Respond10> EnhanceWeapon{27};
inline constexpr MessageKey<Request7, Respond10> EnhanceRing{28};
inline constexpr MessageKey<Request6, Respond10> CombineGems{29};
inline constexpr MessageKey<Request22, Respond24> DeleteSharedItems{49};
inline constexpr MessageKey<Request53, Respond76> CreateWeaponSkin{57};
inline constexpr MessageKey<Request54, Respond76> EditWeaponSkin{58};
inline constexpr MessageKey<Request55, Respond> WearWeaponSkin{59};
inline constexpr MessageKey<Request56, Respond> TakeOffWeaponSkins{60};
inline constexpr MessageKey<Request51, Respond72> ShareItems{61};
inline constexpr MessageKey<Request52, Respond73> TakeBackItems{62};
inline constexpr MessageKey<Request23, Respond25> SharedItemDetail{63};
}  // namespace NetworkKey
