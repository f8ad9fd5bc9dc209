#pragma once

#include "game/common/game_event.h"
#include "game/data/protocol_enumerations.h"

// Which deeds count for daily quests. A skill that counts for none gives Daily_Quest itself.

/// The weapon is none when a skill has killed.
std::vector<GameEvent> QuestsOfKill(ClassType victim, SubItemType weapon);
GameEvent QuestOfUsing(SkillType skill);
