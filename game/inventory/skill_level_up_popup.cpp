/*
 * Celebrates a new level of a skill, with its effect before and after. Show fills the texts at
 * once but keeps the popup shut against taps until the delayed ShowTapToClose sets canClose.
 */
#include "game/inventory/skill_level_up_popup.h"

#include "engine/canvas/entrance.h"
#include "engine/data/format.h"
#include "engine/time/delayed_call.h"
#include "game/core/localize_system.h"
#include "game/data/data2.h"
#include "game/inventory/skill_texts.h"
#include "game/texts/change_character_panel.h"
#include "game/ui/ui_manager.h"

COMPONENT(SkillLevelUpPopup, successTitleText, skillIcon, skillNameText, currentLevelInfoText,
          nextLevelInfoText, tapToClose, tapToCloseShowDelay, Click_BackgroundPopup)

void SkillLevelUpPopup::Show(bool, Any data, Callback<Any> onClosed, bool dim) {
    GamePopup::Show(false, data, std::move(onClosed), dim);
    TakeOverDusk();
    canClose = false;
    tapToClose->SetActive(false);
    // A call left from an earlier showing would otherwise allow closing before this showing's
    // delay is over.
    CancelCalls(this);
    CallAfter(static_cast<float>(tapToCloseShowDelay), {this, &SkillLevelUpPopup::ShowTapToClose});

    const auto skill = data.As<SkillRecord>();
    const auto& entry = *GameData::SkillData.at(skill->SID);
    successTitleText->text = Format(LocalizeSystem::GetText(StringKey::Title_level_full), skill->LV);
    skillIcon->sprite = Texture::Load(entry.SkillIcon);
    skillNameText->text = GetSkillText(entry, "name");
    // LV is already the new level, so the entry of the level before is asked. For LV 3 this is the
    // pair of level 2: what 2 did and what 3 does. For LV 1 the text before is empty.
    const auto [before, now] = GetSkillLevelTexts(entry, skill->LV - 1);
    currentLevelInfoText->text = before;
    nextLevelInfoText->text = now;
}

/// It is dark by itself: with what is left of the question's backdrop the screen would go black for a moment.
void SkillLevelUpPopup::TakeOverDusk() const {
    const auto& dusk = UiManager::Instance->dusk->object;
    // Must be asked before the backdrop is switched off in the next step.
    if (dusk->IsActive()) object->Get<Entrance>()->Finish();
    dusk->SetActive(false);
}

void SkillLevelUpPopup::ShowTapToClose() {
    tapToClose->SetActive(true);
    canClose = true;
}

void SkillLevelUpPopup::Click_BackgroundPopup() {
    if (canClose) Close(true);
}
