#pragma once

#include <algorithm>

#include "game/common/game_event.h"
#include "game/data/protocol_enumerations.h"

/// A quest pays at half of its target, at three quarters, and at all of it.
constexpr int milestones = 3;

/// How many have been reached. The bonus quest, which has place 0, has the last one only.
constexpr int ReachedMilestones(int place, int progress, int target) {
    const int quarters = progress * 4 / std::max(target, 1);
    if (place == 0) return quarters >= 4 ? milestones : 0;
    return std::clamp(quarters - 1, 0, milestones);
}

// Which deeds count for daily quests. A skill that counts for none gives Daily_Quest itself.

/// What a quest counts, by its number in content/tables/quests.csv.
constexpr GameEvent DeedOf(int quest) {
    return static_cast<GameEvent>(static_cast<int>(GameEvent::Daily_Quest) + quest);
}

/// The weapon is none when a skill has killed.
std::vector<GameEvent> QuestsOfKill(ClassType victim, SubItemType weapon);
GameEvent QuestOfUsing(SkillType skill);
