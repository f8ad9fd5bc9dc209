#pragma once

#include "game/core/pool_manager.h"
#include "game/match/projectiles.h"
#include "game/net/network_manager.h"
#include "rules/score_book.h"

class IPlayerInGameplay;
class LocalPlayerController;
class MachineHeal;
class Snare;
using ScoreRecord = struct Data11;
using MachineHealPlacedNews = struct Respond46;
using SnarePlacedNews = struct Respond47;

/// How far a match is.
ENUM(GameplayState, None, Init, Playing, GameOver, Disconnected = 5)

/// The match that is played: how far it is, who takes part, what they have placed, and the score. Everybody
/// may read it. The other components of content/Gameplay/Match.prefab carry it on, each with a task of its
/// own.
class GameplayController : public Component {
public:
    static inline Ref<GameplayController> Instance;  // none outside a match
    static inline GameplayState State = GameplayState::None;
    /// Players can act. While the connection is made anew, the match stands still.
    static bool IsPlaying();

    static inline float MatchClock = 0;  // seconds since the start
    static inline float TimeLeft = 0;

    static inline std::string VoiceChannelName;  // of the local team; empty: none
    static inline bool HasServer = true;         // a trial has none

    static void Disconnect();

    // ---- Those who play

    static inline OrderedMap<std::string, Ref<IPlayerInGameplay>> Players;  // by Nickname
    static inline std::vector<Ref<IPlayerInGameplay>> AllyPlayers;          // without the local player
    static inline Ref<LocalPlayerController> LocalPlayer;
    static inline Ref<IPlayerInGameplay> LocalPlayerKiller;  // until the local player has taken revenge
    static inline int LocalTeamId = 0;                       // 1 or 2
    static inline double RespawnTime = 0;                    // when he lives again, in game time; 0: he lives
    /// When somebody has last hit an enemy or was hit by one, in game time.
    static inline OrderedMap<std::string, float> LastCombatTime;
    static inline std::unordered_map<std::string, double> LastDeathTime;  // in game time

    static Ref<IPlayerInGameplay> FindPlayer(const std::string& name);
    static bool IsFighting(const IPlayerInGameplay& player);
    static void AddPlayer(const std::string& name, const Ref<IPlayerInGameplay>& player, int teamId);

    // ---- The score

    static inline ScoreBook Book;
    static inline auto& PlayerScores = Book.scores;  // by name
    static inline int TeamScore1 = 0;
    static inline int TeamScore2 = 0;

    static Shared<ScoreRecord> FindScore(const std::string& name);
    /// False when there is a row already.
    static bool AddScore(const CharacterRecord& player);
    static void TellScores(bool hasNewRows);

    // ---- What flies about, and what skills have placed, by the owner's name. A key stays when its object is
    // gone.

    static inline Projectiles Flying;
    static inline OrderedMap<std::string, Ref<MachineHeal>> MachineHeals;
    static inline OrderedMap<std::string, Ref<Snare>> Snares;
    /// Where the server last saw them.
    static inline OrderedMap<std::string, Shared<MachineHealPlacedNews>> MachineHealPositions;
    static inline OrderedMap<std::string, Shared<SnarePlacedNews>> SnarePositions;

    static void RegisterMachineHeal(const Ref<MachineHeal>& machine);
    static void UnregisterMachineHeal(const Ref<MachineHeal>& machine);
    static void RegisterSnare(const Ref<Snare>& snare);
    static void UnregisterSnare(const Ref<Snare>& snare);

    // ---- What the server tells, to whoever carries on the match. Nobody hears of it once the match is over.

    void AddNetworkHandlers(NetworkManager::HandlersByKey handlers);
    void UnregisterNetworkHandlers();

private:
    void OnCreated() override;
    void OnStarted() override;
    void OnDisabled() override;
    void OnDestroyed() override;

    static void ForgetAll();
    void OnLeftMatch();
    void OnMatchResult();
    void OnMatchCancelled();

    std::vector<NetworkManager::HandlersByKey> networkHandlers;
};
