#include "engine/device/device.h"
#include "engine/input/clipboard.h"
#include "engine/log/log.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/data/account_records.h"
#include "game/data/sign_in_records.h"
#include "game/net/network_manager.h"
#include "game/settings/select_login_popup.h"
#include "game/settings/setting_panel.h"
#include "game/startup/authentication_service_manager.h"
#include "game/startup/change_scene_manager.h"
#include "game/startup/game_manager.h"
#include "game/startup/lost_reply.h"
#include "game/texts/confirm_delete_character_popup.h"
#include "game/texts/toast_manager.h"
#include "game/ui/confirm_delete_popup.h"
#include "game/ui/toast_manager.h"
#include "game/ui/ui_manager.h"

namespace {

void Copy(const std::string& text, TextKey toast) {
    Clipboard::Set(text);
    ToastManager::SayDone(toast);
}

}  // namespace

void SettingPanel::ShowAccountRows() {
    const bool isIphone = Device::Platform() == DevicePlatform::Ios;
    linkWithGoogle->SetActive(!isIphone);
    linkWithGameCenter->SetActive(isIphone);
    linkWithApple->SetActive(isIphone);
}

void SettingPanel::RefreshAccountInfo() {
    const auto& name = AuthenticationServiceManager::PlayerName;
    loginButton->SetActive(name.empty());
    accountGuest->SetActive(name.empty());
    accountName->text = name;
    copyButtuonName->SetActive(!name.empty());
    accountID->text = std::to_string(NetworkManager::Instance ? NetworkManager::Instance->UserId : 0);

    const auto show = [](int loginType, const Ref<Object>& bind, const Ref<Object>& bound) {
        bind->SetActive(AuthenticationServiceManager::LinkedId(loginType).empty());
        bound->SetActive(!AuthenticationServiceManager::LinkedId(loginType).empty());
    };
    show(NetworkKey::LoginGoogle, bindGoogleButton, unbindGoogleButton);
    show(NetworkKey::LoginFacebook, bindFacebookButton, unbindFacebookButton);
    show(NetworkKey::LoginGameCenter, bindGameCenterButton, unbindGameCenterButton);
    show(NetworkKey::LoginApple, bindAppleButton, unbindAppleButton);
}

void SettingPanel::Click_CopyAccountID() { Copy(accountID->text, StringKey::Toast_copy_usid_done); }
void SettingPanel::Click_CopyUsername() { Copy(accountName->text, StringKey::Toast_copy_username_done); }

void SettingPanel::Click_Login() {
    UiManager::Instance->ShowPopup<SelectLoginPopup>(
        {.closeCallback = {this, &SettingPanel::RefreshAccountInfo}});
}

void SettingPanel::Click_SelectLogin() { UiManager::Instance->ShowPopup<SelectLoginPopup>(); }

void SettingPanel::Click_LinkFacebook() { Link(NetworkKey::LoginFacebook); }
void SettingPanel::Click_LinkGoogle() { Link(NetworkKey::LoginGoogle); }
void SettingPanel::Click_LinkGameCenter() { Link(NetworkKey::LoginGameCenter); }
void SettingPanel::Click_LinkApple() { Link(NetworkKey::LoginApple); }

void SettingPanel::Link(int loginType) {
    accountLink->Start(loginType, {this, &SettingPanel::RefreshAccountInfo});
}

void SettingPanel::Click_LogOut() {
    KeepSettings();  // the panel stays open below the login screen
    NetworkManager::Instance->Logout({});
}

void SettingPanel::Click_DeleteAccount() {
    const ConfirmDeletePopupData question{
        .title = LocalizeSystem::GetText(StringKey::Confirm_delete_account_title),
        .content = LocalizeSystem::GetText(StringKey::Confirm_delete_account_content),
        .confirmName = "DELETE",
        .onDelete = {this, &SettingPanel::SendDeleteAccount},
    };
    UiManager::Instance->ShowPopup<ConfirmDeletePopup>({.data = question});
}

void SettingPanel::SendDeleteAccount() {
    GameManager::Instance->ShowLoading(true, 0, false);
    NetworkManager::Instance->SendDataToServer(NetworkKey::DeleteAccount, nullptr,
                                               {this, &SettingPanel::OnDeleteAccountReply}, 5, 1);
}

void SettingPanel::OnDeleteAccountReply(int key, int result) {
    if (result == 0) {
        DeleteSignInAccount();
    } else {
        GameManager::Instance->ShowLoading(false, 0, false);
        NetworkManager::ShowErrorPopup(key, result, ReadAnewIfLost(result));
    }
}

// The local record goes only after both accounts have gone.
Task<> SettingPanel::DeleteSignInAccount() {
    bool isDeleted = false;
    const auto deletion =
        AuthenticationServiceManager::Instance->DeleteAccountAsync({this, [&] { isDeleted = true; }});
    try {
        co_await deletion;
    } catch (...) {
        LogException("deleting the account");
    }
    GameManager::Instance->ShowLoading(false, 0, false);
    if (!isDeleted) {
        NetworkManager::ShowErrorPopup(NetworkKey::DeleteAccount, NetworkManager::ConnectionFailedCode);
        co_return;
    }
    SaveLoadData::CreateDefault();
    ChangeSceneManager::BackToStart();  // out of a room or match, too
}
