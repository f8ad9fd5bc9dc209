// What the server tells the match controller, but for hits and scores.

#include "engine/data/text.h"
#include "game/common/common_utils.h"
#include "game/core/game_event_hub.h"
#include "game/core/sound_manager.h"
#include "game/match/gameplay_controller.h"
#include "game/player/local_player_controller.h"
#include "game/weapons/bullet.h"
#include "game/weapons/machine_heal.h"
#include "game/weapons/snare.h"

using Site = PositionParseSite;

namespace {

// OnItemHeal compares SI with it, to end a poison as well as heal.
constexpr int antidote = 93;       // an item
constexpr int itemsBegin = 30000;  // what the sub-types of items are counted from

/// "name/value" for each player who is reached.
void GiveBuff(const std::vector<std::string>& entries, BuffType buff) {
    // An entry with fewer than two parts or without a readable number is skipped, as is a name
    // that FindPlayer does not know; the others still get theirs. "p1/50" gives p1 the buff with
    // 50, while "p1" alone is passed over.
    for (const auto& entry : entries) {
        const auto parts = Parts(entry, '/');
        float value = 0;
        if (parts.size() < 2 || !ReadNumber(parts[1], value)) continue;
        if (const auto player = GameplayController::FindPlayer(std::string(parts[0])))
            player->ApplyBuff(buff, value);
    }
}

// Null when the owner has no entry, when the entry is empty and when the machine is no longer
// active, so callers test one pointer. Looking up with find keeps unknown names from being added
// to the map.
Ref<MachineHeal> StandingMachineOf(const std::string& owner) {
    const auto found = GameplayController::MachineHeals.find(owner);
    const auto machine = found == GameplayController::MachineHeals.end() ? nullptr : found->second;
    return machine && machine->IsActive ? machine : nullptr;
}

// Unlike StandingMachineOf this may return an inactive snare: OnSnarePosition tests IsActive
// itself, while OnSnareRemoved goes by the id.
Ref<Snare> SnareOf(const std::string& owner) {
    const auto found = GameplayController::Snares.find(owner);
    return found == GameplayController::Snares.end() ? nullptr : found->second;
}

}  // namespace

// ---- The course of the match

void GameplayController::OnMatchTime() {
    // Once State has left None, further time messages do nothing here. While a spawn is requested
    // the start is put off to a later message.
    if (State == GameplayState::None && !NetworkManager::Instance->IsSpawnRequested()) StartGameplay();
}

void GameplayController::OnLeftMatch() { State = GameplayState::GameOver; }

void GameplayController::OnMatchResult() {
    UnregisterNetworkHandlers();
    // Set before the routine and the event below, so that whatever they call finds the match over
    // already.
    State = GameplayState::GameOver;
    // Who lies dead gets up for the last picture; else it would show an empty place.
    if (LocalPlayer && !isFirstSpawn && LocalPlayer->LifeState != PlayerLifeState::Alive)
        LocalPlayerSpawnRoutine();
    GameEventHub::Trigger(GameEvent::Gameplay_Over);
}

void GameplayController::OnMatchCancelled() {
    // After a result the match is over for good, so a cancellation that comes later must not
    // trigger Gameplay_Stop on top of Gameplay_Over.
    if (NetworkManager::Instance->UseFakeServer || State == GameplayState::GameOver) return;
    Disconnect();
    UnregisterNetworkHandlers();
    State = GameplayState::GameOver;
    GameEventHub::Trigger(GameEvent::Gameplay_Stop);
}

// ---- Who takes part

void GameplayController::OnPlayerInfo() {
    if (RefreshScores()) TellScores(true);
}

void GameplayController::OnPlayerJoined() {
    if (State == GameplayState::None) OnPlayerInfo();
}

