/*
 * Moves the player's settings between UserSettingData and the controls of the panel. Show fills
 * the controls, the change handlers refresh labels and pass volumes on to the sound and voice
 * managers, and KeepSettings reads the controls back, applies the layout and saves. KeepSettings
 * runs from Hide, and from a pause or the destruction of the panel while AppState::AreSettingsOpen
 * is set. That flag is what keeps a closed panel from writing its controls over the settings.
 */
#include "game/settings/setting_panel.h"

#include "engine/application.h"
#include "engine/data/json.h"
#include "engine/input/gyroscope.h"
#include "engine/time/time.h"
#include "game/chat/vivox_manager.h"
#include "game/common/common_utils.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/core/sound_manager.h"
#include "game/core/user_setting_manager.h"
#include "game/core/web_page.h"
#include "game/data/remote_config_manager.h"
#include "game/hud/custom_gameplay_ui_panel.h"
#include "game/lobby/lobby_panel.h"
#include "game/match/gameplay.h"
#include "game/match/match_timer.h"
#include "game/rooms/room_panel.h"
#include "game/startup/change_scene_manager.h"
#include "game/startup/game_manager.h"
#include "game/texts/confirm_popup.h"
#include "game/texts/setting_panel.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/select_language_popup.h"
#include "game/ui/ui_manager.h"
#include "rules/game_modes.h"

COMPONENT(SettingPanel, tabGroup, tabContents, tabGroupAimAssist, tabGroupAutoShoot,
          tabGroupFixedMovementJoystick, tabGroupAllowRotate, tabGroupVibrate, tabGroupAutoSwitchGun,
          tabGroupGyroMode, tabGroupLayout, tabGroupSwitchItem, tabGroupGraphicQuality,
          tabGroupPostProcessing, tabGroupVoiceChat, zoomShootDropdown, verticalSenSlider,
          horizontalSenSlider, rotateNormalSpeedSlider, rotateShootSpeedSlider,
          rotateShootWithScopeSpeedSlider, soundEffectSlider, musicSlider, voiceChatInputSlider,
          voiceChatOutputSlider, verticalSenLabel, horizontalSenLabel, rotateNormalSpeedLabel,
          rotateShootSpeedLabel, rotateShootWithScopeSpeedLabel, soundEffectLabel, musicLabel,
          voiceChatInputLabel, voiceChatOutputLabel, layout2fingerWheel, layout2fingerBar, layout3fingerWheel,
          layout3fingerBar, privacyPolicyPage, termsOfServicePage, language, leaveRoomButton, logOutButton,
          hackSpeed, accountLink, accountName, accountID, accountGuest, copyButtuonName, loginButton,
          linkWithFacebook, linkWithGoogle, linkWithGameCenter, linkWithApple, bindFacebookButton,
          bindGoogleButton, bindGameCenterButton, bindAppleButton, unbindFacebookButton, unbindGoogleButton,
          unbindGameCenterButton, unbindAppleButton, OnVerticalSenChange, OnHorizontalSenChange,
          OnRotateNormalSpeedChange, OnRotateShootSpeedChange, OnRotateShootWithScopeSpeedChange,
          OnSoundVolumeChange, OnMusicVolumeChange, OnVoiceChatInputChange, OnVoiceChatOutputChange,
          Click_SelectLanguage, Click_CustomGameplayUiPanel, Click_LeaveRoom, Click_LogOut,
          Click_ReadPrivacyPolicy, Click_ReadTermsOfService, ChangeHackSpeed, Click_CopyAccountID,
          Click_CopyUsername, Click_Login, Click_SelectLogin, Click_LinkFacebook, Click_LinkGoogle,
          Click_LinkGameCenter, Click_LinkApple, Click_DeleteAccount)

