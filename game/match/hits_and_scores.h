#pragma once

#include "game/data/match_records.h"
#include "game/hud/gameplay_ui.h"

/// Hits, deaths and points, as the server tells them: shows them and keeps the score.
class HitsAndScores : public Component {
private:
    void OnCreated() override;
    void OnStartNewGame();
    void OnLocalPlayerRespawn() { localKillStreak = 0; }

    void OnPlayerHit();
    void CountHit(PlayerHitNews hit, const Ref<IPlayerInGameplay>& attacker,
                  const Ref<IPlayerInGameplay>& victim);
    bool CountKill(PlayerHitNews& hit, const Ref<IPlayerInGameplay>& attacker,
                   const Ref<IPlayerInGameplay>& victim);
    void ShowImpact(const PlayerHitNews& hit, const Ref<IPlayerInGameplay>& attacker,
                    const Ref<IPlayerInGameplay>& victim);
    void OnBulletHitObstacle();

    void OnLocalPlayerKilled();
    void OnFallDamage();
    void TakeFall(const PlayerFellNews& fall);
    static void ScoreAgainst(int teamId);

    void OnHealSkill();
    void OnMachineHealed();
    void CountHeal(const std::string& healer, int points);
    void OnContentionScore();
    void OnOccupyScore();
    void OnOccupyScorers();
    void TakeScorers(const std::vector<std::string>& scorers);
    void ShowPoints(ScorePointType kind, int gained);

    int localKillStreak = 0;
    int localScoreTotal = 0;
};