void GameplayController::OnTeamChanged() {
    if (State != GameplayState::None) return;
    bool isChanged = false;
    for (const auto& [name, player] : NetworkManager::Instance->PlayersInRoom) {
        const auto score = FindScore(name);
        // The exchange stores the new team and returns the old one: with 1 held and 2 arriving it
        // yields 1, which differs from 2. It runs for each score that is found, also after a
        // change was seen, so no team stays outdated.
        if (score && std::exchange(score->TI, player->TI) != player->TI) isChanged = true;
    }
    if (isChanged) TellScores(false);
}

void GameplayController::OnPlayerLeft(int, int, const std::string& name) {
    // During play RemovePlayer takes over. Before the start it is enough to drop the score, and
    // after the end nothing is done, so the final scores keep whoever leaves.
    if (State == GameplayState::Playing) return RemovePlayer(name, true);
    if (State != GameplayState::None) return;
    PlayerScores.erase(name);
    TellScores(true);
}

// ---- What projectiles meet

void GameplayController::OnBulletHitObstacle() {
    // Taking the message out of its slot leaves null there, so the same hit is not replayed if the
    // handler runs again.
    const auto hit = std::exchange(NetworkManager::Instance->BulletHitObstacleRespondData, nullptr);
    if (!hit) return;
    const auto bullet = Flying.FindBullet(hit->N, hit->I);
    const auto player = FindPlayer(hit->PA);
    // Parsed on demand, since the position is needed just where a bullet is found to replay.
    const auto point = [&](Site site) { return CommonUtils::ParseStringToVector3(hit->SP, site); };
    // Here PA names the owner of the machine, who need not be found as a player. That is why this
    // case comes before the test for a missing player.
    if (hit->B == BodyPart::Machine) {
        const auto machine = StandingMachineOf(hit->PA);
        if (machine && bullet)
            bullet->ReplayHitObject(machine->object,
                                    point(Site::GameplayControllerOnOtherBulletHitObstacle2));
    } else if (!player) {
        return;
    } else if (hit->B == BodyPart::Shield || hit->B == BodyPart::ShieldWithoutDamage) {
        if (bullet)
            bullet->ReplayHitObject(player->GetShieldOrLeftHandTransform(),
                                    point(Site::GameplayControllerOnOtherBulletHitObstacle1));
        // The reaction does not depend on the bullet, which may be gone by now. Shots of the own
        // team and those marked ShieldWithoutDamage cause none.
        const auto shooter = FindPlayer(hit->N);
        if (hit->B == BodyPart::Shield && shooter && shooter->TeamId != player->TeamId)
            player->PlayHitReaction();
    } else if (bullet) {
        bullet->ReplayHitPlayer(player->GetBodyPartCollider(hit->B),
                                point(Site::GameplayControllerOnOtherBulletHitObstacle3));
    }
}

// ---- Heals and buffs

void GameplayController::OnItemHeal() {
    const auto heal = NetworkManager::Instance->ItemHealRespondData;
    // ST counts from itemsBegin, so a sub-type of 5 becomes item 30005.
    if (const auto player = FindPlayer(heal->N))
        player->Heal(heal->ST + itemsBegin, heal->SI, heal->HP, true);
    // Done even if the player is not found, because the routine is kept by name. It exists on the
    // device of the poisoner, so the cure of somebody else must stop it there.
    if (heal->SI == antidote) StopPoison(heal->N);
}

void GameplayController::OnHealed() {
    const auto heal = NetworkManager::Instance->ItemHealRespondData;
    // Uses the same record as OnItemHeal, but passes 0 for the item and false for the last
    // argument, and leaves a poison running.
    if (const auto player = FindPlayer(heal->N)) player->Heal(heal->ST + itemsBegin, 0, heal->HP, false);
}

void GameplayController::OnBuff() {
    const auto buff = NetworkManager::Instance->BuffRespondData;
    const auto type = static_cast<BuffType>(buff->C);
    // S is who cast it and N who gets it. The sound is for the caster, whether or not the target
    // is found.
    const bool isByLocalPlayer = LocalPlayer && buff->S == LocalPlayer->Nickname;
    if (type == BuffType::Debuff_Weaken_Point && isByLocalPlayer)
        SoundManager::PlaySfx(SoundId::use_skill_weak_point);
    if (const auto player = FindPlayer(buff->N)) player->ApplyBuff(type, 0);
}

