/*
 * Turns server news of hits, deaths, heals and zone points into changes of Gameplay::Current,
 * effects on bodies and calls to GameplayUi. A hit enters at OnPlayerHit, which notes the victim's
 * health, counts the hit and then shows its impact. News of a bullet's end may come before the
 * bullet itself, so such an end is left with Flying until the bullet appears. Players without a
 * living body here are followed through unseen. Most news adds to the score, but OnMatchState and
 * the zone handlers overwrite it with the server's totals.
 */
#include "game/match/hits_and_scores.h"

#include "engine/data/lookup.h"
#include "engine/data/text.h"
#include "engine/time/delayed_call.h"
#include "engine/time/time.h"
#include "game/common/common_utils.h"
#include "game/core/app_state.h"
#include "game/core/firebase_manager.h"
#include "game/core/game_event_hub.h"
#include "game/data/match_result_records.h"
#include "game/data/skill_records.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/kill_record.h"
#include "game/match/gameplay_controller.h"
#include "game/match/tell.h"
#include "game/player/local_player_controller.h"
#include "game/weapons/bullet.h"
#include "game/weapons/character_weapon_in_gameplay.h"
#include "game/weapons/effect_controller.h"
#include "game/weapons/machine_heal.h"
#include "rules/combat.h"
#include "rules/game_modes.h"

COMPONENT(HitsAndScores)

using Site = PositionParseSite;

namespace {

bool IsLocal(const Ref<IPlayerInGameplay>& player) { return player && player->IsLocal(); }
bool IsBot(const Ref<IPlayerInGameplay>& player) { return player && player->IsBot(); }

void TellServer(std::uint8_t deed) {
    NetworkManager::Instance->SendDataToServer(NetworkKey::AssistOrRevenge, AssistOrRevengeRequest{.T = deed},
                                               {}, 5, 1);
}

/// Of a person elsewhere, whose device has prepared it for itself only.
void ShowBlow(const IPlayerInGameplay& attacker, const IPlayerInGameplay& victim, int weaponLook) {
    constexpr float middleToSkin = 0.3f;
    // The look is compared with the knives of the attacker only, so a blow with anything else is
    // played as no knife.
    const bool isKnife = std::ranges::any_of(attacker.Weapons, [=](const auto& weapon) {
        return weapon->subItemType == SubItemType::Knife && weapon->Item->ResourceAssetId == weaponLook;
    });
    // The effect sits 0.3 from the victim's middle towards the attacker. With the victim at (0, 1,
    // 0) and the attacker at (0, 1, 2), way is (0, 0, 1) and the place (0, 1, 0.3).
    const Vec3 place = victim.CenterPosition(), way = Unit(attacker.CenterPosition() - place);
    Tell(&EffectController::PlayBlow, place + way * middleToSkin, way, isKnife);
}

void NoteKill(const PlayerHitNews& hit) {
    const auto& session = *NetworkManager::Instance;
    FirebaseManager::LogEvent("kill_by_weapon", "class_" + std::to_string(NetworkManager::PlayerData->CID),
                              "item_" + std::to_string(hit.SI));
    const auto killer = Lookup(session.PlayersInRoom, hit.N), victim = Lookup(session.PlayersInRoom, hit.PA);
    // The first event needs only the local player's class and is logged in any case. The second
    // needs the class of both, so it is left out if one of them is not in the room list.
    if (!killer || !victim) return;
    FirebaseManager::LogEvent("character_kill_character", "character_kill_character",
                              Join(std::to_string(killer->CID), "_kill_", std::to_string(victim->CID)));
}

}  // namespace

