/*
 * Shows what a hero has gained by rising in level and lights the indicators that lead to it. Show
 * compares the saved LastCharacterLevel with the level in PlayerData, and both ShowFeatures and
 * RaiseIndicators treat all levels in between as gained, so a jump of several is handled at once.
 * The saved level moves on only with the closing click, which counts only after a delay.
 */
#include "game/characters/character_level_up_panel.h"

#include "engine/data/format.h"
#include "engine/time/delayed_call.h"
#include "game/core/firebase_manager.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/data/game_data.h"
#include "game/data/remote_config_manager.h"
#include "game/net/network_manager.h"
#include "game/texts/character_level_up_panel.h"
#include "game/ui/ui_manager.h"

COMPONENT(CharacterLevelUpPanel, environment, playerAvatar, levelText, unlockFeature,
          unlockFeatureText, nextFeature, nextFeatureText, tapToClose, tapToCloseShowDelay,
          Click_BackgroundPopup)

void CharacterLevelUpPanel::OnCreated() {
    if (environment) UiManager::PlaceStage(environment);
}

void CharacterLevelUpPanel::Show(bool, Any data, Callback<Any> onClosed, bool) {
    GamePopup::Show(true, std::move(data), std::move(onClosed), false);
    canClose = false;
    tapToClose->SetActive(false);
    // A call left from an earlier showing would allow the closing too soon.
    CancelCalls(this);
    CallAfter(static_cast<float>(tapToCloseShowDelay), {this, &CharacterLevelUpPanel::ShowTapToClose});

    const auto& character = *NetworkManager::PlayerData;
    playerAvatar->LoadCharacter(NetworkManager::PlayerData, {this, &CharacterLevelUpPanel::Cheer});
    const int lastLevel = SaveLoadData::Data.LastCharacterLevel;
    const int newLevel = character.CurrentCharacterLevel;
    levelText->text = std::to_string(newLevel);
    FirebaseManager::LogEvent("level_up", {{"character", Format("Level_class_{0}", character.CID)},
                                           {"level", std::to_string(newLevel)}});
    // Only the level reached is logged: a jump from 3 to 5 sends upto_level_5 and nothing for 4.
    if (newLevel <= 20) FirebaseManager::LogEvent(Format("upto_level_{0}", newLevel));
    ShowFeatures(lastLevel, newLevel);
    RaiseIndicators(lastLevel, newLevel);
}

void CharacterLevelUpPanel::ShowFeatures(int lastLevel, int newLevel) {
    std::string opened;
    // Starts one above the last level, so from 3 to 5 it asks for 4 and 5. Levels without a text
    // are left out, and line breaks stand only between texts.
    for (int level = lastLevel + 1; level <= newLevel; ++level) {
        const auto feature = LocalizeSystem::GetFeatureUnlockText(level);
        if (!feature.empty()) opened += (opened.empty() ? "" : "\n") + feature;
    }
    unlockFeature->SetActive(!opened.empty());
    unlockFeatureText->text = opened;
    const auto next = LocalizeSystem::GetFeatureUnlockText(newLevel + 1);
    const auto when = LocalizeSystem::GetText(StringKey::CharacterLevelUpPanel_next_feature);
    // Without a text for the next level the whole part is hidden, so the bare heading set below is
    // not seen.
    nextFeature->SetActive(!next.empty());
    nextFeatureText->text = Join(Format(when, newLevel + 1), ": ", next);
}

/// Leads the player to what the new level has brought.
void CharacterLevelUpPanel::RaiseIndicators(int lastLevel, int newLevel) const {
    const auto& character = *NetworkManager::PlayerData;
    const auto& config = *RemoteConfigManager::Config;
    auto& indicators = SaveLoadData::Data.Indicator(character.Id);
    // The old level is excluded and the new one included: from 3 to 5, a limit of 4 or 5 is
    // gained, but 3 is not.
    const auto isGained = [&](int level) { return lastLevel < level && level <= newLevel; };

    const auto canLearn = [&](const auto& skill) {
        // LV is the index of the next cost, and the range is checked before it is read. With SPUC
        // {1, 2}, a skill at LV 1 needs 2 points, and one at LV 2 has no further step.
        return skill->LV >= 0 && skill->LV < std::ssize(config.SPUC) &&
               character.TotalSkillPointRemain >= config.SPUC[skill->LV];
    };
    if (std::ranges::any_of(character.SE, canLearn))
        indicators.IsShowIndicatorCharacter = indicators.IsShowIndicatorCharacterSkill = true;
    if (std::ranges::any_of(config.LUSGS, isGained))
        indicators.IsShowIndicatorCharacter = indicators.IsShowIndicatorCharacterGem = true;

    auto& modes = indicators.IsShowIndicatorGamemodeType;
    for (const auto& [mode, data] : GameData::GameModeDatas) {
        // A mode already in the list is not added twice, which could happen if the popup is shown
        // again before the saved level has moved on.
        if (!isGained(data->levelUnlock) || std::ranges::find(modes, mode) != modes.end()) continue;
        indicators.IsShowIndicatorGamemode = true;
        modes.push_back(mode);
    }
}

void CharacterLevelUpPanel::ShowTapToClose() {
    tapToClose->SetActive(true);
    canClose = true;
}

void CharacterLevelUpPanel::Click_BackgroundPopup() {
    // Clicks before ShowTapToClose has run are ignored, so a hasty tap does not skip the popup.
    if (!canClose) return;
    // From here on these levels count as seen, and the next comparison starts at this one.
    SaveLoadData::Data.LastCharacterLevel = NetworkManager::PlayerData->CurrentCharacterLevel;
    Close(true);
}
