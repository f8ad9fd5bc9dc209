#pragma once

#include "game/match/player_in_gameplay.h"

/// Stands above the parts of a player that can be hit, and tells whose they are.
///     const auto victim = PlayerControllerAttacked::PlayerOf(hit.collider);
class PlayerControllerAttacked : public Component {
public:
    Ref<IPlayerInGameplay> Player();

    /// None when it is no part of a player.
    static Ref<IPlayerInGameplay> PlayerOf(const Ref<Collider>& part);

private:
    Ref<IPlayerInGameplay> player;
};
