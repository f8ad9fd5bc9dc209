#pragma once

#include "game/common/game_event.h"
#include "game/data/protocol_enumerations.h"

// Which deeds count for daily quests. What counts for none is Daily_Quest itself.

GameEvent QuestOfKillWith(SubItemType weapon);
GameEvent QuestOfKilling(ClassType victim);
GameEvent QuestOfUsing(SkillType skill);
