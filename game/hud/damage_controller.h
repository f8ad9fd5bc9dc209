#pragma once

#include <deque>

#include "game/hud/damage_text.h"

/// Lets the damage that the local player does rise from whatever was hit.
class DamageController : public Component {
public:
    void ShowDamageText(const Ref<Object>& target, int amount, bool isSpecial, bool isWeaken);
    void ShowDamageTextOnPlayer(const Ref<IPlayerInGameplay>& player, int amount, bool isSpecial,
                                bool isWeaken);
    void Recycle(const Ref<DamageText>& number) { textPool.push_back(number); }

private:
    Ref<DamageText> TakeText();
    DamageText::Flight ChooseFlight();

    Ref<DamageText> damageTextPrefab;
    float damageTextRadomRadius = 75;
    float damageTextY = 20;
    float damageTextMoveSpeed = 160;  // canvas units in a second
    Ease damageTextMoveEase = Ease::OutQuart;

    bool AddToLast(const Ref<Object>& target, int amount) const;

    std::deque<Ref<DamageText>> textPool;
    Ref<DamageText> last;
    double lastTime = 0;
    float lastOffsetX = 0;
};
