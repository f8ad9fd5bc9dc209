#pragma once

#include "engine/data/enumeration.h"
#include "engine/object/object.h"
#include "game/data/data2.h"
#include "game/data/data3.h"

class ActionControls;
class BuffIcon;
class BuffList;
class CharacterWeaponInGameplay;
class HudLayout;
class IPlayerInGameplay;
class ItemSlots;
class MatchNews;
class MatchScore;
class MoveButtons;
class PlayerStatus;
class SkillControls;
class WeaponControls;
using SpawnInfoReply = struct Respond55;

ENUM(HpBarStyle, Normal, Enemy)       // what the crosshair is on
ENUM(ScorePointType, Mp, Op, Cp, Kp)  // what a player has earned points for

/// The interface of a match. All others reach it here; the components beside it do the work, one for each
/// topic.
class GameplayUi : public Component {
public:
    static inline Ref<GameplayUi> Instance;

    // ---- The match

    /// A new life of the local player begins.
    void BindLocalPlayer();
    void SetCharacterControlVisible(bool visible);
    /// Gets the player back in step with the server.
    void RequestSpawnInfo();
    void StopGameplayUi();

    // ---- Fire, aim, weapons

    void OnFireButtonPressed(int fireSide);  // as Gameplay counts them
    void OnFireButtonReleased(int fireSide);
    void SetZoomNone();
    /// Where something blocks the shot, on the canvas.
    void SetAimPoint(bool visible, Vec2 position);
    void SetCrosshairStyle(HpBarStyle style);
    void SelectSlot(int slot, bool isAuto);
    void HandleEmptyMagazine();

    // ---- Skills and special moves

    void CancelToggle(bool toggle);
    void PerformSkill(const Shared<SkillRecord>& skill);
    void StartHudRoutine();                 // the wait until the next spin
    void StartHudRoutine2();                // and the next jump
    void StartWingCooldown(float seconds);  // -1: that of the wing
    void SetCooldownTimes(float flightSeconds, float wingCooldownSeconds);

    // ---- The state of the local player

    /// The angle leads from the enemy who has hit, as seen from above.
    void UpdateHp(float damageAngle, bool forceFlash);
    /// An icon without a duration stays; it is covered unless emptyCountdown is set.
    Ref<BuffIcon> ShowBuffIcon(BuffType type, float duration, bool emptyCountdown, bool keepExisting);
    void RemoveBuffIcon(BuffType type);
    void UpdateWeaponSlot(const Ref<CharacterWeaponInGameplay>& weapon);
    void UpdateWeaponSlotWithTime(const Ref<CharacterWeaponInGameplay>& weapon, float reloadSeconds);
    void RebindWeaponSlot(const Ref<CharacterWeaponInGameplay>& weapon);
    void ShowFireCooldown(float seconds);

    // ---- News of the match

    void UpdateMatchTimer();
    void UpdateTeamScores(int scoreTeam1, int scoreTeam2);
    void UpdateTeamScoresScaled(int valueTeam1, int valueTeam2) {  // of a zone to hold
        UpdateTeamScores(valueTeam1, valueTeam2);
    }
    void UpdateTeamScoresScaledAlt(int valueTeam1, int valueTeam2) {  // of several
        UpdateTeamScores(valueTeam1, valueTeam2);
    }
    void ShowScorePoint(int total, ScorePointType kind, int gained);
    /// The kind is the item of a weapon, minus a skill, or KillRecord::FallDeathWeaponKind.
    void AddKillRecord(const std::string& killerName, int weaponKind, const std::string& victimName);
    void ShowHitIndicator(const Ref<IPlayerInGameplay>& target, int amount, bool isSpecial, bool isWeaken);
    void ShowHitIndicatorAt(const Ref<Object>& target, int amount, bool isSpecial, bool isWeaken);
    void ShowKillStreakNotice(bool isRevenge, bool isAssist, int comboCount);

private:
    void OnCreated() override;
    void OnStarted() override;
    void OnDestroyed() override;

    void OnStartNewGame();
    void OnGameplayOver();
    void OnLocalPlayerDie();
    void OnUserSettingChanged();
    void Click_Setting();
    void OnGetPlayerInfo(int resultCode, const Shared<SpawnInfoReply>& info);
    void TakeWeapons(const std::string& weapons, int weaponInHand) const;

    Ref<Object> gameplayControl;   // while the match is on
    Ref<Object> characterControl;  // while the player lives

    Ref<ActionControls> actions;
    Ref<BuffList> buffs;
    Ref<HudLayout> layout;
    Ref<ItemSlots> slots;
    Ref<MatchNews> news;
    Ref<MatchScore> score;
    Ref<MoveButtons> moves;
    Ref<PlayerStatus> status;
    Ref<SkillControls> skills;
    Ref<WeaponControls> weapons;
};
