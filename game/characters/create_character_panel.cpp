/*
 * Lets the player choose a class, a sex and a name, then goes through a chain of server requests:
 * create the hero, select him, load the player's data, open the lobby. The two selected indices
 * are the whole choice, and RefreshClassView redraws the screen from them. Each step of the chain
 * starts from the successful reply to the one before, and each reply takes the loading sign down
 * before it goes on or shows an error. The name is read from the input field in creating, in
 * selecting and after a reconnect, so the field has to keep it until then.
 */
#include "game/characters/create_character_panel.h"

#include "engine/data/format.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "game/core/firebase_manager.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/data/character_records.h"
#include "game/data/game_data.h"
#include "game/data/item_look.h"
#include "game/data/reasons.h"
#include "game/inventory/skill_texts.h"
#include "game/lobby/lobby_panel.h"
#include "game/net/network_manager.h"
#include "game/offline/tutorial_controller.h"
#include "game/social/friend_manager.h"
#include "game/startup/game_manager.h"
#include "game/startup/lost_reply.h"
#include "game/texts/confirm_popup.h"
#include "game/texts/create_character_panel.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/face_picture.h"
#include "game/ui/ui_manager.h"

COMPONENT(CreateCharacterPanel, firstNameMales, firstNameFemales, lastNames, classTitleBg, classTitleColors,
          classIcon, classNameText, classDescriptionText, skillTitleText, weaponTitleText, classFaces,
          classSelected, difficultySlider, damageSlider, defenseSlider, healthSlider, skillIcons, weaponIcons,
          selectSexButtons, nicknameInputField, environments, playerAvatar, defaultAvatarDataIds,
          Click_SelectClass, Click_SelectSex, Click_ChangeWeapon, Click_Skill, Click_RandomNewNickname,
          Click_CreateCharacter, Click_Back)

namespace {

constexpr std::size_t shortestName = 4, longestName = 14;

// Plain ranges instead of the library's letter tests, so the locale has no say. Letters with
// accents fail, as their bytes lie outside the ranges.
bool IsNickname(std::string_view name) {
    const auto fits = [](char letter) {
        return (letter >= '0' && letter <= '9') || (letter >= 'a' && letter <= 'z') ||
               (letter >= 'A' && letter <= 'Z');
    };
    return name.size() >= shortestName && name.size() <= longestName && std::ranges::all_of(name, fits);
}

const std::string& AnyOf(const std::vector<std::string>& names) {
    // Static, because a reference to it is returned.
    static const std::string none;
    // The upper bound is exclusive, or the index could run past the last name.
    return names.empty() ? none : names[Random::Between(0, static_cast<int>(names.size()))];
}

}  // namespace

void CreateCharacterPanel::OnCreated() {
    if (environments) UiManager::PlaceStage(environments);
    GameEventHub::Register(GameEvent::Reconnect_Done, {this, &CreateCharacterPanel::OnReconnected});
}

/// The hero may have been made though the connection broke.
void CreateCharacterPanel::OnReconnected() {
    const auto isHis = [this](const auto& hero) { return hero->N == nicknameInputField->text; };
    // The event is registered once for the life of the panel and may come while it is hidden,
    // hence the test for being active. Finding the name in the list means that creating succeeded,
    // so the chain goes on with selecting.
    if (object->IsActive() && std::ranges::any_of(SaveLoadData::Data.CharacterData, isHis)) SelectCharacter();
}

void CreateCharacterPanel::Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool) {
    // The caller's wish to dim is ignored; this screen passes false.
    GamePopup::Show(hidePrevious, std::move(data), std::move(onClosed), false);
    // Reset before the two calls that follow: the view is drawn from these indices, and the random
    // name is picked by sex.
    selectedClassIndex = selectedSexIndex = 0;
    RefreshClassView();
    nicknameInputField->text = MakeRandomNickname();
    FirebaseManager::LogScreen("Character", "Character_Create");
}

void CreateCharacterPanel::Hide(Any) {
    // A request may still be running when the panel goes, and its loading sign must not stay
    // behind.
    GameManager::ShowLoading(false);
    GamePopup::Hide(nullptr);
}

// ---- Choosing

const ClassData& CreateCharacterPanel::ChosenClass() const {
    // The index starts at 0, the classes at 1.
    return *GameData::ClassDatas.at(selectedClassIndex + 1);
}

