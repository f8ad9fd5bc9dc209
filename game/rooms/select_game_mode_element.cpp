/*
 * Draws one game mode as a card that can be locked, open or chosen. Refresh rebuilds it from the
 * game data, the character's level and the last mode played whenever it is enabled. The cards
 * share the panel's static selectedElement, so a click turns the former card off before the new
 * one takes its place.
 */
#include "game/rooms/select_game_mode_element.h"

#include "engine/data/format.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/data/game_data.h"
#include "game/net/network_manager.h"
#include "game/rooms/select_game_mode_panel.h"
#include "game/texts/change_character_panel.h"
#include "game/texts/toast_manager.h"
#include "game/ui/toast_manager.h"

COMPONENT(SelectGameModeElement, gameModeType, frame, veil, modeIcon, lockIcon, lockLevelText, selectedIcon,
          modeDescriptionText, modeNameText, indicator, selectedWidth, Click_SelectGameMode)

std::vector<GameMode>& SelectGameModeElement::NewModes() const {
    // A reference into the save data: erasing from it in BeChosen changes what is saved for this
    // player.
    return SaveLoadData::Data.Indicator(NetworkManager::PlayerData->Id).IsShowIndicatorGamemodeType;
}

void SelectGameModeElement::Refresh() {
    gameModeData = GameData::GameModeDatas.at(gameModeType);
    modeIcon->sprite = Texture::Load(gameModeData->icon);
    modeNameText->text = LocalizeSystem::GetGameModeName(gameModeType);
    modeDescriptionText->text = LocalizeSystem::GetGameModeDescriptions(gameModeType).brief;
    isLocked = NetworkManager::PlayerData->CurrentCharacterLevel < gameModeData->levelUnlock;
    lockLevelText->text = Format(LocalizeSystem::GetText(StringKey::Title_level), gameModeData->levelUnlock);
    isSelected = !isLocked && gameModeType == SaveLoadData::Data.LastGameModePlay;
    if (isSelected) BeChosen();
    ShowState();
    // When the card appears, its width is set at once; a tween left over from an earlier click
    // would overwrite it.
    widthTween.Kill();
    width = isSelected ? selectedWidth : 1;
    indicator->SetActive(!isLocked && std::ranges::count(NewModes(), gameModeType) > 0);
}

void SelectGameModeElement::ShowState() {
    frame->SetActive(isSelected);
    veil->SetActive(isLocked);
    lockIcon->SetActive(isLocked);
    selectedIcon->SetActive(isSelected);
}

void SelectGameModeElement::SetSelected(bool on) {
    isSelected = on;
    ShowState();
    widthTween.Kill();
    widthTween = Tween::To(Ref(this), &SelectGameModeElement::width, on ? selectedWidth : 1,
                           {.seconds = 0.18f, .ease = Ease::OutQuart});
    if (on) BeChosen();
}

/// Then it is no news any more.
void SelectGameModeElement::BeChosen() {
    SelectGameModePanel::selectedElement = this;
    std::erase(NewModes(), gameModeType);
    indicator->SetActive(false);
}

void SelectGameModeElement::Click_SelectGameMode() {
    if (isLocked) {
        return ToastManager::Say(StringKey::Toast_level_unlock_game_mode, gameModeData->levelUnlock);
    }
    auto& selected = SelectGameModePanel::selectedElement;
    if (selected == this) return;
    // The order matters, as selected refers to the shared static: SetSelected(true) overwrites it
    // through BeChosen, and the former card could no longer be reached.
    if (selected) selected->SetSelected(false);
    SetSelected(true);
}
