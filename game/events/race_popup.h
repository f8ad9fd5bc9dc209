/*
 * Declares the race board that RaceSystem opens, at once if the account has joined and otherwise
 * when the server has accepted the joining. Being revealed runs the whole Refresh again, so the
 * board does not rely on what it showed before it was covered. Rows and records are kept side by
 * side in two lists.
 */
#pragma once

#include "engine/canvas/scroll_view.h"
#include "engine/time/routine.h"
#include "game/events/place_rewards.h"
#include "game/events/race_item.h"
#include "game/ui/game_popup.h"

/// The race as its racers see it: a lane for each of them, with his boat as far as his points carry it.
class RacePopup : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void OnRevealed(Any) override { Refresh(); }

    void Click_Introduce();
    void Click_ClosePopup() { Close(true); }

private:
    void OnCreated() override;
    void OnReconnected();
    void Refresh();
    void StartCountdown();
    void ShowStandings();
    void ShowTimeWindow();
    void OnStandingsReply(int key, int resultCode);
    void OnRaceInfoRefreshed();
    void ShowRunningStandings();
    void FillRows();
    RaceItem& ShowRow(std::size_t place);
    void FindRewards(int rank);
    Routine CountdownRoutine(TimeSpan countdownTime, Ref<Text> coutDownEnd);
    Routine RefreshWhenOver(TimeSpan rest);
    void OnCountdownEnded();

    Ref<Object> titleRest, titleRunning, titleEnded;
    Ref<Text> title_first, title_second;
    Ref<Text> countdownEndRest, countdownEndRunning;
    Ref<Text> timeEnableRace;
    Ref<Text> pointTarget;
    Ref<ScrollView> scrollRect;
    Ref<Object> content;
    Ref<RaceItem> playerRaceItem;  // copied for each row
    Ref<Object> introduceContent;

    std::vector<Ref<RaceItem>> raceItems;
    // Shared handles of its own, so the records on show stay alive when RaceSystem replaces its
    // standings with those of a later reply.
    std::vector<Shared<RacerRecord>> shownStandings;
    bool hasRewardConfig = false;
    RankingConfigReply::PlaceRewards rewardTiers;
    RewardList currentRewards;
    Routine countdownRoutine;
    static constexpr std::size_t minRowCount = 10;
};
