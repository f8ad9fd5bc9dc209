/*
 * Turns a control's place, size and opacity into a record for the settings and applies such a
 * record again.
 */
#include "game/hud/gameplay_ui_element.h"

#include "game/hud/hud_layout.h"
#include "game/ui/ui_manager.h"

COMPONENT(GameplayUiElement, isCanChangeOpacity, outlineSelected)

GameplayUiElementData GameplayUiElement::Data() const {
    // One number is enough for the scale, because SetScale sets all three axes alike.
    return {.name = object->name,
            .anchoredPosition = object->Get<RectTransform>()->anchoredPosition,
            .scale = object->LocalScale().x,
            .opacity = object->Get<CanvasGroup>()->alpha};
}

void GameplayUiElement::Take(const GameplayUiElementData& data) {
    HudLayout::Put(object->Get<RectTransform>(), data.anchoredPosition);
    object->Get<CanvasGroup>()->alpha = data.opacity;
    SetScale(data.scale);
}

Vec2 GameplayUiElement::Centre() const {
    return object->Get<RectTransform>()->ScreenRect().Center() * UiManager::uiScale;
}

Vec2 GameplayUiElement::Size() const {
    const auto rect = object->Get<RectTransform>()->LocalRect();
    // A control of 200 by 100 at scale 1.5 measures 300 by 150.
    return Vec2{rect.width, rect.height} * object->LocalScale().x;
}
