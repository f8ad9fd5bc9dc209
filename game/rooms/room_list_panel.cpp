/*
 * Keeps the server's last list of rooms and shows a part of it. RequestRoomList asks,
 * OnRoomListReply stores the answer, and either Search or OnFilterTabChanged picks from it; both
 * end in ShowRooms, unless Search must first ask the server for a number. The tab index holds the
 * mode of the view, with noTab standing for a search. The refresh button is also a gate: while it
 * is hidden, Update does not ask by itself.
 */
#include "game/rooms/room_list_panel.h"

#include "engine/data/text.h"
#include "engine/time/delayed_call.h"
#include "engine/time/time.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/data/game_data.h"
#include "game/data/remote_config_manager.h"
#include "game/data/room_records.h"
#include "game/net/network_manager.h"
#include "game/rooms/setting_room_panel.h"
#include "game/texts/network_error_code.h"
#include "game/texts/private_room.h"
#include "game/ui/rows.h"
#include "game/ui/ui_manager.h"
#include "rules/game_modes.h"

COMPONENT(RoomListPanel, filterModeTabGroup, refreshButton, searchRoomInput, loadingData, loadingDataText,
          roomListScrollView, roomElementTemplate, Click_Refresh, Click_Search, Click_CreateRoom)

namespace {

constexpr float replySeconds = 5;
constexpr float pauseSeconds = 5;  // before the list may be asked for again
constexpr int noTab = -1;          // a number is searched, which a new answer does not end

bool IsOfTab(const ListedRoomRecord& room, int tab) {
    // Tab 0 takes rooms of all modes; the others take the mode whose number equals the tab's.
    return tab == 0 || NumberInRooms(room.GameMode) == tab;
}

}  // namespace

void RoomListPanel::OnCreated() {
    refreshInterval = RemoteConfigManager::Config->TARLR;
    const auto showTab = [this](int tab) {
        // Only a change of tab scrolls back to the start. A new answer calls OnFilterTabChanged
        // directly, so the player keeps his place in the list.
        roomListScrollView->content->anchoredPosition = {};
        OnFilterTabChanged(tab);
    };
    filterModeTabGroup->SetListeners({this, showTab});
    const auto askAgain = [this] {  // meanwhile it could only fail
        if (object->IsActive()) RequestRoomList();
    };
    GameEventHub::Register(GameEvent::Reconnect_Done, {this, askAgain});
}

void RoomListPanel::Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool) {
    GamePopup::Show(hidePrevious, std::move(data), std::move(onClosed), false);
    GameData::LoadGameplayData({});  // a new room waits for it
    ShowAllRooms();
}

void RoomListPanel::OnRevealed(Any) { ShowAllRooms(); }

void RoomListPanel::ShowAllRooms() {
    searchRoomInput->text.clear();
    filterModeTabGroup->SelectTab(0, true);
    // A list that is 3 seconds old is shown again as it is; from 5 seconds on, or without a list,
    // the server is asked.
    if (!roomListData || SecondsSinceRefresh() >= pauseSeconds) RequestRoomList();
}

void RoomListPanel::Update() {
    // The button is hidden while a request is out and during the pause after it; without this test
    // Update would ask again and again until the answer came. A failure does not move
    // lastRefreshTime, so once the interval has passed, the next try follows as soon as the button
    // is back.
    if (refreshButton->IsActive() && SecondsSinceRefresh() >= refreshInterval) RequestRoomList();
}

double RoomListPanel::SecondsSinceRefresh() const { return Time::RealNow() - lastRefreshTime; }

// ---- The server's list

void RoomListPanel::RequestRoomList() {
    ShowStatus(StringKey::Load_room_list);
    refreshButton->SetActive(false);
    // A call left from the last answer would bring the button back in the middle of this request.
    CancelCalls({this, &RoomListPanel::ShowRefreshButton});
    NetworkManager::Instance->SendDataToServer(NetworkKey::RoomList, nullptr,
                                               {this, &RoomListPanel::OnRoomListReply}, replySeconds, 1);
}