namespace {

// The volume sliders end here instead of at 0, and VolumeText shows this value as 0.
constexpr float quietest = 0.0001f;

// The cast cuts off the fraction, so callers that want another rounding do it first.
std::string WholeText(float value) { return std::to_string(static_cast<int>(value)); }
std::string VolumeText(float volume) {
    // Stretches the range from quietest to 1 over 0 to 100. A volume of 0.5 gives about 49.995,
    // which rounds to 50; without the rounding the label would say 49.
    return WholeText(std::round((volume - quietest) / (1 - quietest) * 100));
}

// The scale of the voice service, whose middle is 0.
int VoiceLevel(float volume) {
    // The lower half of the slider runs from lowest to 0, the upper half from 0 to highest. With
    // bounds of -40 and 20, a volume of 0.25 gives -20 and 0.75 gives 10.
    const auto& [lowest, highest] = RemoteConfigManager::Config->VV;
    const float level = volume <= 0.5f
                            ? Mix(static_cast<float>(lowest), 0, std::clamp(volume * 2, 0.0f, 1.0f))
                            : std::clamp(volume * 2 - 1, 0.0f, 1.0f) * static_cast<float>(highest);
    // Rounding down lets the slider reach the lowest level although it stops at quietest: with -40
    // the end gives about -39.99, which becomes -40.
    return static_cast<int>(std::floor(level));
}

}  // namespace

// The choices whose value is the index of their tab.
struct SettingPanel::Choice {
    Ref<TabGroup> SettingPanel::*group;
    int UserSettingData::*field;
};
// ShowSettings and TakeSettings both walk this table, so one row is enough to load and store a
// choice. The order of the tabs in a group must match the numbers of its field, as the index is
// stored unchanged.
const std::vector<SettingPanel::Choice> SettingPanel::choices = {
    {&SettingPanel::tabGroupAimAssist, &UserSettingData::EnableAimAssist},
    {&SettingPanel::tabGroupAutoShoot, &UserSettingData::EnableAutoShoot},
    {&SettingPanel::tabGroupFixedMovementJoystick, &UserSettingData::FixedMovementJoystick},
    {&SettingPanel::tabGroupAllowRotate, &UserSettingData::AllowFireAndRotate},
    {&SettingPanel::tabGroupVibrate, &UserSettingData::EnableVibrate},
    {&SettingPanel::tabGroupAutoSwitchGun, &UserSettingData::AutoSwitchGunType},
    {&SettingPanel::tabGroupGyroMode, &UserSettingData::GyroMode},
    {&SettingPanel::tabGroupLayout, &UserSettingData::LayoutType},
    {&SettingPanel::tabGroupSwitchItem, &UserSettingData::SwitchItemType},
    {&SettingPanel::tabGroupGraphicQuality, &UserSettingData::GraphicQuality},
    {&SettingPanel::tabGroupPostProcessing, &UserSettingData::PostProcessing},
    {&SettingPanel::tabGroupVoiceChat, &UserSettingData::VoiceChat},
};

void SettingPanel::OnCreated() {
    for (const auto& slider : {soundEffectSlider, musicSlider, voiceChatInputSlider, voiceChatOutputSlider}) {
        slider->minimum = quietest;
        slider->maximum = 1;
    }
    // The labels show ten times the value, so this range reads as 0 to 100.
    for (const auto& slider : {verticalSenSlider, horizontalSenSlider}) {
        slider->minimum = 0;
        slider->maximum = 10;
    }
    // Called before the first Show, while settingData is still empty; the method then fetches it
    // itself.
    RefreshLanguageLabel();
    // Each registration here has its counterpart in OnDestroyed; a new one needs both.
    GameEventHub::Register(GameEvent::Language_Changed, {this, &SettingPanel::RefreshLanguageLabel});
    GameEventHub::Register(GameEvent::Gameplay_Ui_Element_Changed, {this, &SettingPanel::ChooseOwnLayout});
    GameEventHub::Register(GameEvent::Reconnect_Done, {this, &SettingPanel::RefreshAccountInfo});
    hackSpeed->SetActive(Application::isForDevelopers);
    const auto gyroscope = {tabGroupGyroMode->object, verticalSenSlider->object, horizontalSenSlider->object};
    // The parent is switched, not the control, so that whatever shares the row with it disappears
    // too.
    for (const auto& control : gyroscope) control->Parent()->SetActive(Gyroscope::IsThere());
    ShowAccountRows();
}