int CreateCharacterPanel::LookOf(int classIndex) const {
    // Two looks for each class lie side by side. Class index 2 with sex 1 gives place 5; a class
    // that is not chosen shows its first look.
    return defaultAvatarDataIds.at(classIndex * 2 +
                                   (classIndex == selectedClassIndex ? selectedSexIndex : 0));
}

Shared<AvatarData> CreateCharacterPanel::ChosenAvatar() const {
    return GameData::AvatarDatas.at(LookOf(selectedClassIndex));
}

void CreateCharacterPanel::RefreshClassView() {
    const auto& chosen = ChosenClass();
    classTitleBg->color = classTitleColors.at(selectedClassIndex);
    classIcon->sprite = Texture::Load(chosen.classIconSprite);
    classNameText->text = LocalizeSystem::GetTextByName(chosen.classNameKey);
    classDescriptionText->text = LocalizeSystem::GetTextByName(chosen.classDescriptionKey);
    // classSelected sets the count, so classFaces must be at least as long.
    for (int i = 0; i < static_cast<int>(classSelected.size()); ++i) {
        classSelected[i]->SetActive(i == selectedClassIndex);
        classFaces[i]->sprite = FacePicture(LookOf(i));
    }
    // The button of the present sex is locked, which also marks it.
    for (int i = 0; i < static_cast<int>(selectSexButtons.size()); ++i)
        selectSexButtons[i]->interactable = i != selectedSexIndex;
    ShowStats(chosen);

    playerAvatar->ApplyAvatar(ChosenAvatar(), selectedClassIndex + 1);
    playerAvatar->SetLobbyMode(true);
    // Back to the bare heading, as the skill tapped last may belong to another class.
    skillTitleText->text = LocalizeSystem::GetText(StringKey::Title_skill);
    // The first weapon is put on after the avatar has been applied. A class without weapons skips
    // this, since TryWeapon needs a valid index.
    if (!chosen.weaponDefaultIds.empty()) TryWeapon(0);
}

void CreateCharacterPanel::TryWeapon(int index) {
    const int weapon = ChosenClass().weaponDefaultIds.at(index);
    std::string name;
    LocalizeSystem::TryGetItemName(weapon, name);
    weaponTitleText->text = Join(LocalizeSystem::GetText(StringKey::Title_weapon), ": ", name);
    playerAvatar->PutOnItem(weapon, true, true, true);
}

void CreateCharacterPanel::ShowStats(const ClassData& chosen) {
    difficultySlider->SetValue(static_cast<float>(chosen.difficultyLevel));
    damageSlider->SetValue(static_cast<float>(chosen.damageLevel));
    defenseSlider->SetValue(static_cast<float>(chosen.defenseLevel));
    healthSlider->SetValue(static_cast<float>(chosen.healthLevel));
    // Goes only as far as both lists reach, so neither the icons nor the skills are read past
    // their end.
    for (std::size_t i = 0; i < std::min(skillIcons.size(), chosen.skillIds.size()); ++i) {
        const auto skill = GameData::SkillData.find(chosen.skillIds[i]);
        if (skill != GameData::SkillData.end())
            skillIcons[i]->sprite = Texture::Load(skill->second->SkillIcon);
    }
    for (std::size_t i = 0; i < std::min(weaponIcons.size(), chosen.weaponDefaultIds.size()); ++i) {
        weaponIcons[i]->sprite = Texture::Load(ItemLook(chosen.weaponDefaultIds[i])->ItemIcon);
    }
}

void CreateCharacterPanel::Click_SelectClass(int index) {
    if (index == selectedClassIndex) return;
    selectedClassIndex = index;
    // The face that was tapped showed the first look, so that is the one who appears.
    selectedSexIndex = 0;
    RefreshClassView();
}

void CreateCharacterPanel::Click_SelectSex(int index) {
    if (index == selectedSexIndex) return;
    selectedSexIndex = index;
    RefreshClassView();
}

void CreateCharacterPanel::Click_ChangeWeapon(int index) { TryWeapon(index); }

void CreateCharacterPanel::Click_Skill(int index) {
    const auto& skill = *GameData::SkillData.at(ChosenClass().skillIds.at(index));
    skillTitleText->text =
        Join(LocalizeSystem::GetText(StringKey::Title_skill), ": ", GetSkillText(skill, "name"));
}

void CreateCharacterPanel::Click_RandomNewNickname() {
    nicknameInputField->EndTyping();  // or what is typed next would not replace it
    nicknameInputField->text = MakeRandomNickname();
}

