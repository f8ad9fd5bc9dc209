#pragma once

#include "game/data/data3.h"
#include "game/data/game_tables.h"

using OfferRecord = struct Data7;

struct ClassStats {
    ClassType classType = {};
    int Health = 0;
    int WeaponSlots = 0;
    std::vector<int> StartItems;
    std::vector<int> SpareItems;  // in the bag of a new hero
};

/// What a crate may hold. Weights are shares of all weights of a crate.
struct BoxContent {
    int Box = 0;
    int SID = 0;
    int UN = 0;
    float Weight = 0;
};

struct QuestKind {
    int ID = 0;  // 3000 more is its event
    int Target = 0;
    GameMode M = {};
    ClassType For = ClassType::All;  // has the weapon or skill that it takes
    int Gold = 0;
    int Gems = 0;
};

struct MatchReward {
    GameOverResult Outcome = {};
    int Experience = 0;
    int Gold = 0;
    int SkillPoints = 0;
    int Stars = 0;
};

/// All that there is to own, to buy and to win, from content/tables.
struct Catalogue {
    /// Reads the tables; throws with file and line of a mistake.
    Catalogue();

    OrderedMap<int, Shared<ItemRecord>> items;  // by SIID
    std::vector<Shared<OfferRecord>> shop;
    OrderedMap<int, std::vector<Shared<BoxContent>>> boxes;  // by SIID
    OrderedMap<int, Shared<QuestKind>> quests;
    OrderedMap<ClassType, Shared<ClassStats>> classes;
    OrderedMap<GameOverResult, Shared<MatchReward>> matchRewards;
    std::vector<std::string> dailyLogin;  // a line for each day, as it is sent
};

/// The look that a new character of a class and sex has.
int FirstLookOf(int classId, int sex);
