/*
 * Takes a remote player from his first message through death and respawn to the end of the match.
 * A coroutine dresses him out of sight and then lets playback begin; later lives reuse the same
 * body with the playback state cleared. Death waits until his queued samples have been played
 * before he falls. Playback moves him while his body is kinematic, physics once it is not.
 */
#include "engine/time/delayed_call.h"
#include "engine/time/time.h"
#include "game/data/match_records.h"
#include "game/data/remote_config_manager.h"
#include "game/match/gameplay.h"
#include "game/net/network_manager.h"
#include "game/player/local_player_controller.h"
#include "game/player/player_buffs.h"
#include "game/remote/remote_player_controller.h"
#include "game/weapons/ring.h"

// ---- He comes into the match

void RemotePlayerController::ReceiveMoveData(const Shared<OtherPlayerMovedNews>& message) {
    // EnterMatch reads the front of the queue at once, so the samples have to be in it first.
    EnqueueMoveSamples(message, false);
    EnterMatch(message->N);
}

Task<> RemotePlayerController::EnterMatch(std::string nickname) {
    const auto first = MoveSamples.front();
    const auto spawning = SpawnAsync(nickname, first.StandPosition, first.Rotation);
    co_await spawning;
    Appear();
    // His first sample is due at once, as the clock was set to its time. Those already half a
    // second behind the match clock follow in the same call, so a long dressing does not leave him
    // behind.
    AdvancePlayback();
}

/// Nobody sees how he is put together.
Task<> RemotePlayerController::SpawnAsync(std::string nickname, Vec3 position, Vec3 eulerAngles) {
    // Any state but Alive keeps EnqueueMoveSamples from showing him half dressed when more
    // messages come.
    LifeState = PlayerLifeState::Spawn_First_Time;
    object->SetActive(false);
    Nickname = std::move(nickname);
    PlayerData = NetworkManager::Instance->PlayersInRoom.at(Nickname);
    TeamId = PlayerData->TI;
    MaxHp = PlayerData->HP;
    const auto& speeds = RemoteConfigManager::Config->CRS;
    const int classIndex = PlayerData->CID - 1;
    if (classIndex >= 0 && classIndex < std::ssize(speeds)) PlayerData->RS = speeds[classIndex];

    const auto dressing = Dress(this, body->aimPoint);
    co_await dressing;
    EquippedItems = PlayerData->WE;
    HasWing = bool(wing);
    ApplyTeamLook();
    Place(position, eulerAngles);
    BeginLife();
    TakeFirstWeapon();
    HasSpawned = true;
}

void RemotePlayerController::Respawn(const std::string& nickname, Vec3 position, Vec3 eulerAngles) {
    if (!PlayerData) {  // his first message could not be read
        EnterMatch(nickname);
        return;
    }
    // The death routine may still be waiting for an empty queue. Left running, it would see the
    // clear below and let him fall in his new life.
    CancelCalls(this);
    StopRoutines(this);
    MoveSamples.clear();
    // After the clear, since StopRunning forgets toldVelocity only when no sample is left. It also
    // resets IsMovingByVelocity, so the next message starts the playback clock afresh.
    StopRunning();
    LeaveZone();
    Place(position, eulerAngles);
    Appear();
    animationController->Reset();  // he may have fallen amid a roll
    isShooting = false;
    if (IsLatent) SetLatentLook(false, false);
    ApplyTeamLook();
    BeginLife();
    TakeFirstWeapon();
    if (Gameplay::Current->State == GameplayState::GameOver) PoseForResult();
}

void RemotePlayerController::Appear() {
    object->SetActive(true);
    ShowWeaponInHand();
}

// A jump, not a movement: the told and the last told place are set alike. If lastToldPosition
// stayed 5 metres away, Glide would take that for a step and show him sliding over.
void RemotePlayerController::Place(Vec3 position, Vec3 eulerAngles) {
    physicsBody->SetKinematic(true);
    SegmentStartTime = Time::RealNow();
    SegmentStartPosition = toldPosition = lastToldPosition = position;
    SegmentStartRotation = eulerAngles;
    toldVelocity = drift = {};
    lastToldYaw = eulerAngles.y;
    yawDrift = 0;
    object->SetPosition(position);
    ApplyRotation(eulerAngles);
}

