#include "game/remote/remote_player_controller.h"

#include "engine/data/lookup.h"
#include "game/core/game_event_hub.h"
#include "game/data/game_data.h"
#include "game/data/remote_config_manager.h"
#include "game/match/gameplay.h"
#include "game/player/player_body.h"

COMPONENT(RemotePlayerController, groundLayerMask, groundMaxDistance, opacityLocalPlayer, opacityEnemy)

/// Until he tells his own: he may have hidden before this device knew him.
static float UsualLatentRange() {
    const auto skill = Lookup(GameData::SkillData, static_cast<int>(SkillType::Latent));
    return skill ? Lookup(skill->LevelInfo.at(0).Stats, SkillStatKey::Radius) : 0;
}

void RemotePlayerController::OnCreated() {
    TakeBody();
    LatentRange = UsualLatentRange();
    physicsBody = object->Get<Body>();
    GameEventHub::Register(GameEvent::Gameplay_Over, {this, &RemotePlayerController::OnMatchOver});
}

// What he did before his death is shown to its end.
void RemotePlayerController::Update() {
    if (!Gameplay::Current->IsPlaying()) return;
    const bool isAlive = LifeState == PlayerLifeState::Alive;
    AdvancePlayback();
    if (isAlive) RestWhenSilent();
    Glide();
    if (isAlive || !IsGrounded) CheckGround();  // where he is shown
    if (isAlive && IsLatent && IsEnemy()) FadeWithDistance();
}

bool RemotePlayerController::IsEnemy() const { return TeamId != Gameplay::Current->LocalTeamId; }

void RemotePlayerController::PlayFootstepSound() {
    if (IsRunAnimating && IsGrounded) PlayStep(RemoteConfigManager::Config->OPRSV);
}
