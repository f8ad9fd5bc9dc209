// The skills on the sheet of a hero.

#include "engine/data/format.h"
#include "game/characters/character_information_panel.h"
#include "game/common/big_number_formatter.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/data/character_records.h"
#include "game/data/remote_config_manager.h"
#include "game/inventory/shortage.h"
#include "game/inventory/skill_level_up_popup.h"
#include "game/inventory/skill_texts.h"
#include "game/net/network_manager.h"
#include "game/startup/game_manager.h"
#include "game/texts/confirm_upgrade_skill_popup.h"
#include "game/ui/confirm_upgrade_skill_popup.h"
#include "game/ui/ui_manager.h"
#include "rules/skill_prices.h"

// Points for a single step up from the current level. Callers first make sure that there is a
// higher level.
static int PointsForNext(const SkillRecord& skill) {
    return PriceOfRaising(*RemoteConfigManager::Config, skill.LV, skill.LV + 1).points;
}

void CharacterInformationPanel::FillSkills() {
    // The elements get their records anew below and lose their plans, so an earlier selection must
    // not survive.
    selectedSkillElement = nullptr;
    const auto& skills = characterData->SE;
    // The shorter of both lists decides. Elements beyond it are hidden, and the later loops over
    // elements stop at the same count.
    skillCount = static_cast<int>(std::min(skillElements.size(), skills.size()));
    FindLowestSkill();
    for (int i = 0; i < std::ssize(skillElements); ++i) {
        skillElements[i]->object->SetActive(i < skillCount);
        if (i < skillCount)
            skillElements[i]->Init(skills[i], {this, &CharacterInformationPanel::SelectSkill});
    }
    ShowSkillPoints();
}

void CharacterInformationPanel::ShowSkillPoints() {
    totalSkillPointText->text = std::to_string(characterData->TotalSkillPointRemain);
    const auto highest = std::ssize(RemoteConfigManager::Config->SPUC);
    // The cost list has one entry for each step, so its length is also the highest level.
    const bool hasLearnedAll =
        std::ranges::all_of(characterData->SE, [&](const auto& skill) { return skill->LV >= highest; });
    skillPointsSource->SetActive(!hasLearnedAll);
    allSkillsLearned->SetActive(hasLearnedAll);
}

void CharacterInformationPanel::FindLowestSkill() {
    // CharacterSkillElement::Click_Upgrade measures its gap from this value, so it must be found
    // anew when a level changes. Real levels count, not planned ones: 3, 5 and 4 give 3.
    MinSkillLevel = std::numeric_limits<int>::max();
    for (int i = 0; i < skillCount; ++i) MinSkillLevel = std::min(MinSkillLevel, characterData->SE[i]->LV);
}

// Shows an element's skill and plan, and makes it the selected one if it is not yet. The elements
// also call it after plus and minus, so it often runs for the element already selected; then it
// only brings the hints, the information and the two buttons up to date.
void CharacterInformationPanel::SelectSkill(const Ref<CharacterSkillElement>& element) {
    if (!element->Skill) return;
    if (element != selectedSkillElement) {
        // A plan left on the former element is settled first. True means that a popup now asks
        // about it and the selection stays where it is; false means that there was no plan, or
        // that it has just been dropped.
        if (AskForPlannedSkill()) return;
        if (selectedSkillElement) selectedSkillElement->Deselect();
        selectedSkillElement = element;
        element->Select();
    }
    for (int i = 0; i < skillCount; ++i) skillElements[i]->RefreshUpgradeHint();  // they share the points
    const auto& skill = element->Skill;
    skillInformationSubPopup->Show(skill, element->PendingLevel);
    // The left test comes first because it also proves that there is a next level to price.
    upgradeSkillButton->SetActive(skill->LV < element->PendingLevel &&
                                  characterData->TotalSkillPointRemain >= PointsForNext(*skill));
    resetSkillButton->SetActive(LevelAfterReset(*skill) < skill->LV);
}

void CharacterInformationPanel::PlanSkill(const Ref<CharacterSkillElement>& element, int level) {
    SelectSkill(element);
    // Counts tries, not levels gained, so the loop ends even if Click_Upgrade refuses. A plan of 2
    // and a wanted level of 5 make three clicks.
    for (int planned = element->PendingLevel; planned < level; ++planned) element->Click_Upgrade();
}

// ---- Up

void CharacterInformationPanel::Click_UpgradeSkill() {
    if (selectedSkillElement) ConfirmSkillUpgrade();
}

void CharacterInformationPanel::ConfirmSkillUpgrade() {
    // The target and both costs stay in fields, since the popup and the server answer later.
    // AskForPlannedSkill also compares the next plan with them.
    targetSkillLevel = selectedSkillElement->PendingLevel;
    const auto price =
        PriceOfRaising(*RemoteConfigManager::Config, selectedSkillElement->Skill->LV, targetSkillLevel);
    skillPointCost = price.points;
    skillGoldCost = price.gold;
    AskForSkillLevel(StringKey::ConfirmUpgradeSkillPopup_upgrade_title,
                     StringKey::ConfirmUpgradeSkillPopup_upgrade_content,
                     {this, &CharacterInformationPanel::SendSkillUpgrade},
                     {this, &CharacterInformationPanel::CancelSkillUpgrade});
}

/// Who has just read that he cannot pay for it gives it up by going on.
bool CharacterInformationPanel::AskForPlannedSkill() {
    if (!selectedSkillElement || !selectedSkillElement->IsChanged()) return false;
    // True if this level was the last one priced and the gold does not reach. With a cost of 800
    // and 500 in hand, the plan is dropped instead of being asked about again.
    const bool isTooDear =
        selectedSkillElement->PendingLevel == targetSkillLevel && characterData->G < skillGoldCost;
    if (!isTooDear) return ConfirmSkillUpgrade(), true;
    targetSkillLevel = 0;  // the next plan is asked for
    CancelSkillUpgrade();
    return false;
}

