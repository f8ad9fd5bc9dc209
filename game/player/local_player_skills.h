#pragma once

#include "engine/time/routine.h"
#include "game/data/data2.h"
#include "game/data/game_tables.h"
#include "game/data/sound_data.h"
#include "game/data/sync_special_key.h"

class AimIndicators;
class IPlayerInGameplay;
class LocalPlayerController;
class LocalPlayerFlight;
class LocalPlayerWeapons;
class MoveReporter;

/// The class skills that the hero of this device uses by hand, once the server has allowed them.
class LocalPlayerSkills : public Component {
public:
    /// Once, when it knows what the hero has learnt.
    void ReadSkills();
    /// Whatever it does ends.
    void Stop();

    void UseSkill(const Shared<SkillRecord>& rainOfArrows);
    void SetLatent(bool enable, bool playEffect);
    void UseShockWaveSkill();
    Task<> UseMachineHealSkill(int level);
    Task<> UseSnareSkill();
    void UseKnifeSkill();
    void UseTransferSkill();

    /// In this frame; below 0 while the hero goes as fast as it runs.
    float DashSpeed() const;
    /// How many times as fast as usual it runs, after a spurt.
    float Haste() const { return haste; }
    /// How much of it can be seen.
    float Opacity() const;

private:
    void OnCreated() override;

    Routine RainOfArrowsRoutine(int arrows);
    Routine SpurtRoutine();
    Routine SpurtSpeedBoostRoutine();
    Routine TransferRoutine();
    void BeginDash(SkillType skill, SoundId sound);
    void EndDash(SyncSpecialKey key);
    void HitEnemiesInDashRange(float radius, std::vector<Ref<IPlayerInGameplay>>& ignorePlayers);
    float SkillStat(SkillType skill, SkillStatKey stat) const;

    float opacityLocalPlayer = 0.4f;  // while it is latent; set in the template

    Ref<LocalPlayerController> hero;
    Ref<MoveReporter> reporter;
    Ref<LocalPlayerFlight> flight;
    Ref<LocalPlayerWeapons> weapons;
    Ref<AimIndicators> indicators;

    std::map<SkillType, SkillLevelInfo> skillLevels;
    float dashSpeed = -1;  // 0 before and after a dash
    float dashLeft = 0;    // seconds
    float haste = 1;
    int machineCounter = 0, snareCounter = 0;
};
