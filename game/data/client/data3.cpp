/*
 * Turns room texts, offers, rewards, box contents, avatars, skin textures and purchases into one
 * kind of item record, and derives its types, texts and remaining time. Some constructors fill IT
 * and IST and leave the rest to Initialize; others set the types themselves and only look up the
 * texts. Values that arrive later come in through UpdateSecondaryInformation, which runs
 * Initialize if the item's kind was still open.
 */
#include "game/data/data3.h"

#include "engine/data/text.h"
#include "game/core/firebase_manager.h"
#include "game/core/localize_system.h"
#include "game/core/session_data.h"
#include "game/data/game_data.h"
#include "game/data/shop_records.h"
#include "game/data/weapon_kinds.h"

namespace {

// Measured by the server's clock, so the device's own doesn't matter. A date in the past gives a
// negative span, an unreadable one the default span.
TimeSpan TimeUntil(const std::string& date) {
    const auto end = DateTime::Parse(date);
    return end ? *end - SessionData::GetServerTime() : TimeSpan();
}

}  // namespace

void Data1::UpdateExpiredDayRemain() {
    if (UT == UnitType::Expires && !ED.empty()) ExpiredDayRemain = TimeUntil(ED);
}

Data3::Data3(int itemId, int enhanceExperience, std::int64_t instanceId, ::MainItemType type, int slot) {
    REXP = enhanceExperience;
    // Provisional: the room text doesn't tell the subtype. For weapons and wings the requested
    // information replaces it.
    SubItemType = ::SubItemType::Region_Equipment;
    G = 2;
    PK = slot;
    MainItemType = type;
    SIID = ResourceAssetId = itemId;
    PIID = instanceId;
    CalculateItemEnhanceLevel();
}

Data3::Data3(int itemId, std::uint8_t type, int grade, int units, int unitType, int kind,
             std::string resource) {
    RES = std::move(resource);
    SIID = itemId;
    G = grade;
    IT = type;
    PIID = -1;
    IST = kind;
    // Keeps the lowest byte only, so 257 becomes 1.
    UT = unitType & 0xff;
    UN = units;
    SEQ = 0;
    Initialize();
}

// Serves both reward types, whose amounts have different names and are therefore passed in. The
// types come straight from the reward and IT stays unset, so Initialize, which derives them from
// IT, is not used.
template <class Reward>
static void TakeReward(ItemRecord& item, const Reward& reward, int units) {
    item.SIID = reward.Siid;
    item.ResourceAssetId = reward.ResourceAssetId;
    item.UT = reward.UnitType;
    item.UN = units;
    item.G = reward.Grade;
    item.MainItemType = reward.MainItemType;
    item.SubItemType = reward.SubItemType;
    item.InventoryTab = item.GetInventoryTab();
    item.GetItemNameAndDescription();
}

Data3::Data3(const VarnokRoadRewardData& reward) { TakeReward(*this, reward, reward.Amount); }

Data3::Data3(const DailyLoginRewardData& reward) { TakeReward(*this, reward, reward.Quantity); }

Data3::Data3(const OfferRecord& entry) {
    SIID = entry.SID;
    ResourceAssetId = entry.ResourceAssetId;
    UT = entry.UT;
    UN = entry.UN;
    MainItemType = static_cast<::MainItemType>(entry.IT);
    // Grades below 2 are raised to 2, so 0 becomes 2 and 4 stays.
    G = std::max(entry.G, 2);
    SubItemType = SubTypeOf(MainItemType, entry.IST);
    ClassType = KindOf(SubItemType).user;
    GetItemNameAndDescription();
}

Data3::Data3(const BoxContentRecord& content) {
    // Makes the first UpdateSecondaryInformation take over the subtype too, which the box content
    // doesn't tell.
    IsGetPrimaryInformation = false;
    SIID = content.SID;
    RateInGachaBox = content.R;
    RES = content.RES;
    IT = content.IT;
    MainItemType = static_cast<::MainItemType>(content.IT);
    UT = content.UT;
    UN = content.UN;
    G = content.G;
    // Has to come before the texts, which are looked up by this id and skipped while it is below
    // 1.
    GetResourceAssetId();
    GetItemNameAndDescription();
}

Data3::Data3(const Shared<AvatarRecord>& avatar) {
    PIID = avatar->AID;
    SIID = static_cast<int>(avatar->SAI);
    IT = avatar->IT;
    IST = avatar->SU;
    PLU = avatar->PL;
    LV = avatar->LE;
    SEQ = avatar->SE;
    ISE = avatar->IE;
    // An avatar counts as new only while it is neither in use nor marked by IDE.
    ISN = avatar->INE && !avatar->IE && !avatar->IDE;
    ISD = avatar->IDE;
    UT = avatar->UT;
    UN = avatar->U;
    // The limits fit into an int; converting a float beyond its range would be undefined.
    DUR = static_cast<int>(std::clamp(avatar->DU, -1e9f, 1e9f));
    ED = avatar->ED;
    G = std::max(avatar->GR, 3);
    AV = avatar;
    Initialize();
}

Data3::Data3(const SkinTextureRecord& skinTexture) {
    IT = static_cast<std::uint8_t>(::MainItemType::SkinTexture);
    PIID = skinTexture.SSTID;
    // The texture's id serves as both instance and kind, since textures are counted by QU and not
    // held one by one.
    SIID = static_cast<int>(skinTexture.SSTID);
    UN = skinTexture.QU;
    G = std::max(skinTexture.GR, 2);
    Initialize();
}

