#pragma once

#include "engine/canvas/rect_transform.h"
#include "engine/canvas/text.h"
#include "engine/time/tween.h"
#include "game/match/player_in_gameplay.h"

/// A number that rises from whatever was hit and follows it.
class DamageText : public Component {
public:
    struct Flight {
        Vec2 offset;  // where it ends
        float speed = 1;
        Ease ease = Ease::Linear;
    };
    void Show(const Ref<Object>& over, int amount, bool isSpecial, bool isWeaken, Flight flight);
    void Show(const Ref<IPlayerInGameplay>& player, int amount, bool isSpecial, bool isWeaken, Flight flight);

    /// More of the same shot: all of it is as special as its best part.
    void Add(int more, bool isSpecial);
    bool IsOver(const Ref<Object>& place) const { return target == place; }
    /// What is hit now, was hit by the same shot.
    bool IsNew() const;

    static constexpr int order = 100;  // after the camera

private:
    void LateUpdate() override { Follow(); }

    void Follow();
    void FadeOut();
    void Hide() { object->SetActive(false); }

    Ref<RectTransform> rectTransform;
    Ref<Text> text;
    float normalDamageSize = 48, specialDamageSize = 66;
    Color normalDamageColor, specialDamageColor, weakenDamageColor, armorDamageColor;
    float fadeTime = 0.3f;
    float anphaStartFade = 0.1f;
    float lifeTime = 1;

    Ref<Object> target;
    double begin = 0;
    int shownAmount = 0;
};
