// The steps of the login screen from a provider to the lobby.

#include "engine/data/text.h"
#include "engine/time/delayed_call.h"
#include "game/characters/create_character_panel.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/data/reasons.h"
#include "game/data/remote_config_manager.h"
#include "game/data/reward_records.h"
#include "game/data/sign_in_records.h"
#include "game/lobby/lobby_panel.h"
#include "game/net/login_request_builder.h"
#include "game/net/network_manager.h"
#include "game/startup/authentication_service.h"
#include "game/startup/authentication_service_manager.h"
#include "game/startup/change_scene_manager.h"
#include "game/startup/game_manager.h"
#include "game/startup/login_panel.h"
#include "game/texts/confirm_popup.h"
#include "game/texts/loading_ui_text.h"
#include "game/texts/receive_gift_panel.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/ui_manager.h"

namespace {

// GetSecurityKey gets this limit. The device and daily login messages use replyTimeout, while the
// login itself takes its limit from the remote config.
constexpr int keyTimeout = 10;  // seconds
constexpr float replyTimeout = 10;

// Ties a login type to the number ShowStage displays while that provider is asked, and to the text
// shown when it fails.
struct Provider {
    int loginType;
    int stage;
    TextKey failure;
};
constexpr Provider providers[] = {
    {NetworkKey::LoginGuest, 1, StringKey::Confirm_login_failed},
    {NetworkKey::LoginFacebook, 2, StringKey::Confirm_login_fb_failed},
    {NetworkKey::LoginGoogle, 3, StringKey::Confirm_login_google_failed},
    {NetworkKey::LoginGameCenter, 4, StringKey::Confirm_login_gamecenter_failed},
    {NetworkKey::LoginApple, 5, StringKey::Confirm_login_apple_failed},
};

/// None when there is no such provider.
const Provider* FindProvider(int loginType) {
    // The result points into the constant table, so callers may keep it; a null result makes them
    // reset the panel or fall back to a general text.
    const auto* found = std::ranges::find(providers, loginType, &Provider::loginType);
    return found == std::end(providers) ? nullptr : found;
}

// Dereferenced without a check, so the NetworkManager must exist before a step here uses it.
NetworkManager& Session() { return *NetworkManager::Instance; }

/// The player whom the device remembers has come by this service before, or has linked it.
bool LeadsToSavedLogin(int loginType) {
    const auto& saved = SaveLoadData::Data;
    // A name without a password, or the reverse, cannot log in and counts as nothing saved.
    if (saved.LastUsername.empty() || saved.LastPassword.empty()) return false;
    // A guest matches by the last login type alone. Another provider also matches when its linked
    // id is the saved player, even if the last login went through a different one.
    return loginType == saved.LastLoginType ||
           (loginType != NetworkKey::LoginGuest &&
            AuthenticationServiceManager::LinkedId(loginType) == saved.LastPlayerId);
}

}  // namespace

// Hides the buttons while a step runs. The number tells how far a sign-in came: 1 to 5 are the
// providers, 6 the security key, 7 to 10 the connection, 11 and 12 the credentials, 13 to 15 the
// login and 16 the lobby.
void LoginPanel::ShowStage(int stage) {
    buttonGroup->SetActive(false);
    connectToServer->SetActive(true);
    connectToServerText->text =
        Join(LocalizeSystem::GetText(StringKey::Connect_to_server), " (", std::to_string(stage), ")");
}

// Does not bring the buttons back by itself: callers either run ResetLogin first or pass the next
// step as onConfirm.
void LoginPanel::ShowFailure(std::string message, Callback<> onConfirm, std::string confirmText) {
    const ConfirmPopupData notice{.content = std::move(message),
                                  .confirmText = std::move(confirmText),
                                  .onConfirm = std::move(onConfirm)};
    UiManager::Instance->ShowPopup<ConfirmPopup>({.data = notice});
}

