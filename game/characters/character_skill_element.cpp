/*
 * Keeps a planned level beside the real one of a skill record and lets plus and minus move it,
 * paying from and refunding to a static pool of points that the elements share. The record itself
 * is only read here; the clicks change PendingLevel and the pool. After such a change the looks
 * are refreshed first and onSelect comes last, so that its receiver meets the new plan. Init has
 * to run before a click or Select, as it sets Skill, onSelect and selectedEffect.
 */
#include "game/characters/character_skill_element.h"

#include "game/characters/character_information_panel.h"
#include "game/data/game_data.h"
#include "game/data/remote_config_manager.h"
#include "game/net/network_manager.h"
#include "game/texts/toast_manager.h"
#include "game/ui/toast_manager.h"

COMPONENT(CharacterSkillElement, skillIcon, currentLevelSlider, nextLevelSlider, buttons, selectedEffects,
          downgradeSkillLevelButton, upgradeSkillLevelButton, indicatorUpgradeSkill, Click_Upgrade,
          Click_Downgrade, Click_Select)

namespace {

const std::vector<int>& Costs() { return RemoteConfigManager::Config->SPUC; }
int HighestLevel() { return static_cast<int>(Costs().size()); }

/// The class of its heroes as a place in selectedEffects.
std::size_t EffectOf(int skill) {
    // Skill 4 gives place 1 and skill 5 place 2; a number in neither list falls to place 0.
    constexpr int ofGunners[] = {1, 4, 7, 10, 12}, ofAssassins[] = {2, 5, 8, 11, 13};
    if (std::ranges::count(ofGunners, skill) > 0) return 1;
    return std::ranges::count(ofAssassins, skill) > 0 ? 2 : 0;
}

void ShowLevel(RoundGauge& ring, int level) {
    // The divisor is at least 1, since an empty cost list would divide by zero. Level 3 of 12
    // fills a quarter.
    ring.amount = static_cast<float>(level) / static_cast<float>(std::max(HighestLevel(), 1));
}

}  // namespace

void CharacterSkillElement::Init(const Shared<SkillRecord>& skill, Action onSelect) {
    AvailableSkillPoints = NetworkManager::PlayerData->TotalSkillPointRemain;
    Skill = skill;
    this->onSelect = std::move(onSelect);
    PendingLevel = skill->LV;
    const auto entry = GameData::SkillData.find(skill->SID);
    if (entry != GameData::SkillData.end()) skillIcon->sprite = Texture::Load(entry->second->SkillIcon);
    for (const auto& effect : selectedEffects) effect->SetActive(false);
    // Has to be set before Deselect below, which switches this effect off.
    selectedEffect = selectedEffects.at(EffectOf(skill->SID));
    currentLevelSlider->segments = nextLevelSlider->segments = HighestLevel();
    Deselect();
    Refresh();
}

bool CharacterSkillElement::IsChanged() const { return Skill && PendingLevel != Skill->LV; }

bool CharacterSkillElement::CanUpgrade() const {
    // Costs()[n] pays for the step from level n to n + 1, so the range is tested before the level
    // serves as an index.
    return PendingLevel >= 0 && PendingLevel < HighestLevel() &&
           AvailableSkillPoints >= Costs()[static_cast<std::size_t>(PendingLevel)];
}

void CharacterSkillElement::Refresh() {
    ShowLevel(*currentLevelSlider, Skill->LV);
    ShowLevel(*nextLevelSlider, PendingLevel);
    const bool isLearned = PendingLevel >= 1;
    upgradeSkillLevelButton->interactable = isLearned && CanUpgrade();
    downgradeSkillLevelButton->interactable = isLearned && Skill->LV < PendingLevel;
    if (isLearned) RefreshUpgradeHint();
}

void CharacterSkillElement::RefreshUpgradeHint() {
    indicatorUpgradeSkill->alpha = !buttons->IsSwitchedOn() && CanUpgrade();
}

void CharacterSkillElement::Select() {
    object->SetLocalScale({1.1f, 1.1f, 1.1f});
    buttons->SetActive(true);
    selectedEffect->SetActive(true);
    indicatorUpgradeSkill->alpha = 0;
}

void CharacterSkillElement::Deselect() {
    object->SetLocalScale({1, 1, 1});
    buttons->SetActive(false);
    selectedEffect->SetActive(false);
    RefreshUpgradeHint();
}

void CharacterSkillElement::ResetPending() {
    AvailableSkillPoints = NetworkManager::PlayerData->TotalSkillPointRemain;
    PendingLevel = Skill->LV;
    Refresh();
}

// ---- Buttons

void CharacterSkillElement::Click_Upgrade() {
    const int widestGap = RemoteConfigManager::Config->LDBSMAM;
    // With a gap of 3 and the lowest skill at 2, a plan of 4 may still go to 5, but at 5 it stops,
    // as 5 - 3 >= 2.
    if (PendingLevel - widestGap >= CharacterInformationPanel::MinSkillLevel)
        return ToastManager::Say(StringKey::Toast_level_difference_between_skill_min_max, widestGap);
    if (!CanUpgrade()) return;
    AvailableSkillPoints -= Costs()[static_cast<std::size_t>(PendingLevel++)];
    Refresh();
    onSelect(this);
}

void CharacterSkillElement::Click_Downgrade() {
    if (PendingLevel <= Skill->LV) return;
    // Lowered before it is the index, so that the refund equals what the last plus took: from 5
    // back to 4 returns Costs()[4].
    AvailableSkillPoints += Costs()[static_cast<std::size_t>(--PendingLevel)];
    Refresh();
    onSelect(this);
}

void CharacterSkillElement::Click_Select() {
    if (!buttons->IsSwitchedOn()) Refresh();
    onSelect(this);
}
