#include "game/hud/damage_controller.h"

#include "engine/data/random.h"
#include "engine/sound/audio_source.h"

COMPONENT(DamageController, damageTextPrefab, normalSound, specialSound, damageTextRadomRadius, damageTextY,
          damageTextMoveSpeed, damageTextMoveEase)

void DamageController::ShowDamageText(const Ref<Object>& target, int amount, bool isSpecial, bool isWeaken) {
    if (!AddToNew(target, amount, isSpecial))
        TakeText(isSpecial)->Show(target, amount, isSpecial, isWeaken, ChooseFlight());
}

void DamageController::ShowDamageTextOnPlayer(const Ref<IPlayerInGameplay>& player, int amount,
                                              bool isSpecial, bool isWeaken) {
    const bool hasShield = player->MaxShieldHp > 0;  // whose colour stays
    if (!AddToNew(player->DamageTextPoint(), amount, isSpecial && !hasShield))
        TakeText(isSpecial)->Show(player, amount, isSpecial, isWeaken, ChooseFlight());
}

/// The pellets of a shot arrive nearly at once.
bool DamageController::AddToNew(const Ref<Object>& target, int amount, bool isSpecial) const {
    const auto text =
        std::ranges::find_if(texts, [&](const auto& each) { return each->IsNew() && each->IsOver(target); });
    if (text == texts.end()) return false;
    (*text)->Add(amount, isSpecial);
    return true;
}

// All whom one blast hits are heard once, or it would be as loud as they are many.
const Ref<DamageText>& DamageController::TakeText(bool isSpecial) {
    if (std::ranges::none_of(texts, [](const auto& each) { return each->IsNew(); }))
        object->Get<AudioSource>()->PlayOneShot(isSpecial ? specialSound : normalSound);
    const auto free = std::ranges::find_if(texts, [](const auto& each) { return !each->object->IsActive(); });
    return free != texts.end() ? *free : texts.emplace_back(Clone(damageTextPrefab, object));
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