// Begins a chain of callbacks: provider, security key, connection, device, then either the saved
// login or new credentials. A step starts the next one from its result handler.
void LoginPanel::StartSignIn(int loginType) {
    const auto* provider = FindProvider(loginType);
    // Leaves before the policy is marked as agreed, so an unknown type changes nothing in the
    // record here.
    if (!provider) return ResetLogin();
    SaveLoadData::Data.IsAgreePolicy = true;
    policyToggle->SetOnSilently(true);
    ShowStage(provider->stage);

    auto& service = *AuthenticationServiceManager::Instance;
    const Callback<bool> onResult = {this, &LoginPanel::OnSignInResult};
    // FindProvider has already turned away types outside the table, so there is no default. A
    // provider added to the table needs a case here too, or the panel would show its stage and
    // wait for a result that nobody sends.
    switch (loginType) {
        case NetworkKey::LoginGuest:
            service.LoginGuest(onResult);
            break;
        case NetworkKey::LoginFacebook:
            service.LoginFacebook(isAutoLogin, onResult);
            break;
        case NetworkKey::LoginGoogle:
            service.LoginGoogle(onResult);
            break;
        case NetworkKey::LoginGameCenter:
            service.LoginGameCenter(onResult);
            break;
        case NetworkKey::LoginApple:
            service.LoginApple(onResult);
            break;
    }
}

void LoginPanel::OnSignInResult(bool success) {
    const auto& saved = SaveLoadData::Data;
    const bool isSamePlayer = AuthenticationServiceManager::GetPlayerId() == saved.LastPlayerId;
    // An automatic login must end at the remembered player. If the provider now answers with
    // another account, that counts as a failure even though its own sign-in succeeded.
    if (!success || (isAutoLogin && !isSamePlayer)) {
        ResetLogin();
        const auto* provider = FindProvider(selectedLoginType);
        return ShowFailure(
            LocalizeSystem::GetText(provider ? provider->failure : StringKey::Confirm_login_failed));
    }
    // A button press by the remembered player becomes an automatic login when the saved name and
    // password fit this provider. That later skips RequestCredentials and goes straight to LogIn.
    isAutoLogin = isAutoLogin || (isSamePlayer && LeadsToSavedLogin(selectedLoginType));
    StartHandshake();
}

void LoginPanel::StartHandshake() {
    // Counting comes before the comparison, so with mostTries at 3 the fourth call resets. The
    // activity check stops a late callback from carrying on behind a closed panel. Retries after a
    // failed connection also pass through here and use up this counter.
    if (++securityKeyTries > mostTries || !object->IsActive()) return ResetLogin();
    ShowStage(6);
    GameManager::Instance->GetSecurityKey(keyTimeout, {this, &LoginPanel::OnHandshakeResult});
}

void LoginPanel::OnHandshakeResult(int result) {
    if (result == 0) return ConnectToServer();
    ShowFailure(Join(LocalizeSystem::GetText(StringKey::Connect_to_server_failed_2), " (",
                     std::to_string(result), ")"),
                {this, &LoginPanel::StartHandshake});
}

void LoginPanel::ConnectToServer() {
    if (++connectTries > mostTries) return ResetLogin();
    // The stage tells the two paths apart: 8 with a saved login, 7 when credentials must still be
    // requested.
    ShowStage(isAutoLogin ? 8 : 7);
    Session().Connect(!isAutoLogin, {this, &LoginPanel::OnConnectResult});
}

// Handles both the first connection and the one to the game server. After either one the device is
// registered again, and a failure goes back to the security key rather than only to the
// connection.
void LoginPanel::OnConnectResult(int key, int result) {
    if (result != 0) {
        // With mostTries at 3, the third failure shows the confirm label, because another
        // ConnectToServer would count to 4 and reset.
        const auto label = connectTries < mostTries ? StringKey::Button_retry : StringKey::Button_confirm;
        return ShowFailure(LocalizeSystem::GetText(StringKey::Connect_to_server_failed_5),
                           {this, &LoginPanel::StartHandshake}, LocalizeSystem::GetText(label));
    }
    ShowStage(key == 0 ? 9 : 10);
    RegisterDevice();
}

