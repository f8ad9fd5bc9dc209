#pragma once

#include "game/match/scoreboard_detail_item.h"
#include "game/ui/game_popup.h"

/// What everybody has done so far, while the match goes on.
class ScoreboardInGamePopup : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    /// Who has died over it, or lost the connection, wants to see the fight.
    void OnRevealed(Any) override { Hide(nullptr); }

private:
    void OnCreated() override;
    void OnRespawn();
    void RefreshRows(const Any& isUrgent);

    std::vector<Ref<ScoreboardDetailItem>> scoreboardDetailItems;
    double lastRefreshTime = -1;
};
