/*
 * Shows one damage number that fades in, flies to its offset and fades out again. The outer
 * rectangle follows the target in LateUpdate while the text moves inside it, so flight and
 * following do not disturb each other. Hiding the object at the end frees it for DamageController
 * to use again.
 */
#include "game/hud/damage_text.h"

#include "engine/time/delayed_call.h"
#include "engine/time/time.h"
#include "game/hud/hud_rules.h"

COMPONENT(DamageText, rectTransform, text, normalDamageSize, specialDamageSize, normalDamageColor,
          specialDamageColor, weakenDamageColor, armorDamageColor, fadeTime, anphaStartFade, lifeTime)

void DamageText::Show(const Ref<IPlayerInGameplay>& player, int amount, bool isSpecial, bool isWeaken,
                      Flight flight) {
    // The other Show has set the normal or weakened colour. Here special damage overrides it and a
    // shield overrides both; the alpha is set again because each colour brings its own.
    Show(player->DamageTextPoint(), amount, isSpecial, isWeaken, flight);
    if (isSpecial) text->color = specialDamageColor;
    if (player->MaxShieldHp > 0) text->color = armorDamageColor;
    text->color.a = anphaStartFade;
}

void DamageText::Show(const Ref<Object>& over, int amount, bool isSpecial, bool isWeaken, Flight flight) {
    target = over;
    begin = Time::Now();
    object->SetActive(true);
    object->MoveLast();
    Follow();

    text->text = std::to_string(shownAmount = amount);
    text->fontSize = isSpecial ? specialDamageSize : normalDamageSize;
    text->color = isWeaken ? weakenDamageColor : normalDamageColor;
    text->color.a = anphaStartFade;
    Tween::Run({this, [this](float share) { text->color.a = Mix(anphaStartFade, 1, share); }},
               {.seconds = fadeTime});

    const auto place = text->object->Get<RectTransform>();
    place->anchoredPosition = {};
    // The time follows from the way: an offset 80 units long at a speed of 160 takes half a
    // second.
    Tween::To(place, &RectTransform::anchoredPosition, flight.offset,
              {.seconds = Length(flight.offset) / flight.speed, .ease = flight.ease});
    // With the default values the fading starts after 0.7 seconds and ends at 1, the whole
    // lifetime.
    CallAfter(lifeTime - fadeTime, {this, &DamageText::FadeOut});
}

bool DamageText::IsNew() const {
    constexpr double together = 0.06;
    return object->IsActive() && Time::Now() - begin <= together;
}

void DamageText::Add(int more, bool isSpecial) {
    text->text = std::to_string(shownAmount += more);
    if (!isSpecial) return;
    text->fontSize = specialDamageSize;
    text->color = specialDamageColor;
}

// What is behind the camera has no place on the screen. The head of somebody very near lies above it.
void DamageText::Follow() {
    constexpr float roomAbove = 390;  // for the number, its way and the scores
    Vec2 place;
    if (!target) return;
    // Only the text is switched off, so the object stays active, its time runs on and the number
    // can reappear.
    text->SetEnabled(WorldToCanvas(target->Position(), place));
    place.y = std::min(place.y, CanvasSize().y - roomAbove);
    rectTransform->anchoredPosition = place;
}

void DamageText::FadeOut() {
    Tween::Run({this, [this](float share) { text->color.a = 1 - share; }},
               {.seconds = fadeTime, .onEnd = {this, &DamageText::Hide}});
}
