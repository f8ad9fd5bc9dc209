/*
 * Holds the tables that the whole game reads and answers lookups in them. LoadAssets fills those
 * that ship as CSV files, while the Parse functions replace the downloaded ones from their text.
 * LoadAssets has to run before ParseSkillData, which hands on the skill icons read there. The
 * lookups by stars and the card rolls search by halves, so their tables must be in ascending
 * order.
 */
#include "game/data/game_data.h"

#include "engine/data/random.h"
#include "engine/data/record.h"
#include "engine/data/table.h"
#include "engine/data/text.h"

RECORD(GameModeData, type, icon, preview, paint, levelUnlock, mapNames, mapReferences)
RECORD(WeaponCrosshairIcon, WeaponName, SubItemType, CrosshairIcon)
RECORD(BuffData, BuffType, BuffIcon)
RECORD(ClassData, classType, classNameKey, classDescriptionKey, classIconSprite, difficultyLevel, damageLevel,
       defenseLevel, healthLevel, skillIds, weaponDefaultIds)
RECORD(SkillIcon, SkillId, Icon)
RECORD(RankIcon, Period, Rank, Icon)
RECORD(MedalIcon, Index, Icon)
RECORD(AvatarData, Id, Grade, AvatarPartReferences, offset, lobbyAnimatorController,
       gameplayAnimatorController, footSound)
RECORD(WeaponSkinTextureData, Id, material, grade)
RECORD(SoundData, soundType, maxDistanceCanHear, audioClipDefault, volumeDefault, audioClips)
RECORD(ItemIconData, Name, ItemId, ItemIcon, PrefabReference, PreviewReference)

OrderedMap<GameMode, Shared<GameModeData>> GameData::GameModeDatas;
OrderedMap<SubItemType, std::string> GameData::CrosshairDatas;
OrderedMap<BuffType, std::string> GameData::BuffIconDatas;
OrderedMap<std::int64_t, Shared<ItemIconData>> GameData::ItemIconDatas;
OrderedMap<std::string, std::string> GameData::SceneReferences;
OrderedMap<int, Shared<ClassData>> GameData::ClassDatas;
OrderedMap<SoundId, Shared<SoundData>> GameData::SoundDatas;
OrderedMap<std::int64_t, Shared<AvatarData>> GameData::AvatarDatas;
OrderedMap<std::int64_t, Shared<WeaponSkinTextureData>> GameData::WeaponSkinDatas;
OrderedMap<RankingPeriod, OrderedMap<int, std::string>> GameData::RankAchiveIcons;
std::vector<int> GameData::GoldIconIndexByAmount;
std::vector<int> GameData::GemIconIndexByAmount;
OrderedMap<int, Shared<SkillDatabase>> GameData::SkillData;
// Entry 0 belongs to grade 2; Data3::CalculateItemEnhanceLevel subtracts 2 from the grade to find
// its ladder.
std::vector<Shared<ExpUpgradeItemData>> GameData::ExpUpgradeItemDatas;
std::vector<int> GameData::ExpCharacterDatas;
// Both card lists must ascend by Rate, since Roll searches them by halves and takes the last Rate
// as the upper end of its draw.
std::vector<Shared<CardRewardData>> GameData::CardRewardWinDatas;
std::vector<Shared<CardRewardData>> GameData::CardRewardLoseDatas;
OrderedMap<int, std::vector<Shared<VarnokRoadRewardData>>> GameData::VarnokRoadRewardDatas;
// Not a table of its own: ParseVarnokRoadRewardData derives it from the road of class 1.
std::vector<int> GameData::varnokRoadMedalPoint;
OrderedMap<int, std::string> GameData::VarnokMedalIcons;
std::vector<int> GameData::PenanceUserAfk;
std::vector<int> GameData::PenanceUserLeaveRoom;