void LoginPanel::RegisterDevice() {
    // Runs once per connection, so a sign-in that requests credentials spends two of these tries
    // even when nothing fails.
    if (++registerTries > mostTries) return ResetLogin();
    Session().SendDataToServer(NetworkKey::DeviceSession, LoginRequestBuilder::BuildDevice(),
                               {this, &LoginPanel::OnRegisterDeviceReply}, replyTimeout, 1);
}

void LoginPanel::OnRegisterDeviceReply(int, int result) {
    // The paths part here. On the second connection isAutoLogin is already true, so the new
    // credentials are used instead of requested again.
    if (result == 0) return isAutoLogin ? LogIn() : RequestCredentials();
    NetworkManager::ShowErrorPopup(NetworkKey::DeviceSession, result,
                                   {.onConfirm = {this, &LoginPanel::RegisterDevice}});
}

void LoginPanel::RequestCredentials() {
    if (++credentialTries > mostTries || !FindProvider(selectedLoginType)) return ResetLogin();
    ShowStage(11);
    Session().RequestAccountCredentials(selectedLoginType, {this, &LoginPanel::OnCredentialsReply});
}

void LoginPanel::OnCredentialsReply(int, int result) {
    if (result == 0) {
        // Must be set before the game server is connected: otherwise OnRegisterDeviceReply would
        // request credentials again until the tries ran out.
        isAutoLogin = true;
        SaveLoadData::Data.LastLoginType = selectedLoginType;
        Session().Disconnect();
        ShowStage(12);
        return Session().ConnectGameServer({this, &LoginPanel::OnConnectResult});
    }
    // Silence says nothing about the account, so only this request is repeated, within the limit
    // of credentialTries.
    if (result == NetworkManager::ServerNotRespondCode) {
        return NetworkManager::ShowErrorPopup(selectedLoginType, result,
                                              {.onConfirm = {this, &LoginPanel::RequestCredentials}});
    }
    // For other providers the same reason falls through to FailLogin, since starting over is
    // offered to guests only.
    if (result == Reason::LinkedElsewhere && selectedLoginType == NetworkKey::LoginGuest)
        return AskToBeginAnew();
    // Takes the path of a failed provider, which resets the panel and shows that provider's own
    // text.
    if (result == Reason::UnverifiedProvider) return OnSignInResult(false);
    FailLogin(selectedLoginType, result);
}

/// The server knows the guest from another device: this one's id was lost.
void LoginPanel::AskToBeginAnew() {
    // The panel is reset before the question, so declining needs no callback.
    ResetLogin();
    const ConfirmPopupData question{
        .content = LocalizeSystem::GetText(StringKey::Device_lost_player),
        .confirmText = LocalizeSystem::GetText(StringKey::Button_yes),
        .onConfirm = {this,
                      [this] {
                          // The old account and record must go before the new sign-in starts, or
                          // it would begin with the player just given up.
                          AuthenticationService::DeleteAccount();
                          SaveLoadData::CreateDefault();
                          SignInWithButton(NetworkKey::LoginGuest);
                      }},
        .showCancelButton = true,
    };
    UiManager::Instance->ShowPopup<ConfirmPopup>({.data = question});
}

void LoginPanel::LogIn() {
    ShowStage(13);
    Session().SendJsonToServer(NetworkKey::Login, LoginRequestBuilder::BuildLoginJson(),
                               {this, &LoginPanel::OnLoginReply}, RemoteConfigManager::Config->LTO, 1);
}

