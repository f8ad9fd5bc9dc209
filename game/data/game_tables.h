#pragma once

#include "engine/data/type.h"
#include "game/data/protocol_enumerations.h"

// What the content host's tables hold.

struct SkillStatsData {
    SkillStatKey StatsKey = {};
    float Value = 0;
    bool IsConstantValue = false;  // written without colour
};

struct SkillLevelInfo {
    int iLevel = 0;
    std::string Level;
    std::vector<SkillStatsData> SkillStatsDatas;
    std::vector<std::string> CurrentLevelDescriptions;  // by stat
    std::vector<std::string> NextLevelDescriptions;
    OrderedMap<SkillStatKey, float> Stats;
};

struct SkillDatabase {
    std::string SkillName;
    int SkillId = 0;
    std::string SkillIcon;
    bool IsActive = true;
    std::vector<SkillLevelInfo> LevelInfo;  // by level
};

/// Of items of one grade.
struct ExpUpgradeItemData {
    std::vector<int> TotalExpPerLevel;
};

/// A card that a player may draw after a match.
struct CardRewardData {
    int Siid = 0;
    int Grade = 0;
    int Amount = 0;
    int Rate = 0;  // drawn from here up to the rate of the next card
    int MainItemType = 0;
    int UnitType = 0;
    std::string Resource;
};

/// A tier of a reward road.
struct VarnokRoadRewardData {
    int VarnokStar = 0;
    int IconIndex = 0;
    int Siid = 0;
    int Amount = 0;
    int UnitType = 0;
    int Grade = 0;
    ::MainItemType MainItemType = {};
    ::SubItemType SubItemType = {};
    int ResourceAssetId = 0;
};

struct DailyLoginRewardData {
    DailyLoginRewardData() = default;
    /// From a line of a reply; throws when it is malformed.
    explicit DailyLoginRewardData(std::string_view line);

    int OrderDay = 0;
    int Siid = 0;
    ::MainItemType MainItemType = {};
    int Quantity = 0;
    int UnitType = 0;
    ::SubItemType SubItemType = {};
    int Grade = 0;
    int ResourceAssetId = 0;
    bool IsBig = false;
};

/// The text of a table file as it is downloaded: without the lines for people.
std::string PublishedTable(const std::string& file);

// The tables as text, one row a line. All of these throw when a text is malformed.

std::vector<Shared<SkillDatabase>> ReadSkills(std::string_view text,
                                              const OrderedMap<int, std::string>& icons);
/// By grade, from grade 2.
std::vector<Shared<ExpUpgradeItemData>> ReadExpUpgradeItems(std::string_view text);
/// The experience at which each level begins.
std::vector<int> ReadExpCharacter(std::string_view text);
std::vector<Shared<CardRewardData>> ReadCardRewards(std::string_view text);
/// By class, from class 1.
OrderedMap<int, std::vector<Shared<VarnokRoadRewardData>>> ReadVarnokRoads(std::string_view text);
/// Minutes for the first, second ... offence: of idle players, and of those who leave.
std::pair<std::vector<int>, std::vector<int>> ReadPenances(std::string_view text);

/// What follows the value of a stat: "s", "%".
std::string_view GetStatUnit(SkillStatKey key);
