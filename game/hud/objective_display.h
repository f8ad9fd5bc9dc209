#pragma once

#include "engine/canvas/round_gauge.h"
#include "engine/canvas/text.h"
#include "game/core/string_key.h"
#include "game/data/match_state_records.h"
#include "game/hud/scoreboard_gameplay.h"

/// The zone or the flags that teams fight for: who holds them, and how far the other team has come.
class ObjectiveDisplay : public Component {
public:
    // Messages of the server
    void OnContentionState(const ContentionCaptureNews& state);
    void OnOccupyState(const OccupyFlagsNews& state);
    void OnMatchState(const MatchStateReply& state);

private:
    void OnStarted() override;
    void Update() override;

    void ShowProgress(int team, float share, float seconds, float animation);
    void HideProgress();
    void TakeFlags(const OccupyFlagsNews& state, bool isNews);
    void UpdateContentionProgress(int team, int value);
    void LoseContentionPoint();
    void SetContentionOwner(int team);
    void UpdateOccupyProgress(int team, int value, int lastValue);
    void SetOccupyOwner(int zone, int team);
    static std::string FormatZoneSeconds(float seconds);
    static void Tell(TextKey news);

    Ref<Object> occupyZoneProgress;
    Ref<RoundGauge> occupyZoneProgressBar;
    Ref<Object> contentionSign, occupySign;
    std::vector<Color> occupyProgressBarColors;  // of nobody, team 1, team 2
    Ref<Text> occupyZoneText;
    Ref<ScoreboardGameplay> scoreboardGameplay;

    int contentionOwner = 0;  // 0: nobody
    std::array<int, 2> contentionLastProgress{};
    double lastContention = 0;  // when that has changed
    std::vector<int> occupyPointOwners;
    std::vector<bool> areTaken;  // flags that were wholly ours
    std::optional<OccupyFlagsNews> lastOccupyState;
};