namespace {

using Cards = std::vector<Shared<CardRewardData>>;

// Kept between two steps: LoadAssets fills it and ParseSkillData passes it to ReadSkills.
OrderedMap<int, std::string> skillIcons;

/// Fills a map from a table file: from one field to another, or to the whole row. A key that stands there
/// twice is a mistake.
template <class Row, class Key, class Value, class KeyField, class... ValueField>
void Fill(OrderedMap<Key, Value>& map, const std::string& address, KeyField Row::*keyField,
          ValueField Row::*... valueField) {
    // The map is emptied first, so a mistake further down leaves it with just the rows before that
    // one.
    map.clear();
    for (const auto& row : ReadTable<Row>(address)) {
        // The cast lets a map use another key type than the row, as ClassDatas does with int for a
        // ClassType.
        const auto key = static_cast<Key>((*row).*keyField);
        if (map.contains(key))
            throw std::runtime_error(Join(address, ": ", KeyText(key), " stands there twice"));
        // Given one value field, the map stores that field; given none, it shares the row itself.
        // The choice must be made at compile time, because a row cannot be assigned to a map of
        // strings.
        if constexpr (sizeof...(valueField) == 1) {
            // The pack has exactly one member here, and the fold merely unpacks it.
            map[key] = (((*row).*valueField), ...);
        } else {
            map[key] = row;
        }
    }
}

// Where later rows with the same id are other looks of it, the first one counts.
template <class Row>
void FillFirst(OrderedMap<std::int64_t, Shared<Row>>& map, const std::string& address) {
    map.clear();
    for (const auto& row : ReadTable<Row>(address)) {
        // Unlike in Fill, a repeated id is no error: of two rows with id 7 the upper one stays and
        // the lower one is passed over.
        if (!map.contains(row->Id)) map[row->Id] = row;
    }
}

// Goes through the cards one by one, so their order by Rate does not matter here. Null when no
// card has the id.
Shared<CardRewardData> Find(const Cards& cards, int siid) {
    const auto found = std::ranges::find(cards, siid, [](const auto& card) { return card->Siid; });
    return found == cards.end() ? nullptr : *found;
}

/// The last entry whose value is reached, -1 for none.
template <class Entries, class GetValue>
int LastReached(const Entries& entries, int value, const GetValue& valueOf) {
    // upper_bound finds the first entry above the value, and the one before it is the last
    // reached. With 0, 100 and 250, a value of 100 gives 2 - 1 = 1, and -5 gives 0 - 1 = -1. The
    // entries must ascend; of equal ones the last counts.
    return static_cast<int>(std::ranges::upper_bound(entries, value, {}, valueOf) - entries.begin()) - 1;
}

// Rate is where a card's share of the draw begins, not its own chance. With rates 0, 60 and 90, a
// draw of 75 picks the second card, whose share runs from 60 to 89.
Shared<CardRewardData> Roll(const Cards& cards) {
    if (cards.empty()) return {};
    const int draw = Random::Between(0, cards.back()->Rate);
    // When the first Rate is above 0, a draw below it reaches no card and gives -1; max turns that
    // into the first card.
    return cards[std::max(LastReached(cards, draw, [](const auto& card) { return card->Rate; }), 0)];
}

}  // namespace

// The flags are not among the fields listed in RECORD, so they have to be worked out from the
// references after the rows are read.
void ItemIconData::ResetLoadFlags() {
    HavePrefab = !PrefabReference.empty();
    HavePreview = !PreviewReference.empty();
    IsLoadPrefabDone = IsLoadPreviewDone = false;
}

void GameData::LoadAssets() {
    Fill(GameModeDatas, "tables/game_modes.csv", &GameModeData::type);
    Fill(CrosshairDatas, "tables/crosshairs.csv", &WeaponCrosshairIcon::SubItemType,
         &WeaponCrosshairIcon::CrosshairIcon);
    Fill(BuffIconDatas, "tables/buffs.csv", &BuffData::BuffType, &BuffData::BuffIcon);
    Fill(skillIcons, "tables/skill_icons.csv", &SkillIcon::SkillId, &SkillIcon::Icon);
    Fill(ItemIconDatas, "tables/item_looks.csv", &ItemIconData::ItemId);
    for (const auto& [id, entry] : ItemIconDatas) entry->ResetLoadFlags();
    Fill(ClassDatas, "tables/classes.csv", &ClassData::classType);
    Fill(SoundDatas, "tables/sounds.csv", &SoundData::soundType);
    FillFirst(AvatarDatas, "tables/avatars.csv");
    FillFirst(WeaponSkinDatas, "tables/weapon_skins.csv");

    // The assignment drops the maps of an earlier load, so the loop below starts from these three
    // names alone.
    SceneReferences = {{"Main_Menu", "scenes/MainMenu.scene"},
                       {"Gameplay", "scenes/Gameplay.scene"},
                       {"Scoreboard", "scenes/Scoreboard.scene"}};
    for (const auto& [type, mode] : GameModeDatas) {
        for (std::size_t i = 0; i < mode->mapReferences.size(); ++i) {
            // Several modes may share a map, and the first one to name it decides its scene. The
            // names run parallel to the references; at() throws when a mode has fewer names than
            // references.
            if (!SceneReferences.contains(mode->mapNames.at(i)))
                SceneReferences[mode->mapNames[i]] = mode->mapReferences[i];
        }
    }
    // Fill knows only one key, so this map of period and rank is built by hand. Here a repeated
    // pair is no error, and the later row wins.
    RankAchiveIcons.clear();
    for (const auto& icon : ReadTable<RankIcon>("tables/rank_icons.csv")) {
        RankAchiveIcons[icon->Period][icon->Rank] = icon->Icon;
    }
    Fill(VarnokMedalIcons, "tables/medal_icons.csv", &MedalIcon::Index, &MedalIcon::Icon);
    GoldIconIndexByAmount.clear();
    GemIconIndexByAmount.clear();
}

