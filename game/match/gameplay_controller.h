#pragma once

#include <array>

#include "engine/time/routine.h"
#include "engine/time/task.h"
#include "game/core/pool_manager.h"
#include "game/data/match_records.h"
#include "game/hud/gameplay_ui.h"
#include "game/match/projectiles.h"
#include "game/net/network_manager.h"
#include "rules/score_book.h"

class IPlayerInGameplay;
class LocalPlayerController;
class MachineHeal;
class Snare;

/// How far a match is.
ENUM(GameplayState, None, Init, Playing, GameOver, Disconnected = 5)

/// Where a skill object was thrown, as other devices hear of it: its place, where it faces, and its numbers,
/// which are level and id of a heal machine or the id of a snare.
using SkillPlacement = std::array<Vec3, 3>;

/// The match that is played: who takes part, what flies about, the clock and the scores. It answers the
/// server's messages about them. Its tables are there for everybody to read; what changes them is called on
/// the class, what begins something on the Instance.
class GameplayController : public Component {
public:
    static inline Ref<GameplayController> Instance;  // none outside a match
    static inline GameplayState State = GameplayState::None;
    /// Players can act. While the connection is made anew, the match stands still.
    static bool IsPlaying();

    static inline float MatchClock = 0;  // seconds since the start
    static inline float TimeLeft = 0;

    // ---- Those who play

    static inline OrderedMap<std::string, Ref<IPlayerInGameplay>> Players;  // by Nickname
    static inline std::vector<Ref<IPlayerInGameplay>> AllyPlayers;          // without the local player
    static inline Ref<LocalPlayerController> LocalPlayer;
    static inline Ref<IPlayerInGameplay> LocalPlayerKiller;  // until the local player has taken revenge
    static inline int LocalTeamId = 0;                       // 1 or 2
    static inline double RespawnTime = 0;                    // when he lives again, in game time; 0: he lives
    /// When somebody has last hit an enemy or was hit by one, in game time.
    static inline OrderedMap<std::string, float> LastCombatTime;

    static Ref<IPlayerInGameplay> FindPlayer(const std::string& name);

    // ---- The score

    static inline ScoreBook Book;
    static inline auto& PlayerScores = Book.scores;  // by name
    static inline int TeamScore1 = 0;
    static inline int TeamScore2 = 0;

    static inline Projectiles Flying;

    // ---- What skills have placed, by the owner's name. A key stays when its object is gone.

    static inline OrderedMap<std::string, Ref<MachineHeal>> MachineHeals;
    static inline OrderedMap<std::string, Ref<Snare>> Snares;
    /// Where the server last saw them.
    static inline OrderedMap<std::string, Shared<Respond46>> MachineHealPositions;
    static inline OrderedMap<std::string, Shared<Respond47>> SnarePositions;

    static void RegisterMachineHeal(const Ref<MachineHeal>& machine);
    static void UnregisterMachineHeal(const Ref<MachineHeal>& machine);
    static void RegisterSnare(const Ref<Snare>& snare);
    static void UnregisterSnare(const Ref<Snare>& snare);

    /// The local player throws where the camera looks. The result is what to tell others.
    Task<SkillPlacement> ThrowMachineHealAsync(Ref<IPlayerInGameplay> player, int level, int machineId);
    Task<SkillPlacement> ThrowMachineHealAtAsync(Ref<IPlayerInGameplay> player, int level, int machineId,
                                                 Vec3 forward, Vec3 position);
    Task<SkillPlacement> ThrowSnareAsync(Ref<IPlayerInGameplay> player, int snareId);
    /// Repeats what another device has told.
    Task<> PlaceMachineHealForPlayer(Ref<IPlayerInGameplay> player, SkillPlacement placement);
    Task<> PlaceSnareForPlayer(Ref<IPlayerInGameplay> player, SkillPlacement placement);

    // ---- The course of the match

    static inline std::string VoiceChannelName;  // of the local team; empty: none
    static inline bool HasServer = true;         // a trial has none

    void StartGameplay();
    static void Disconnect();
    void UnregisterNetworkHandlers();

    /// Asks the server where the local player begins.
    void RequestSpawnAfter(float delaySeconds);
    /// The local player leaves the match by this.
    void RemovePlayer(const std::string& name, bool notify);

    /// The connection is there again. The callback hears once whether the match goes on for the player.
    void CompleteReconnect(bool refreshPlayers, Callback<bool> done);

private:
    void OnCreated() override;
    void OnStarted() override;
    void Update() override;
    void OnDisabled() override;
    void OnDestroyed() override;

