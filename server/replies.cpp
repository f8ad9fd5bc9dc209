/*
 * Turns the characters, items and avatars that the server stores into the records that clients
 * read. InformationOf describes a kind of item, ReplyOf adds what belongs to one owned item, and
 * Worn gathers those that are equipped. Both views of a character build on Worn: the full record
 * in ReplyOf, and the shorter one in RoomPlayerOf that others in a room see. The stored data is
 * read and not changed; level, health and bonuses are worked out from the tables each time.
 */
#include "server/replies.h"

#include "game/data/progress.h"
#include "game/data/room_records.h"
#include "rules/bots.h"
#include "rules/combat.h"
#include "rules/equipment.h"
#include "rules/equipment_stats.h"
#include "rules/rewards.h"
#include "server/tables.h"

// Steps count from 0 and levels from 1, so a character still on step 0 has level 1.
int LevelOf(const Character& character) {
    return ProgressOn(GameData::ExpCharacterDatas, character.Experience).step + 1;
}

// The health of the class alone; RoomPlayerOf adds that of the equipment.
std::int16_t HealthOf(const Character& character) {
    return static_cast<std::int16_t>(Tables().classes.at(static_cast<ClassType>(character.Class))->Health);
}

static bool CanBeWorn(const ItemRecord& kind) {
    switch (kind.MainItemType) {
        case MainItemType::Weapons:
        case MainItemType::Wings:
        case MainItemType::Rings:
        case MainItemType::Gems:
            return true;
        default:
            return IsUsedInMatches(kind);
    }
}

Shared<ItemRecord> InformationOf(const ItemRecord& kind) {
    // The reply is written to below, so it has to be a copy and not the entry of the table itself.
    const auto reply = Share(kind);
    reply->IsGetSecondaryInformation = true;
    reply->CE = CanBeWorn(kind);
    reply->CS = IsShareable(kind);
    // An empty list and not null, because ReplyOf appends the skins to it directly.
    reply->WS = Share<std::vector<Shared<WeaponSkinRecord>>>();
    return reply;
}

std::string BonusesOf(const Item& item) {
    // Leaves before the ladder is looked up, which matters for kinds whose G is below 2: they have
    // no ladder.
    if (item.Experience == 0) return "";
    const auto& kind = ItemOf(item.Kind);
    // The ladders begin with G 2 at index 0, so an item with G 4 uses index 2. An item with
    // experience must have a G of at least 2.
    const auto& ladder = GameData::ExpUpgradeItemDatas.at(kind.G - 2)->TotalExpPerLevel;
    return EnhanceBonuses(kind, ProgressOn(ladder, item.Experience).step);
}

Shared<ItemRecord> ReplyOf(const Item& item, const std::vector<WeaponSkinRecord>& skins) {
    const auto reply = InformationOf(ItemOf(item.Kind));
    reply->PIID = item.Id;
    reply->UN = item.Units;
    reply->PK = item.Slot;
    // Slot 0 means that the item is not worn.
    reply->ISE = item.Slot != 0;
    reply->SEQ = item.Order;
    reply->LastSEQ = item.Order;
    reply->DUR = item.Durability;
    reply->REXP = item.Experience;
    reply->RP = BonusesOf(item);
    reply->ED = item.Expires;
    reply->ISN = item.IsNew;
    reply->ISD = item.IsDefault;
    reply->ISS = item.SharedFrom != 0;
    reply->PI = item.SharedFrom;
    for (const auto& skin : skins) {
        // The skins of the whole character are passed in, so those of other items have to be
        // sorted out here.
        if (skin.PIID == item.Id) reply->WS->push_back(Share(skin));
    }
    return reply;
}

Shared<AvatarRecord> ReplyOf(const OwnedAvatar& avatar) {
    // A look that the table does not know gets grade 1, so the avatar can still be shown.
    const auto look = GameData::AvatarDatas.find(avatar.Kind);
    return Share(AvatarRecord{
        .AID = avatar.Id,
        .IT = static_cast<std::uint8_t>(MainItemType::Avatar),
        .SU = 1,
        .SE = static_cast<int>(avatar.Id),
        .SAI = avatar.Kind,
        .INE = avatar.IsNew,
        .DU = 100,
        .IDE = avatar.IsDefault,
        .IE = avatar.IsWorn,
        .UT = 1,
        .U = 1,
        .GR = look == GameData::AvatarDatas.end() ? 1 : look->second->Grade,
    });
}