void HitsAndScores::OnCreated() {
    using Hits = HitsAndScores;
    // HealsAndBuffs listens to the two item keys as well and heals the body. Here they serve only
    // to keep the health of unseen players up to date.
    GameplayController::Instance->AddNetworkHandlers(
        {{NetworkKey::PlayerHit, {this, &Hits::OnPlayerHit}},
         {NetworkKey::OtherBulletHitObstacle, {this, &Hits::OnBulletHitObstacle}},
         {NetworkKey::LocalPlayerDied, {this, &Hits::OnLocalPlayerKilled}},
         {NetworkKey::PlayerFell, {this, &Hits::TakeFall}},
         {NetworkKey::HealSkill, {this, &Hits::OnHealSkill}},
         {NetworkKey::MachineHealed, {this, &Hits::OnMachineHealed}},
         {NetworkKey::ItemHealed, {this, &Hits::OnItemHealed}},
         {NetworkKey::OtherItemHealed, {this, &Hits::OnItemHealed}},
         {NetworkKey::ContentionScore, {this, &Hits::OnContentionScore}},
         {NetworkKey::OccupyScore, {this, &Hits::OnOccupyScore}},
         {NetworkKey::OccupyScorers, {this, &Hits::OnOccupyScorers}},
         {NetworkKey::MatchState, {this, &Hits::OnMatchState}}});
    for (const auto event : {GameEvent::Gameplay_Start_New_Game, GameEvent::Player_Score_Changed})
        GameEventHub::Register(event, {this, &Hits::ShowTotal});
    GameEventHub::Register(GameEvent::Local_Player_Respawn, {this, &Hits::OnLocalPlayerRespawn});
}

/// He may have fought in this match before, or got points while the connection was lost.
void HitsAndScores::ShowTotal() { ShowPoints(ScorePointType::Mp, 0); }

/// What this device has counted itself may lack something.
void HitsAndScores::OnMatchState(const MatchStateReply& state) {
    for (const auto& fighter : state.Fighters) {
        // The score must exist before it is looked up below. A fighter who is neither in the room
        // nor in the scores gets no totals, but unseen still hears of him.
        if (const auto data = Lookup(NetworkManager::Instance->PlayersInRoom, fighter.Name))
            Gameplay::Current->AddScore(*data);
        if (const auto score = Gameplay::Current->FindScore(fighter.Name)) {
            // These are totals, so they are assigned and not added. A repeated reply therefore
            // counts nothing twice.
            score->K = fighter.Kills;
            score->D = fighter.Deaths;
            score->A = fighter.Assists;
            score->MP = fighter.Points;
        }
        unseen.Take(fighter);
    }
    Gameplay::Current->TeamScore1 = state.Score1;
    Gameplay::Current->TeamScore2 = state.Score2;
    Tell(&GameplayUi::UpdateTeamScores, state.Score1, state.Score2);
    Gameplay::TellScores(true);
}

void HitsAndScores::OnPlayerHit(const PlayerHitNews& hit) {
    const auto victim = Gameplay::Current->FindPlayer(hit.PA);
    // Noted before the question in the next line and even without a body, so that unseen knows the
    // latest health of whoever gets his body later.
    unseen.NoteHealth(hit.PA, hit.HP);
    if (unseen.Has(hit.PA)) CountUnseenHit(hit);
    if (!victim) return;
    const bool counts = victim->CanDie();
    // If the victim cannot die, the hit is not counted and the attacker stays none. The impact is
    // shown all the same, so that a bullet on its way still ends at the victim.
    const auto attacker = counts ? Gameplay::Current->FindPlayer(hit.N) : nullptr;
    if (counts) CountHit(hit, attacker, victim);
    ShowImpact(hit, attacker, victim);
}

/// The attacker is none when he has no body on this device.
void HitsAndScores::CountHit(PlayerHitNews hit, const Ref<IPlayerInGameplay>& attacker,
                             const Ref<IPlayerInGameplay>& victim) {
    // An attacker without a body here is taken for an enemy, as his team is not looked up. A hit
    // on oneself or a teammate is no enemy hit and stays out of the book's hits.
    const bool isEnemy = !attacker || attacker->TeamId != victim->TeamId;
    if (isEnemy) {
        // Kept by name for both sides, so the attacker's time is set even when he has no body.
        Gameplay::Current->LastCombatTime[hit.N] = Gameplay::Current->LastCombatTime[hit.PA] =
            static_cast<float>(Time::Now());
        if (attacker) attacker->EndSpawnProtection();  // nobody attacks from behind it
    }
    // The victim's body decides whether this hit kills, and the kill is counted only on its word.
    const bool isKilled = victim->TakeHit(hit, attacker, isEnemy);
    // The indicator is for harm that the local player does to the other team. Hits without damage
    // and hits on his own side show none.
    if (IsLocal(attacker) && victim->TeamId != Gameplay::Current->LocalTeamId && hit.D > 0)
        Tell(&GameplayUi::ShowHitIndicator, victim, hit.D, hit.C, hit.V);
    if (isEnemy) Gameplay::Current->Book.CountHit(hit, Time::Now());

    bool hasHelped = false;
    if (isKilled) {
        // CountKill may raise hit.KP and hit.MP, so the points must be shown after it. That is
        // also why this method takes the news by value: the caller goes on to use its own,
        // unchanged one in ShowImpact.
        hasHelped = CountKill(hit, attacker, victim);
        TakeTeamScores(hit);
        Tell(&GameplayUi::AddKillRecord, hit.N, hit.SI, hit.PA);
    }
    if (IsLocal(attacker)) {
        if (hit.KP > 0) ShowPoints(ScorePointType::Kp, hit.KP);
        if (hit.CP > 0) ShowPoints(ScorePointType::Cp, hit.CP);
        if (hit.OP > 0) ShowPoints(ScorePointType::Op, hit.OP);
    }
    // Outside the branch above, because a helper gets his points for a kill that somebody else has
    // made.
    if (hasHelped && hit.MP > 0) ShowPoints(ScorePointType::Mp, hit.MP);
    Gameplay::TellScores(false);
}