void LoginPanel::OnLoginReply(int, int result) {
    // The server still holds a session for this account. It is logged out and the panel is reset,
    // so the player has to start the login again.
    if (result == Reason::SignedIn) {
        ShowStage(15);
        return Session().Logout({this, &LoginPanel::OnLogoutReply});
    }
    if (result != 0) {
        // Only a real refusal speaks against the saved name and password. An unknown account is
        // handled in FailLogin, and a silent server or closed socket proves nothing, so the
        // credentials survive those.
        const bool isRefused = result != Reason::UnknownAccount &&
                               result != NetworkManager::ServerNotRespondCode &&
                               result != NetworkManager::SocketNotOpenCode;
        // With both empty, LeadsToSavedLogin answers false, so a later button press can request
        // new credentials.
        if (isRefused && isAutoLogin) SaveLoadData::Data.LastUsername = SaveLoadData::Data.LastPassword = "";
        return FailLogin(NetworkKey::Login, result);
    }

    ShowStage(14);
    // Sent without a callback: the sign-in neither waits for this reply nor fails with it.
    Session().SendDataToServer(NetworkKey::DailyLogin, nullptr, {}, replyTimeout, 1);
    // Without player data there is no character yet, so the panel for creating one is preloaded
    // instead of the lobby. Both ways meet in FinishSignIn.
    if (NetworkManager::PlayerData) {
        Session().LoadPlayerData({this, &LoginPanel::OnPlayerDataLoaded});
    } else {
        UiManager::Instance->PreloadPopup<CreateCharacterPanel>({this, &LoginPanel::FinishSignIn});
    }
    AuthenticationServiceManager::Instance->SyncLinkedAccounts();
}

// Decides when the buttons return. A refusal resets the panel at once and its popup has nothing
// left to do; in the other cases the reset waits for the confirm button.
void LoginPanel::FailLogin(int key, int result) {
    const Callback<> reset = {this, &LoginPanel::ResetLogin};
    if (result == NetworkManager::SocketNotOpenCode)
        return ShowFailure(LocalizeSystem::GetText(StringKey::Connect_to_server_failed_3), reset);
    // The saved account does not exist on the server, so keeping its record would repeat this
    // failure.
    if (result == Reason::UnknownAccount) SaveLoadData::CreateDefault();
    const bool isRefused = result != Reason::UnknownAccount && result != NetworkManager::ServerNotRespondCode;
    if (isRefused) ResetLogin();
    NetworkManager::ShowErrorPopup(key, result, {.onConfirm = isRefused ? Callback<>() : reset});
}

// The result is ignored, since the panel returns to its buttons either way, after a short delay.
void LoginPanel::OnLogoutReply(int, int) { CallAfter(1, {this, &LoginPanel::ResetLogin}); }

void LoginPanel::OnPlayerDataLoaded(int key, int result) {
    // FinishSignIn waits for the lobby panel to be preloaded. On failure the message carries the
    // key, not the result.
    if (result == 0) return UiManager::Instance->PreloadPopup<LobbyPanel>({this, &LoginPanel::FinishSignIn});
    ShowFailure(Join(LocalizeSystem::GetText(StringKey::Confirm_get_inventory_failed_2), "(",
                     std::to_string(key), ")"),
                {this, &LoginPanel::ResetLogin});
}

// A guest whom the device does not remember cannot come back.
void LoginPanel::FinishSignIn() {
    // A failed save does not block the player: retry comes back here as often as wanted, and skip
    // enters the lobby with the record unsaved.
    if (SaveLoadData::Save()) return GoToLobby();
    const ConfirmPopupData question{.content = LocalizeSystem::GetText(StringKey::Device_is_full),
                                    .confirmText = LocalizeSystem::GetText(StringKey::Button_retry),
                                    .onConfirm = {this, &LoginPanel::FinishSignIn},
                                    .showCancelButton = true,
                                    .cancelText = LocalizeSystem::GetText(StringKey::Skip),
                                    .onCancel = {this, &LoginPanel::GoToLobby}};
    UiManager::Instance->ShowPopup<ConfirmPopup>({.data = question});
}

void LoginPanel::GoToLobby() {
    ShowStage(16);
    IsOpen = false;
    AuthenticationServiceManager::Instance->OnGameLoginCompleted();
    ChangeSceneManager::Instance->GoToMainMenu();
}
