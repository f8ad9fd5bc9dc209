#include "game/inventory/skill_level_up_popup.h"

#include "engine/data/format.h"
#include "engine/time/delayed_call.h"
#include "game/core/localize_system.h"
#include "game/data/data2.h"
#include "game/inventory/skill_texts.h"
#include "game/texts/change_character_panel.h"

COMPONENT(SkillLevelUpPopup, successTitleText, skillIcon, skillNameText, currentLevelInfoText,
          nextLevelInfoText, tapToClose, tapToCloseShowDelay, Click_BackgroundPopup)

void SkillLevelUpPopup::Show(bool, Any data, Callback<Any> onClosed, bool dim) {
    GamePopup::Show(false, data, std::move(onClosed), dim);
    canClose = false;
    tapToClose->SetActive(false);
    CancelCalls(this);
    CallAfter(static_cast<float>(tapToCloseShowDelay), {this, &SkillLevelUpPopup::ShowTapToClose});

    const auto skill = data.As<SkillRecord>();
    const auto& entry = *GameData::SkillData.at(skill->SID);
    successTitleText->text = Format(LocalizeSystem::GetText(StringKey::Title_level_full), skill->LV);
    skillIcon->sprite = Texture::Load(entry.SkillIcon);
    skillNameText->text = GetSkillText(entry, "name");
    const auto [before, now] = GetSkillLevelTexts(entry, skill->LV - 1);
    currentLevelInfoText->text = before;
    nextLevelInfoText->text = now;
}

void SkillLevelUpPopup::ShowTapToClose() {
    tapToClose->SetActive(true);
    canClose = true;
}

void SkillLevelUpPopup::Click_BackgroundPopup() {
    if (canClose) Close(true);
}
