#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/text.h"
#include "game/core/game_event_hub.h"

/// Tells for a moment what happens elsewhere: a friend has come, a racer has gone past the player.
class LobbyNotices : public Component {
private:
    void OnEnabled() override;
    void OnDisabled() override;
    std::vector<std::pair<GameEvent, GameEventCallback>> Listeners();
    void ShowFriendOnline(const Any& payload);
    void HideFriendOnline() { notifyFriendOnline->SetActive(false); }
    void ShowRaceInform(const Any& payload);
    void HideRaceInform() { raceInform->SetActive(false); }

    Ref<Object> notifyFriendOnline;
    Ref<Image> friendRankIcon;
    Ref<Text> friendNameText;
    std::vector<Color> friendNameTextColors;  // by class
    Ref<Object> raceInform;
    Ref<Text> changeRaceText;
};
