#pragma once

#include "engine/physics/physics.h"
#include "game/match/projectiles.h"
#include "rules/score_book.h"

class IPlayerInGameplay;
class LocalPlayerController;
class MachineHeal;
class Snare;
using CharacterRecord = struct Data2;
using MachineHealPlacedNews = struct Respond46;
using SnarePlacedNews = struct Respond47;

/// How far a match is.
ENUM(GameplayState, None, Init, Playing, GameOver, Disconnected = 5)

/// Zoom_Snap_Shoot lasts while the right fire button is held and shoots when it is released.
ENUM(ZoomMode, None, Zoom_Hold, Zoom_Snap_Shoot)
ENUM(CameraZoomState, None, Zooming, Zoom)

/// One match: how far it is, who takes part, what they do and have placed, and the score. Everybody may read
/// it.
struct Gameplay {
    /// The one that is played; outside of matches one in which nobody plays.
    static Shared<Gameplay> Current;

    GameplayState State = GameplayState::None;
    /// Players can act. While the connection is made anew, the match stands still.
    bool IsPlaying() const;

    float MatchClock = 0;  // seconds since the start
    float TimeLeft = 0;

    std::string VoiceChannelName;  // of the local team; empty: none

    // ---- Those who play

    OrderedMap<std::string, Ref<IPlayerInGameplay>> Players;  // by Nickname
    std::vector<Ref<IPlayerInGameplay>> AllyPlayers;          // without the local player
    Ref<LocalPlayerController> LocalPlayer;
    Ref<IPlayerInGameplay> LocalPlayerKiller;  // until the local player has taken revenge
    int LocalTeamId = 0;                       // 1 or 2
    double RespawnTime = 0;                    // when he lives again, in game time; 0: he lives
    /// When somebody has last hit an enemy or was hit by one, in game time.
    OrderedMap<std::string, float> LastCombatTime;
    std::unordered_map<std::string, double> LastDeathTime;  // in game time

    Ref<IPlayerInGameplay> FindPlayer(const std::string& name) const;
    bool IsFighting(const IPlayerInGameplay& player) const;
    void AddPlayer(const std::string& name, const Ref<IPlayerInGameplay>& player, int teamId);

    // ---- What the local player does

    int FireButtonsHeld = 0;                            // the sum of 1 left, 2 right, 4 auto shoot
    double FireHoldStartTime = 0, FireHoldEndTime = 0;  // of the first and last of them
    bool IsMoving = false;
    bool IsRotating = false;  // he drags the view
    int PressedCount = 0;     // presses and drags of what turns the view; 0 when no finger is on it
    ZoomMode CurrentZoomMode = ZoomMode::None;
    CameraZoomState ZoomState = CameraZoomState::None;
    Hit AimHit;                          // what lies under the crosshair
    bool IsAimOnEnemy = false;           // told by the HUD's health bars
    Ref<IPlayerInGameplay> AimedPlayer;  // friend or enemy
    int CurrentZoneId = -1;              // the one that he stands in
    bool IsWeaponChosenByHand = false;   // since the tutorial has last asked for it

    // Until the server has answered
    bool IsWaitChangeWeaponRespond = false;
    std::vector<SubItemType> NumberWeaponWaitReloadRespond;
    std::vector<SkillType> IsWaitUseSkillRespond;

    // ---- The score

    ScoreBook Book;
    int TeamScore1 = 0;
    int TeamScore2 = 0;

    Shared<ScoreRecord> FindScore(const std::string& name) const;
    /// False when there is a row already.
    bool AddScore(const CharacterRecord& player);
    static void TellScores(bool hasNewRows);

    // ---- What flies about, and what skills have placed, by the owner's name. A key stays when its object is
    // gone.

    Projectiles Flying;
    OrderedMap<std::string, Ref<MachineHeal>> MachineHeals;
    OrderedMap<std::string, Ref<Snare>> Snares;
    /// Where the server last saw them.
    OrderedMap<std::string, Shared<MachineHealPlacedNews>> MachineHealPositions;
    OrderedMap<std::string, Shared<SnarePlacedNews>> SnarePositions;

    void RegisterMachineHeal(const Ref<MachineHeal>& machine);
    void UnregisterMachineHeal(const Ref<MachineHeal>& machine);
    void RegisterSnare(const Ref<Snare>& snare);
    void UnregisterSnare(const Ref<Snare>& snare);
};
