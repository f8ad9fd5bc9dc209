#include "engine/data/text.h"
#include "engine/time/time.h"
#include "game/core/app_state.h"
#include "game/core/firebase_manager.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/data/account_records.h"
#include "game/data/reasons.h"
#include "game/data/room_records.h"
#include "game/net/network_manager.h"
#include "game/net/result_text.h"
#include "game/net/session_host.h"
#include "game/texts/confirm_popup.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/ui_manager.h"

/// Who comes back to a phone that has slept is active, however long that was.
bool NetworkManager::IsPlayerActive() const { return Time::Now() - lastTouchTime <= 600; }

void NetworkManager::OfferReconnect(const std::string& place) {
    if (SessionHost::Instance->IsReconnecting()) return;
    FirebaseManager::LogEvent("reconnect_show", "reconnect_show", "NetworkManager " + place);
    SessionHost::Instance->OfferReconnect();
}

/// Not while another screen tells of the loss already.
void NetworkManager::OfferReconnectOnce(const std::string& place) {
    const auto& host = *SessionHost::Instance;
    if (!host.IsSigningIn() && UiManager::isReady && !host.IsLossShown()) OfferReconnect(place);
}

// The connection broke.
void NetworkManager::OnWebSocketError(const Shared<WebSocket>& socket) {
    if (AppState::IsInPlatformFlow || !webSocket || socket != webSocket) return;
    SessionHost::Instance->SetPresence(false);
    if (isKicked || SaveLoadData::Data.IsLogOut) return;
    TellOfLoss("OnWebSocketError");
    if (SceneState::CurrentSceneType == SceneType::Gameplay) {
        WriteNetworkReport();
        UploadNetworkPluginLog();
    }
}

// The server ended it.
void NetworkManager::OnWebSocketClosed(const Shared<WebSocket>& socket) {
    if (AppState::IsInPlatformFlow || !webSocket || socket != webSocket) return;
    if (isKicked || SaveLoadData::Data.IsLogOut) return;
    TellOfLoss("OnWebSocketClosed");
}

void NetworkManager::TellOfLoss(const std::string& place) {
    if (isConnecting || !UiManager::isReady || SessionHost::Instance->IsLossShown()) return;
    if (AppState::Current) AppState::Current->ShowLoading(false, 0, true);  // nobody else ends it
    // Also when something else has the focus: who turns his WLAN off in the phone's quick settings plays on.
    if (SessionHost::Instance->IsSigningIn() || !IsPlayerActive()) {
        SessionHost::Instance->ShowLoss();
    } else {
        OfferReconnect(place);
    }
}

void NetworkManager::ShowLossWhileSending() {
    const auto& host = *SessionHost::Instance;
    if (!UiManager::isReady || host.IsSigningIn() || !AppState::HasServer) return;
    if (isKicked) {
        ShowTakenOver();
    } else if (IsPlayerActive()) {
        OfferReconnect("SendDataToServer");
    } else {
        SessionHost::Instance->ShowLoss();
    }
}

void NetworkManager::Logout(NetworkMessageHandler handler) {
    isLoggingOut = true;
    if (!handler) {
        AppState::ShowLoading(true);
        handler = {this, &NetworkManager::OnLogoutCallback};
    }
    SendDataToServer(NetworkKey::Logout, nullptr, handler, 5, 1);
}

void NetworkManager::OnLogoutCallback(int key, int resultCode) {
    AppState::ShowLoading(false);
    if (IsUnanswered(resultCode)) {
        OfferReconnectOnce("OnLogoutCallback");
    } else if (resultCode != 0) {
        ShowErrorPopup(key, resultCode);
    } else {
        SessionHost::Instance->OnLogout();
    }
}

void NetworkManager::ShowErrorPopup(int key, int resultCode) { ShowErrorPopup(key, resultCode, {}); }

void NetworkManager::ShowErrorPopup(int key, int resultCode, ConfirmPopupData data) {
    if (!UiManager::isReady || (Instance && Instance->isKicked)) return;
    // The popup that tells of the loss leads back, and the account is read anew on the way.
    if (resultCode == SocketNotOpenCode && !SessionHost::Instance->IsSigningIn()) return;
    const bool hasEnded =
        key == NetworkKey::EnterRoom && resultCode == Reason::NoRoom;  // a match, while he was away
    data.content = hasEnded ? LocalizeSystem::GetText(StringKey::The_match_was_over) : ResultText(resultCode);
    if (resultCode == ConnectionFailedCode) data.content += Join("(", std::to_string(key), ")");
    UiManager::Instance->ShowPopup<ConfirmPopup>({.data = data});
}