/// The victim has no living body on this device yet.
void HitsAndScores::CountUnseenHit(const PlayerHitNews& hit) {
    // A hit without damage is not worth an entry in the book.
    if (hit.D < 1) return;
    Gameplay::Current->Book.CountHit(hit, Time::Now());
    // There is no body to ask whether the hit kills, so the health in the news decides: below 1 is
    // dead.
    if (hit.HP < 1) {
        Gameplay::Current->Book.CountKill(hit.N, hit.PA, Time::Now());
        TakeTeamScores(hit);
        Tell(&GameplayUi::AddKillRecord, hit.N, hit.SI, hit.PA);
    }
    Gameplay::TellScores(false);
}

// The kill news carries both totals as text: "3/5" sets team 1 to 3 and team 2 to 5. Both are read
// into locals first, so a text that is only half readable leaves the old scores in place. Where
// the goal is not kills, the scores come from other news and must not be touched here.
void HitsAndScores::TakeTeamScores(const PlayerHitNews& kill) {
    int team1 = 0, team2 = 0;
    const auto scores = Parts(kill.DP, '/');
    if (GoalOf(AppState::CurrentGameMode) != Goal::Kills || scores.size() < 2 ||
        !ReadNumber(scores[0], team1) || !ReadNumber(scores[1], team2))
        return;
    Gameplay::Current->TeamScore1 = team1;
    Gameplay::Current->TeamScore2 = team2;
    Tell(&GameplayUi::UpdateTeamScores, team1, team2);
}

/// Whether the local player has helped.
bool HitsAndScores::CountKill(PlayerHitNews& hit, const Ref<IPlayerInGameplay>& attacker,
                              const Ref<IPlayerInGameplay>& victim) {
    // The book must count the kill first, as its answer tells whether this was revenge and who has
    // helped.
    const auto kill = Gameplay::Current->Book.CountKill(hit.N, hit.PA, Time::Now());
    Gameplay::Current->LastDeathTime[hit.PA] = Time::Now();
    // This may store none, if the attacker has no body here.
    if (IsLocal(victim)) Gameplay::Current->LocalPlayerKiller = attacker;
    if (IsLocal(attacker)) {
        if (kill.isRevenge) {
            TellServer(AssistOrRevengeRequest::revenge);
            // The revenge is done, so the killer is forgotten.
            Gameplay::Current->LocalPlayerKiller = nullptr;
            // The caller's news is changed, so that CountHit shows the kill and the revenge as one
            // gain: a KP of 10 would be shown as 10 plus pointsForRevenge.
            hit.KP += pointsForRevenge;
        }
        // The streak grows with each kill counted here and falls back to 0 when the local player
        // respawns.
        Tell(&GameplayUi::ShowKillStreakNotice, kill.isRevenge, false, ++localKillStreak);
        NoteKill(hit);
    }
    // Helpers are known by name. Without a local player there is nobody to compare them with,
    // hence the check before it.
    const bool hasHelped = Gameplay::Current->LocalPlayer &&
                           std::ranges::count(kill.helpers, Gameplay::Current->LocalPlayer->Nickname) > 0;
    if (hasHelped) {
        TellServer(AssistOrRevengeRequest::assist);
        Tell(&GameplayUi::ShowKillStreakNotice, false, true, 0);
        hit.MP += pointsForAssist;
    }
    return hasHelped;
}

