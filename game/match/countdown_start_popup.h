#pragma once

#include "engine/time/routine.h"
#include "game/match/scoreboard_detail_item.h"
#include "game/ui/game_popup.h"

/// Counts down to the start of the match and shows who plays.
class CountdownStartPopup : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    /// It waits while a lost connection is made anew.
    void OnRevealed(Any) override { Begin(); }

private:
    void OnEnabled() override;
    void OnDisabled() override;

    void Begin();
    Routine CountdownRoutine();
    bool ReadClock();
    void ShowNumber();
    void ShowNextNumber();
    void RefreshTeamRows();
    void OnMatchStarted() { Hide(nullptr); }

    Vec3 scale{0.5f, 0.5f, 0.5f};  // how much each number swells
    float scaleTime = 0.35f;
    std::vector<Ref<ScoreboardDetailItem>> scoreboardDetailItems;
    int highestNumber = 9;
    Ref<Text> countdown;
    Ref<Object> vfxCountdown;
    float remainingSeconds = 0;
    int currentNumber = 0;
};
