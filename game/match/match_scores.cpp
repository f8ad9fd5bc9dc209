// Hits, deaths and points, as the server tells them.

#include "engine/data/text.h"
#include "game/common/common_utils.h"
#include "game/core/firebase_manager.h"
#include "game/core/game_event_hub.h"
#include "game/hud/gameplay_ui.h"
#include "game/hud/kill_record.h"
#include "game/match/gameplay_controller.h"
#include "game/match/tell.h"
#include "game/player/local_player_controller.h"
#include "game/startup/game_manager.h"
#include "game/weapons/bullet.h"
#include "game/weapons/character_weapon_in_gameplay.h"
#include "game/weapons/machine_heal.h"
#include "rules/combat.h"
#include "rules/game_modes.h"

using Site = PositionParseSite;

namespace {

// Null counts as not local, so results of FindPlayer can be passed without a test. The same holds
// for IsBot.
bool IsLocal(const Ref<IPlayerInGameplay>& player) {
    return player && player->PlayerKind() == IPlayerInGameplay::KindLocalPlayer;
}
bool IsBot(const Ref<IPlayerInGameplay>& player) {
    return player && player->PlayerKind() == IPlayerInGameplay::KindBot;
}

void TellServer(std::uint8_t deed) {
    NetworkManager::Instance->SendDataToServer(NetworkKey::AssistOrRevenge, Request44{.T = deed}, {}, 5, 1);
}

// Called by CountKill when the local player is the killer, so other devices in the match do not
// log the same kill.
void NoteKill(const Respond37& hit) {
    const auto& session = *NetworkManager::Instance;
    FirebaseManager::LogEvent("kill_by_weapon", "class_" + std::to_string(NetworkManager::PlayerData->CID),
                              "item_" + std::to_string(hit.SI));
    // Both must be in the room before their entries are read. Classes 3 and 7 give "3_kill_7"; if
    // either has left, the weapon event above is all that is logged.
    const auto killer = session.PlayersInRoom.find(hit.N), victim = session.PlayersInRoom.find(hit.PA);
    if (killer == session.PlayersInRoom.end() || victim == session.PlayersInRoom.end()) return;
    FirebaseManager::LogEvent(
        "character_kill_character", "character_kill_character",
        Join(std::to_string(killer->second->CID), "_kill_", std::to_string(victim->second->CID)));
}

}  // namespace

void GameplayController::OnPlayerHit() {
    const auto hit = std::exchange(NetworkManager::Instance->PlayerHitRespondData, nullptr);
    const auto victim = hit ? FindPlayer(hit->PA) : nullptr;
    if (!victim) return;
    // Read before CountHit, which may kill the victim. A shot that arrives after the death finds
    // no attacker, so it is not counted and brings no second kill, but its impact is still shown.
    const bool isAlive = victim->LifeState == PlayerLifeState::Alive;
    const auto attacker = isAlive ? FindPlayer(hit->N) : nullptr;
    if (attacker) CountHit(*hit, attacker, victim);
    ShowImpact(*hit, attacker, victim);
}

// The hit is a copy because CountKill adds bonus points to it, which the calls of ShowPoints
// further down then display. ShowImpact gets the unchanged message.
void GameplayController::CountHit(Respond37 hit, const Ref<IPlayerInGameplay>& attacker,
                                  const Ref<IPlayerInGameplay>& victim) {
    const bool isEnemy = attacker->TeamId != victim->TeamId;
    if (isEnemy) {
        // Both sides count as being in combat, the victim as well as the attacker. Hits within a
        // team leave the times alone.
        LastCombatTime[hit.N] = LastCombatTime[hit.PA] = Now();
        attacker->EndSpawnProtection();  // nobody attacks from behind it
    }
    const bool isKilled = victim->TakeHit(hit, attacker, isEnemy);
    if (IsLocal(attacker) && victim->TeamId != LocalTeamId && hit.D > 0)
        Tell(&GameplayUi::ShowHitIndicator, victim, hit.D, hit.C, hit.V);
    // Must come before CountKill, so that the book knows this last hit when it names the helpers.
    if (isEnemy) Book.CountHit(hit, Now());

    bool hasHelped = false;
    if (isKilled) {
        hasHelped = CountKill(hit, attacker, victim);
        int team1 = 0, team2 = 0;
        // "12/9" sets the scores to 12 and 9. Both numbers are read into locals first, so a text
        // with one unreadable half changes neither score. The kill record appears either way.
        const auto scores = Parts(hit.DP, '/');
        if (GoalOf(GameManager::CurrentGameMode) == Goal::Kills && scores.size() >= 2 &&
            ReadNumber(scores[0], team1) && ReadNumber(scores[1], team2)) {
            TeamScore1 = team1;
            TeamScore2 = team2;
            Tell(&GameplayUi::UpdateTeamScores, team1, team2);
        }
        Tell(&GameplayUi::AddKillRecord, hit.N, hit.SI, hit.PA);
    }
    // Comes after CountKill, so KP already contains the bonus for a revenge.
    if (IsLocal(attacker)) {
        if (hit.KP > 0) ShowPoints(ScorePointType::Kp, hit.KP);
        if (hit.CP > 0) ShowPoints(ScorePointType::Cp, hit.CP);
        if (hit.OP > 0) ShowPoints(ScorePointType::Op, hit.OP);
    }
    // Stands outside the test above because a helper is usually not the attacker. MP includes the
    // bonus for the assist by now.
    if (hasHelped && hit.MP > 0) ShowPoints(ScorePointType::Mp, hit.MP);
    TellScores(false);
}