    static void ForgetAll();
    NetworkManager::HandlersByKey MessageHandlers();

    // The clock, and the connection, which is tested when nobody else has moved for long
    static void SetClock(float seconds);
    static void SynchroniseClock();
    bool IsSilent() const;
    void CheckServerTime(float timeoutSeconds);
    void WatchConnection();
    void OnGetUtcTimeCallback(int key, int result);
    void OnServerTimeSynced(int key, int result);

    // Who takes part
    static void AddPlayer(const std::string& name, const Ref<IPlayerInGameplay>& player, int teamId);
    static void KeepTeam(const Ref<IPlayerInGameplay>& player);
    static bool AddScore(const Data2& player);
    static bool RefreshScores();
    static void TellScores(bool hasNewRows);
    static Shared<Data11> FindScore(const std::string& name);
    static float Now();
    Task<> OnOtherPlayerMove(int key, int result);
    static void PassOn(const Ref<IPlayerInGameplay>& player, const Shared<Respond36>& samples);

    // How players come into the match
    Routine LocalPlayerSpawnRoutine();
    Routine BotSpawnRoutine();
    void AddLocalPlayer();
    void TakePlace(const Ref<Object>& spawnPoint);
    Task<> SpawnLocalPlayer();
    void OnLocalPlayerDied();
    Routine RespawnRoutine();
    static void CountMatch();
    static void JoinVoiceChannel();
    Routine SpawnRequestRoutine(float delaySeconds);
    void OnSpawnInfo(int key, int result, const std::string& text);
    void BeginWith(const Respond55& spawn, const std::string& text);
    void RespawnWith(const Respond55& spawn, const std::string& text);
    void AskForSpawnAgain();
    void AnswerReconnect(bool isBack);
    void CatchUp();

    // What the server tells, in the order of the messages' numbers
    void OnLeftMatch();
    void OnPlayerInfo();
    void OnPlayerJoined();
    void OnMatchTime();
    void OnTeamChanged();
    void OnMatchResult();
    void OnBulletHitObstacle();
    void OnLocalPlayerKilled();
    void OnPlayerHit();
    void OnHealSkill();
    void OnShockWave();
    void OnMachineHealHealed();
    void OnMachineHealHit();
    void OnBuff();
    void OnMachineHealPosition();
    void OnFallDamage();
    void OnItemHeal();
    void OnPlayerLeft(int key, int result, const std::string& name);
    void OnHealed();
    void OnShieldBuffs(int key, int result);
    void OnGallopBuffs(int key, int result);
    void OnTenacityBuff(int key, int result);
    void OnPoisonDebuff(int key, int result);
    void OnSnareRemoved(int key, int result);
    void OnSnarePosition();
    void OnMatchCancelled();
    void OnContentionScore();
    void OnOccupyScore();
    void OnOccupyScorers();
    void OnOfflineShockWave();

    // Hits and their points
    void CountHit(Respond37 hit, const Ref<IPlayerInGameplay>& attacker,
                  const Ref<IPlayerInGameplay>& victim);
    bool CountKill(Respond37& hit, const Ref<IPlayerInGameplay>& attacker,
                   const Ref<IPlayerInGameplay>& victim);
    void ShowImpact(const Respond37& hit, const Ref<IPlayerInGameplay>& attacker,
                    const Ref<IPlayerInGameplay>& victim);
    void TakeFall(const Respond49& fall);
    void ShowPoints(ScorePointType kind, int gained);
    void TakeScorers(const std::vector<std::string>& scorers);
    static void ScoreAgainst(int teamId);
    Routine PoisonTickRoutine(Ref<IPlayerInGameplay> victim);
    void StopPoison(const std::string& victim);

    static inline std::unordered_map<std::string, float> lastDeathTime;  // in game time

    bool isFirstSpawn = true;
    Vec3 respawnPosition, respawnRotation;
    Routine spawnRequestRoutine;
    int spawnRetryCount = 0;  // requests since the last spawn
    Routine respawnRoutine;

    std::unordered_map<std::string, Routine> poisonRoutines;  // by victim
    int localKillStreak = 0;
    int localScoreTotal = 0;

    float lastRelayTime = -1;  // by the match clock; -1: there is nobody to hear of
    bool serverTimeCheckPending = false;
    Callback<bool> reconnectDoneCallback;
};
