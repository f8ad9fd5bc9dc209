/*
 * Jumps on touch and remembers which finger did it, so that only this finger can light up the wing
 * picture. Entering and leaving the picture set isOverFly, and lifting the finger reads it to
 * decide on taking off. Hide brings everything back to the idle state.
 */
#include "game/hud/jump_button.h"

#include "game/hud/move_buttons.h"
#include "game/match/gameplay.h"
#include "game/player/local_player_controller.h"

COMPONENT(JumpButton, flyIcon, flyIconSelectedColor, indicatorFly, PointerDownJump, PointerUpJump,
          PointerEnterFly, PointerExitFly)

void JumpButton::Hide() {
    jumpPointerId.reset();
    isOverFly = false;
    flyIcon->object->SetActive(false);
    indicatorFly->SetActive(false);
}

void JumpButton::PointerDownJump(const Touch& touch) {
    jumpPointerId = touch.finger;
    object->GetAbove<MoveButtons>()->Click_Jump();
    const auto& player = Gameplay::Current->LocalPlayer;
    const bool canFly = player && player->HasWing;
    flyIcon->object->SetActive(canFly);
    flyIcon->color = {};
    indicatorFly->SetActive(canFly);
}

void JumpButton::LightUp(const Touch& touch, bool isOver) {
    // After Hide no finger is remembered, so none matches.
    if (touch.finger != jumpPointerId) return;
    isOverFly = isOver;
    flyIcon->color = isOver ? flyIconSelectedColor : Color();
}

void JumpButton::PointerUpJump() {
    // Has to be read first, because Hide clears it.
    const bool takesOff = isOverFly;
    Hide();
    if (takesOff) object->GetAbove<MoveButtons>()->Click_Fly();
}