Data3::Data3(const PurchaseLineRecord& reward, std::int64_t instanceId) {
    PIID = instanceId;
    SIID = reward.Id;
    UN = reward.Quantity;
    RES = reward.Resource;
    UT = reward.UnitType;
    G = reward.Grade;
    MainItemType = static_cast<::MainItemType>(reward.Type);
    GetResourceAssetId();
    GetItemNameAndDescription();
    UpdateExpiredDayRemain();
}

Shared<ItemRecord> Data3::MakeCopy() const {
    auto copy = Share(*this);
    // A default item supplies the values for the fields that a copy must not inherit, so the
    // defaults are not repeated here.
    const ItemRecord untouched;
    copy->IsGetPrimaryInformation = untouched.IsGetPrimaryInformation;
    copy->ISS = untouched.ISS;
    copy->RateInGachaBox = untouched.RateInGachaBox;
    copy->AV = untouched.AV;
    copy->PI = untouched.PI;
    copy->NicknameCharacterShare = untouched.NicknameCharacterShare;
    // Listeners stay with the original; otherwise changes to the copy would notify them too.
    copy->onInformation_ = {};
    copy->onSkin_ = {};
    return copy;
}

// Each step feeds the next: IT gives the main type, together with IST the subtype, and that the
// class. Both must be set beforehand, and a main type set by hand is overwritten.
void Data3::Initialize() {
    MainItemType = static_cast<::MainItemType>(IT);
    SubItemType = SubTypeOf(MainItemType, IST);
    InventoryTab = GetInventoryTab();
    IsWeapon = MainItemType == ::MainItemType::Weapons;
    ClassType = KindOf(SubItemType).user;
    GetResourceAssetId();
    GetItemNameAndDescription();
    CalculateItemEnhanceLevel();
    LastUN = UN;
    LastSEQ = SEQ;
    UpdateExpiredDayRemain();
    UpdateData();
}

void Data3::GetItemNameAndDescription() {
    if (ResourceAssetId < 1) return;
    const auto read = [this](auto name, auto description) {
        // The lookups return 0 on success. Both run before the test, so a missing name doesn't
        // keep the description from being read, and only an item with neither is marked.
        const bool hasName = name(ResourceAssetId, ItemName) == 0;
        const bool hasDescription = description(ResourceAssetId, ItemDescription) == 0;
        if (!hasName && !hasDescription) IsNotDifined = true;
    };
    if (MainItemType == ::MainItemType::SkinTexture) {
        read(LocalizeSystem::TryGetWeaponSkinName, LocalizeSystem::TryGetWeaponSkinDescription);
    } else if (MainItemType == ::MainItemType::Avatar) {
        read(LocalizeSystem::TryGetAvatarName, LocalizeSystem::TryGetAvatarDescription);
    } else {
        read(LocalizeSystem::TryGetItemName, LocalizeSystem::TryGetItemDescription);
    }
}

void Data3::UpdateExpiredDayRemain() {
    if (UT == UnitType::Expires && !ED.empty()) ExpiredDayRemain = TimeUntil(ED);
}

void Data3::UpdateSecondaryInformation(const ItemRecord& information) {
    IsGetSecondaryInformation = true;
    CD = information.CD;
    DM = information.DM;
    FS = information.FS;
    CR = information.CR;
    CDM = information.CDM;
    SS = information.SS;
    OC = information.OC;
    RS = information.RS;
    RE = information.RE;
    DD = information.DD;
    DR = information.DR;
    ET = information.ET;
    LV = information.LV;
    PAR = information.PAR;
    DF = information.DF;
    DT = information.DT;
    PLU = information.PLU;
    if (information.PIID == PIID) WS = information.WS;  // what is known of a kind has none
    SBC = information.SBC;
    ISN = false;
    // Listeners hear of the values before UpdateData has run. They get null if no Shared owns the
    // item, where shared_from_this would throw.
    onInformation_(weak_from_this().lock());
    if (IsGetPrimaryInformation) return UpdateData();
    IST = information.IST;
    IT = information.IT;
    // The first information also settles what kind of item this is, so everything derived from IT
    // and IST is worked out anew. Later calls return above with UpdateData alone.
    IsGetPrimaryInformation = true;
    Initialize();
}

// Reads "5|120,3" as SIID 5, resource 120 and grade 3. A part that is missing is read as empty
// text.
void Data3::UpdateNewSIID(const std::string& text) {
    const auto identity = std::string_view(text).substr(0, text.find('|'));
    const auto rest = identity.size() < text.size() ? std::string_view(text).substr(identity.size() + 1) : "";
    const auto resource = rest.substr(0, rest.find(','));
    const auto grade = resource.size() < rest.size() ? rest.substr(resource.size() + 1) : "";
    const auto read = [&](std::string_view part, int& value, std::string_view name) {
        // Set first, so that no number of the previous item survives an unreadable part.
        value = 0;
        if (!ReadNumber(part, value)) {
            FirebaseManager::LogError("UpdateNewSIID", Join("Update ", name, " error. newData: ", text));
        }
    };
    read(identity, SIID, "SIID");
    RES = resource;
    read(resource, ResourceAssetId, "ResourceAssetId");
    read(grade, G, "Grade");
    // The values held so far belong to the former item, so both kinds of information count as not
    // yet fetched.
    IsGetEnhanceInformation = false;
    IsGetSecondaryInformation = false;
}
