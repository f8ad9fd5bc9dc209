/*
 * Keeps the derived values of an item in step with its raw ones. Bonus texts are parsed into maps,
 * the main type decides the inventory tab, and grade with experience gives the enhance level.
 * UpdateEnhanceInformation copies raw values from another record and must end with UpdateData,
 * because the maps follow from the texts. Weapon skins are merged into one list, and listeners are
 * told of those with IE set.
 */
#include "game/data/data3.h"

#include "engine/data/record.h"
#include "engine/data/text.h"
#include "game/data/data2.h"
#include "game/data/game_data.h"
#include "game/data/progress.h"

RECORD(Data3, IsGetPrimaryInformation, PIID, SIID, RES, ResourceAssetId, ItemName, ItemDescription, IT,
       InventoryTab, MainItemType, IST, SubItemType, IsWeapon, ClassType, UT, UN, LastUN, TU, UL, DUR, G, LV,
       ED, ExpiredDayRemain, SEQ, LastSEQ, ISE, ISN, CE, CU, CS, ISS, PK, ISD, ISB, REXP, LastEnhanceEXP, RP,
       EnhancePluses, LastEnhancePluses, TargetExpNextLevel, CurrentExp, CurrentEnhanceLevel,
       LastEnhanceLevel, IsMaxEnhanceLevel, IsDeleted, IsNotDifined, RateInGachaBox,
       IsGetSecondaryInformation, BR, CD, DM, MS, FS, CR, CDM, SS, OC, RS, RE, SBC, DR, DF, DD, PLU,
       ItemPluses, PAR, ParameterWing, DT, DataSkillAndItem, ZT, ZV, ET, AV, WS, IsGetEnhanceInformation,
       EnhanceCondition, PI, NicknameCharacterShare)

namespace {

/// Fills a map from "KEY=value;KEY=value". Parts that do not read are passed over.
template <class Key, class Value>
void ReadBonuses(const std::string& text, OrderedMap<Key, Value>& bonuses) {
    // An empty text leaves the map as it was, so earlier bonuses stay. From "A=1;B;C=2" the map
    // gets A and C, and of a key given twice the later value stays.
    if (text.empty()) return;
    bonuses.clear();
    for (const auto part : Parts(text, ';')) {
        const auto sides = Parts(part, '=');
        Key key{};
        Value value{};
        if (sides.size() == 2 && ReadKey(sides[0], key) && ReadNumber(sides[1], value)) bonuses[key] = value;
    }
}

InventoryTab TabOf(MainItemType type) {
    switch (type) {
        case MainItemType::Weapons:
            return InventoryTab::Weapons;
        case MainItemType::Items:
            return InventoryTab::Items;
        case MainItemType::Avatar:
            return InventoryTab::Avatar;
        case MainItemType::Wings:
            return InventoryTab::Wings;
        case MainItemType::Rings:
            return InventoryTab::Rings;
        case MainItemType::Gems:
            return InventoryTab::Gems;
        default:
            return InventoryTab::None;
    }
}

}  // namespace

// Joins both into one number: type 2 and kind 13 give 20013. The clamp keeps the sum within 64
// bits, and a result too large for an int becomes None instead of wrapping.
SubItemType SubTypeOf(MainItemType type, std::int64_t kind) {
    const auto value =
        static_cast<std::int64_t>(type) * 10000 + std::clamp<std::int64_t>(kind, INT_MIN, INT_MAX);
    return std::in_range<int>(value) ? static_cast<SubItemType>(value) : SubItemType::None;
}

InventoryTab Data3::GetInventoryTab() const { return ISS ? ::InventoryTab::Share : TabOf(MainItemType); }
InventoryTab Data3::GetInventoryTabAfterReceive() const { return TabOf(MainItemType); }

void Data3::GetResourceAssetId() {
    // A number found once stays, even when RES or SIID change later.
    if (ResourceAssetId >= 1) return;
    if (!ReadKey(RES, ResourceAssetId) || (ResourceAssetId == 0 && SIID != 0)) ResourceAssetId = SIID;
}

void Data3::CalculateItemEnhanceLevel() {
    const auto& ladders = GameData::ExpUpgradeItemDatas;
    IsMaxEnhanceLevel = true;
    CurrentExp = 0;
    CurrentEnhanceLevel = 0;
    // Without a ladder for the grade the values above stand: level 0 and already at the maximum.
    // TargetExpNextLevel then keeps its old value.
    if (GameData::IsInitialized != DataLoadState::Success || G < 2 || G - 2 >= std::ssize(ladders)) return;
    // The ladders begin with grade 2, so an item of grade 4 reads entry 2.
    const auto progress = ProgressOn(ladders[G - 2]->TotalExpPerLevel, REXP);
    IsMaxEnhanceLevel = progress.isLast;
    CurrentExp = progress.gained;
    CurrentEnhanceLevel = progress.step;
    TargetExpNextLevel = progress.span;
}

void Data3::UpdateData() {
    ReadBonuses(PLU, ItemPluses);
    ReadBonuses(PAR, ParameterWing);
    ReadBonuses(DT, DataSkillAndItem);
    ReadBonuses(RP, EnhancePluses);
    // With an empty RP the map still holds the value scaled last time, and scaling it again would
    // make it grow with each call. A magazine of 30 gives ceil(1.5) = 2, so a bonus of 3 becomes 6
    // shots.
    if (const auto capacity = EnhancePluses.find("OC"); !RP.empty() && capacity != EnhancePluses.end()) {
        capacity->second *= std::ceil(static_cast<float>(OC) * 0.05f);  // it counts steps of 5 %
    }
}

void Data3::UpdateEnhanceInformation(const ItemRecord& enhanced) {
    REXP = enhanced.REXP;
    RP = enhanced.RP;
    LastEnhanceEXP = enhanced.LastEnhanceEXP;
    TargetExpNextLevel = enhanced.TargetExpNextLevel;
    CurrentExp = enhanced.CurrentExp;
    CurrentEnhanceLevel = enhanced.CurrentEnhanceLevel;
    LastEnhanceLevel = enhanced.LastEnhanceLevel;
    IsMaxEnhanceLevel = enhanced.IsMaxEnhanceLevel;
    PLU = enhanced.PLU;
    PAR = enhanced.PAR;
    DT = enhanced.DT;
    // The maps are not copied but read again from the new texts, and the magazine bonus is scaled
    // with this item's own OC.
    UpdateData();
}

void Data3::UpdateEnhanceConditionInformation(const EnhanceNeedsRecord& condition) {
    IsGetEnhanceInformation = true;
    EnhanceCondition = Share(condition);
}

void Data3::AddWeaponSkin(const Shared<WeaponSkinRecord>& skin) {
    if (!WS) WS = Share<std::vector<Shared<WeaponSkinRecord>>>();
    const auto known = std::ranges::find(*WS, skin->WSID, [](const auto& other) { return other->WSID; });
    // A known skin is changed in place, so whoever holds its pointer sees the new values.
    if (known == WS->end()) {
        WS->push_back(skin);
    } else {
        (*known)->CO = skin->CO;
        (*known)->TI = skin->TI;
        (*known)->RO = skin->RO;
        (*known)->OF = skin->OF;
        (*known)->IE = skin->IE;
    }
    // Listeners get the skin passed in, which may be another object than the one in the list.
    if (skin->IE) onSkin_(skin);
}

bool Data3::IsLockByClassType(const CharacterRecord& character) const {
    return ClassType != ::ClassType::All && static_cast<int>(ClassType) != character.CID;
}
