/*
 * Fills one plaque of the roster from a character and his saved settings, and runs the countdown
 * to his deletion. The start time kept in the settings decides between the normal and the deleting
 * look, so a countdown goes on correctly after a refill. When the time is up the plaque deletes
 * nothing itself: it hands the id to the panel, which talks to the server. The two static id lists
 * are shared by all plaques and keep a request from being repeated.
 */
#include "game/characters/change_character_element.h"

#include <cmath>

#include "engine/data/format.h"
#include "engine/data/text.h"
#include "game/characters/change_character_panel.h"
#include "game/characters/create_character_panel.h"
#include "game/common/common_utils.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/core/user_setting_manager.h"
#include "game/data/remote_config_manager.h"
#include "game/net/network_manager.h"
#include "game/startup/game_manager.h"
#include "game/texts/change_character_panel.h"
#include "game/texts/toast_manager.h"
#include "game/ui/toast_manager.h"
#include "game/ui/ui_manager.h"

COMPONENT(ChangeCharacterElement, rootRectTransform, characterInfo, classIcon, classIconSprites,
          classIconColors, classBg, classBgPaints, stand, standMaterials, characterInfoContent,
          characterNicknameText, levelText, deleteCharacterInfo, deleteCountdownText, addNewCharacter,
          loadingPlayerIcon, Click_SelectCharacter, Click_CancelDeleteCharacter)

namespace {

constexpr auto dateFormat = "yyyy-MM-dd HH:mm:ss";

/// Long times change by the hour or minute, always at whole ones.
double SecondsToNextChange(double seconds) {
    constexpr double minute = 60, hour = 3600, day = 24 * hour;
    // With 90061 seconds left the step is an hour and the rest is 61, so the first wait is 61 and
    // leaves 90000, exactly 25 hours. From a whole value the wait is a full step.
    const double step = seconds >= day ? hour : seconds >= hour ? minute : 1;
    const double beyond = std::fmod(seconds, step);
    return beyond > 0 ? beyond : std::min(step, seconds);
}

}  // namespace

void ChangeCharacterElement::Setup(const Ref<ChangeCharacterPanel>& panel, int index,
                                   const Shared<CharacterRecord>& character,
                                   const Ref<PlayerAvatarController>& avatar) {
    this->panel = panel;
    this->index = index;
    this->character = character;
    this->avatar = avatar;
    avatar->ClearAvatarParts(true);
    avatar->object->SetActive(true);
    // Forgets an earlier hiding; the panel calls Show right after Setup to hide the plaques that
    // are not wanted.
    isVisible = true;
    IsDeleting = false;
    // A countdown left from the last fill would go on writing its text and, at its end, ask for
    // the deletion of whoever stands here now.
    countdownRoutine.Stop();
    characterInfo->SetActive(bool(character));
    addNewCharacter->SetActive(!character);
    loadingPlayerIcon->SetActive(false);
    // Material 0 belongs to the free place, so a CID of 3 takes material 3 here, but icon and
    // paint 2 in ShowCharacter.
    const std::size_t look = character ? character->CID : 0;
    if (look < standMaterials.size()) stand->SetMaterial(standMaterials[look]);
    if (character) ShowCharacter();
}

Shared<UserSettingData> ChangeCharacterElement::Settings() const {
    const auto& all = SaveLoadData::Data.SettingOfCharacter;
    // Null for a free place, for a character without an entry and for an entry that holds nothing,
    // so callers need one test.
    const auto found = character ? all.find(character->Id) : all.end();
    return found == all.end() ? nullptr : found->second;
}

void ChangeCharacterElement::ShowCharacter() {
    const int look = character->CID - 1;
    if (look >= 0 && look < std::ssize(classIconSprites)) classIcon->sprite = classIconSprites[look];
    if (look >= 0 && look < std::ssize(classBgPaints)) classBg->paint = classBgPaints[look];
    const auto settings = Settings();
    if (!settings || settings->TimeStartDeleteCharacter.empty()) {
        ShowNormalLook();
    } else {
        ShowDeletingLook();
        const double seconds = SecondsToDeletion(*settings);
        CountDown(seconds);
        // He is due to be deleted, so his avatar is not loaded.
        if (seconds <= 0) return;
    }
    // This icon is also the flag for loading: while it is on, taps are ignored and Show only notes
    // what is wanted, which OnAvatarLoaded then applies.
    loadingPlayerIcon->SetActive(true);
    avatar->LoadCharacter(character, {this, &ChangeCharacterElement::OnAvatarLoaded});
}

