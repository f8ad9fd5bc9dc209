/*
 * Links an account in two steps, first at the authentication service and then at the game server,
 * with a loading screen over both. Start keeps the type and the callback, which the later replies
 * use, so one component serves one link at a time. Only when both steps give 0 is the id recorded
 * and Finish called; a failure ends in a popup, except for a closed socket, which ends silently.
 */
#include "game/settings/account_link.h"

#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/data/account_records.h"
#include "game/net/network_manager.h"
#include "game/social/friend_manager.h"
#include "game/startup/authentication_service_manager.h"
#include "game/startup/game_manager.h"
#include "game/texts/confirm_popup.h"
#include "game/texts/toast_manager.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/toast_manager.h"
#include "game/ui/ui_manager.h"

COMPONENT(AccountLink)

namespace {

// The code 10003 gets its own text without a number. Any other result, say 7, shows the general
// text followed by " (7)", so that the player can report it.
void TellOfFailure(int result) {
    constexpr int linkedToOtherPlayer = 10003;  // of the authentication service
    const auto failure =
        LocalizeSystem::GetText(StringKey::Link_account_failed) + " (" + std::to_string(result) + ")";
    const ConfirmPopupData notice{
        .content = result == linkedToOtherPlayer
                       ? LocalizeSystem::GetText(StringKey::Account_linked_to_other_player)
                       : failure,
    };
    UiManager::Instance->ShowPopup<ConfirmPopup>({.data = notice, .isShowLoading = false});
}

}  // namespace

void AccountLink::Start(int loginType, Callback<int> onLinked) {
    linkType = loginType;
    this->onLinked = std::move(onLinked);
    // The reply to a former try was lost, and the server has told of the link since.
    const auto& id = AuthenticationServiceManager::LinkedId(loginType);
    // An empty id counts as not linked, so it must be ruled out before the comparison. On a match
    // Finish runs at once, with no loading screen and no request.
    if (!id.empty() && id == AuthenticationServiceManager::GetPlayerId()) return Finish();
    GameManager::Instance->ShowLoading(true, 0, false);
    AuthenticationServiceManager::Instance->Link(loginType, {this, &AccountLink::OnLinkAccountResult});
}

void AccountLink::OnLinkAccountResult(int result, const Shared<LinkAccountRequest>& request) {
    if (result == 0) {
        // The loading screen stays up here, since the server still has to answer;
        // OnLinkAccountReply takes it down.
        NetworkManager::Instance->SendDataToServer(NetworkKey::LinkAccount, *request,
                                                   {this, &AccountLink::OnLinkAccountReply}, 5, 1);
    } else {
        GameManager::Instance->ShowLoading(false, 0, false);
        TellOfFailure(result);
    }
}

void AccountLink::OnLinkAccountReply(int, int result) {
    GameManager::Instance->ShowLoading(false, 0, false);
    if (result == NetworkManager::SocketNotOpenCode) return;  // the way back tells whether it is linked
    if (result != 0) return TellOfFailure(result);
    // The id is recorded before Finish, so that the callback already finds the service linked.
    AuthenticationServiceManager::LinkedId(linkType) = AuthenticationServiceManager::GetPlayerId();
    Finish();
}

void AccountLink::Finish() {
    onLinked(linkType);
    // Only a player who has not signed up for the friend service is signed up here, and his login
    // type is stored before that call.
    if (!SaveLoadData::Data.IsSignedUpFriendService) {
        SaveLoadData::Data.LastLoginType = linkType;
        FriendManager::SignUpFriendService();
    }
    ToastManager::SayDone(StringKey::Toast_link_account_success);
}
