/*
 * Waits for the event that starts a new game, then parents its object to the main camera with no
 * offset or turn.
 */
#include "game/weapons/assign_vfx.h"

#include "game/core/game_event_hub.h"
#include "game/player/camera_follow_player.h"

COMPONENT(AssignVFX)

void AssignVFX::OnCreated() {
    GameEventHub::Register(GameEvent::Gameplay_Start_New_Game, {this, &AssignVFX::AttachToCamera});
}

void AssignVFX::AttachToCamera() {
    object->SetParent(CameraFollowPlayer::Instance->mainCamera->object);
    object->SetLocalPosition({});
    object->SetLocalRotation({});
}
