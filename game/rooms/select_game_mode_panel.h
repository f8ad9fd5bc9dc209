#pragma once

#include "game/rooms/select_game_mode_element.h"
#include "game/ui/game_popup.h"

/// Chooses what the play button of the lobby searches. One of the cards leads to the rooms of players.
class SelectGameModePanel : public GamePopup {
public:
    static inline Ref<SelectGameModeElement> selectedElement;

    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void Click_SelectGameModeDone();

private:
    void OnCreated() override { windows = row->GetAllBelow<SelectGameModeElement>(); }
    void Update() override;

    Ref<Object> row;
    std::vector<Ref<SelectGameModeElement>> windows;  // side by side; the chosen one is wider
};