// The phone may end the program while the panel is open.
void SettingPanel::OnPauseChanged(bool isPaused) {
    if (isPaused && AppState::AreSettingsOpen) KeepSettings();
}

// A match that begins or ends takes the open panel away.
void SettingPanel::OnDestroyed() {
    // The flag is cleared and its old value tested in one step. After Hide it is already false, so
    // nothing is saved twice. As it is cleared before KeepSettings, ChooseOwnLayout leaves the
    // tabs alone if the layout event is triggered on the way.
    if (std::exchange(AppState::AreSettingsOpen, false)) KeepSettings();
    GameEventHub::Unregister(GameEvent::Language_Changed, {this, &SettingPanel::RefreshLanguageLabel});
    GameEventHub::Unregister(GameEvent::Gameplay_Ui_Element_Changed, {this, &SettingPanel::ChooseOwnLayout});
    GameEventHub::Unregister(GameEvent::Reconnect_Done, {this, &SettingPanel::RefreshAccountInfo});
}

void SettingPanel::Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool) {
    // The dimming asked for by the caller is ignored; the panel passes false.
    GamePopup::Show(hidePrevious, data, onClosed, false);
    AppState::AreSettingsOpen = IsOpen();  // not when a lost connection holds it back
    ShowLeaveButtons();
    // Taken anew at each opening, and before ShowSettings, which reads through it.
    settingData = UserSettingManager::Current;
    ShowSettings();
    // The listener comes before the default tab, so that this first selection can already switch
    // the contents.
    tabGroup->SetListeners({this, &SettingPanel::OnTabChanged});
    tabGroup->SelectDefaultTab();
    RefreshAccountInfo();
}

// Nobody leaves or signs out while a match is being found or a room waits for him.
void SettingPanel::ShowLeaveButtons() {
    // A room counts as waiting while its chat channel has a name. Either condition hides both
    // buttons; otherwise the scene decides, and at most one of them shows.
    const bool isBound = LobbyPanel::IsAutoMatching || !RoomPanel::RoomChatChannelName.empty();
    const auto scene = ChangeSceneManager::CurrentSceneType;
    leaveRoomButton->SetActive(!isBound && scene == SceneType::Gameplay);
    logOutButton->SetActive(!isBound && scene == SceneType::Main_Menu);
}

