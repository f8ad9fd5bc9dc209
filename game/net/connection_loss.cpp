#include "engine/data/text.h"
#include "engine/time/time.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/match/gameplay_controller.h"
#include "game/match/reconnect_popup.h"
#include "game/net/network_manager.h"
#include "game/net/result_text.h"
#include "game/social/friend_manager.h"
#include "game/startup/authentication_service_manager.h"
#include "game/startup/change_scene_manager.h"
#include "game/startup/firebase_manager.h"
#include "game/startup/game_manager.h"
#include "game/startup/login_panel.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/disconnect_popup.h"
#include "game/ui/ui_manager.h"

namespace {

bool IsAppInactive() { return GameManager::Instance && GameManager::Instance->IsAppInactive(); }

}  // namespace

bool NetworkManager::IsPlayerActive() const { return Time::RealNow() - lastTouchTime <= 600; }

void NetworkManager::OfferReconnect(const std::string& place) {
    if (ReconnectPopup::IsReconnecting) return;
    FirebaseManager::LogEvent("reconnect_show", "reconnect_show", "NetworkManager " + place);
    UiManager::Instance->ShowPopup<ReconnectPopup>();
}

// The connection broke.
void NetworkManager::OnWebSocketError(const Shared<WebSocket>& socket) {
    if (GameManager::IsInPlatformFlow || !webSocket || socket != webSocket) return;
    FriendManager::SetPresence(Availability::Offline);
    if (isKicked || SaveLoadData::Data.IsLogOut) return;
    TellOfLoss("OnWebSocketError");
    if (ChangeSceneManager::CurrentSceneType == SceneType::Gameplay) {
        WriteNetworkReport();
        UploadNetworkPluginLog();
    }
}

// The server ended it.
void NetworkManager::OnWebSocketClosed(const Shared<WebSocket>& socket) {
    if (GameManager::IsInPlatformFlow || !webSocket || socket != webSocket) return;
    if (isKicked || SaveLoadData::Data.IsLogOut) return;
    TellOfLoss("OnWebSocketClosed");
}

void NetworkManager::TellOfLoss(const std::string& place) {
    if (isConnecting || !UiManager::isReady || DisconnectPopup::isOpen) return;
    ForgetWaiting();
    if (GameManager::Instance) GameManager::Instance->ShowLoading(false, 0, true);  // nobody else ends it
    if (LoginPanel::IsOpen || IsAppInactive() || !IsPlayerActive()) {
        UiManager::Instance->ShowPopup<DisconnectPopup>();
    } else {
        OfferReconnect(place);
    }
}

void NetworkManager::ShowLossWhileSending() {
    if (!UiManager::isReady || LoginPanel::IsOpen || !GameplayController::HasServer) return;
    if (isKicked) {
        ShowTakenOver();
    } else if (IsPlayerActive()) {
        OfferReconnect("SendDataToServer");
    } else {
        UiManager::Instance->ShowPopup<DisconnectPopup>();
    }
}

void NetworkManager::Logout(NetworkMessageHandler handler) {
    isLoggingOut = true;
    if (!handler) {
        GameManager::ShowLoading(true);
        handler = {this, &NetworkManager::OnLogoutCallback};
    }
    SendDataToServer(NetworkKey::Logout, nullptr, handler, 5, 1);
}

// The server closed the connection instead of answering.
void NetworkManager::FailLogout() {
    isLoggingOut = false;
    const auto isLogout = [](const auto& request) { return request.key == NetworkKey::Logout; };
    const auto request = std::ranges::find_if(pendingRequests, isLogout);
    if (request != pendingRequests.end()) GiveUp(PendingRequest(*request));
}

void NetworkManager::OnLogoutCallback(int key, int resultCode) {
    GameManager::ShowLoading(false);
    if (resultCode == SocketNotOpenCode || resultCode == ServerNotRespondCode) {
        if (!LoginPanel::IsOpen && UiManager::isReady && !DisconnectPopup::isOpen)
            OfferReconnect("OnLogoutCallback");
    } else if (resultCode != 0) {
        ShowErrorPopup(key, resultCode);
    } else {
        if (AuthenticationServiceManager::Instance) AuthenticationServiceManager::Instance->SignOut();
        SaveLoadData::Save();
        if (UiManager::Instance) UiManager::Instance->ShowPopup<LoginPanel>();
    }
}

void NetworkManager::ShowErrorPopup(int key, int resultCode) { ShowErrorPopup(key, resultCode, {}); }

void NetworkManager::ShowErrorPopup(int key, int resultCode, ConfirmPopupData data) {
    if (!UiManager::isReady) return;
    data.content = ResultText(resultCode);
    if (resultCode == ConnectionFailedCode) data.content += Join("(", std::to_string(key), ")");
    UiManager::Instance->ShowPopup<ConfirmPopup>({.data = data});
}
