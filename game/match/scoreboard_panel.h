#pragma once

#include "game/match/scoreboard_detail_item.h"
#include "game/ui/game_popup.h"

/// The result of a match: who has won, what everybody has done, and what it brings the player.
class ScoreboardPanel : public GamePopup {
public:
    static inline bool isNextBattleRequested = false;  // the player wants to go on with the next match

    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void Click_Lobby() { Leave(false); }
    void Click_NextBattle() { Leave(true); }

private:
    void TakeRewards() const;
    static void Leave(bool toNextBattle);

    Ref<Text> matchResultText;
    Ref<Text> scoreTeam1Text, scoreTeam2Text;
    std::vector<Ref<ScoreboardDetailItem>> scoreboardDetailItems;
    Ref<Text> goldReceivedText, expReceivedText;
};