void RoomListPanel::OnRoomListReply(int, int resultCode) {
    if (resultCode == 0) {
        roomListData = NetworkManager::Instance->RoomListRespondData;
        lastRefreshTime = Time::RealNow();
        // The view stays what it was: a search is run again on the new list, and a tab is filtered
        // again.
        const int tab = filterModeTabGroup->CurrentIndex();
        tab == noTab ? Search() : OnFilterTabChanged(tab);
    } else {
        // The older list is kept, so choosing a tab still shows its rooms.
        ShowStatus(StringKey::Error_Code__100);
    }
    CallAfter(pauseSeconds, {this, &RoomListPanel::ShowRefreshButton});
}

// ---- What is seen of it

void RoomListPanel::ShowStatus(TextKey text) {
    loadingData->SetActive(true);
    loadingDataText->text = LocalizeSystem::GetText(text);
    roomListScrollView->object->SetActive(false);
}

/// Without a number it finds all rooms.
RoomListPanel::Rooms RoomListPanel::FindRooms() const {
    // Only the vector is copied. Filtering leaves the stored list whole, while the records are
    // shared, so what a row notes in them is still there the next time.
    auto rooms = roomListData->LR;
    int number = 0;
    if (ReadNumber(searchRoomInput->text, number))
        std::erase_if(rooms, [&](const auto& room) { return room->RID != number; });
    return rooms;
}

/// A friend may have opened his room since the last answer, or the list has had no place for it.
void RoomListPanel::Search() {
    const auto rooms = FindRooms();
    int number = 0;
    // The server is asked only for a number that the stored list lacks; an empty result for such a
    // number is not yet the answer.
    if (!rooms.empty() || !ReadNumber(searchRoomInput->text, number)) return ShowRooms(rooms);
    ShowStatus(StringKey::Load_room_list);
    NetworkManager::Instance->SendDataToServer(NetworkKey::FindRoom, FindRoomRequest{number},
                                               {this, &RoomListPanel::OnFindRoomReply}, replySeconds, 1);
}

void RoomListPanel::OnFindRoomReply(int, int resultCode) {
    // The found room joins the stored list, so its tab shows it too. The next full answer replaces
    // that list, and a search that is still open then asks for the room again.
    if (resultCode == 0 && FindRooms().empty())  // he may have asked twice
        std::ranges::copy(NetworkManager::Instance->RoomListRespondData->LR,
                          std::back_inserter(roomListData->LR));
    if (filterModeTabGroup->CurrentIndex() != noTab) return;  // he looks at others by now
    resultCode == 0 ? ShowRooms(FindRooms()) : ShowStatus(StringKey::Error_Code__100);
}

void RoomListPanel::ShowRooms(Rooms rooms) {
    // Rooms that are over are dropped here, among them those that RoomElement marked after a
    // refusal, and so are rooms that a row could not draw.
    std::erase_if(rooms, [](const auto& room) {
        return room->ST == RoomState::Result || room->ST == RoomState::Cancel || !RoomElement::CanShow(*room);
    });
    FillRows(roomElements, roomElementTemplate, roomListScrollView->content->object, rooms,
             [](RoomElement& row, const auto& room) { row.SetRoomData(room); });
    // This looks at what is left after the filter, so a tab whose rooms are all over reads as
    // empty.
    if (rooms.empty()) return ShowStatus(StringKey::Empty_room);
    loadingData->SetActive(false);
    roomListScrollView->object->SetActive(true);
}

void RoomListPanel::OnFilterTabChanged(int tab) {
    // Tabs can be changed before the first answer. The status stays then, and OnRoomListReply uses
    // the tab that is chosen by that time.
    if (!roomListData) return;
    auto rooms = roomListData->LR;
    std::erase_if(rooms, [&](const auto& room) { return !IsOfTab(*room, tab); });
    ShowRooms(rooms);
}

// ---- Buttons

void RoomListPanel::Click_Refresh() { RequestRoomList(); }

/// What is found is of no tab, so that each leads back from it.
void RoomListPanel::Click_Search() {
    if (!roomListData) return;
    int number = 0;
    // Text without a number leads to tab 0, which fits Search, as that finds all rooms then.
    filterModeTabGroup->SetCurrentTab(ReadNumber(searchRoomInput->text, number) ? noTab : 0, true);
    Search();
}

void RoomListPanel::Click_CreateRoom() {
    UiManager::Instance->ShowPopup<SettingRoomPanel>({.data = SettingRoomPanel::OpenModeCreate});
}
