#include "game/remote/remote_player_controller.h"

#include "game/core/game_event_hub.h"
#include "game/data/remote_config_manager.h"
#include "game/match/gameplay.h"
#include "game/player/player_body.h"

COMPONENT(RemotePlayerController, groundLayerMask, groundMaxDistance, opacityLocalPlayer, opacityEnemy)

void RemotePlayerController::OnCreated() {
    TakeBody();
    physicsBody = object->Get<Body>();
    GameEventHub::Register(GameEvent::Gameplay_Over, {this, &RemotePlayerController::OnMatchOver});
}

// What he did before his death is shown to its end.
void RemotePlayerController::Update() {
    if (!Gameplay::Current->IsPlaying()) return;
    const bool isAlive = LifeState == PlayerLifeState::Alive;
    AdvancePlayback();
    Glide();
    if (isAlive || !IsGrounded) CheckGround();  // where he is shown
    if (isAlive && IsLatent && IsEnemy()) FadeWithDistance();
}

bool RemotePlayerController::IsEnemy() const { return TeamId != Gameplay::Current->LocalTeamId; }

void RemotePlayerController::PlayFootstepSound() {
    if (IsRunAnimating && IsGrounded) PlayStep(RemoteConfigManager::Config->OPRSV);
}
