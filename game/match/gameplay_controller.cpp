#include "game/match/gameplay_controller.h"

#include "engine/application.h"
#include "engine/draw/draw_list.h"
#include "engine/draw/preparation.h"
#include "engine/time/time.h"
#include "game/chat/vivox_manager.h"
#include "game/core/firebase_manager.h"
#include "game/core/game_event_hub.h"
#include "game/data/deployment.h"
#include "game/hud/gameplay_ui.h"
#include "game/match/reconnect_popup.h"
#include "game/match/team_material.h"
#include "game/match/tell.h"
#include "game/player/local_player_controller.h"
#include "game/ui/ui_manager.h"

COMPONENT(GameplayController)

NetworkManager::HandlersByKey GameplayController::MessageHandlers() {
    using Match = GameplayController;
    return {
        {NetworkKey::ServerTime, {this, &Match::OnServerTimeSynced}},
        {NetworkKey::LeaveRoom, {this, &Match::OnLeftMatch}},
        {NetworkKey::PlayerInfo, {this, &Match::OnPlayerInfo}},
        {NetworkKey::PlayerJoined, {this, &Match::OnPlayerJoined}},
        {NetworkKey::MatchTime, {this, &Match::OnMatchTime}},
        {NetworkKey::TeamChanged, {this, &Match::OnTeamChanged}},
        {NetworkKey::MatchResult, {this, &Match::OnMatchResult}},
        {NetworkKey::OtherPlayerMoved, {this, &Match::OnOtherPlayerMove}},
        {NetworkKey::OtherBulletHitObstacle, {this, &Match::OnBulletHitObstacle}},
        {NetworkKey::LocalPlayerDied, {this, &Match::OnLocalPlayerKilled}},
        {NetworkKey::PlayerHit, {this, &Match::OnPlayerHit}},
        {NetworkKey::HealSkill, {this, &Match::OnHealSkill}},
        {NetworkKey::ShockWave, {this, &Match::OnShockWave}},
        {NetworkKey::MachineHealed, {this, &Match::OnMachineHealHealed}},
        {NetworkKey::MachineHealHit, {this, &Match::OnMachineHealHit}},
        {NetworkKey::Buff, {this, &Match::OnBuff}},
        {NetworkKey::MachineHealPlaced, {this, &Match::OnMachineHealPosition}},
        {NetworkKey::PlayerFell, {this, &Match::OnFallDamage}},
        {NetworkKey::ItemHealed, {this, &Match::OnItemHeal}},
        {NetworkKey::PlayerLeft, {this, &Match::OnPlayerLeft}},
        {NetworkKey::OtherItemHealed, {this, &Match::OnHealed}},
        {NetworkKey::ShieldBuff, {this, &Match::OnShieldBuffs}},
        {NetworkKey::GallopBuff, {this, &Match::OnGallopBuffs}},
        {NetworkKey::TenacityBuff, {this, &Match::OnTenacityBuff}},
        {NetworkKey::PoisonDebuff, {this, &Match::OnPoisonDebuff}},
        {NetworkKey::SnareRemoved, {this, &Match::OnSnareRemoved}},
        {NetworkKey::SnarePlaced, {this, &Match::OnSnarePosition}},
        {NetworkKey::MatchCancelled, {this, &Match::OnMatchCancelled}},
        {NetworkKey::ContentionScore, {this, &Match::OnContentionScore}},
        {NetworkKey::OccupyScore, {this, &Match::OnOccupyScore}},
        {NetworkKey::OccupyScorers, {this, &Match::OnOccupyScorers}},
        {NetworkKey::BotShockWave, {this, &Match::OnOfflineShockWave}},
    };
}

void GameplayController::OnCreated() {
    Application::frameRate = 60;
    Instance = this;
    State = GameplayState::None;
    RespawnTime = 0;
    ForgetAll();
    TeamScore1 = TeamScore2 = 0;
    const auto& player = *NetworkManager::PlayerData;
    LocalTeamId = player.TI;
    auto& session = *NetworkManager::Instance;
    for (const auto& [name, other] : session.PlayersInRoom) AddScore(*other);
    if (LocalTeamId == 0)
        FirebaseManager::LogErrorWithKey("Wrong team id", "Wrong team id (2)", player.N + ": TeamId: 0", "",
                                         1);
    session.AddResponseHandlers(MessageHandlers());
    session.StartNetworkLog();
    GameEventHub::Register(GameEvent::Local_Player_Die, {this, &GameplayController::OnLocalPlayerDied});
}

// What shows first amid the fight.
void GameplayController::OnStarted() {
    SetClock(0);
    const auto latent = Share(*Material::Load("materials/latent.material"));
    const auto palette = TeamMaterial(LocalTeamId)->GetTexture("_MainTex");
    latent->Set("_AlbedoTexture", palette);  // drivers build it anew for another kind of picture
    for (const auto& material : {Material::Load("materials/protection.material"), latent}) {
        for (const auto shape : {Material::Shape::Still, Material::Shape::Skinned})
            Preparation::Add([material, shape] { DrawList::Prepare(*material, shape); });
    }
}

