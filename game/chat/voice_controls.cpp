// The microphone and the speaker.

#include "engine/device/microphone_permission.h"
#include "engine/log/log.h"
#include "engine/time/time.h"
#include "game/chat/vivox_manager.h"
#include "game/core/app_state.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/core/sound_manager.h"
#include "game/core/user_setting_manager.h"
#include "game/data/remote_config_manager.h"
#include "game/texts/confirm_popup.h"
#include "game/texts/vivox_control.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/toast_manager.h"
#include "game/ui/ui_manager.h"

bool VivoxManager::HasMicPermission() { return MicrophonePermission::isGranted(); }

static void OpenAppSettings() {
    try {
        MicrophonePermission::openSettings();
    } catch (...) {
        LogException("the settings of the phone");
    }
}

void VivoxManager::EnsureMicPermission(Callback<bool> onAnswer) {
    if (HasMicPermission()) return onAnswer(true);
    // Sets the flag and tells what it was before, so the phone's own question is asked only the
    // first time. Later calls offer the settings instead.
    if (!std::exchange(SaveLoadData::Data.IsAskMicPermissions, true)) {
        RequestMicPermissionRoutine(onAnswer);
        return;
    }
    if (UiManager::Instance) {
        const ConfirmPopupData question{
            .content = LocalizeSystem::GetText(StringKey::Confirm_open_setting_mic),
            .confirmText = LocalizeSystem::GetText(StringKey::Button_open_setting),
            .onConfirm = &OpenAppSettings,
            .showCancelButton = true,
        };
        UiManager::Instance->ShowPopup<ConfirmPopup>({.data = question});
    }
    // Does not wait for the popup. Whoever allows the microphone in the settings has to start the
    // action again.
    onAnswer(false);
}

// The phone's question takes the focus; with it the answer comes back.
Routine VivoxManager::RequestMicPermissionRoutine(Callback<bool> onAnswer) {
    // Must be set before the request, because the wait below ends as soon as it is false.
    AppState::IsRequestingPermission = true;
    MicrophonePermission::request();
    co_await Until([] { return !AppState::IsRequestingPermission; });
    onAnswer(HasMicPermission());
}

bool VivoxManager::CanBeHeard() const {
    if (service->CanCarryVoices()) return true;
    ToastManager::Say(StringKey::Toast_nobody_hears_you);
    return false;
}

void VivoxManager::SetMicMuted(bool mute, Callback<bool, bool> onDone) {
    // Copies onDone, since the answer about the permission can come long after SetMicMuted has
    // returned. The state, the service and the caller are told the same value.
    const auto set = [this, onDone](bool isAllowed, bool isMuted) {
        IsMicMuted = isMuted;
        service->MuteInput(isMuted);
        onDone(isAllowed, isMuted);
    };
    // Muting needs no permission, so none is asked for. When the service carries no voices the
    // microphone stays muted too, and CanBeHeard has already told the player.
    if (mute || !CanBeHeard()) return set(true, true);
    EnsureMicPermission({this, [set](bool isAllowed) { set(isAllowed, !isAllowed); }});
}

void VivoxManager::SetSpeakerMuted(bool mute) {
    IsSpeakerMuted = mute;
    service->MuteOutput(mute);
}

void VivoxManager::StartPushToTalk(Callback<float> onProgress) {
    // Above 0 a window is open, and another press neither restarts nor extends it.
    if (pushToTalkRemaining <= 0) PushToTalkRoutine(std::move(onProgress));
}

Routine VivoxManager::PushToTalkRoutine(Callback<float> onProgress) {
    if (!CanBeHeard()) co_return onProgress(-1);
    // This press ends here even if the player now allows the microphone; the next one opens it.
    if (!HasMicPermission()) {
        pushToTalkRemaining = -1;
        onProgress(-1);
        EnsureMicPermission({});
        co_return;
    }
    UserSettingManager::Current->VoiceChat = UserSettingData::VoiceChat_On;
    IsMicMuted = false;
    service->MuteInput(false);
    if (SoundManager::Instance) SoundManager::Instance->PushPause();
    // Read once, so that the shares refer to one length: with a window of 4 seconds and 3 left,
    // the callback hears 0.75. A window of 0 skips the loop and closes the microphone at once.
    const float window = RemoteConfigManager::Config->PTTT;
    for (pushToTalkRemaining = window; pushToTalkRemaining > 0; pushToTalkRemaining -= Time::Delta()) {
        onProgress(pushToTalkRemaining / window);
        co_await NextFrame();
    }
    // The microphone ends up muted even if it was open before the window. The pause pushed above
    // is popped here, one for one.
    IsMicMuted = true;
    service->MuteInput(true);
    if (SoundManager::Instance) SoundManager::Instance->PopPause();
    pushToTalkRemaining = -1;
    onProgress(-1);
}