void SettingPanel::ShowSettings() {
    const auto& data = *settingData;
    // The listener of the voice chat comes after its first value, so that opening the panel asks for no
    // permission.
    for (const auto& [group, field] : choices) (this->*group)->SelectTab(data.*field, true);
    tabGroupVoiceChat->SetListeners({this, &SettingPanel::OnVoiceChatTabChanged});
    zoomShootDropdown->SetValueSilently(data.ZoomAndShootType);

    horizontalSenSlider->SetValue(data.HorizontalSensGyro);
    // Rounded up as in OnHorizontalSenChange, so a value reads the same on opening and while
    // dragging.
    horizontalSenLabel->text = WholeText(std::ceil(data.HorizontalSensGyro * 10));
    verticalSenSlider->SetValue(data.VerticalSensGyro);
    verticalSenLabel->text = WholeText(std::ceil(data.VerticalSensGyro * 10));

    // The speeds are stored as hundredths of what the slider shows: 0.35 stands at 35.
    // TakeSettings divides by 100 again, so both places must change together.
    rotateNormalSpeedSlider->SetValue(data.RotateNormalSpeed * 100);
    // The handler is called directly to write the label, with the value the slider holds now and
    // not the stored one.
    OnRotateNormalSpeedChange(rotateNormalSpeedSlider->Value());
    rotateShootSpeedSlider->SetValue(data.RotateShootSpeed * 100);
    OnRotateShootSpeedChange(rotateShootSpeedSlider->Value());
    rotateShootWithScopeSpeedSlider->SetValue(data.RotateShootWithScopeSpeed * 100);
    OnRotateShootWithScopeSpeedChange(rotateShootWithScopeSpeedSlider->Value());

    soundEffectSlider->SetValue(data.SoundEffectVolume);
    soundEffectLabel->text = VolumeText(data.SoundEffectVolume);
    musicSlider->SetValue(data.MusicVolume);
    musicLabel->text = VolumeText(data.MusicVolume);
    voiceChatInputSlider->SetValue(data.VoiceChatInputVolume);
    voiceChatInputLabel->text = WholeText(data.VoiceChatInputVolume * 100);
    voiceChatOutputSlider->SetValue(data.VoiceChatOutputVolume);
    voiceChatOutputLabel->text = WholeText(data.VoiceChatOutputVolume * 100);
    // Comes after the tabs are set, because it reads the chosen voice chat tab.
    ShowVoiceVolumes();
}

void SettingPanel::KeepSettings() {
    // The order matters: the controls are read first, the layout is then copied into the same
    // settings, and only after that is everything saved.
    TakeSettings();
    ApplyLayoutChoice();
    SaveLoadData::Save(1);
}

void SettingPanel::Hide(Any result) {
    // Settings are written before the event below, so that its listeners find the new values.
    KeepSettings();
    AppState::AreSettingsOpen = false;
    GameEventHub::Trigger(GameEvent::User_Setting_Data_Changed);
    GamePopup::Hide(result);
}

// Sound effect and music volumes are absent here because their handlers store them on every
// change. The voice volumes are stored only here.
void SettingPanel::TakeSettings() {
    auto& data = *settingData;
    for (const auto& [group, field] : choices) data.*field = (this->*group)->CurrentIndex();
    data.ZoomAndShootType = zoomShootDropdown->Value();
    data.VerticalSensGyro = verticalSenSlider->Value();
    data.HorizontalSensGyro = horizontalSenSlider->Value();
    data.RotateNormalSpeed = rotateNormalSpeedSlider->Value() / 100;
    data.RotateShootSpeed = rotateShootSpeedSlider->Value() / 100;
    data.RotateShootWithScopeSpeed = rotateShootWithScopeSpeedSlider->Value() / 100;
    data.VoiceChatInputVolume = voiceChatInputSlider->Value();
    data.VoiceChatOutputVolume = voiceChatOutputSlider->Value();
}

void SettingPanel::ApplyLayoutChoice() {
    // Every choice other than the circle counts as the bar.
    const bool hasBar = tabGroupSwitchItem->CurrentIndex() != UserSettingData::SwitchItemType_Circle;
    const std::string* layout = nullptr;
    switch (tabGroupLayout->CurrentIndex()) {
        case UserSettingData::LayoutType_CustomLayout:
            // An own layout has no preset to copy, so only the event is sent. ChooseOwnLayout
            // hears it too, and at most selects the tab that is already chosen.
            return GameEventHub::Trigger(GameEvent::Gameplay_Ui_Element_Changed);
        case UserSettingData::LayoutType_threeFinger:
            layout = hasBar ? &layout3fingerBar : &layout3fingerWheel;
            break;
        case UserSettingData::LayoutType_TwoFinger:
            layout = hasBar ? &layout2fingerBar : &layout2fingerWheel;
            break;
        default:
            // With an unknown tab the present layout stays as it is.
            return;
    }
    // The pointer is set here, since the other cases have returned. Three fingers with the circle,
    // for example, read layout3fingerWheel. The text is parsed as settings, of which the layout is
    // taken over as the default.
    settingData->CopyLayoutAsDefault(FromJson<UserSettingData>(*layout));
    UserSettingManager::SetDefaultLayout(UserSettingManager::Current->GameplayUiElementDefault);
}

