#pragma once

#include "game/common/game_event.h"
#include "game/data/protocol_enumerations.h"

// Which deeds count for daily quests. A skill that counts for none gives Daily_Quest itself.

/// What a quest counts, by its number in content/tables/quests.csv.
constexpr GameEvent DeedOf(int quest) {
    return static_cast<GameEvent>(static_cast<int>(GameEvent::Daily_Quest) + quest);
}

/// The weapon is none when a skill has killed.
std::vector<GameEvent> QuestsOfKill(ClassType victim, SubItemType weapon);
GameEvent QuestOfUsing(SkillType skill);
