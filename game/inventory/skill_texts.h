#pragma once

#include "game/data/game_tables.h"

/// "Skill_4_name" and the like, in the player's language.
std::string GetSkillText(const SkillDatabase& skill, const std::string& part);
/// What it does at a level, and what it will do at the next one. Both are empty when the table does not have
/// the level; nothing is done before the first one.
struct SkillLevelTexts {
    std::string current, next;
};
SkillLevelTexts GetSkillLevelTexts(const SkillDatabase& skill, int level);
