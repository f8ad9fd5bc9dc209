#include "rules/quests.h"

#include <map>

using enum GameEvent;

template <class Key>
static GameEvent Find(const std::map<Key, GameEvent>& quests, Key key) {
    const auto found = quests.find(key);
    return found == quests.end() ? Daily_Quest : found->second;
}

static GameEvent QuestOfWeapon(SubItemType weapon) {
    static const std::map<SubItemType, GameEvent> quests{
        {SubItemType::SMG, Daily_Quest_Kill_By_Smg},
        {SubItemType::Sniper, Daily_Quest_Kill_By_Sniper},
        {SubItemType::Machinegun, Daily_Quest_Kill_By_Mg},
        {SubItemType::Shotgun, Daily_Quest_Kill_By_Shortgun},
        {SubItemType::Pistol, Daily_Quest_Kill_By_Pistol},
        {SubItemType::Knife, Daily_Quest_Kill_By_Knife},
        {SubItemType::Grenade, Daily_Quest_Kill_By_Grenade},
        {SubItemType::Rpg, Daily_Quest_Kill_By_Rpg},
        {SubItemType::Bow, Daily_Quest_Kill_By_Bow},
        {SubItemType::Shield, Daily_Quest_Kill_By_Shield},
    };
    return Find(quests, weapon);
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
    std::vector quests{Daily_Quest_Kill, QuestOfVictim(victim), QuestOfWeapon(weapon)};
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
