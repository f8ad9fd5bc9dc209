/*
 * Fills the short card of a hero with his name, class look, level, progress and stats. SetData has
 * to come first, because it stores the record that ShowEquipmentStats and the scrolling name read.
 * The scrolling begins anew with SetData and with each enabling, and what ran before is stopped
 * first.
 */
#include "game/characters/character_information_sub_popup.h"

#include "engine/data/format.h"
#include "engine/time/waits.h"
#include "game/characters/stat_texts.h"
#include "game/core/localize_system.h"
#include "game/texts/change_character_panel.h"

COMPONENT(CharacterInformationSubPopup, nicknameBg, nicknameBgSprites, classIcon, classIconSprites,
          nicknameArea, nicknameText1, nicknameText2, delayRunItemName, runItemNameSpeed, levelText,
          levelProgressBar, hpStatText, regenStatText, defStatText, vitStatText, armorStatText,
          pierceStatText, winStatText, winRateStatText, killStatText, mvpStatText, maxComboKillStatText)

void CharacterInformationSubPopup::SetData(const Shared<CharacterRecord>& character) {
    characterData = character;
    // CID counts from 1 and the pictures from 0. A class without a picture leaves the one shown
    // before.
    const int look = character->CID - 1;
    if (look >= 0 && look < std::ssize(nicknameBgSprites)) nicknameBg->paint = nicknameBgSprites[look];
    if (look >= 0 && look < std::ssize(classIconSprites)) classIcon->sprite = classIconSprites[look];
    nicknameText1->text = character->N;
    levelText->text =
        Format(LocalizeSystem::GetText(StringKey::Title_level_full), character->CurrentCharacterLevel);
    // At the highest level, or without a target, the bar is full and nothing is divided by 0. The
    // cast comes before the division: 50 of 200 gives 0.25, where whole numbers would give 0.
    levelProgressBar->SetValue(character->IsMaxCharacterLevel || character->TargetExpNextLevel <= 0
                                   ? 1
                                   : static_cast<float>(character->CurrentExp) /
                                         character->TargetExpNextLevel);
    ShowEquipmentStats(character->WE);
    for (const auto& text : {winStatText, killStatText, mvpStatText, maxComboKillStatText}) text->text = "0";
    winRateStatText->text = "0%";
    ScrollName();
}

void CharacterInformationSubPopup::OnEnabled() {
    // It may be enabled before SetData, and the routine needs a name.
    if (characterData) ScrollName();
}

void CharacterInformationSubPopup::ScrollName() {
    nameScroll.Stop();
    nameScrollSequence.Kill();
    // Not started while inactive; OnEnabled makes up for it.
    if (object->IsActive()) nameScroll = ScrollNameRoutine();
}

void CharacterInformationSubPopup::ShowEquipmentStats(const std::vector<Shared<ItemRecord>>& items) {
    StatTexts{hpStatText, defStatText, vitStatText, regenStatText, pierceStatText, armorStatText}.Show(
        characterData->HP, EquipmentStats::Of(items));
}

/// A name that is too long passes by again and again.
Routine CharacterInformationSubPopup::ScrollNameRoutine() {
    const auto place = nicknameText1->object->Get<RectTransform>();
    place->anchoredPosition = {};
    nicknameText2->text.clear();
    // The new text gets a frame to be laid out, as its width is measured next. The second text
    // waits for the same reason.
    co_await NextFrame();
    if (place->LocalRect().width <= nicknameArea->LocalRect().width) co_return;
    nicknameText2->text = "\t" + characterData->N;
    co_await NextFrame();
    // The way is the width of the second text with its tab, so a longer name takes longer at the
    // same speed: 130 wide at 65 takes 2 seconds.
    const float way = nicknameText2->object->Get<RectTransform>()->LocalRect().width;
    nameScrollSequence = Tween::To(place, &RectTransform::anchoredPosition, {-way, 0},
                                   {.seconds = way / runItemNameSpeed,
                                    .delay = delayRunItemName,
                                    .passes = 0,
                                    .pause = delayRunItemName});
}
