/*
 * Lays the mode cards out in a row, redone every frame as their widths change, and on confirmation
 * stores the chosen mode or opens the room list.
 */
#include "game/rooms/select_game_mode_panel.h"

#include "engine/canvas/rect_transform.h"
#include "game/core/save_load_data.h"
#include "game/rooms/room_list_panel.h"
#include "game/ui/ui_manager.h"

COMPONENT(SelectGameModePanel, row, Click_SelectGameModeDone)

void SelectGameModePanel::Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool) {
    GamePopup::Show(hidePrevious, std::move(data), std::move(onClosed), false);
}

// They share the room by their widths, which change when another one is chosen.
void SelectGameModePanel::Update() {
    // Anchors are shares of the row. Widths 1, 1.34 and 1 sum to 3.34, so the middle card reaches
    // from about 0.30 to 0.70.
    float all = 0, before = 0;
    for (const auto& window : windows) all += window->width;
    for (const auto& window : windows) {
        const auto rect = window->object->Get<RectTransform>();
        rect->anchorMin.x = before / all;
        before += window->width;
        rect->anchorMax.x = before / all;
    }
}

void SelectGameModePanel::Click_SelectGameModeDone() {
    if (!selectedElement) return Close(true);
    const auto mode = selectedElement->GameModeType();
    // Not stored as the last mode, so the earlier choice stays.
    if (mode == GameMode::PRACTICE) return UiManager::Instance->ShowPopup<RoomListPanel>();
    SaveLoadData::Data.LastGameModePlay = mode;
    Close(true);
}
