#pragma once

#include "game/core/save_load_data.h"
#include "game/net/network_manager.h"
#include "game/startup/change_scene_manager.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/ui_manager.h"

/// The connection was lost before the reply: once the account is read anew, the player sees what has come all
/// the same.
Task<> RevealAfterLoss();

/// For ShowErrorPopup: what had no answer may have been done, and paid for, so the account is read anew.
/// What has come with it is marked as new.
inline ConfirmPopupData ReadAnewIfLost(int resultCode) {
    ConfirmPopupData notice;
    const auto readAnew = [] {
        SaveLoadData::RecordPlayerProgress();
        ChangeSceneManager::BackToStart();
    };
    if (resultCode < 0) notice.onConfirm = +readAnew;
    return notice;
}

/// The same for what shows the player something new: when the reply has come by the time he has read the
/// notice, it is taken as if it had been in time. The slot is where the session keeps it.
template <class Reply>
ConfirmPopupData TakeIfLate(int key, int resultCode, Shared<Reply> SessionData::*slot,
                            const NetworkMessageHandler& onReply, ConfirmPopupData notice) {
    if (resultCode == NetworkManager::SocketNotOpenCode) RevealAfterLoss();
    if (resultCode != NetworkManager::ServerNotRespondCode) return notice;
    const auto session = NetworkManager::Instance;
    (*session).*slot = nullptr;
    const auto take = [=, ifLost = notice.onConfirm, player = NetworkManager::PlayerData] {
        const auto reply = (*session).*slot;
        const bool isReadAnew = player != NetworkManager::PlayerData;  // after a lost connection
        if (!reply || isReadAnew) return ifLost();
        UiManager::Instance->GetPopup<ConfirmPopup>()->Hide(nullptr);  // what lies below may close, too
        onReply(key, reply->EC, "");
    };
    notice.onConfirm = {session, take};
    return notice;
}
