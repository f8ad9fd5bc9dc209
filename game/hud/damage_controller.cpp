#include "game/hud/damage_controller.h"

#include "engine/data/random.h"

COMPONENT(DamageController, damageTextPrefab, damageTextRadomRadius, damageTextY, damageTextMoveSpeed,
          damageTextMoveEase)

void DamageController::ShowDamageText(const Ref<Object>& target, int amount, bool isSpecial, bool isWeaken) {
    const auto flight = ChooseFlight();
    TakeText()->Show(this, target, amount, isSpecial, isWeaken, flight);
}

void DamageController::ShowDamageTextOnPlayer(const Ref<IPlayerInGameplay>& player, int amount,
                                              bool isSpecial, bool isWeaken) {
    const auto flight = ChooseFlight();
    TakeText()->Show(this, player, amount, isSpecial, isWeaken, flight);
}

Ref<DamageText> DamageController::TakeText() {
    if (textPool.empty()) return Clone(damageTextPrefab, object);
    const auto number = textPool.front();
    textPool.pop_front();
    return number;
}

// Each goes to the other side than the one before, so that they do not cover each other.
DamageText::Flight DamageController::ChooseFlight() {
    const float angle = Random::Between(0.0f, 6.2831853f);
    Vec2 offset = Vec2{std::cos(angle), std::abs(std::sin(angle))} * damageTextRadomRadius;
    if (offset.x * lastOffsetX >= 0) offset.x = -offset.x;
    lastOffsetX = offset.x;
    offset.y += damageTextY;
    return {.offset = offset, .speed = damageTextMoveSpeed, .ease = damageTextMoveEase};
}
