#pragma once

#include "game/hud/damage_text.h"

/// Lets the damage that the local player does rise from whatever was hit.
class DamageController : public Component {
public:
    void ShowDamageText(const Ref<Object>& target, int amount, bool isSpecial, bool isWeaken);
    void ShowDamageTextOnPlayer(const Ref<IPlayerInGameplay>& player, int amount, bool isSpecial,
                                bool isWeaken);

private:
    bool AddToNew(const Ref<Object>& target, int amount, bool isSpecial) const;
    const Ref<DamageText>& TakeText(bool isSpecial);
    DamageText::Flight ChooseFlight();

    Ref<DamageText> damageTextPrefab;
    std::string normalSound, specialSound;
    float damageTextRadomRadius = 75;
    float damageTextY = 20;
    float damageTextMoveSpeed = 160;  // canvas units in a second
    Ease damageTextMoveEase = Ease::OutQuart;

    std::vector<Ref<DamageText>> texts;  // those that are over are used again
    float lastOffsetX = 0;
};