void GameplayController::OnShieldBuffs(int, int result) {
    if (result == 0) GiveBuff(NetworkManager::Instance->ShieldBuffRespondData->N, BuffType::Buff_Shield);
}

void GameplayController::OnGallopBuffs(int, int result) {
    if (result == 0) GiveBuff(NetworkManager::Instance->GallopBuffRespondData->N, BuffType::Buff_Gallop);
}

void GameplayController::OnTenacityBuff(int, int result) {
    if (result != 0) return;
    // One player with a number of his own, not a list of "name/value" entries as for shield and
    // gallop.
    const auto buff = NetworkManager::Instance->TenacityBuffRespondData;
    if (const auto player = FindPlayer(buff->N)) player->ApplyBuff(BuffType::Buff_Tenacity, buff->HP);
}

void GameplayController::OnShockWave() {
    const auto wave = NetworkManager::Instance->ShockWaveRespondData;
    const auto caster = FindPlayer(wave->N);
    // P is indexed up to 2 below, so it must hold exactly three coordinates. The caster is needed
    // for his team.
    if (!caster || !LocalPlayer || wave->P.size() != 3) return;
    // Moves the local player and nobody else. The first argument is whether the wave comes from
    // the other team.
    LocalPlayer->PushBackByShockWave(caster->TeamId != LocalTeamId, {wave->P[0], wave->P[1], wave->P[2]},
                                     wave->E);
}

void GameplayController::OnOfflineShockWave() {
    const auto wave = NetworkManager::Instance->ShockWaveRespondData;
    // A names the one who is pushed, whereas OnShockWave looks up the caster by N and pushes the
    // local player.
    const auto player = FindPlayer(wave->A);
    if (!player || wave->P.size() != 3) return;
    player->PushBackByShockWave(0, {wave->P[0], wave->P[1], wave->P[2]}, wave->E);
}

// ---- Heal machines and snares

void GameplayController::OnMachineHealPosition() {
    const auto landed = NetworkManager::Instance->MachineHealPositionRespondData;
    // Kept by owner even when no machine stands yet, so a position that arrives before its machine
    // is not lost.
    MachineHealPositions[landed->N] = landed;
    if (const auto machine = StandingMachineOf(landed->N)) machine->ApplyServerPosition(*landed);
}

void GameplayController::OnMachineHealHit() {
    const auto hit = NetworkManager::Instance->MachineHealHitRespondData;
    // E is the owner of the machine and N the shooter.
    const auto machine = StandingMachineOf(hit->E);
    if (!machine) return;
    if (const auto bullet = Flying.FindBullet(hit->N, hit->I))
        bullet->ReplayHitObject(
            machine->object,
            CommonUtils::ParseStringToVector3(hit->SP, Site::GameplayControllerOnOtherBulletHitMachineHeal));
    // Outside the test for the bullet: the damage counts even when there is no flight left to
    // replay. The shooter may be null here.
    machine->ApplyDamage(hit->H, FindPlayer(hit->N));
}

void GameplayController::OnSnarePosition() {
    const auto landed = NetworkManager::Instance->SnarePositionRespondData;
    // Stored before the snare is looked up, for the same reason as with the machines.
    SnarePositions[landed->N] = landed;
    const auto snare = SnareOf(landed->N);
    if (snare && snare->IsActive) snare->ApplyServerPosition(*landed);
}

void GameplayController::OnSnareRemoved(int, int result) {
    const auto removed = NetworkManager::Instance->SnareRemovedRespondData;
    // On a failed result the lookup is skipped, so the record is not read.
    const auto snare = result == 0 ? SnareOf(removed->N) : nullptr;
    // The id keeps a late message about an old snare from removing a newer one of the same owner.
    // The entry stays with null in it, which SnareOf returns like a missing one.
    if (snare && snare->HasId(removed->Id)) Snares[removed->N] = nullptr;
}