std::string CreateCharacterPanel::MakeRandomNickname() const {
    const auto& first = AnyOf(selectedSexIndex == 0 ? firstNameMales : firstNameFemales);
    const int number = Random::Between(1, 10'000);  // else they would soon be all taken
    // The cut takes from the end, so the digits go first: 5 and 6 letters with 1234 make 15
    // characters and lose the 4.
    return Join(first, AnyOf(lastNames), std::to_string(number)).substr(0, longestName);
}

// ---- Creating

void CreateCharacterPanel::Click_CreateCharacter() {
    GameManager::ShowLoading(true);
    // A reference, so the trimmed name also replaces what the field shows, and selecting later
    // uses the same spelling.
    auto& name = nicknameInputField->text;
    name = Trim(name);  // keyboards of phones put a blank behind each word that they suggest
    // A bad name takes the path of a server reply, which removes the loading sign and shows the
    // matching error without a request.
    if (!IsNickname(name)) return OnCreateCharacterReply(0, static_cast<int>(Reason::BadName));
    NetworkManager::Instance->SendDataToServer(
        NetworkKey::CreateCharacter,
        CreateCharacterRequest{.CID = static_cast<std::uint8_t>(selectedClassIndex + 1),
                               .N = name,
                               .SX = selectedSexIndex,
                               .AID = ChosenAvatar()->Id},
        {this, &CreateCharacterPanel::OnCreateCharacterReply}, 10, 1);
}

void CreateCharacterPanel::OnCreateCharacterReply(int key, int resultCode) {
    GameManager::ShowLoading(false);
    // ReadAnewIfLost gets the code too, as a lost reply does not tell whether the hero was made.
    if (resultCode != 0) return NetworkManager::ShowErrorPopup(key, resultCode, ReadAnewIfLost(resultCode));
    FirebaseManager::LogEvent("character", "create", Format("character_{0}", selectedClassIndex + 1));
    SelectCharacter();
}

void CreateCharacterPanel::SelectCharacter() {
    GameManager::ShowLoading(true);
    NetworkManager::Instance->SelectCharacter(nicknameInputField->text,
                                              {this, &CreateCharacterPanel::OnSelectCharacterReply});
}

void CreateCharacterPanel::OnSelectCharacterReply(int key, int resultCode) {
    GameManager::ShowLoading(false);
    if (resultCode != 0) {
        return NetworkManager::ShowErrorPopup(
            key, resultCode,
            ConfirmPopupData{.confirmText = LocalizeSystem::GetText(StringKey::Button_retry),
                             .onConfirm = {this, &CreateCharacterPanel::SelectCharacter}});
    }
    FriendManager::SetPresence(Availability::Online);
    GameManager::ShowLoading(true);
    NetworkManager::Instance->LoadPlayerData({this, &CreateCharacterPanel::OnPlayerDataLoaded});
}

void CreateCharacterPanel::OnPlayerDataLoaded(int key, int resultCode) {
    GameManager::ShowLoading(false);
    if (resultCode == 0) return EnterLobby();
    const auto text = LocalizeSystem::GetText(StringKey::Confirm_get_inventory_failed_1);
    // Confirming goes back to selecting, which leads to loading again. The request's key stands in
    // brackets behind the text, as in "text(12)".
    UiManager::Instance->ShowPopup<ConfirmPopup>(
        {.data = ConfirmPopupData{.content = Format("{0}({1})", text, key),
                                  .onConfirm = {this, &CreateCharacterPanel::SelectCharacter}}});
}

void CreateCharacterPanel::EnterLobby() {
    if (!NetworkManager::PlayerData) return;
    // Noted before the lobby opens, so that the new hero's present level is the one on record
    // there.
    SaveLoadData::Data.LastCharacterLevel = NetworkManager::PlayerData->CurrentCharacterLevel;
    TutorialController::isLobbyTutorialAllowed = true;
    CloseAllExcept<CreateCharacterPanel>();  // it may have been opened from the roster
    // This panel hides only when the lobby has loaded, so there is no empty screen between them.
    UiManager::Instance->ShowPopup<LobbyPanel>({.loadPopupDone = {this, [this] { Hide(nullptr); }}});
}

void CreateCharacterPanel::Click_Back() {
    // Without a hero there is no roster to return to, so going back means logging out.
    SaveLoadData::Data.CharacterData.empty() ? NetworkManager::Instance->Logout({}) : Close(true);
}