void GameplayController::OnDisabled() {
    if (State != GameplayState::None) UnregisterNetworkHandlers();
}

void GameplayController::OnDestroyed() {
    if (Instance != this) return;
    Instance = nullptr;
    ForgetAll();
    const auto channel = std::exchange(VoiceChannelName, "");
    if (VivoxManager::Instance) VivoxManager::Instance->LeaveChannelAsync(channel);
    if (NetworkManager::Instance) NetworkManager::Instance->StopNetworkLog();
}

void GameplayController::ForgetAll() {
    Players.clear();
    AllyPlayers.clear();
    Book = ScoreBook();
    LastCombatTime.clear();
    lastDeathTime.clear();
    Flying = Projectiles();
    MachineHeals.clear();
    MachineHealPositions.clear();
    Snares.clear();
    SnarePositions.clear();
    LocalPlayer = nullptr;
    LocalPlayerKiller = nullptr;
}

bool GameplayController::IsPlaying() {
    return State == GameplayState::Playing && !ReconnectPopup::IsReconnecting;
}

void GameplayController::StartGameplay() {
    auto& session = *NetworkManager::Instance;
    if (State != GameplayState::None || session.CurrentRoomState == RoomState::Result) return;
    State = GameplayState::Init;
    spawnRequestRoutine.Stop();
    session.RemoveResponseHandler(NetworkKey::TeamChanged, {this, &GameplayController::OnTeamChanged});
    session.RemoveResponseHandler(NetworkKey::PlayerJoined, {this, &GameplayController::OnPlayerJoined});
    PoolManager::Reset();
    isFirstSpawn = true;
    LocalPlayerSpawnRoutine();
    if (NetworkManager::PlayerData->IsHost) BotSpawnRoutine();
}

void GameplayController::Disconnect() {
    State = GameplayState::Disconnected;
    Tell(&GameplayUi::StopGameplayUi);
    if (LocalPlayer) LocalPlayer->StopAll();
}

void GameplayController::UnregisterNetworkHandlers() {
    if (!NetworkManager::Instance) return;
    NetworkManager::Instance->RemoveResponseHandlers(MessageHandlers());
    State = GameplayState::None;
}

// ---- The clock. It does not end the match; the server does.

void GameplayController::Update() {
    const auto& session = *NetworkManager::Instance;
    if (HasServer) {
        WatchConnection();
        if (!session.IsConnected()) return;
    }
    const bool isRunning =
        State == GameplayState::Playing && session.CurrentRoomState == RoomState::Playing && TimeLeft > 0;
    if (!isRunning) return;
    if (!serverTimeCheckPending && IsSilent()) CheckServerTime(1);
    MatchClock += Time::Delta();
    TimeLeft = static_cast<float>(session.MatchDurationSeconds) - MatchClock;
}

/// It may break while nobody can tell of that: the scene loads, or the last return is just being closed.
void GameplayController::WatchConnection() {
    if (!serverTimeCheckPending && !Deployment::IsReachable()) CheckServerTime(3);
    const bool isLost = NetworkManager::Instance->GetConnectionState() == ConnectionState::Closed;
    if (isLost && State <= GameplayState::Playing && !ReconnectPopup::IsReconnecting && UiManager::isReady)
        UiManager::Instance->ShowPopup<ReconnectPopup>();
}

/// Others must have moved within ten seconds.
bool GameplayController::IsSilent() const { return lastRelayTime > 0 && MatchClock - lastRelayTime >= 10; }

void GameplayController::SetClock(float seconds) {
    const auto whole = static_cast<float>(NetworkManager::Instance->MatchDurationSeconds);
    MatchClock = std::clamp(seconds, 0.f, std::max(whole, 0.f));
    TimeLeft = whole - MatchClock;
    Tell(&GameplayUi::UpdateMatchTimer);
}

void GameplayController::SynchroniseClock() {
    SetClock(static_cast<float>(NetworkManager::SecondsSince(NetworkManager::Instance->MatchStartTime)));
}

void GameplayController::OnServerTimeSynced(int, int result) {
    if (result == 0 && State == GameplayState::Playing) SynchroniseClock();
}

// One test is enough until the connection has been made anew.
void GameplayController::CheckServerTime(float timeoutSeconds) {
    serverTimeCheckPending = true;
    NetworkManager::Instance->GetUtcTime({this, &GameplayController::OnGetUtcTimeCallback}, timeoutSeconds);
}

void GameplayController::OnGetUtcTimeCallback(int, int result) {
    if (result == 0 || ReconnectPopup::IsReconnecting) return;
    FirebaseManager::LogEvent("reconnect_show", "reconnect_show", "GameplayController OnGetUtcTimeCallback");
    UiManager::Instance->ShowPopup<ReconnectPopup>();
}
