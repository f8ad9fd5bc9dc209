/*
 * Declares the settings popup, whose controls hold the player's choices until they are read back.
 * Show and ShowSettings fill them from settingData, the change handlers follow the sliders, and
 * Hide ends in KeepSettings, which takes, applies and saves the values. OnPauseChanged and
 * OnDestroyed lead to the same KeepSettings, so that choices survive when Hide is never called.
 * Linking is left to a separate AccountLink component.
 */
#pragma once

#include "engine/canvas/dropdown.h"
#include "engine/canvas/slider.h"
#include "engine/canvas/text.h"
#include "engine/time/task.h"
#include "game/settings/account_link.h"
#include "game/ui/game_popup.h"
#include "game/ui/tab_group.h"

// The name is enough here, since the header holds the settings only through a Shared.
struct UserSettingData;

/// The player's settings of the character in play, and his account. What sounds changes at once; everything
/// else counts from the moment the panel closes.
class SettingPanel : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void Hide(Any result) override;

    // The sensitivity and speed handlers only write labels; a change of these values is not stored
    // until TakeSettings.
    void OnVerticalSenChange(float speed);
    void OnHorizontalSenChange(float speed);
    void OnRotateNormalSpeedChange(float speed);
    void OnRotateShootSpeedChange(float speed);
    void OnRotateShootWithScopeSpeedChange(float speed);
    void OnSoundVolumeChange(float volume);
    void OnMusicVolumeChange(float volume);
    // Called percent, but it runs from just above 0 to 1; the labels multiply it by 100.
    void OnVoiceChatInputChange(float percent);
    void OnVoiceChatOutputChange(float percent);

    void Click_SelectLanguage();
    void Click_CustomGameplayUiPanel();
    void Click_LeaveRoom();
    void Click_ReadPrivacyPolicy();
    void Click_ReadTermsOfService();
    void ChangeHackSpeed(bool isOn);

    // The account
    void Click_CopyAccountID();
    void Click_CopyUsername();
    void Click_Login();
    void Click_SelectLogin();
    void Click_LinkFacebook();
    void Click_LinkGoogle();
    void Click_LinkGameCenter();
    void Click_LinkApple();
    void Click_LogOut();
    void Click_DeleteAccount();

private:
    // Nested so that its table can point to the private tab groups of the panel.
    struct Choice;
    static const std::vector<Choice> choices;

    void OnCreated() override;
    void OnPauseChanged(bool isPaused) override;
    void OnDestroyed() override;

    void ShowLeaveButtons();
    void ShowSettings();
    void KeepSettings();
    void TakeSettings();
    void ApplyLayoutChoice();
    // Listens to Gameplay_Ui_Element_Changed, which ApplyLayoutChoice also triggers for an own
    // layout.
    void ChooseOwnLayout();
    void OnTabChanged(int index);
    void OnVoiceChatTabChanged(int index);
    void ShowVoiceVolumes() const;
    void OnMicPermissionResult(bool granted);
    void RefreshLanguageLabel();

    void ShowAccountRows();
    void RefreshAccountInfo();
    void Link(int loginType);
    void SendDeleteAccount();
    void OnDeleteAccountReply(int key, int result);
    Task<> DeleteSignInAccount();

    // Empty until RefreshLanguageLabel first runs from OnCreated; Show replaces it at every
    // opening.
    Shared<UserSettingData> settingData;

    Ref<TabGroup> tabGroup;
    // In the order of the tabs in tabGroup, because OnTabChanged compares the positions.
    std::vector<Ref<Object>> tabContents;
    Ref<TabGroup> tabGroupAimAssist, tabGroupAutoShoot, tabGroupFixedMovementJoystick, tabGroupAllowRotate,
        tabGroupVibrate, tabGroupAutoSwitchGun, tabGroupGyroMode, tabGroupLayout, tabGroupSwitchItem,
        tabGroupGraphicQuality, tabGroupPostProcessing, tabGroupVoiceChat;
    Ref<Dropdown> zoomShootDropdown;
    Ref<Slider> verticalSenSlider, horizontalSenSlider, rotateNormalSpeedSlider, rotateShootSpeedSlider,
        rotateShootWithScopeSpeedSlider, soundEffectSlider, musicSlider, voiceChatInputSlider,
        voiceChatOutputSlider;
    Ref<Text> verticalSenLabel, horizontalSenLabel, rotateNormalSpeedLabel, rotateShootSpeedLabel,
        rotateShootWithScopeSpeedLabel, soundEffectLabel, musicLabel, voiceChatInputLabel,
        voiceChatOutputLabel;
    // Preset layouts as JSON of UserSettingData, one for each pair of finger count and item
    // switch.
    std::string layout2fingerWheel, layout2fingerBar, layout3fingerWheel, layout3fingerBar;
    std::string privacyPolicyPage, termsOfServicePage;
    Ref<Text> language;
    Ref<Object> leaveRoomButton, logOutButton, hackSpeed;

    Ref<AccountLink> accountLink;
    Ref<Text> accountName, accountID;
    Ref<Object> accountGuest, copyButtuonName, loginButton;
    Ref<Object> linkWithFacebook, linkWithGoogle, linkWithGameCenter, linkWithApple;
    Ref<Object> bindFacebookButton, bindGoogleButton, bindGameCenterButton, bindAppleButton;
    Ref<Object> unbindFacebookButton, unbindGoogleButton, unbindGameCenterButton, unbindAppleButton;
};