void CharacterInformationPanel::AskForSkillLevel(TextKey title, TextKey question, Callback<> onConfirm,
                                                 Callback<> onCancel) {
    constexpr double longAmount = 1'000'000;
    const auto entry = GameData::SkillData.find(selectedSkillElement->Skill->SID);
    // A skill without an entry in the table is still asked about, with an empty name.
    const auto name = entry == GameData::SkillData.end() ? "" : GetSkillText(*entry->second, "name");
    const auto gold = BigNumberFormatter::Format(static_cast<double>(skillGoldCost), longAmount);
    // The translated question gets its values in this order: name, target level, gold, points.
    // Changing the order here means changing the texts in all languages.
    const auto content =
        Format(LocalizeSystem::GetText(question), name, targetSkillLevel, gold, skillPointCost);
    UiManager::Instance->ShowPopup<ConfirmUpgradeSkillPopup>(
        {.data = ConfirmUpgradeSkillPopupData(LocalizeSystem::GetText(title), content, true,
                                              std::move(onCancel), true, std::move(onConfirm))});
}

void CharacterInformationPanel::CancelSkillUpgrade() {
    if (!selectedSkillElement) return;
    // Back to the real level first; selecting the same element again then redraws the information
    // and the buttons without asking about a plan.
    selectedSkillElement->ResetPending();
    SelectSkill(selectedSkillElement);
}

// ---- Down

/// The lowest one at which it does not stay too far behind the others.
int CharacterInformationPanel::LevelAfterReset(const SkillRecord& skill) const {
    // With the others at 4 and 7 and an allowed gap of 3, the skill can go down to 4. Without
    // others, or with low ones, the result is 1.
    int highest = 0;
    for (const auto& other : characterData->SE) {
        if (other->PSID != skill.PSID) highest = std::max(highest, other->LV);
    }
    return std::max(highest - RemoteConfigManager::Config->LDBSMAM, 1);
}

void CharacterInformationPanel::Click_ResetSkill() {
    if (!selectedSkillElement) return;
    const auto& skill = *selectedSkillElement->Skill;
    targetSkillLevel = LevelAfterReset(skill);
    const auto price = PriceOfLowering(*RemoteConfigManager::Config, skill.LV, targetSkillLevel,
                                       characterData->CurrentCharacterLevel);
    skillPointCost = price.points;
    skillGoldCost = price.gold;
    // Nothing on the element changes before the reply, so giving up needs no handler.
    AskForSkillLevel(StringKey::ConfirmUpgradeSkillPopup_reset_title,
                     StringKey::ConfirmUpgradeSkillPopup_reset_content,
                     {this, &CharacterInformationPanel::SendSkillReset}, {});
}

void CharacterInformationPanel::SendSkillReset() {
    // The negative sign turns the cost into a gain when OnSkillLevelReply subtracts it.
    if (selectedSkillElement && targetSkillLevel < selectedSkillElement->Skill->LV)
        SendSkillLevel(-skillPointCost);
}

// ---- Asking the server

void CharacterInformationPanel::SendSkillLevel(int points) {
    if (!selectedSkillElement) return;
    if (characterData->G < skillGoldCost)
        return OfferMissing(ShopTab::Gold_Pack, skillGoldCost - characterData->G);
    // Stored only after the gold test, so an attempt that ends in the offer leaves the priced
    // amount and its sign alone.
    skillPointCost = points;
    const auto& skill = *selectedSkillElement->Skill;
    GameManager::ShowLoading(true);
    NetworkManager::Instance->SendDataToServer(
        NetworkKey::SkillLevel, SkillRecord{.SID = skill.SID, .LV = targetSkillLevel, .PSID = skill.PSID},
        {this, &CharacterInformationPanel::OnSkillLevelReply}, 5, 1);
}

void CharacterInformationPanel::OnSkillLevelReply(int key, int resultCode) {
    GameManager::ShowLoading(false);
    if (resultCode != 0) return FailRequest(key, resultCode);
    if (!selectedSkillElement) return;
    const auto skill = selectedSkillElement->Skill;
    // The points, the gold and the level are booked only now that the server has agreed.
    // FindLowestSkill, ResetPending and SelectSkill below read them, so they have to follow.
    characterData->TotalSkillPointRemain -= skillPointCost;
    characterData->AddGold(-skillGoldCost);
    skill->LV = targetSkillLevel;
    OnCurrencyChanged();
    ShowSkillPoints();
    FindLowestSkill();
    selectedSkillElement->ResetPending();
    SelectSkill(selectedSkillElement);
    // After a reset the cost is not positive, so only a rise is celebrated.
    if (skillPointCost > 0) UiManager::Instance->ShowPopup<SkillLevelUpPopup>({.data = skill});
    for (int i = 0; i < skillCount; ++i) skillElements[i]->Refresh();

    auto& indicators = Indicators();
    if (CanLearn()) {
        indicators.IsShowIndicatorCharacterSkill = indicators.IsShowIndicatorCharacter = true;
        ShowIndicators();
    } else {
        ClearIndicator(&IndicatorData::IsShowIndicatorCharacterSkill);
    }
}

bool CharacterInformationPanel::CanLearn() const {
    const int highest = static_cast<int>(RemoteConfigManager::Config->SPUC.size());
    // One skill below the top whose next step the points can pay for is enough; gold is not looked
    // at. The level is tested first, so that no step beyond the top is priced.
    return std::ranges::any_of(characterData->SE, [&](const auto& skill) {
        return skill->LV < highest && characterData->TotalSkillPointRemain >= PointsForNext(*skill);
    });
}
