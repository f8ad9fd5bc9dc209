#pragma once

#include "engine/object/object.h"

struct EnemiesGoneNews;

/// Counts the seconds of the match, and tests the connection when nothing has come for long. It does not end
/// the match; the server does.
class MatchTimer : public Component {
public:
    static void Synchronise();
    /// All enemies are gone: the match is won unless one of them comes back in time.
    static bool IsNearlyWon() { return Instance && Instance->victory > 0; }
    /// The connection is there again.
    void GoOn();

private:
    void OnCreated() override;
    void OnDestroyed() override;
    void OnStarted() override;
    void Update() override;

    static inline Ref<MatchTimer> Instance;

    static void SetClock(float seconds);
    static float Whole();  // of the match, in seconds
    static float End();
    void OnEnemiesGone(const EnemiesGoneNews& news);
    void WatchConnection();
    bool IsSilent() const;
    void CheckServerTime(float timeoutSeconds);
    void OnGetUtcTimeCallback(int key, int result);
    void OnServerTimeSynced(int key, int result);
    void OnOtherPlayerMoved(int key, int result);

    double lastUpdate = 0;
    float victory = 0;         // by the match clock; 0: there are enemies
    float lastRelayTime = -1;  // by the match clock; -1: nobody has moved yet
    bool serverTimeCheckPending = false;
};
