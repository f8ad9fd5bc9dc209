#include "game/events/result_popup.h"

#include "game/lobby/lobby_panel.h"
#include "game/net/network_manager.h"
#include "game/startup/game_manager.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/ui_manager.h"

COMPONENT(ResultPopup, scrollRect)

void ResultPopup::Claim(int key) {
    if (IsClosing()) return;
    GameManager::ShowLoading(true);
    NetworkManager::Instance->SendDataToServer(key, nullptr, {this, &ResultPopup::OnClaimReply}, 5, 1);
}

void ResultPopup::OnClaimReply(int key, int resultCode) {
    GameManager::ShowLoading(false);
    // The reply may only be late. If the server has not paid yet, it tells the result at the next sign-in.
    if (resultCode == NetworkManager::ServerNotRespondCode) ForgetResults();
    if (resultCode != 0)
        return NetworkManager::ShowErrorPopup(
            key, resultCode, ConfirmPopupData{.onConfirm = {this, &ResultPopup::CloseWhenOnTop}});
    if (const auto lobby = UiManager::Instance->GetPopup<LobbyPanel>())
        lobby->CheckMail();  // brings the reward
    ForgetResults();
    Close(true);
}

/// Only the popup on top tells whoever waits for its end.
Routine ResultPopup::CloseWhenOnTop() {
    co_await Until([this] { return GetTop() == this; });
    Close(true);
}

void ResultPopup::ScrollTo(std::ptrdiff_t row) {
    scrollRect->content->anchoredPosition.y = static_cast<float>(row - 2) * rowHeight;
}
