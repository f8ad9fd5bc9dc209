#pragma once

#include "engine/canvas/scroll_view.h"
#include "engine/time/routine.h"
#include "game/core/session_data.h"
#include "game/ui/game_popup.h"

/// The base of the popups that show how a race or ranking has ended and then fetch the reward.
class ResultPopup : public GamePopup {
protected:
    /// Closes when the server has answered. What it has refused is offered again at the next visit.
    void Claim(int key);
    void OnClaimReply(int key, int resultCode);
    /// Also those that the session has, which may be newer than the ones on show.
    virtual void ForgetResults() = 0;

    /// The player's own row stands third from the top.
    void ScrollToOwn(const auto& players) {
        const auto own = std::ranges::find(players, SessionData::PlayerData->N,
                                           [](const auto& player) { return player->characterName; });
        if (own != players.end()) ScrollTo(own - players.begin());
    }

    static constexpr float rowHeight = 97;

    Ref<ScrollView> scrollRect;

private:
    void ScrollTo(std::ptrdiff_t row);
    Routine CloseWhenOnTop();
};
