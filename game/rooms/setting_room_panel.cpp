/*
 * Lets the player choose mode, map and password, either for a new room or for the one he hosts.
 * Show picks the purpose by the number it is given and reveals the matching button. A change of
 * tab refills the map list and picks its first map, so the selection belongs to the mode shown.
 * Both buttons check the selection and then gather it with Chosen, which needs a selected map.
 */
#include "game/rooms/setting_room_panel.h"

#include <ranges>

#include "game/data/game_data.h"
#include "game/data/room_records.h"
#include "game/net/network_manager.h"
#include "game/net/room_settings.h"
#include "game/rooms/room_entrance.h"
#include "game/startup/game_manager.h"
#include "game/texts/private_room.h"
#include "game/texts/toast_manager.h"
#include "game/ui/rows.h"
#include "game/ui/toast_manager.h"
#include "game/ui/ui_manager.h"
#include "rules/game_modes.h"

COMPONENT(SettingRoomPanel, gameModeTabGroup, mapListScrollView, mapElementTemplate, roomPasswordInput,
          createRoomButton, saveRoomSettingButton, Click_CreateRoom, Click_SaveRoomSetting)

void SettingRoomPanel::OnCreated() {
    gameModeTabGroup->SetListeners({this, &SettingRoomPanel::OnGameModeTabChanged});
}

void SettingRoomPanel::Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool) {
    // Read before data is moved on to the base class, after which it could be empty.
    const auto mode = data.As<int>();
    GamePopup::Show(hidePrevious, std::move(data), std::move(onClosed), false);
    createRoomButton->SetActive(mode && *mode == OpenModeCreate);
    saveRoomSettingButton->SetActive(mode && *mode == OpenModeEdit);
    if (saveRoomSettingButton->IsActive()) return ShowRoom();
    if (!createRoomButton->IsActive()) return;
    gameModeTabGroup->SelectDefaultTab();
    roomPasswordInput->text.clear();
}

void SettingRoomPanel::ShowRoom() {
    const auto room = NetworkManager::Instance->RoomInfoRespondData;
    if (!room) return Close(false);  // he has just left it
    selectedGameMode = room->GameMode;
    gameModeTabGroup->SetCurrentTab(NumberInRooms(room->GameMode), true);
    roomPasswordInput->text = room->Password;
    // The list is filled for the room's mode before its map is looked up, since the map number is
    // an index into these cells.
    RefreshMapList();
    if (room->MId >= 0 && room->MId < std::ssize(mapElements)) SelectMap(mapElements[room->MId]);
}

// ---- Modes and their maps

void SettingRoomPanel::OnGameModeTabChanged(int tabIndex) {
    selectedGameMode = ModeInRooms(tabIndex);
    RefreshMapList();
    if (!mapElements.empty()) SelectMap(mapElements[0]);
}

void SettingRoomPanel::RefreshMapList() {
    const auto mode = GameData::GameModeDatas.find(selectedGameMode);
    // A mode without data gives an empty list instead of a failed lookup.
    const int count =
        mode == GameData::GameModeDatas.end() ? 0 : static_cast<int>(mode->second->mapNames.size());
    // The cells are numbered from 0, so three maps give 0, 1 and 2. That number is what the server
    // gets as the map id.
    FillRows(mapElements, mapElementTemplate, mapListScrollView->content->object, std::views::iota(0, count),
             [this](MapElement& cell, int map) {
                 cell.Setup(selectedGameMode, map, {this, &SettingRoomPanel::SelectMap});
             });
}

void SettingRoomPanel::SelectMap(const Ref<MapElement>& cell) {
    if (selectedMapElement) selectedMapElement->SetSelected(false);
    selectedMapElement = cell;
    cell->SetSelected(true);
}

// More than a question: without a map it also tells the player so. Callers just have to stop.
bool SettingRoomPanel::HasSelectedMap() const {
    if (!selectedMapElement) ToastManager::Say(StringKey::Toast_not_select_map);
    return bool(selectedMapElement);
}

// Fills any record that has these three fields: the two requests and the news that is applied
// locally after saving. Call it after HasSelectedMap, because the selected cell is used unchecked.
template <class Record>
Record SettingRoomPanel::Chosen() const {
    Record record;
    record.GID = NameOf(selectedGameMode);
    record.MID = selectedMapElement->MapIndex();
    record.PS = roomPasswordInput->text;
    return record;
}

// ---- A new room

void SettingRoomPanel::Click_CreateRoom() {
    if (!HasSelectedMap()) return;
    // A room is not requested until the gameplay data has loaded; the player is offered another
    // try at loading instead.
    if (GameData::LoadGameplayDataState != GameData::LoadGameplayDataState_LoadSuccess)
        return GameManager::OfferToLoadAgain({GameManager::Instance, &GameManager::LoadGameplayData});
    SendCreateRoom();
}

/// The room takes the place of this screen.
void SettingRoomPanel::SendCreateRoom() {
    RoomEntrance::Instance->Enter(NetworkKey::CreateRoom, Chosen<CreateRoomRequest>(),
                                  {.onOpening = {this, &SettingRoomPanel::CloseImmediately}});
}

// ---- The room that is there

void SettingRoomPanel::Click_SaveRoomSetting() {
    if (!HasSelectedMap()) return;
    const auto room = NetworkManager::Instance->RoomInfoRespondData;
    if (!room) {  // lost with the connection
        ToastManager::Say(StringKey::Room_not_available);
        return Close(true);
    }
    // If mode, map and password are all as before, the screen closes without troubling the server.
    const bool isChanged = selectedGameMode != room->GameMode ||
                           selectedMapElement->MapIndex() != room->MId ||
                           roomPasswordInput->text != room->Password;
    isChanged ? SendSaveRoomSetting() : Close(true);
}

void SettingRoomPanel::SendSaveRoomSetting() {
    GameManager::ShowLoading(true);
    NetworkManager::Instance->SendDataToServer(NetworkKey::RoomSettings, Chosen<RoomSettingsRequest>(),
                                               {this, &SettingRoomPanel::OnSaveRoomSettingReply}, 5, 1);
}

void SettingRoomPanel::OnSaveRoomSettingReply(int key, int resultCode) {
    GameManager::ShowLoading(false);
    // After an error the screen stays open with its entries, so the host can try again.
    if (resultCode != 0) return NetworkManager::ShowErrorPopup(key, resultCode);
    // The session's record takes the new settings before this screen hides, because the room below
    // redraws itself from that record when revealed. The room may have been lost while the answer
    // was awaited.
    if (const auto& room = NetworkManager::Instance->RoomInfoRespondData)
        TakeRoomSettings(*room, Chosen<RoomSettingsChangedNews>());
    Hide(true);
}
