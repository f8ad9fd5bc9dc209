#pragma once

#include "engine/draw/outline.h"
#include "engine/physics/collider.h"
#include "game/player/fade_in_out.h"
#include "game/player/player_avatar_controller.h"
#include "game/player/player_effects.h"

/// The parts of a player of a match, as its template names them.
class PlayerBody : public Component {
public:
    Ref<PlayerAvatarController> playerAvatar;
    Ref<PlayerEffects> playerEffects;
    Ref<CapsuleCollider> moveCollider;
    Ref<Object> centerPoint, firePoint;
    Ref<Object> moveInWater;  // the ripple around those who stand in water
    Ref<FadeInOut> fade;

    // Of those who may be enemies
    Ref<Object> aimPoint;  // what they look at
    Ref<Object> pointShowHpBar, pointShowDamage;
    Ref<Object> aimAssistCollider;
    Ref<Outline> highlightEffect;
};
