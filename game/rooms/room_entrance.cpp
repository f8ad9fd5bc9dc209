/*
 * Brings the player from a request into an open room. Enter checks his equipment, calls Begin and
 * sends the request; then OnReply hears whether it was refused, and OnRoom receives the room
 * itself. A good reply only starts a timer, and GiveUp turns a room that fails to come into a
 * refusal. Whichever way it ends, Forget takes back the handlers, the timer and the loading
 * screen.
 */
#include "game/rooms/room_entrance.h"

#include "engine/time/delayed_call.h"
#include "game/data/reasons.h"
#include "game/data/room_records.h"
#include "game/lobby/lobby_panel.h"
#include "game/rooms/room_panel.h"
#include "game/startup/game_manager.h"
#include "game/texts/toast_manager.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/toast_manager.h"
#include "game/ui/ui_manager.h"

COMPONENT(RoomEntrance)

bool RoomEntrance::IsFitForMatch() {
    const auto check = LobbyPanel::CheckEquipmentForMatch(*NetworkManager::PlayerData);
    if (check.code != 0)
        UiManager::Instance->ShowPopup<ConfirmPopup>({.data = ConfirmPopupData{.content = check.text}});
    return check.code == 0;
}

void RoomEntrance::Begin(int key, Listeners listeners) {
    // An earlier request must be undone while askedKey still names it; afterwards its reply
    // handler could not be found any more.
    Forget();
    if (LobbyPanel::IsAutoMatching) UiManager::Instance->GetPopup<LobbyPanel>()->CancelAutoMatch();
    askedKey = key;
    this->listeners = std::move(listeners);
    GameManager::ShowLoading(true);
    // Enter sends after this, so the room is heard even if it comes before the reply.
    NetworkManager::Instance->AddResponseHandler(NetworkKey::Room, {this, &RoomEntrance::OnRoom});
}

void RoomEntrance::Forget() {
    const auto session = NetworkManager::Instance;
    if (!session) return;
    CancelCalls({this, &RoomEntrance::GiveUp});
    session->RemoveResponseHandler(NetworkKey::Room, {this, &RoomEntrance::OnRoom});
    // Without a pending request the loading screen is not ours, and switching it off could end
    // that of somebody else.
    if (askedKey == 0) return;
    session->RemoveResponseHandler(std::exchange(askedKey, 0), {this, &RoomEntrance::OnReply});
    GameManager::ShowLoading(false);
}

/// The reply only tells of refusals; the room itself comes as a message of its own.
void RoomEntrance::OnReply(int key, int resultCode) {
    // The room gets a time of its own: after a good reply at second 2, it is given up at second 7.
    if (resultCode == 0) return CallAfter(replySeconds, {this, &RoomEntrance::GiveUp});
    Forget();
    if (resultCode == NetworkManager::ServerNotRespondCode)  // it may still seat him
        NetworkManager::Instance->LeaveRoom(LeaveRoomRequest::LeaveRoomType_LoadDataGameplayFailed, {});
    const auto onRefused = listeners.onRefused;  // it may try again
    onRefused ? onRefused(resultCode) : TellRefusal(key, resultCode);
}

// The key is passed by value, so OnReply still has it after Forget has set askedKey to 0.
void RoomEntrance::GiveUp() { OnReply(askedKey, NetworkManager::ServerNotRespondCode); }

void RoomEntrance::OnRoom(int key, int resultCode) {
    Forget();
    if (resultCode != 0) return NetworkManager::ShowErrorPopup(key, resultCode);
    const auto panel = UiManager::Instance->GetPopup<RoomPanel>();
    // A panel that is already open starts over with the new room instead of being shown twice;
    // onOpening is not called then.
    if (panel && panel->IsOpen()) return panel->Begin();
    UiManager::Instance->ShowPopup<RoomPanel>({.loadPopupDone = listeners.onOpening});
}

void RoomEntrance::TellRefusal(int key, int resultCode) {
    if (resultCode == Reason::RoomFull) return ToastManager::Say(StringKey::Toast_room_is_full);
    // The text of this number is that of a full inventory.
    if (resultCode == Reason::RoomClosed) return ToastManager::Say(StringKey::Toast_cannot_join_room_playing);
    NetworkManager::ShowErrorPopup(key, resultCode);
}