/// Whether the local player has helped.
bool GameplayController::CountKill(Respond37& hit, const Ref<IPlayerInGameplay>& attacker,
                                   const Ref<IPlayerInGameplay>& victim) {
    // The book tells whether this is a revenge and who has helped; the rest of the method applies
    // that to the local player.
    const auto kill = Book.CountKill(hit.N, hit.PA, Now());
    lastDeathTime[hit.PA] = Now();
    // Remembered as the one on whom to take revenge; a revenge by the local player clears it
    // below.
    if (IsLocal(victim)) LocalPlayerKiller = attacker;
    if (IsLocal(attacker)) {
        if (kill.isRevenge) {
            TellServer(Request44::revenge);
            LocalPlayerKiller = nullptr;
            // Changes the copy that CountHit holds, hence the reference parameter.
            hit.KP += pointsForRevenge;
        }
        // Raised before it is passed, so the notice includes this kill: a streak of 2 shows 3.
        Tell(&GameplayUi::ShowKillStreakNotice, kill.isRevenge, false, ++localKillStreak);
        NoteKill(hit);
    }
    // Without a local player nobody has helped from here. Names are compared, since the book keeps
    // names and not players.
    const bool hasHelped = LocalPlayer && std::ranges::count(kill.helpers, LocalPlayer->Nickname) > 0;
    if (hasHelped) {
        TellServer(Request44::assist);
        Tell(&GameplayUi::ShowKillStreakNotice, false, true, 0);
        hit.MP += pointsForAssist;
    }
    return hasHelped;
}

/// The attacker is none when the victim was dead before.
void GameplayController::ShowImpact(const Respond37& hit, const Ref<IPlayerInGameplay>& attacker,
                                    const Ref<IPlayerInGameplay>& victim) {
    const auto point = [&](Site site) { return CommonUtils::ParseStringToVector3(hit.SP, site); };
    const bool isHost = NetworkManager::PlayerData->IsHost;
    const auto bullet = hit.I >= 0 ? Flying.FindBullet(hit.N, hit.I) : nullptr;
    // A bullet number without a body part means an explosion. With a body part it is a direct hit,
    // and without a bullet number just a dash has something to show.
    if (hit.I >= 0 && hit.B == BodyPart::None) {
        // This device has pushed the local player already when the blast came from here.
        const bool isPushed = IsLocal(victim) && (IsLocal(attacker) || (IsBot(attacker) && isHost));
        // A victim who was dead before has no attacker here and is not pushed, but the explosion
        // below is still replayed.
        if (attacker && !isPushed)
            victim->PushBackByExplosion(point(Site::GameplayControllerOnOtherBulletHitPlayer1), true);
        if (bullet) bullet->ReplayExplosion(point(Site::GameplayControllerOnOtherBulletHitPlayer2));
    } else if (bullet) {
        bullet->ReplayHitPlayer(victim->GetBodyPartCollider(hit.B),
                                point(Site::GameplayControllerOnOtherBulletHitPlayer3));
    } else if (hit.I < 0 && hit.B == BodyPart::None && hit.F == HitKind::ByDash) {
        // The push is left to the device that moves the victim: his own for a player, that of the
        // host for a bot.
        if (IsLocal(victim) || (IsBot(victim) && isHost))
            victim->PushBackByTransfer(point(Site::GameplayControllerOnOtherBulletHitPlayer4));
    }
}

