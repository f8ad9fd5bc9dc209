#pragma once

#include <deque>

#include "game/data/sound_data.h"
#include "game/hud/damage_controller.h"
#include "game/hud/kill_record.h"
#include "game/hud/point_text.h"

/// What has just happened: who has beaten whom, what the player has hit, and what that was worth.
class MatchNews : public Component {
public:
    void ShowScorePoint(int total, ScorePointType kind, int gained);
    void ReturnPointText(const Ref<PointText>& text) { pointTextPool.push_back(text); }

    void AddKillRecord(const std::string& killerName, int weaponKind, const std::string& victimName);

    void ShowHitIndicator(const Ref<IPlayerInGameplay>& target, int amount, bool isSpecial, bool isWeaken);
    void ShowHitIndicatorAt(const Ref<Object>& target, int amount, bool isSpecial, bool isWeaken);
    void HideHitIndicator() { hitIndicator->SetActive(false); }

    void ShowKillStreakNotice(bool isRevenge, bool isAssist, int comboCount);
    /// For a while. Only a kill takes the place of others.
    void ShowBadge(const Ref<Object>& badge);
    void ShowContentionPointDone() { ShowBadge(contentionZoneDoneIcon); }
    void ShowOccupyPointDone() { ShowBadge(occupyZoneDoneIcon); }
    void HideKillIcons();

private:
    void OnStarted() override;
    void ShowTotal(int total);
    bool MarkHit(int amount);

    Ref<Text> totalPointText;
    Ref<Object> pointTextContainer;
    Ref<PointText> pointTextTemp;
    std::vector<Ref<KillRecord>> killRecords;
    Ref<Object> hitIndicator;
    Ref<Object> reloadWeapon;
    Ref<DamageController> damageController;
    Ref<Object> comboKillIcon;
    std::vector<Ref<Object>> comboKillSprites;  // looks of the badge: few kills, more, very many
    Ref<Text> comboKillText;
    Ref<Object> revengeIcon, assistIcon;
    Ref<Object> contentionZoneDoneIcon, occupyZoneDoneIcon;
    float comboKillShowTime = 2;

    /// What comes together is added up.
    struct PointsOfAKind {
        Ref<PointText> text;
        double since = 0;
        int points = 0;
    };
    std::array<PointsOfAKind, 4> lastPoints;  // by ScorePointType
    std::deque<Ref<PointText>> pointTextPool;
    std::size_t killRecordIndex = 0;
};
