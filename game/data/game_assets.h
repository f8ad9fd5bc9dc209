#pragma once

#include "engine/data/math.h"
#include "game/data/item_icon_data.h"
#include "game/data/protocol_enumerations.h"
#include "game/data/sound_data.h"

// What comes with the game. Pictures, scenes, templates and clips are addresses below content/, texts are
// keys.

struct GameModeData {
    GameMode type = {};
    std::string icon;
    std::string preview;
    std::string paint = "$blue";  // of its rooms in the list
    int levelUnlock = 0;
    std::vector<std::string> mapNames;
    std::vector<std::string> mapReferences;  // their scenes
};

struct WeaponCrosshairIcon {
    std::string WeaponName;
    ::SubItemType SubItemType = {};
    std::string CrosshairIcon;
};

struct BuffData {
    ::BuffType BuffType = {};
    std::string BuffIcon;
};

struct ClassData {
    ClassType classType = {};
    std::string classNameKey;
    std::string classDescriptionKey;
    std::string classIconSprite;
    int difficultyLevel = 0;
    int damageLevel = 0;
    int defenseLevel = 0;
    int healthLevel = 0;
    std::vector<int> skillIds;
    std::vector<int> weaponDefaultIds;
};

struct SkillIcon {
    int SkillId = 0;
    std::string Icon;
};

struct RankIcon {
    RankingPeriod Period = {};
    int Rank = 0;  // 4 is every place below the third
    std::string Icon;
};

struct MedalIcon {
    int Index = 0;
    std::string Icon;
};

/// The look of a character.
struct AvatarData {
    std::int64_t Id = 0;
    int Grade = 3;
    std::vector<std::string> AvatarPartReferences;
    Vec3 offset;
    std::string lobbyAnimatorController;
    std::string gameplayAnimatorController;
    SoundId footSound = {};
};

struct WeaponSkinTextureData {
    std::int64_t Id = 0;
    std::string material;
    int grade = 0;
};