/// Adds to what the HUD shows of the local player.
void GameplayController::ShowPoints(ScorePointType kind, int gained) {
    // The running total is also what TakeScorers subtracts from, so points of the local player
    // have to pass through here.
    localScoreTotal += gained;
    Tell(&GameplayUi::ShowScorePoint, localScoreTotal, kind, gained);
}

// ---- Deaths without a shot

void GameplayController::OnLocalPlayerKilled() {
    // Whoever is dead already must not give the other team another point.
    if (!LocalPlayer || LocalPlayer->LifeState != PlayerLifeState::Alive) return;
    const auto name = LocalPlayer->Nickname;
    // Somebody who has fought the player may get the kill. If the book names nobody, or that
    // player is not found, it counts as a fall, and TakeFall does its own scoring.
    const auto killer = FindPlayer(Book.BlameAttacker(name, Now()));
    if (!killer) return TakeFall(Respond49{.N = name});
    // Stays 0 when the killer holds no weapon.
    const int weapon = killer->CurrentWeapon ? killer->CurrentWeapon->Item->ResourceAssetId : 0;
    LocalPlayerKiller = killer;
    LocalPlayer->TakeHit(Respond37{.N = killer->Nickname, .SI = weapon, .HP = 0}, killer, true);
    // This death does not go through CountHit, so no text with team scores comes along and the
    // point is added here.
    ScoreAgainst(LocalPlayer->TeamId);
    Tell(&GameplayUi::AddKillRecord, killer->Nickname, weapon, name);
}

void GameplayController::OnFallDamage() {
    const auto fall = NetworkManager::Instance->FallDamageRespondData;
    TakeFall(*fall);
}

void GameplayController::TakeFall(const Respond49& fall) {
    const auto player = FindPlayer(fall.N);
    // False ends it, so what follows is for falls that kill.
    if (!player || !player->TakeFallDamage(fall.H)) return;
    ScoreAgainst(player->TeamId);
    Book.CountFall(fall.N);
    lastDeathTime[fall.N] = Now();
    TellScores(false);
    // The same name stands as killer and victim, and the special weapon kind marks the fall.
    Tell(&GameplayUi::AddKillRecord, fall.N, KillRecord::FallDeathWeaponKind, fall.N);
}

void GameplayController::ScoreAgainst(int teamId) {
    // With other goals the team scores are taken from messages such as those in OnContentionScore,
    // and a death must not change them.
    if (GoalOf(GameManager::CurrentGameMode) != Goal::Kills) return;
    // The point goes to the other side: at 5 to 3, a death in team 1 makes it 5 to 4. Any team
    // other than 1 counts as the second.
    ++(teamId == 1 ? TeamScore2 : TeamScore1);
    Tell(&GameplayUi::UpdateTeamScores, TeamScore1, TeamScore2);
}

// ---- Points for healing

void GameplayController::OnHealSkill() {
    const auto heal = NetworkManager::Instance->HealSkillRespondData;
    // Counted by index because the first place matters. An unreadable first entry is skipped
    // without making the next one the caster.
    for (std::size_t i = 0; i < heal->N.size(); ++i) {  // "name/health/points", the caster first
        const auto parts = Parts(heal->N[i], '/');
        int hp = 0, points = 0;
        if (parts.size() < 2 || !ReadNumber(parts[1], hp)) continue;
        const auto player = FindPlayer(std::string(parts[0]));
        if (player) player->HealBySkill(hp);
        // "p1/40/12" in the first place heals p1 by 40 and shows 12 points if p1 is the local
        // player. A third part in later entries is ignored.
        if (i == 0 && IsLocal(player) && parts.size() > 2 && ReadNumber(parts[2], points))
            ShowPoints(ScorePointType::Op, points);
    }
}

