#pragma once

#include "engine/object/object.h"

/// What awaits a player in the lobby, one thing after the other: each step opens its popup if it has
/// something to tell, and the next one follows when that closes. A search for a match is never covered, nor
/// the question whether to come back to one; what is left then waits for the next visit.
class CheckShowInformLobbyManager : public Component {
public:
    static inline Ref<CheckShowInformLobbyManager> Instance;

    /// With the calendar of gifts. Nothing happens while a notice is open: the others follow it anyway.
    void StartNoticeChain();
    /// The same, but what the last rankings have brought comes before all else.
    void StartWithRankingResult();
    void CheckEventResults();
    void CheckRankingResult();
    void ShowRankingResult();
    void CheckShowResultRace();
    void CheckOffers();
    void CheckRaceComing();

    /// The button of the race.
    void ShowRaceIsComing();

private:
    void OnCreated() override;
    void OnDestroyed() override { Instance = nullptr; }

    /// False when the player is about to play or has lost the connection: nothing is to come between.
    template <class Popup>
    bool Open(void (CheckShowInformLobbyManager::*next)());
    template <class Popup>
    bool Open() {
        return Open<Popup>(&CheckShowInformLobbyManager::EndChain);
    }
    void EndChain() {}

    bool isTelling = false;
};