std::vector<Shared<ItemRecord>> Worn(const Character& character) {
    std::vector<Shared<ItemRecord>> worn;
    for (const auto& item : character.Items) {
        if (item.Slot == 0) continue;
        // Stacks of one kind in several slots become one record: 3 in one slot and 5 in another
        // give a single record whose TU grows by 8. It keeps the slot and id of the stack that
        // came first in Items. Other things, such as two equal rings, keep a record each.
        const bool isStack = ItemOf(item.Kind).MainItemType == MainItemType::Items;
        const auto isSame = [&](const auto& other) { return isStack && other->SIID == item.Kind; };
        auto first = std::ranges::find_if(worn, isSame);
        if (first == worn.end()) {
            // Appends, as first is the end here. The result must be taken over, because growing
            // the list makes the old iterator invalid.
            first = worn.insert(first, ReplyOf(item, character.Skins));
            (*first)->UpdateData();  // who fights needs what enhancing has added
        }
        (*first)->TU += item.Units;
    }
    std::ranges::sort(worn, {}, [](const auto& item) { return item->PK; });
    return worn;
}

// A weapon that is owned but not in a slot does not count.
bool HasWeapon(const Character& character) {
    return std::ranges::any_of(character.Items, [](const Item& item) {
        return item.Slot != 0 && ItemOf(item.Kind).MainItemType == MainItemType::Weapons;
    });
}

Shared<CharacterRecord> ReplyOf(const Character& character) {
    const auto reply = Share<CharacterRecord>();
    reply->Id = character.Id;
    reply->N = character.Name;
    reply->CID = static_cast<std::uint8_t>(character.Class);
    reply->E = character.Experience;
    reply->G = character.Gold;
    reply->SP = static_cast<std::int16_t>(character.SkillPoints);
    reply->WS = reply->IS = reply->AS = reply->SS = reply->WIS = reply->RIS = reply->GS = slotsOfATab;
    // Classes count from 1 and this list from 0, so class 1 reads entry 0.
    reply->RS = Settings().CRS.at(character.Class - 1);
    reply->RO = spinSpeed;
    reply->HP = HealthOf(character);
    reply->WE = Worn(character);
    for (const auto& skill : character.Skills) reply->SE.push_back(Share(skill));
    if (const auto* avatar = character.WornAvatar()) reply->AV = ReplyOf(*avatar);
    for (const auto& texture : character.SkinTextures) reply->ST.push_back(Share(texture));
    for (const auto& skin : character.Skins) {
        // Only skins that are in use are listed here; the others reach the client with the items
        // that are worn.
        if (skin.IE) reply->WST.push_back(Share(skin));
    }
    return reply;
}

Shared<RoomPlayerRecord> RoomPlayerOf(const Character& character) {
    const auto player = Share<RoomPlayerRecord>();
    const auto worn = Worn(character);
    player->N = character.Name;
    player->CID = static_cast<std::uint8_t>(character.Class);
    // A class with 100 health and equipment worth 25 gives 125. The sum has to fit into 16 bits.
    player->HP = static_cast<std::int16_t>(HealthOf(character) + EquipmentStats::Of(worn).health);
    player->EP = std::to_string(character.Experience);  // others see the level
    player->WE = EquipmentText(worn, MainItemType::Weapons);
    player->SIR = EquipmentText(worn, MainItemType::Rings);
    for (const auto& item : worn) {
        // Wings are sent by kind alone, without enhancement; if several were worn, the one in the
        // highest slot would be shown.
        if (item->IT == static_cast<int>(MainItemType::Wings)) player->SIW = item->SIID;
    }
    if (const auto* avatar = character.WornAvatar()) player->AVI = avatar->Kind;
    for (const auto& skin : character.Skins) {
        if (!skin.IE) continue;
        player->LWS.push_back(Share(skin));
        player->LWS.back()->PID = 0;  // whoever knows it may write the settings of the character
    }
    player->VarnokStarPoint = character.Stars;
    return player;
}