/// The attacker is none when he has no body here, or the victim was dead before.
void HitsAndScores::ShowImpact(const PlayerHitNews& hit, const Ref<IPlayerInGameplay>& attacker,
                               const Ref<IPlayerInGameplay>& victim) {
    const auto point = [&](Site site) { return CommonUtils::ParseStringToVector3(hit.SP, site); };
    const bool isHost = NetworkManager::PlayerData->IsHost;
    const auto bullet = hit.I >= 0 ? Gameplay::Current->Flying.FindBullet(hit.N, hit.I) : nullptr;
    if (hit.I >= 0 && hit.B == BodyPart::None) {
        // This device has pushed the local player already when the blast came from here.
        const bool isPushed = IsLocal(victim) && (IsLocal(attacker) || (IsBot(attacker) && isHost));
        if (attacker && !isPushed)
            victim->PushBackByExplosion(point(Site::GameplayControllerOnOtherBulletHitPlayer1), true);
        const Vec3 center = point(Site::GameplayControllerOnOtherBulletHitPlayer2);
        // Without a bullet in flight the shot is either over or not here yet. ShowEarlyBlast tells
        // the two apart.
        bullet ? bullet->ReplayExplosion(center) : ShowEarlyBlast(hit, attacker, center);
    } else if (bullet) {
        bullet->ReplayHitPlayer(victim->GetBodyPartCollider(hit.B),
                                point(Site::GameplayControllerOnOtherBulletHitPlayer3));
    } else if (hit.I < 0 && hit.B == BodyPart::None && hit.F == HitKind::ByDash) {
        if (IsLocal(victim) || (IsBot(victim) && isHost))
            victim->PushBackByTransfer(point(Site::GameplayControllerOnOtherBulletHitPlayer4));
    } else if (hit.I < 0 && hit.F == HitKind::Plain && attacker &&
               attacker->PlayerKind() == IPlayerInGameplay::KindRemotePlayer) {
        ShowBlow(*attacker, *victim, hit.SI);
    }
}

/// On a short way it hurts before its shot is replayed, and who dies as he shoots cannot tell of it.
void HitsAndScores::ShowEarlyBlast(const PlayerHitNews& hit, const Ref<IPlayerInGameplay>& attacker,
                                   Vec3 center) {
    constexpr float patience = 0.4f;
    // The shot has been here and is over, so there is nothing left to show.
    if (Gameplay::Current->Flying.HasFlown(hit.N, hit.I)) return;
    // If the shot arrives within the 0.4 seconds, this makes it explode at the centre at once.
    Gameplay::Current->Flying.NoteEarlyEnd(hit.N, hit.I,
                                           [=](Bullet& bullet) { bullet.ReplayExplosion(center); });
    // If no shot has arrived by then, it is fired here under the same number, so that the noted
    // end applies to it. The direction is fixed, since the news holds only the place of the blast.
    // The lambda keeps copies of hit and attacker, because the references would not outlive this
    // call.
    CallAfter(patience, {this, [=] {
                             const auto weapon = IPlayerInGameplay::WeaponBehind(hit, attacker);
                             // Asked again after the wait, since the match may have ended or the
                             // real shot may have come meanwhile. A second shot with the same
                             // number would show the blast twice.
                             if (!weapon || !Gameplay::Current->IsPlaying() ||
                                 Gameplay::Current->Flying.HasFlown(hit.N, hit.I))
                                 return;
                             weapon->ReplayRemoteShot(attacker->FirePoint, std::array{Vec3{0, 0, 1}}, hit.I);
                         }});
}

/// Of the local player, once they are in the book.
void HitsAndScores::ShowPoints(ScorePointType kind, int gained) {
    // Nothing is added here. The total is read from the score, so callers must have changed it
    // before; gained is only for display. A local player without a score is shown with 0.
    const auto score = Gameplay::Current->FindScore(NetworkManager::PlayerData->N);
    Tell(&GameplayUi::ShowScorePoint, score ? score->MP : 0, kind, gained);
}

