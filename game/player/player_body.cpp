/*
 * Lists the parts of a player by name for the component system.
 */
#include "game/player/player_body.h"

COMPONENT(PlayerBody, playerAvatar, playerEffects, moveCollider, centerPoint, firePoint, moveInWater, fade,
          aimPoint, pointShowHpBar, pointShowDamage, aimAssistCollider, highlightEffect)