void RemotePlayerController::TakeFirstWeapon() {
    for (const auto& weapon : Weapons) weapon->object->SetActive(false);
    if (!Weapons.empty()) Hold(Weapons[0], true);
}

// ---- How he looks to friends and enemies

void RemotePlayerController::ApplyTeamLook() {
    TeamId = PlayerData->TI;
    object->name = (IsEnemy() ? "Enemy: " : "Player: ") + Nickname;
    EndSpawnProtection();
    body->fade->SetOpacity(1);
    WearTeamColours();
    MarkEnemy(LifeState == PlayerLifeState::Alive && !IsLatent);
}

void RemotePlayerController::SetLatentLook(bool on, bool withEffect) {
    IsLatent = on;
    const bool isHidden = on && IsEnemy();
    ShowLatent(on, !on ? 1 : isHidden ? opacityEnemy : opacityLocalPlayer, withEffect);
    playerEffects->object->SetActive(!isHidden);
    for (const auto& renderer : renderers) {
        if (renderer) renderer->castsShadow = !isHidden;
    }
    for (const auto& weapon : Weapons) weapon->SetEnhanceVfxVisible(!isHidden);
    for (const auto& worn : {ring, extraRing}) {
        if (worn) worn->SetEnhanceVfxVisible(!isHidden);
    }
    MarkEnemy(!on && LifeState == PlayerLifeState::Alive);
    if (!on) buffs->End(BuffType::Buff_Latent);
}

// Who comes near sees him a little.
void RemotePlayerController::FadeWithDistance() {
    const auto& eye = Gameplay::Current->LocalPlayer;
    // Without a local player the distance counts as the whole range, which gives 0. With a range
    // of 8 and a default opacityEnemy of 0.2, a distance of 2 gives 0.2 * (1 - 0.25) = 0.15.
    const float distance = eye ? Length(CenterPosition() - eye->CenterPosition()) : LatentRange;
    SetOpacity(LatentRange > 0 ? opacityEnemy * (1 - std::clamp(distance / LatentRange, 0.f, 1.f)) : 0);
}

// What he wears may have become better since the match began.
void RemotePlayerController::HealBySkill(int hp) {
    if (LifeState == PlayerLifeState::Alive) MaxHp = std::max(MaxHp, hp);
    IPlayerInGameplay::HealBySkill(hp);
}

// ---- Death

void RemotePlayerController::Die(const Ref<CharacterWeaponInGameplay>& killerWeapon, Vec3 hitPosition) {
    ++DeathCount;
    StopRoutines(this);
    EndLife();
    playerEffects->object->SetActive(false);
    PlayDeathSequence(killerWeapon, hitPosition);
}

// First he ends what he did before.
Routine RemotePlayerController::PlayDeathSequence(Ref<CharacterWeaponInGameplay> killerWeapon,
                                                  Vec3 hitPosition) {
    // Update goes on playing his samples while he is dead, which empties the queue. It stops when
    // the match does, so OnMatchOver clears the queue instead.
    co_await Until([this] { return MoveSamples.empty(); });
    if (IsLatent) SetLatentLook(false, false);  // his killer sees him fall
    if (ShowDeath(killerWeapon, hitPosition)) Fall();
}

/// Nobody holds him in the air any more.
void RemotePlayerController::Fall() {
    SetSolid(false);
    body->moveCollider->SetEnabled(true);
    // Glide leaves a body alone that is not kinematic, so physics has him until Place takes him
    // back.
    physicsBody->SetKinematic(false);
}

/// No zone feels him any more once he is dead, but he falls where he was.
void RemotePlayerController::OnExitEnvironment(const Ref<EnvironmentInteraction>&) {
    if (LifeState == PlayerLifeState::Alive) LeaveZone();
}

void RemotePlayerController::OnMatchOver() {
    MoveSamples.clear();  // whoever has just died falls now
    if (LifeState != PlayerLifeState::Alive) return;
    CancelCalls(this);
    Fall();
    if (IsLatent) SetLatentLook(false, false);
    PoseForResult();
}