// Shows the content with the index of the tab and hides the others; an index outside the list
// hides them all.
void SettingPanel::OnTabChanged(int index) {
    for (std::size_t i = 0; i < tabContents.size(); ++i)
        tabContents[i]->SetActive(static_cast<int>(i) == index);
}

void SettingPanel::OnVerticalSenChange(float speed) {
    // Rounding up keeps 0 for a slider at its very end: 0.01 already reads as 1, and 3.14 as 32.
    // The value itself is stored by TakeSettings.
    verticalSenLabel->text = WholeText(std::ceil(speed * 10));
}
void SettingPanel::OnHorizontalSenChange(float speed) {
    horizontalSenLabel->text = WholeText(std::ceil(speed * 10));
}
void SettingPanel::OnRotateNormalSpeedChange(float speed) {
    rotateNormalSpeedLabel->text = CommonUtils::FormatFloat(speed);
}
void SettingPanel::OnRotateShootSpeedChange(float speed) {
    rotateShootSpeedLabel->text = CommonUtils::FormatFloat(speed);
}
void SettingPanel::OnRotateShootWithScopeSpeedChange(float speed) {
    rotateShootWithScopeSpeedLabel->text = CommonUtils::FormatFloat(speed);
}

// Volumes are kept at once: the guide of a match lowers them while he speaks, and sets them anew.
void SettingPanel::OnSoundVolumeChange(float volume) {
    // Stored even when there is no SoundManager to apply it.
    settingData->SoundEffectVolume = volume;
    soundEffectLabel->text = VolumeText(volume);
    if (SoundManager::Instance) SoundManager::Instance->ApplyVolumeSettings();  // the guide's voice, too
}

void SettingPanel::OnMusicVolumeChange(float volume) {
    settingData->MusicVolume = volume;
    musicLabel->text = VolumeText(volume);
    if (SoundManager::Instance) SoundManager::Instance->SetMusicVolume(volume);
}

void SettingPanel::OnVoiceChatInputChange(float percent) {
    voiceChatInputLabel->text = WholeText(percent * 100);
    // Heard at once, but the new volume enters the settings only with TakeSettings.
    if (VivoxManager::Instance) VivoxManager::Instance->SetInputVolume(VoiceLevel(percent));
}

void SettingPanel::OnVoiceChatOutputChange(float percent) {
    voiceChatOutputLabel->text = WholeText(percent * 100);
    if (VivoxManager::Instance) VivoxManager::Instance->SetOutputVolume(VoiceLevel(percent));
}

void SettingPanel::OnVoiceChatTabChanged(int index) {
    // Must precede the early return, since the sliders also have to vanish when voice chat is
    // switched off.
    ShowVoiceVolumes();
    const auto chat = VivoxManager::Instance;
    if (index != UserSettingData::VoiceChat_On || !chat) return;
    // The settings keep the former choice until TakeSettings runs, so a difference means that
    // voice chat was off when they were last stored.
    if (settingData->VoiceChat != index) chat->CanBeHeard();  // or it says so
    chat->EnsureMicPermission({this, &SettingPanel::OnMicPermissionResult});
}

void SettingPanel::ShowVoiceVolumes() const {
    const bool isOn = tabGroupVoiceChat->CurrentIndex() == UserSettingData::VoiceChat_On;
    // The sliders' parents are switched, so the whole rows come and go with the voice chat tab.
    for (const auto& slider : {voiceChatInputSlider, voiceChatOutputSlider})
        slider->object->Parent()->SetActive(isOn);
}