/// Somebody has shot at what takes no harm by it.
void HitsAndScores::OnBulletHitObstacle(const OtherBulletHitObstacleNews& hit) {
    // PA may also name a healing machine, as StopBullet shows, so having no player here is nothing
    // unusual.
    const auto player = Gameplay::Current->FindPlayer(hit.PA), shooter = Gameplay::Current->FindPlayer(hit.N);
    if (hit.B == BodyPart::Shield && player && shooter && shooter->TeamId != player->TeamId)
        player->PlayHitReaction();
    auto& flying = Gameplay::Current->Flying;
    // A bullet in flight is stopped now. One that has not been seen yet gets its end noted for
    // later, and one that has already flown needs nothing more.
    if (const auto bullet = flying.FindBullet(hit.N, hit.I)) {
        StopBullet(hit, *bullet);
    } else if (!flying.HasFlown(hit.N, hit.I)) {
        // The lambda takes a copy of the news, as the bullet may come long after this call has
        // returned.
        flying.NoteEarlyEnd(hit.N, hit.I, [=](Bullet& late) { StopBullet(hit, late); });
    }
}

void HitsAndScores::StopBullet(const OtherBulletHitObstacleNews& hit, Bullet& bullet) {
    // Looked up when the bullet stops and not when the news came, because for a late bullet the
    // player may have gone in between.
    const auto player = Gameplay::Current->FindPlayer(hit.PA);
    const auto point = [&](Site site) { return CommonUtils::ParseStringToVector3(hit.SP, site); };
    if (hit.B == BodyPart::Machine) {
        const auto machine = Lookup(Gameplay::Current->MachineHeals, hit.PA);
        // A machine that is no longer active gives the bullet nothing to hit, so the bullet is
        // left as it is.
        if (machine && machine->IsActive)
            bullet.ReplayHitObject(machine->object, point(Site::GameplayControllerOnOtherBulletHitObstacle2));
    } else if (!player) {
        return;
    } else if (hit.B == BodyPart::Shield || hit.B == BodyPart::ShieldWithoutDamage) {
        bullet.ReplayHitObject(player->GetShieldOrLeftHandTransform(),
                               point(Site::GameplayControllerOnOtherBulletHitObstacle1));
    } else {
        bullet.ReplayHitPlayer(player->GetBodyPartCollider(hit.B),
                               point(Site::GameplayControllerOnOtherBulletHitObstacle3));
    }
}

// ---- Deaths without a shot

void HitsAndScores::OnLocalPlayerKilled() {
    // A hit may have killed him already. Without this check the same death would be counted a
    // second time.
    if (!Gameplay::Current->LocalPlayer ||
        Gameplay::Current->LocalPlayer->LifeState != PlayerLifeState::Alive)
        return;
    const auto name = Gameplay::Current->LocalPlayer->Nickname;
    // This news names no killer, so the book is asked whom to blame at this moment. If that player
    // cannot be found, the death is treated as a fall.
    const auto killer =
        Gameplay::Current->FindPlayer(Gameplay::Current->Book.BlameAttacker(name, Time::Now()));
    if (!killer) return TakeFall(PlayerFellNews{.N = name});
    // The weapon in his hand now stands for the one that killed. With an empty hand it is 0.
    const int weapon = killer->CurrentWeapon ? killer->CurrentWeapon->Item->ResourceAssetId : 0;
    Gameplay::Current->LocalPlayerKiller = killer;
    Gameplay::Current->LocalPlayer->TakeHit(PlayerHitNews{.N = killer->Nickname, .SI = weapon, .HP = 0},
                                            killer, true);
    // No team totals come with this news, so the point is counted here instead of being taken over
    // as in TakeTeamScores.
    ScoreAgainst(Gameplay::Current->LocalPlayer->TeamId);
    Tell(&GameplayUi::AddKillRecord, killer->Nickname, weapon, name);
}

void HitsAndScores::TakeFall(const PlayerFellNews& fall) {
    const auto player = Gameplay::Current->FindPlayer(fall.N);
    const auto score = Gameplay::Current->FindScore(fall.N);
    // Asked before the new health is noted, so that the answer holds for the time before the fall.
    const bool isUnseen = unseen.Has(fall.N);
    unseen.NoteHealth(fall.N, fall.H);
    if (fall.H < 1 && player && player->CanDie()) player->MarkWaitToDie();
    // For an unseen player the reported health decides; otherwise the body takes the damage and
    // tells whether it has died.
    const bool hasDied = isUnseen ? fall.H < 1 : player->TakeFallDamage(fall.H);
    // A fall may only hurt. Then nothing is scored and no record appears.
    if (!hasDied || !score) return;
    ScoreAgainst(score->TI);
    Gameplay::Current->Book.CountFall(fall.N);
    Gameplay::Current->LastDeathTime[fall.N] = Time::Now();
    Gameplay::TellScores(false);
    // The same name stands on both sides of the record, as nobody else had a part in it.
    Tell(&GameplayUi::AddKillRecord, fall.N, KillRecord::FallDeathWeaponKind, fall.N);
}

