/*
 * Leads a bot through its lives and passes the server's news on to its brain, movement and
 * weapons. SpawnAsync prepares it once and Respawn brings it back; both end in BeginLifeAt, which
 * resets the components. Die ends a life and starts the countdown to Respawn. LifeState and the
 * state of the match decide in Update how much of the bot runs in a frame.
 */
#include "game/bots/bot_controller.h"

#include "engine/data/format.h"
#include "engine/time/delayed_call.h"
#include "game/bots/bot_brain.h"
#include "game/bots/bot_movement.h"
#include "game/bots/bot_weapons.h"
#include "game/core/game_event_hub.h"
#include "game/data/match_records.h"
#include "game/data/remote_config_manager.h"
#include "game/match/gameplay.h"
#include "game/match/map_info.h"
#include "game/net/network_manager.h"
#include "game/net/session_host.h"
#include "game/player/player_body.h"
#include "game/weapons/character_weapon_in_gameplay.h"

COMPONENT(BotController, pushBackAngle, explosionPushBackAngle, explosionForceRange)

namespace {

constexpr float spawnSnap = 10;  // from where the server lets it begin to the ground

// Keeps the given place if there is no ground to walk on within reach.
Vec3 OnGround(Vec3 place) { return Navigation::FindNearest(place, spawnSnap).value_or(place); }

}  // namespace

void BotController::OnCreated() {
    TakeBody();
    brain = object->Get<BotBrain>();
    movement = object->Get<BotMovement>();
    weapons = object->Get<BotWeapons>();
    movement->landed.Add({this, &BotController::OnLanded});
    GameEventHub::Register(GameEvent::Gameplay_Over, {this, &BotController::OnGameplayOver});
}

// ---- Each frame

void BotController::Update() {
    if (Gameplay::Current->State < GameplayState::Playing) return;
    const bool isHeldUp = !Gameplay::Current->IsPlaying();  // until the player is back, or after the match
    if (isHeldUp || LifeState != PlayerLifeState::Alive) movement->Stop();
    if (LifeState != PlayerLifeState::Alive) return;
    // Runs even while the match is held up, so that flights end and the animation follows the
    // stop; thinking and healing wait.
    movement->Watch();
    if (isHeldUp) return;
    if (MapInfo::Instance && object->Position().y <= MapInfo::Instance->minHeight) TellFall();
    UseHealMachinesInRange();
    // The brain's steps need ground to walk on. In the air the bot only turns its aim.
    movement->IsOnMesh() ? brain->Think() : weapons->TurnToAim();
}

/// The server lets it die.
void BotController::TellFall() {
    // One message per life is enough; BeginLifeAt clears the flag.
    if (std::exchange(hasFallen, true)) return;
    const Vec3 place = object->Position();
    NetworkManager::Instance->SendDataToServer(
        NetworkKey::BotMoved,
        MoveSamplesRequest{.N = Nickname, .TI = TeamId, .P = {place.x, place.y, place.z}}, {}, 5, 1);
}

// ---- Spawn

Task<> BotController::SpawnAsync(std::string nickname, Vec3 position, Vec3 eulerAngles) {
    Nickname = std::move(nickname);
    // Needs Nickname, by which it looks the data up; an unknown name throws.
    TakePlayerData();
    const auto& speeds = RemoteConfigManager::Config->CRS;
    // Classes count from 1, so class 1 takes the first speed. A class outside the list keeps the
    // speed it came with.
    const int classIndex = PlayerData->CID - 1;
    if (classIndex >= 0 && classIndex < std::ssize(speeds)) PlayerData->RS = speeds[classIndex];
    if (MaxHp == 0) MaxHp = PlayerData->HP;
    object->SetActive(true);
    position = OnGround(position);
    object->SetPosition(position);
    LifeState = PlayerLifeState::Spawn_First_Time;

    const auto dressing = Dress(this, body->aimPoint);
    // Until this is done LifeState is Spawn_First_Time, and Update neither moves the bot nor lets
    // it think.
    co_await dressing;
    brain->Tune();
    weapons->Read();

    const bool isFriend = TeamId == Gameplay::Current->LocalTeamId;
    object->name = Join(isFriend ? "Player: " : "Enemy: ", Nickname, " -",
                        NameOf(static_cast<ClassType>(PlayerData->CID)));
    BeginLifeAt(position, eulerAngles);
}

void BotController::TakePlayerData() {
    PlayerData = NetworkManager::Instance->PlayersInRoom.at(Nickname);
    TeamId = PlayerData->TI;
}

void BotController::Respawn(const std::string&, Vec3 position, Vec3 eulerAngles) {
    // What the last life has left waiting must not act on the new one.
    CancelCalls(this);
    StopRoutines(this);
    TakePlayerData();
    object->SetActive(true);
    animationController->Reset();
    BeginLifeAt(position, eulerAngles);
    // The event of the match's end is past by now, so the pose is taken here.
    if (Gameplay::Current->State == GameplayState::GameOver) OnGameplayOver();
}

// Whole again, with its main weapon in hand.
void BotController::BeginLifeAt(Vec3 position, Vec3 eulerAngles) {
    // Comes first: movement->BeginLife starts the dodging, whose loop runs only while LifeState is
    // Alive.
    BeginLife();
    hasFallen = false;
    movement->BeginLife(position);
    object->SetRotation(FromAngles(eulerAngles));
    brain->BeginLife();
    weapons->BeginLife();
}

void BotController::OnGameplayOver() {
    if (LifeState != PlayerLifeState::Alive) return;
    CancelCalls(this);
    movement->Stop();
    PoseForResult();
}

// ---- What the server tells

bool BotController::TakeHit(const PlayerHitNews& hit, const Ref<IPlayerInGameplay>& attacker,
                            bool fromEnemy) {
    const float before = Hp;
    if (IPlayerInGameplay::TakeHit(hit, attacker, fromEnemy)) return true;
    // A hit that leaves the health unchanged does not alarm the brain.
    if (LifeState == PlayerLifeState::Alive && Hp != before) brain->OnHurt();
    return false;
}

void BotController::Gallop(bool gallops) {
    gallops ? movement->SetSpeed(RemoteConfigManager::Config->MGS) : movement->RestoreRunSpeed();
}

void BotController::PlayFootstepSound() {
    if (movement->IsMoving() && !movement->IsFlying() && !IsSpinning)
        PlayStep(RemoteConfigManager::Config->OPRSV);
}

// ---- Death

void BotController::Die(const Ref<CharacterWeaponInGameplay>& killerWeapon, Vec3 hitPosition) {
    ++DeathCount;
    StopRoutines(this);
    EndLife();
    movement->EndLife();
    // Whoever is killed in the air flies on: EndLife leaves the flight running, and Land switches
    // it off on the ground.
    if (ShowDeath(killerWeapon, hitPosition) && !movement->IsFlying()) movement->Fall();
    RespawnCountdown();
}

Task<> BotController::RespawnCountdown() {
    const auto& config = *RemoteConfigManager::Config;
    co_await Seconds(config.CRT + static_cast<float>(config.DCRT));
    co_await Until([] { return !SessionHost::Instance->IsReconnecting(); });
    // Asked after both waits, as the match may have ended meanwhile. Without play or a known spawn
    // place the bot stays dead.
    if (!Gameplay::Current->IsPlaying()) co_return;
    const auto& places = NetworkManager::Instance->SpawnPositions;
    const auto place = places.find(Nickname);
    if (place != places.end() && place->second)
        Respawn(Nickname, OnGround(place->second->Position), place->second->Rotation);
}
