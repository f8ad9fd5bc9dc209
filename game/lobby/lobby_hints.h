#pragma once

#include "engine/object/object.h"

class LobbyPanel;
class MatchSearch;

/// Shows new players where it goes on: to the next match, to what they own, to the rewards of the road.
class LobbyHints : public Component {
public:
    void Show();
    void ShowRoad();
    void HideRoad();

private:
    void OnDisabled() override { HideRoad(); }
    void ShowAutoMatch();
    void ShowInventory();

    Ref<LobbyPanel> panel;
    Ref<MatchSearch> search;
    Ref<Object> buttonAutoMatch, buttonInventory;
};
