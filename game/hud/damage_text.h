#pragma once

#include "engine/canvas/rect_transform.h"
#include "engine/canvas/text.h"
#include "engine/time/tween.h"
#include "game/match/player_in_gameplay.h"

class DamageController;

/// A number that rises from whatever was hit and follows it.
class DamageText : public Component {
public:
    struct Flight {
        Vec2 offset;  // where it ends
        float speed = 1;
        Ease ease = Ease::Linear;
    };
    void Show(const Ref<DamageController>& owner, const Ref<Object>& over, int amount, bool isSpecial,
              bool isWeaken, Flight flight);
    void Show(const Ref<DamageController>& owner, const Ref<IPlayerInGameplay>& player, int amount,
              bool isSpecial, bool isWeaken, Flight flight);

    /// More of the same shot.
    void Add(int more);
    bool IsOver(const Ref<Object>& place) const { return object->IsActive() && target == place; }

private:
    void LateUpdate() override { Follow(); }

    void Follow();
    void FadeOut();
    void Recycle();

    Ref<RectTransform> rectTransform;
    Ref<Text> text;
    float normalDamageSize = 48, specialDamageSize = 66;
    std::string normalSound, specialSound;
    Color normalDamageColor, specialDamageColor, weakenDamageColor, armorDamageColor;
    float fadeTime = 0.3f;
    float anphaStartFade = 0.1f;
    float lifeTime = 1;

    Ref<DamageController> controller;
    Ref<Object> target;
    int shownAmount = 0;
};
