#pragma once

#include "engine/time/routine.h"
#include "engine/time/task.h"
#include "game/data/match_records.h"

class MatchTimer;
class OtherPlayers;

/// Brings the local player into the match: at its start, after each death, and when his connection was lost.
/// The server tells where he stands; if it does not, it is asked.
class PlayerEntry : public Component {
public:
    static inline Ref<PlayerEntry> Instance;  // none outside a match

    void StartGameplay();
    /// Asks the server where the local player begins.
    void RequestSpawnAfter(float delaySeconds);
    /// The connection is there again. The callback hears once whether the match goes on for the player.
    void CompleteReconnect(bool refreshPlayers, Callback<bool> done);
    /// How the match stands, for who may have missed something of it.
    static void AskForState();
    /// The match is over. Who lies dead gets up, or its last picture would show an empty place.
    void RiseForLastPicture();

private:
    void OnCreated() override;
    void OnMatchTime();
    void OnLocalPlayerDied();
    void OnPlaceTold(int, int, const std::string& name);

    Routine EnterRoutine();
    void ReturnAfter(double seconds);
    Routine RespawnRoutine(double seconds);
    void AddLocalPlayer();
    void TakePlace(const Ref<Object>& spawnPoint);
    Task<> SpawnLocalPlayer();

    Routine SpawnRequestRoutine(float delaySeconds);
    void OnSpawnInfo(int key, int result, const std::string& text);
    void BeginWith(const SpawnInfoReply& spawn, const std::string& text);
    void RespawnWith(const SpawnInfoReply& spawn, const std::string& text);
    void AskForSpawnAgain();
    void AnswerReconnect(bool isBack);

    Ref<MatchTimer> timer;
    Ref<OtherPlayers> others;

    bool isFirstSpawn = true;
    Vec3 respawnPosition, respawnRotation;
    Routine respawnRoutine;
    Routine spawnRequestRoutine;
    int spawnRetryCount = 0;  // requests since the last spawn
    Callback<bool> reconnectDoneCallback;
};
