#pragma once

#include "engine/object/event.h"
#include "game/data/item_records.h"
#include "game/data/protocol_enumerations.h"

using CharacterRecord = struct Data2;
using OfferRecord = struct Data7;
using PurchaseLineRecord = struct Data8;
using BoxContentRecord = struct Data9;
struct DailyLoginRewardData;
struct VarnokRoadRewardData;

/// An item: in the inventory, worn by a player of the room, offered in the shop, or given as a reward.
struct Data3 : std::enable_shared_from_this<Data3> {
    Data3() = default;
    /// Worn by a player of the room.
    Data3(int itemId, int enhanceExperience, std::int64_t instanceId, ::MainItemType type, int slot);
    Data3(int itemId, std::uint8_t type, int grade, int units, int unitType, int subType,
          std::string resource);
    explicit Data3(const OfferRecord& shopEntry);
    explicit Data3(const BoxContentRecord& boxContent);
    explicit Data3(const VarnokRoadRewardData& reward);
    explicit Data3(const DailyLoginRewardData& reward);
    explicit Data3(const Shared<AvatarRecord>& avatar);
    explicit Data3(const SkinTextureRecord& skinTexture);
    Data3(const PurchaseLineRecord& reward, std::int64_t instanceId);

    /// The same item for another screen. It shares the skins, and forgets where the item came from and who
    /// waits for it.
    Shared<Data3> MakeCopy() const;

    /// Fills what follows from the server's keys.
    void Initialize();
    ::InventoryTab GetInventoryTab() const;
    ::InventoryTab GetInventoryTabAfterReceive() const;  // the tab of its type, even while it is shared
    void GetResourceAssetId();
    void GetItemNameAndDescription();
    void CalculateItemEnhanceLevel();
    void UpdateExpiredDayRemain();
    void UpdateData();
    void UpdateSecondaryInformation(const Data3& information);
    void UpdateEnhanceInformation(const Data3& enhanced);
    void UpdateEnhanceConditionInformation(const EnhanceNeedsRecord& condition);
    /// "item id|resource,grade": what the item has become.
    void UpdateNewSIID(const std::string& text);
    void AddWeaponSkin(const Shared<WeaponSkinRecord>& skin);
    bool IsLockByClassType(const CharacterRecord& character) const;

    void AssignOnLoadInforDone(Callback<Shared<Data3>> callback) { onInformation_.Add(std::move(callback)); }
    void AssignOnChangeWeaponSkinCallBack(Callback<Shared<WeaponSkinRecord>> callback) {
        onSkin_.Add(std::move(callback));
    }
    void ChangeWeaponSkinCallBack(const Shared<WeaponSkinRecord>& skin) { onSkin_(skin); }

    bool IsGetPrimaryInformation = true;  // IT and IST are known
    std::int64_t PIID = 0;                // this very item; -1: it is in no inventory
    int SIID = 0;                         // what kind of item it is
    std::string RES;                      // number of its look, when that is another item's
    int ResourceAssetId = 0;              // its pictures, model and texts
    std::string ItemName;
    std::string ItemDescription;
    std::uint8_t IT = 0;  // MainItemType
    ::InventoryTab InventoryTab = {};
    ::MainItemType MainItemType = {};
    int IST = 0;  // kind within the main type
    ::SubItemType SubItemType = {};
    bool IsWeapon = false;
    ::ClassType ClassType = ::ClassType::All;  // who may use it
    int UT = 0;                                // UnitType
    int UN = 0;                                // units: pieces, or seconds
    int LastUN = 0;
    int TU = 0;      // units taken into the match
    int UL = 0;      // unused
    int DUR = 0;     // durability, up to 100
    int G = 1;       // grade, from 1
    int LV = 0;      // level of an avatar
    std::string ED;  // expiry date
    TimeSpan ExpiredDayRemain;
    int SEQ = 1;  // display order within the main type, from 1
    int LastSEQ = 1;
    bool ISE = false;  // equipped
    bool ISN = false;  // new
    bool CE = false;   // can be equipped
    bool CU = false;   // unused
    bool CS = false;   // can be shared
    bool ISS = false;  // in the shared storage
    int PK = 0;        // equipped slot: weapons from 1, wing 10, rings from 11; 0 none
    bool ISD = false;  // default
    bool ISB = false;  // unused
    int REXP = 0;      // enhance experience
    int LastEnhanceEXP = 0;
    std::string RP;  // enhance bonuses: "KEY=value;KEY=value"
    OrderedMap<std::string, float> EnhancePluses;
    OrderedMap<std::string, float> LastEnhancePluses;
    int TargetExpNextLevel = 0;
    int CurrentExp = 0;
    int CurrentEnhanceLevel = 0;
    int LastEnhanceLevel = 0;
    bool IsMaxEnhanceLevel = false;
    bool IsDeleted = false;     // sold
    bool IsNotDifined = false;  // has no texts
    float RateInGachaBox = 0;

    bool IsGetSecondaryInformation = false;  // the combat values are known
    std::int16_t BR = 0;                     // unused
    float CD = 0;                            // seconds to reload, or until it can be used again
    std::int16_t DM = 0;                     // damage
    float MS = 0;                            // unused
    float FS = 0;                            // seconds between two shots
    float CR = 0;                            // critical hits, in percent
    float CDM = 0;                           // factor of their damage
    float SS = 0;                            // spread of the shots
    int OC = 0;                              // shots of a magazine
    float RS = 0;                            // metres from which the damage changes; the reach of blades
    float RE = 0;                            // metres from which it stays the same
    int SBC = 0;                             // bullets of one shot
    float DR = 0;                            // metres that a blast reaches
    int DF = 0;                              // the damage differs by so much
    float DD = 0;                            // share of the damage that is left at RE or DR
    std::string PLU;                         // bonuses: "KEY=1;KEY=2"
    OrderedMap<std::string, int> ItemPluses;
    std::string PAR;  // of a wing, by WingParamKey
    OrderedMap<WingParamKey, float> ParameterWing;
    std::string DT;  // of a skill or item, by SkillStatKey
    OrderedMap<SkillStatKey, float> DataSkillAndItem;
    float ZT = 0;             // seconds until the scope is up
    float ZV = 0;             // unused
    float ET = 0;             // seconds until a grenade explodes
    Shared<AvatarRecord> AV;  // none unless it is an avatar
    Shared<std::vector<Shared<WeaponSkinRecord>>> WS =
        Share<std::vector<Shared<WeaponSkinRecord>>>();  // skins for this weapon

    bool IsGetEnhanceInformation = false;  // EnhanceCondition is known
    Shared<EnhanceNeedsRecord> EnhanceCondition;
    std::int64_t PI = 0;  // who put it into the shared storage
    std::string NicknameCharacterShare;

private:
    Event<Shared<Data3>> onInformation_;
    Event<Shared<WeaponSkinRecord>> onSkin_;
};
using ItemRecord = Data3;

/// What a weapon shoots with in a match, whatever happens to its item meanwhile. The names are those of
/// ItemRecord.
struct WeaponFireStats {
    WeaponFireStats() = default;
    explicit WeaponFireStats(const ItemRecord& weapon)
        : CD(weapon.CD), FS(weapon.FS), OC(weapon.OC), SBC(weapon.SBC) {}

    float CD = 0;
    float FS = 0;
    int OC = 0;
    int SBC = 0;
};
