#pragma once

#include "engine/canvas/input_field.h"
#include "engine/canvas/scroll_view.h"
#include "game/core/string_key.h"
#include "game/rooms/room_element.h"
#include "game/ui/game_popup.h"
#include "game/ui/tab_group.h"

/// The rooms in which players wait for others. The list is as old as the last answer of the server, which is
/// asked again every minute.
class RoomListPanel : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void OnRevealed(Any result) override;

    void Click_Refresh();
    void Click_Search();
    void Click_CreateRoom();

    void OnRoomListReply(int key, int resultCode);

private:
    using Rooms = std::vector<Shared<ListedRoomRecord>>;

    void OnCreated() override;
    void Update() override;

    void ShowAllRooms();
    void RequestRoomList();
    void ShowRefreshButton() { refreshButton->SetActive(true); }
    Rooms FindRooms() const;
    void Search();
    void OnFindRoomReply(int key, int resultCode);
    void ShowRooms(Rooms rooms);
    void ShowStatus(TextKey text);
    void OnFilterTabChanged(int tab);
    double SecondsSinceRefresh() const;

    Ref<TabGroup> filterModeTabGroup;
    Ref<Object> refreshButton;
    Ref<InputField> searchRoomInput;
    Ref<Object> loadingData;
    Ref<Text> loadingDataText;
    Ref<ScrollView> roomListScrollView;
    Ref<RoomElement> roomElementTemplate;

    double lastRefreshTime = 0;
    Shared<RoomListReply> roomListData;  // none until the server has answered
    std::vector<Ref<RoomElement>> roomElements;
    int refreshInterval = 60;  // seconds
};
