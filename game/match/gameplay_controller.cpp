/*
 * Sets up a match and takes it down again. OnCreated puts a new Gameplay in place, fills its score
 * from the players in the room and listens for the messages that end the match; each of these
 * leads to GameOver, and a result or a cancellation also sends an event to the rest of the game.
 * Handlers pass through AddNetworkHandlers, which remembers them so that they can be removed
 * together. OnDestroyed leaves an empty Gameplay behind, so that nobody reads the old match.
 */
#include "game/match/gameplay_controller.h"

#include "engine/application.h"
#include "engine/data/lookup.h"
#include "engine/draw/draw_list.h"
#include "engine/draw/preparation.h"
#include "engine/time/time.h"
#include "game/chat/vivox_manager.h"
#include "game/core/firebase_manager.h"
#include "game/core/game_event_hub.h"
#include "game/data/match_result_records.h"
#include "game/data/room_records.h"
#include "game/hud/gameplay_ui.h"
#include "game/match/player_entry.h"
#include "game/match/team_material.h"
#include "game/match/tell.h"
#include "game/net/session_host.h"
#include "game/player/local_player_controller.h"
#include "game/weapons/machine_heal.h"
#include "game/weapons/snare.h"

COMPONENT(GameplayController)

void GameplayController::OnCreated() {
    Application::frameRate = 60;
    Instance = this;
    // Has to come before the team and the score rows, which are written into the new Gameplay.
    Gameplay::Current = Share<Gameplay>();
    const auto& player = *NetworkManager::PlayerData;
    Gameplay::Current->LocalTeamId = player.TI;
    auto& session = *NetworkManager::Instance;
    for (const auto& [name, other] : session.PlayersInRoom) Gameplay::Current->AddScore(*other);
    // Teams are 1 and 2; a 0 is reported, but the match is set up all the same.
    if (player.TI == 0)
        FirebaseManager::LogErrorWithKey("Wrong team id", "Wrong team id (2)", player.N + ": TeamId: 0", "",
                                         1);
    AddNetworkHandlers({{NetworkKey::LeaveRoom, {this, &GameplayController::OnLeftMatch}},
                        {NetworkKey::MatchResult, {this, &GameplayController::OnMatchResult}},
                        {NetworkKey::MatchCancelled, {this, &GameplayController::OnMatchCancelled}}});
    session.StartNetworkLog();
}

// What shows first amid the fight.
void GameplayController::OnStarted() {
    // A copy of its own, so that the palette set below does not change the loaded material.
    const auto latent = Share(*Material::Load("materials/latent.material"));
    const auto palette = TeamMaterial(Gameplay::Current->LocalTeamId)->GetTexture("_MainTex");
    latent->Set("_AlbedoTexture", palette);  // drivers build it anew for another kind of picture
    for (const auto& material : {Material::Load("materials/protection.material"), latent}) {
        for (const auto shape : {Material::Shape::Still, Material::Shape::Skinned})
            Preparation::Add([material, shape] { DrawList::Prepare(*material, shape); });
    }
}

void GameplayController::OnDisabled() {
    if (Gameplay::Current->State != GameplayState::None) UnregisterNetworkHandlers();
}

void GameplayController::OnDestroyed() {
    // If the next controller was created before this one goes, Instance and Current belong to it,
    // and the lines below would take its match away.
    if (Instance != this) return;
    Instance = nullptr;
    // Must come before Current is replaced, as the name of the channel is kept there.
    if (VivoxManager::Instance)
        VivoxManager::Instance->LeaveChannelAsync(Gameplay::Current->VoiceChannelName);
    Gameplay::Current = Share<Gameplay>();
    if (NetworkManager::Instance) NetworkManager::Instance->StopNetworkLog();
}

// ---- The end of the match

void GameplayController::AddNetworkHandlers(NetworkManager::HandlersByKey handlers) {
    NetworkManager::Instance->AddResponseHandlers(handlers);
    // The manager gets the handlers first, because the move leaves nothing to hand on.
    networkHandlers.push_back(std::move(handlers));
}

void GameplayController::UnregisterNetworkHandlers() {
    if (!NetworkManager::Instance) return;
    for (const auto& handlers : networkHandlers) NetworkManager::Instance->RemoveResponseHandlers(handlers);
    // Whoever wants another state must set it after this call, as the handlers below do.
    Gameplay::Current->State = GameplayState::None;
}

void GameplayController::Disconnect() {
    Gameplay::Current->State = GameplayState::Disconnected;
    Tell(&GameplayUi::StopGameplayUi);
    if (Gameplay::Current->LocalPlayer) Gameplay::Current->LocalPlayer->StopAll();
}

// The network handlers stay on here; OnDisabled finds a state other than None and removes them.
void GameplayController::OnLeftMatch() { Gameplay::Current->State = GameplayState::GameOver; }

void GameplayController::OnMatchResult() {
    // Removed first, so that a cancellation after the result is no longer heard, and before the
    // state is set, since this call resets it to None.
    UnregisterNetworkHandlers();
    Gameplay::Current->State = GameplayState::GameOver;
    Tell(&PlayerEntry::RiseForLastPicture);
    // Comes last, so that listeners already find the state at GameOver.
    GameEventHub::Trigger(GameEvent::Gameplay_Over);
}

void GameplayController::OnMatchCancelled() {
    // After leaving, the state is GameOver while the handlers are still on; a cancellation that
    // comes then is dropped here.
    if (NetworkManager::Instance->UseFakeServer || Gameplay::Current->State == GameplayState::GameOver)
        return;
    // The state passes through Disconnected and None to GameOver, and listeners of Gameplay_Stop
    // see the last of them.
    Disconnect();
    UnregisterNetworkHandlers();
    Gameplay::Current->State = GameplayState::GameOver;
    GameEventHub::Trigger(GameEvent::Gameplay_Stop);
}
