/*
 * Fills the card of one skill from the game tables, the points at hand and the level asked for.
 * The record only names the skill by its SID; pictures and texts come from the table entry, prices
 * from the remote config. Everything is set anew in one pass of Show, so nothing is left from the
 * skill shown before.
 */
#include "game/inventory/skill_information_sub_popup.h"

#include "engine/data/format.h"
#include "engine/log/log.h"
#include "game/characters/character_skill_element.h"
#include "game/core/localize_system.h"
#include "game/data/remote_config_manager.h"
#include "game/inventory/skill_texts.h"
#include "game/net/network_manager.h"
#include "game/texts/skills.h"

COMPONENT(SkillInformationSubPopup, skillNameBg, skillNameBgPaints, skillIcon, skillNameText, skillLevelText,
          skillProgressSlider, skillProgressFillImage, skillProgressFillPaints, skillProgressText,
          skillTypeText, skillEffectText, currentLevelInfoText, nextLevel, nextLevelInfoText)

void SkillInformationSubPopup::Show(const Shared<SkillRecord>& skill, int level) {
    const auto found = GameData::SkillData.find(skill->SID);
    object->SetActive(found != GameData::SkillData.end());
    if (found == GameData::SkillData.end()) return LogError(Format("there is no skill {0}", skill->SID));
    const auto& entry = *found->second;
    // A CID of 0 is taken as 1, then counting starts at zero: CID 3 takes paint 2, CID 0 and 1
    // both take paint 0.
    const auto heroClass = std::max<std::size_t>(NetworkManager::PlayerData->CID, 1) - 1;
    skillNameBg->paint = skillNameBgPaints.at(heroClass);
    skillIcon->sprite = Texture::Load(entry.SkillIcon);
    skillNameText->text = GetSkillText(entry, "name");
    skillLevelText->text = Format(LocalizeSystem::GetText(StringKey::Skill_level), level);

    const auto& costs = RemoteConfigManager::Config->SPUC;
    const bool isHighest = level >= std::ssize(costs);
    // The price at an index leads from that level to the next. With 5 prices, level 4 still costs
    // costs[4] and level 5 is the highest. There need is 0, so the bar is full and the division
    // below is not reached.
    const int have = CharacterSkillElement::AvailableSkillPoints, need = isHighest ? 0 : costs.at(level);
    const bool isEnough = have >= need;
    skillProgressSlider->SetValue(isEnough ? 1 : static_cast<float>(have) / static_cast<float>(need));
    // The truth value is the index: 0 while points are lacking, 1 when they suffice.
    skillProgressFillImage->paint = skillProgressFillPaints.at(isEnough);
    skillProgressText->text = isHighest ? "MAX" : Format("{0}/{1}", have, need);

    skillTypeText->text = Format("{0} {1}", LocalizeSystem::GetText(StringKey::Skill_type),
                                 LocalizeSystem::GetText(entry.IsActive ? StringKey::Skill_type_active
                                                                        : StringKey::Skill_type_passive));
    skillEffectText->text = GetSkillText(entry, "effect");
    const auto [current, next] = GetSkillLevelTexts(entry, level);
    currentLevelInfoText->text = current;
    nextLevelInfoText->text = next;
    nextLevel->SetActive(!isHighest);
}
