#pragma once

#include "engine/object/object.h"

/// What awaits a player in the lobby, one thing after the other: each step opens its popup if it has
/// something to tell, and the next one follows when that closes. A search for a match is never covered; what
/// is left then waits for the next visit.
class CheckShowInformLobbyManager : public Component {
public:
    static inline Ref<CheckShowInformLobbyManager> Instance;

    void StartNoticeChain();  // with the calendar of gifts
    void CheckEventResults();
    void CheckRankingResult();
    void ShowRankingResult();
    void CheckShowResultRace();
    void CheckOffers();
    void CheckRaceComing();

    /// The player wants to play, and nothing is to come between.
    static bool IsMatchSought();

    /// The button of the race.
    void ShowRaceIsComing();

private:
    void OnCreated() override;
    void OnDestroyed() override { Instance = nullptr; }
};