Shared<CardRewardData> GameData::FindCardRewardWin(int siid) { return Find(CardRewardWinDatas, siid); }
Shared<CardRewardData> GameData::FindCardRewardLose(int siid) { return Find(CardRewardLoseDatas, siid); }
Shared<CardRewardData> GameData::RollCardRewardWin() { return Roll(CardRewardWinDatas); }
Shared<CardRewardData> GameData::RollCardRewardLose() { return Roll(CardRewardLoseDatas); }

// Stars below the first threshold, or an empty table, give 0 and not -1. With thresholds 50 and
// 150, both 20 and 60 stars give 0, and 150 gives 1.
int GameData::GetMedalIndex(int starPoints) {
    return std::max(LastReached(varnokRoadMedalPoint, starPoints, std::identity()), 0);
}

int GameData::GetVarnokRoadIndex(int classId, int starPoints) {
    // Looks with find because [] would add an empty road for an unknown class. Such a class gives
    // -1, just as too few stars do.
    const auto road = VarnokRoadRewardDatas.find(classId);
    if (road == VarnokRoadRewardDatas.end()) return -1;
    return LastReached(road->second, starPoints, [](const auto& tier) { return tier->VarnokStar; });
}

// Each parser must stand beside its own file. Both card tables are read by ReadCardRewards, so
// exchanging their two parsers would raise no error and only swap the rewards.
const std::vector<GameTable> GameData::DownloadedTables = {
    {"tables/skills.csv", "skillDataEncryptKey", ParseSkillData},
    {"tables/experience_items.csv", "expUpgradeItemDataEncryptKey", ParseExpUpgradeItemData},
    {"tables/experience_levels.csv", "expCharacterDataEncryptKey", ParseExpCharacterData},
    {"tables/cards_win.csv", "cardRewardWinDataEncryptKey", ParseCardRewardWin},
    {"tables/cards_lose.csv", "cardRewardLoseDataEncryptKey", ParseCardRewardLose},
    {"tables/star_track.csv", "varnokRoadRewardDataEncryptKey", ParseVarnokRoadRewardData},
    {"tables/penalties.csv", "penanceUserEncryptKey", ParsePenanceUserData},
};

void GameData::ParseSkillData(const std::string& text) {
    // Emptied before the text is read, so malformed text leaves no skills at all. Of two skills
    // with one id the later stays.
    SkillData.clear();
    for (const auto& skill : ReadSkills(text, skillIcons)) SkillData[skill->SkillId] = skill;
}

// The text is read in full before the assignment, so when reading throws, the old table stays. The
// same holds for the levels, both card lists and the penalties below.
void GameData::ParseExpUpgradeItemData(const std::string& text) {
    ExpUpgradeItemDatas = ReadExpUpgradeItems(text);
}
void GameData::ParseExpCharacterData(const std::string& text) { ExpCharacterDatas = ReadExpCharacter(text); }
void GameData::ParseCardRewardWin(const std::string& text) { CardRewardWinDatas = ReadCardRewards(text); }
void GameData::ParseCardRewardLose(const std::string& text) { CardRewardLoseDatas = ReadCardRewards(text); }

void GameData::ParseVarnokRoadRewardData(const std::string& text) {
    VarnokRoadRewardDatas = ReadVarnokRoads(text);
    varnokRoadMedalPoint.clear();
    // Medals follow the road of class 1 alone. Tiers at 0, 50, 100 and 150 stars with IconIndex
    // -1, 0, -1 and 1 leave the thresholds 50 and 150. Without that class, [] adds an empty road,
    // for which GetVarnokRoadIndex still gives -1.
    for (const auto& tier : VarnokRoadRewardDatas[1]) {
        if (tier->IconIndex >= 0) varnokRoadMedalPoint.push_back(tier->VarnokStar);
    }
}

void GameData::ParsePenanceUserData(const std::string& text) {
    // One text yields both lists, and tie assigns them together in the order that ReadPenances
    // returns them.
    std::tie(PenanceUserAfk, PenanceUserLeaveRoom) = ReadPenances(text);
}