void GameplayController::OnMachineHealHealed() {
    const auto heal = NetworkManager::Instance->MachineHealPlayerRespondData;
    const auto machine = MachineHeals.find(heal->E);
    const auto player = FindPlayer(heal->N);
    // The machine may have gone since it healed. Then its effect is left out, but the owner still
    // gets the points below.
    if (player && machine != MachineHeals.end() && machine->second && machine->second->IsActive)
        machine->second->ApplyHealResult(player, *heal);
    if (const auto score = FindScore(heal->E)) {
        // OP is the gain of this one heal and is added, whereas TakeScorers overwrites MP with a
        // total.
        score->MP += heal->OP;
        TellScores(false);
    }
    if (LocalPlayer && heal->E == LocalPlayer->Nickname) ShowPoints(ScorePointType::Op, heal->OP);
}

// ---- Poison

void GameplayController::OnPoisonDebuff(int, int result) {
    if (result != 0) return;
    const auto poison = NetworkManager::Instance->PoisonDebuffRespondData;
    const auto victim = FindPlayer(poison->AN);
    if (victim) victim->ApplyBuff(BuffType::Debuff_Poison, 0);
    // The debuff is set on whichever device finds the victim, but the bites come from that of the
    // poisoner alone, or they would be sent several times over.
    if (!victim || !IsLocal(FindPlayer(poison->SN))) return;
    // A second dose starts the six bites anew; without this the old routine would go on biting
    // beside the new one.
    StopPoison(poison->AN);
    GameEventHub::Trigger(GameEvent::Assassin_Use_Skill_Poison);
    poisonRoutines[poison->AN] = PoisonTickRoutine(victim);
}

void GameplayController::StopPoison(const std::string& victim) {
    const auto routine = poisonRoutines.find(victim);
    // Having no routine is normal, as OnItemHeal calls this for whoever takes the antidote.
    if (routine == poisonRoutines.end()) return;
    routine->second.Stop();
    poisonRoutines.erase(routine);
}

/// The device of the poisoner tells the server of each bite.
Routine GameplayController::PoisonTickRoutine(Ref<IPlayerInGameplay> victim) {
    // One bite every two seconds: the first after 2 seconds, the last after 12.
    constexpr int bites = 6;
    for (int i = 0; i < bites; ++i) {
        co_await Seconds(2);
        // Tested after each wait, since the victim may have gone, died or changed teams meanwhile.
        // The parameter is held by value, so it outlives the caller while the routine is
        // suspended.
        if (!victim || victim->LifeState != PlayerLifeState::Alive || victim->TeamId == LocalTeamId)
            co_return;
        const Request32 bite{.W = noWeapon,
                             .I = -1,
                             .PA = victim->Nickname,
                             .SP = CommonUtils::ParseVector3ToString(victim->CenterPosition()),
                             .B = BodyPart::Whole,
                             .F = HitKind::ByBite};
        NetworkManager::Instance->SendDataToServer(NetworkKey::HitPlayer, bite, {}, 5, 1);
    }
}

// ---- Zones and flags

void GameplayController::OnContentionScore() {
    const auto score = NetworkManager::Instance->ContentionScoreRespondData;
    // Totals and not gains, so a message that was missed is made good by the next.
    TeamScore1 = score->TH1;
    TeamScore2 = score->TH2;
    Tell(&GameplayUi::UpdateTeamScoresScaled, TeamScore1, TeamScore2);
    TakeScorers(score->N);
}

void GameplayController::OnOccupyScore() {
    const auto score = NetworkManager::Instance->OccupyScoreRespondData;
    TeamScore1 = score->PO1;
    TeamScore2 = score->PO2;
    Tell(&GameplayUi::UpdateTeamScoresScaledAlt, TeamScore1, TeamScore2);
}

void GameplayController::OnOccupyScorers() {
    TakeScorers(NetworkManager::Instance->OccupyScorersRespondData->N);
}

/// "name/points", all points that he has
void GameplayController::TakeScorers(const std::vector<std::string>& scorers) {
    for (const auto& scorer : scorers) {
        const auto parts = Parts(scorer, '/');
        int points = 0;
        // Exactly two parts are required here, while OnHealSkill accepts more.
        if (parts.size() != 2 || !ReadNumber(parts[1], points)) continue;
        const std::string name(parts[0]);
        const auto player = FindPlayer(name);
        if (!player) continue;
        if (const auto score = FindScore(name)) score->MP = points;
        // What is shown as gained is the difference: with 40 so far and 55 in the message it is
        // 15, and ShowPoints brings the total to 55.
        if (IsLocal(player)) ShowPoints(ScorePointType::Mp, points - localScoreTotal);
    }
    // Told once after the loop, not for each scorer.
    TellScores(false);
}