void SettingPanel::OnMicPermissionResult(bool granted) {
    if (!granted) {
        // Without the permission the choice falls back to off, and the rows are refreshed
        // explicitly to match.
        tabGroupVoiceChat->SetCurrentTab(UserSettingData::VoiceChat_Off, false);
        return ShowVoiceVolumes();
    }
    const auto& channel = Gameplay::Current->VoiceChannelName;
    const auto& chat = *VivoxManager::Instance;
    // A channel is joined only during a match, and only if the player is not in it yet. Elsewhere
    // the permission alone is obtained.
    if (ChangeSceneManager::CurrentSceneType == SceneType::Gameplay && !chat.IsInChannel(channel))
        VivoxManager::Instance->JoinChannelAsync(channel, ChatCapability::AudioOnly);
}

void SettingPanel::Click_SelectLanguage() { UiManager::Instance->ShowPopup<SelectLanguagePopup>(); }

void SettingPanel::Click_CustomGameplayUiPanel() {
    TakeSettings();  // it shows the controls that were just chosen
    UiManager::Instance->ShowPopup<CustomGameplayUiPanel>();
}

/// Who has just arranged his controls wants to use them.
void SettingPanel::ChooseOwnLayout() {
    // The event can arrive while the panel is closed; its tabs are then left alone, since Show
    // sets them from the settings anyway.
    if (AppState::AreSettingsOpen) tabGroupLayout->SelectTab(UserSettingData::LayoutType_CustomLayout, true);
}

void SettingPanel::RefreshLanguageLabel() {
    const auto& font = LocalizeSystem::GetFontData(FontTextStyle::Title, MaterialStyle::Normal);
    // A language without a font of its own keeps the one the label has.
    if (!font.fontAsset.empty()) language->font = font.fontAsset;
    const auto chosen = SaveLoadData::Data.CurrentLanguageType;
    language->text = LocalizeSystem::GetTextByName(NameOf(chosen));

    // On a change of language the dropdown may hold a choice that is not stored yet. It is saved
    // before the options are replaced and set again below; on the first call there is none, so the
    // settings are fetched instead.
    if (settingData) {
        settingData->ZoomAndShootType = zoomShootDropdown->Value();
    } else {
        settingData = UserSettingManager::Current;
    }
    // The order is part of the stored data: index 0 zooms back and 1 stays zoomed.
    zoomShootDropdown->options = {LocalizeSystem::GetText(StringKey::Zoom_shoot_zoom_back),
                                  LocalizeSystem::GetText(StringKey::Zoom_shoot_stay_zoom)};
    zoomShootDropdown->SetValueSilently(settingData->ZoomAndShootType);
}

void SettingPanel::Click_LeaveRoom() {
    // A match among friends is left without a question.
    if (IsForFriends(GameManager::CurrentGameMode)) return GameManager::Instance->QuitMatch();
    const ConfirmPopupData question{
        .content =
            LocalizeSystem::GetText(MatchTimer::IsNearlyWon() ? StringKey::Confirm_quit_won_match
                                                              : StringKey::Confirm_quit_gameplay_content),
        .confirmText = LocalizeSystem::GetText(StringKey::Button_exit_battle),
        .onConfirm = {GameManager::Instance, &GameManager::QuitMatch},
        .showCancelButton = true,
        .cancelText = LocalizeSystem::GetText(StringKey::Button_no),
    };
    // QuitMatch is only the confirm action of this popup, so refusing leaves the match running.
    UiManager::Instance->ShowPopup<ConfirmPopup>({.data = question});
}

void SettingPanel::Click_ReadPrivacyPolicy() { OpenWebPage(privacyPolicyPage); }
void SettingPanel::Click_ReadTermsOfService() { OpenWebPage(termsOfServicePage); }
// Changes the time scale of the whole program, not only of the player: 10 when on, 1 when off.
void SettingPanel::ChangeHackSpeed(bool isOn) { Time::scale = isOn ? 10 : 1; }
