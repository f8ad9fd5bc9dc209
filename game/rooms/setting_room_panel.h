#pragma once

#include "engine/canvas/input_field.h"
#include "engine/canvas/scroll_view.h"
#include "game/rooms/map_element.h"
#include "game/ui/game_popup.h"
#include "game/ui/tab_group.h"

/// Mode, map and password of a room, before it is made and afterwards. It closes with a result when they have
/// changed.
class SettingRoomPanel : public GamePopup {
public:
    // What it is opened with
    static constexpr int OpenModeCreate = 1;
    static constexpr int OpenModeEdit = 2;

    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;

    void Click_CreateRoom();
    void Click_SaveRoomSetting();

private:
    void OnCreated() override;
    void ShowRoom();
    void OnGameModeTabChanged(int tabIndex);
    void RefreshMapList();
    void SelectMap(const Ref<MapElement>& cell);
    bool HasSelectedMap() const;

    void SendCreateRoom();
    void SendSaveRoomSetting();
    void OnSaveRoomSettingReply(int key, int resultCode);
    /// What the player has chosen, as one of the records that have it.
    template <class Record>
    Record Chosen() const;

    Ref<TabGroup> gameModeTabGroup;
    Ref<ScrollView> mapListScrollView;
    Ref<MapElement> mapElementTemplate;
    Ref<InputField> roomPasswordInput;
    Ref<Object> createRoomButton, saveRoomSettingButton;

    std::vector<Ref<MapElement>> mapElements;
    GameMode selectedGameMode = GameMode::TEAM_DEATH_PRACTICE;
    Ref<MapElement> selectedMapElement;
};
