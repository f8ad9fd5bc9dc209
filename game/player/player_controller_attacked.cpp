/*
 * Finds the player behind a hit collider by looking above it for this component, which then looks
 * up its player once and keeps it.
 */
#include "game/player/player_controller_attacked.h"

COMPONENT(PlayerControllerAttacked)

Ref<IPlayerInGameplay> PlayerControllerAttacked::Player() {
    if (!player) player = object->GetAbove<IPlayerInGameplay>();
    return player;
}

Ref<IPlayerInGameplay> PlayerControllerAttacked::PlayerOf(const Ref<Collider>& part) {
    const auto attacked = part ? part->object->GetAbove<PlayerControllerAttacked>() : nullptr;
    return attacked ? attacked->Player() : nullptr;
}