void HitsAndScores::ScoreAgainst(int teamId) {
    if (GoalOf(AppState::CurrentGameMode) != Goal::Kills) return;
    // The point goes to the other team: at 3 to 5 a death in team 1 makes it 3 to 6. A team number
    // other than 1 gives the point to team 1.
    ++(teamId == 1 ? Gameplay::Current->TeamScore2 : Gameplay::Current->TeamScore1);
    Tell(&GameplayUi::UpdateTeamScores, Gameplay::Current->TeamScore1, Gameplay::Current->TeamScore2);
}

// ---- Points for healing

void HitsAndScores::OnHealSkill(const HealSkillNews& heal) {
    for (std::size_t i = 0; i < heal.N.size(); ++i) {  // "name/health/points", the caster first
        const auto parts = Parts(heal.N[i], '/');
        int hp = 0, points = 0;
        // An unreadable entry is skipped without ending the loop. It keeps its place in the count,
        // so the second entry never passes for the caster.
        if (parts.size() < 2 || !ReadNumber(parts[1], hp)) continue;
        const std::string name(parts[0]);
        unseen.NoteHealth(name, hp);
        if (const auto player = Gameplay::Current->FindPlayer(name)) player->HealBySkill(hp);
        // Only the caster earns points. With "Ann/80/5" and "Bob/60/5", Ann has 80 health and gets
        // 5 points, while Bob only has his health set to 60.
        if (i == 0 && parts.size() > 2 && ReadNumber(parts[2], points)) CountHeal(name, points);
    }
}

void HitsAndScores::OnMachineHealed(const MachineHealedNews& heal) {
    unseen.NoteHealth(heal.N, heal.HP);
    // The points go to the player named in E, not to the healed one in N.
    CountHeal(heal.E, heal.OP);
}

void HitsAndScores::CountHeal(const std::string& healer, int points) {
    // With no points to give, the score is not even looked up, so zero or a negative number
    // changes nothing.
    const auto score = points > 0 ? Gameplay::Current->FindScore(healer) : nullptr;
    if (!score) return;
    score->MP += points;
    Gameplay::TellScores(false);
    // Comes after the addition, because ShowPoints reads the new total from the score.
    if (score->IsScoreLocalPlayer) ShowPoints(ScorePointType::Op, points);
}

// ---- Zones and flags

void HitsAndScores::OnContentionScore(const ContentionScoreNews& score) {
    Gameplay::Current->TeamScore1 = score.TH1;
    Gameplay::Current->TeamScore2 = score.TH2;
    Tell(&GameplayUi::UpdateTeamScoresScaled, Gameplay::Current->TeamScore1, Gameplay::Current->TeamScore2);
    TakeScorers(score.N);
}

// Brings only the team totals. The points of single players come with news of their own, through
// OnOccupyScorers.
void HitsAndScores::OnOccupyScore(const OccupyScoreNews& score) {
    Gameplay::Current->TeamScore1 = score.PO1;
    Gameplay::Current->TeamScore2 = score.PO2;
    Tell(&GameplayUi::UpdateTeamScoresScaledAlt, Gameplay::Current->TeamScore1,
         Gameplay::Current->TeamScore2);
}

void HitsAndScores::OnOccupyScorers(const OccupyScorersNews& scorers) { TakeScorers(scorers.N); }

/// "name/points", all points that he has
void HitsAndScores::TakeScorers(const std::vector<std::string>& scorers) {
    for (const auto& scorer : scorers) {
        const auto parts = Parts(scorer, '/');
        int points = 0;
        if (parts.size() != 2 || !ReadNumber(parts[1], points)) continue;
        const std::string name(parts[0]);
        const auto score = Gameplay::Current->FindScore(name);
        if (!score) continue;
        // The exchange stores the new total and returns the old one: going from 10 to 14 leaves an
        // MP of 14 and a gain of 4. A repeated message therefore gives a gain of 0.
        const int gained = points - std::exchange(score->MP, points);
        if (score->IsScoreLocalPlayer) ShowPoints(ScorePointType::Mp, gained);
    }
    Gameplay::TellScores(false);
}