void ChangeCharacterElement::ShowNormalLook() {
    IsDeleting = false;
    classIcon->color = classIconColors.at(0);
    characterInfoContent->SetActive(true);
    deleteCharacterInfo->SetActive(false);
    characterNicknameText->text = character->N;
    levelText->text =
        Format(LocalizeSystem::GetText(StringKey::Title_level), character->CurrentCharacterLevel);
}

void ChangeCharacterElement::ShowDeletingLook() {
    IsDeleting = true;
    classIcon->color = classIconColors.at(1);
    characterInfoContent->SetActive(false);
    deleteCharacterInfo->SetActive(true);
}

// ---- The hero

void ChangeCharacterElement::OnAvatarLoaded() {
    loadingPlayerIcon->SetActive(false);
    Show(isVisible);
}

void ChangeCharacterElement::Show(bool visible) {
    isVisible = visible;
    if (character && !loadingPlayerIcon->IsSwitchedOn()) avatar->object->SetActive(visible);
}

void ChangeCharacterElement::FaceCamera(Vec3 target) {
    if (!character) return;
    // Brought to his own height, so that he turns sideways and does not tilt towards a higher
    // camera.
    target.y = avatar->object->Position().y;
    avatar->object->LookAt(target);
}

void ChangeCharacterElement::Click_SelectCharacter() {
    if (loadingPlayerIcon->IsSwitchedOn()) return;
    if (IsDeleting) {
        ToastManager::Say(StringKey::Toast_character_deleting);
    } else if (character) {
        panel->FocusCharacter(index);
    } else {
        UiManager::Instance->ShowPopup<CreateCharacterPanel>();
    }
}

// ---- Its deletion

double ChangeCharacterElement::SecondsToDeletion(const UserSettingData& settings) const {
    const double patience = RemoteConfigManager::Config->CDC;
    DateTime start;
    // A date that cannot be read gives the full wait, so that he is not due at once.
    if (!CommonUtils::TryParseDate(settings.TimeStartDeleteCharacter, start)) return patience;
    return patience - (NetworkManager::GetServerTime() - start).TotalSeconds();
}

void ChangeCharacterElement::StartDeleteCountdown() {
    // A reference to the slot in the map, which is made if it is missing; settings created below
    // thus land in the saved data.
    auto& settings = SaveLoadData::Data.SettingOfCharacter[character->Id];
    if (!settings) settings = Share<UserSettingData>();  // the server has not told them yet
    settings->TimeStartDeleteCharacter = CommonUtils::FormatDate(NetworkManager::GetServerTime(), dateFormat);
    UserSettingManager::SaveCharacterSetting(character->Id, settings);
    // An old refusal would keep SendDeleteRequest silent when the new countdown ends.
    std::erase(refusedDeleteIds, character->Id);
    ShowDeletingLook();
    CountDown(RemoteConfigManager::Config->CDC);
}

void ChangeCharacterElement::CountDown(double seconds) {
    countdownRoutine.Stop();
    countdownRoutine = DeleteCountdown(seconds);
}

Routine ChangeCharacterElement::DeleteCountdown(double seconds) {
    while (seconds > 0) {
        deleteCountdownText->text = Trim(CommonUtils::FormatTimeLeft(TimeSpan::FromSeconds(seconds), false));
        const double wait = SecondsToNextChange(seconds);
        co_await Seconds(wait);
        // Rounding removes the fraction: 59.4 waits 0.4 and goes on from 59. A tiny rest would
        // otherwise cost an extra wait of almost nothing.
        seconds = std::round(seconds - wait);
    }
    deleteCountdownText->text = "--/--";
    SendDeleteRequest();
}

void ChangeCharacterElement::SendDeleteRequest() {
    const auto isIn = [this](const auto& ids) { return std::ranges::count(ids, character->Id) > 0; };
    // Each refill of the plaque of a hero who is due leads here again, hence the check of both
    // lists.
    if (!isIn(pendingDeleteIds) && !isIn(refusedDeleteIds)) panel->RequestDeletion(character->Id);
}

/// The player wants to keep the hero after all.
void ChangeCharacterElement::Click_CancelDeleteCharacter() {
    const auto settings = Settings();
    if (!settings) return;
    // Without a start time he counts as staying, both here and in the panel's IsDeleting.
    settings->TimeStartDeleteCharacter.clear();
    UserSettingManager::SaveCharacterSetting(character->Id, settings);
    countdownRoutine.Stop();
    ShowNormalLook();
    panel->OnCharacterKept(character);
}
