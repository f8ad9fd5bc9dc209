/*
 * Declares the component that books what the server reports about fights, heals and zones. Its
 * members are private because they are reached through the handlers and events registered in
 * OnCreated. The scores live in Gameplay::Current, so helpers that touch nothing else are static;
 * the component itself keeps only the local kill streak and the record of unseen players.
 */
#pragma once

#include "game/hud/gameplay_ui.h"
#include "game/match/unseen_lives.h"

class Bullet;

/// Hits, deaths and points, as the server tells them: shows them and keeps the score.
class HitsAndScores : public Component {
private:
    void OnCreated() override;
    void Update() override { unseen.HandOver(); }
    void ShowTotal();
    void OnLocalPlayerRespawn() { localKillStreak = 0; }

    void OnPlayerHit(const PlayerHitNews& hit);
    // Takes the news by value, since CountKill writes into it.
    void CountHit(PlayerHitNews hit, const Ref<IPlayerInGameplay>& attacker,
                  const Ref<IPlayerInGameplay>& victim);
    void CountUnseenHit(const PlayerHitNews& hit);
    static void TakeTeamScores(const PlayerHitNews& kill);
    // Adds the points for revenge or an assist to hit, so pass a copy that may change.
    bool CountKill(PlayerHitNews& hit, const Ref<IPlayerInGameplay>& attacker,
                   const Ref<IPlayerInGameplay>& victim);
    void ShowImpact(const PlayerHitNews& hit, const Ref<IPlayerInGameplay>& attacker,
                    const Ref<IPlayerInGameplay>& victim);
    void ShowEarlyBlast(const PlayerHitNews& hit, const Ref<IPlayerInGameplay>& attacker, Vec3 center);
    void OnBulletHitObstacle(const OtherBulletHitObstacleNews& hit);
    static void StopBullet(const OtherBulletHitObstacleNews& hit, Bullet& bullet);

    void OnLocalPlayerKilled();
    void TakeFall(const PlayerFellNews& fall);
    static void ScoreAgainst(int teamId);

    void OnHealSkill(const HealSkillNews& heal);
    void OnMachineHealed(const MachineHealedNews& heal);
    void OnItemHealed(const ItemHealedNews& heal) { unseen.NoteHealth(heal.N, heal.HP); }
    static void CountHeal(const std::string& healer, int points);
    void OnContentionScore(const ContentionScoreNews& score);
    void OnOccupyScore(const OccupyScoreNews& score);
    void OnOccupyScorers(const OccupyScorersNews& scorers);
    static void TakeScorers(const std::vector<std::string>& scorers);
    static void ShowPoints(ScorePointType kind, int gained);
    void OnMatchState(const MatchStateReply& state);

    // Counts kills since the last respawn of the local player.
    int localKillStreak = 0;
    UnseenLives unseen;
};
