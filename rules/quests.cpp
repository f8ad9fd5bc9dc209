/*
 * Finds the daily quests that a kill or a skill counts for, in constant maps that are built on
 * first use. What a map doesn't list becomes Daily_Quest, which stands for no quest: QuestsOfKill
 * drops it from its list, while QuestOfUsing hands it on to its caller.
 */
#include "rules/quests.h"

#include <map>

#include "game/data/weapon_kinds.h"

using enum GameEvent;

template <class Key>
static GameEvent Find(const std::map<Key, GameEvent>& quests, Key key) {
    const auto found = quests.find(key);
    return found == quests.end() ? Daily_Quest : found->second;
}

static GameEvent QuestOfVictim(ClassType victim) {
    static const std::map<ClassType, GameEvent> quests{
        {ClassType::Guardian, Daily_Quest_Kill_Guardian},
        {ClassType::Gunner, Daily_Quest_Kill_Gunner},
        {ClassType::Assassin, Daily_Quest_Kill_Assasin},
    };
    return Find(quests, victim);
}

std::vector<GameEvent> QuestsOfKill(ClassType victim, SubItemType weapon) {
    std::vector quests{Daily_Quest_Kill, QuestOfVictim(victim), KindOf(weapon).quest};
    // A victim of a class without a quest of its own has put Daily_Quest into the list. It goes
    // here, so that callers can count progress for whatever is left.
    std::erase(quests, Daily_Quest);
    return quests;
}

GameEvent QuestOfUsing(SkillType skill) {
    static const std::map<SkillType, GameEvent> quests{
        {SkillType::Shield, Daily_Quest_Use_Shield},
        {SkillType::Latent, Daily_Quest_Use_Latent},
        {SkillType::Shock_Wave, Daily_Quest_Use_Shock_Wave},
        {SkillType::Gallop, Daily_Quest_Use_Gallop},
        {SkillType::Rain_Of_Arrow, Daily_Quest_Use_Rain_Of_Arrow},
        {SkillType::Spurt, Daily_Quest_Use_Spurt},
        {SkillType::Transfer, Daily_Quest_Use_Transfer},
        {SkillType::Snare, Daily_Quest_Use_Snare},
        {SkillType::Machine_Heal, Daily_Quest_Use_Machine_Heal},
    };
    return Find(quests, skill);
}
