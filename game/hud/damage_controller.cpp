#include "game/hud/damage_controller.h"

#include "engine/data/random.h"
#include "engine/time/time.h"

COMPONENT(DamageController, damageTextPrefab, damageTextRadomRadius, damageTextY, damageTextMoveSpeed,
          damageTextMoveEase)

void DamageController::ShowDamageText(const Ref<Object>& target, int amount, bool isSpecial, bool isWeaken) {
    if (AddToLast(target, amount)) return;
    const auto flight = ChooseFlight();
    TakeText()->Show(this, target, amount, isSpecial, isWeaken, flight);
}

void DamageController::ShowDamageTextOnPlayer(const Ref<IPlayerInGameplay>& player, int amount,
                                              bool isSpecial, bool isWeaken) {
    if (AddToLast(player->DamageTextPoint(), amount)) return;
    const auto flight = ChooseFlight();
    TakeText()->Show(this, player, amount, isSpecial, isWeaken, flight);
}

Ref<DamageText> DamageController::TakeText() {
    lastTime = Time::Now();
    if (textPool.empty()) return last = Clone(damageTextPrefab, object);
    last = textPool.front();
    textPool.pop_front();
    return last;
}

/// The pellets of a shot arrive nearly at once.
bool DamageController::AddToLast(const Ref<Object>& target, int amount) const {
    constexpr double together = 0.06;
    if (!last || !last->IsOver(target) || Time::Now() - lastTime > together) return false;
    last->Add(amount);
    return true;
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
