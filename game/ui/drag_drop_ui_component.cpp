/*
 * Moves an element with the finger: OnDrag stores the bounded target, and LateUpdate applies it
 * and tells the listeners until the finger is lifted or the component is disabled.
 */
#include "game/ui/drag_drop_ui_component.h"

#include "game/ui/ui_manager.h"

COMPONENT(DragDropUiComponent, rectTransform, minMaxX, minMaxY, pointerDownEvent, pointerUpEvent,
          positionChangedEvent)

void DragDropUiComponent::OnCreated() {
    if (!rectTransform) rectTransform = object->Get<RectTransform>();
}

void DragDropUiComponent::OnPointerDown(const Touch& touch) {
    // Keeps the grabbed spot under the finger: element at 100 and finger at 80 give 20, so a
    // finger at 130 puts it at 150.
    grabOffset = rectTransform->anchoredPosition - touch.position * UiManager::uiScale;
    pointerDownEvent(rectTransform);
}

void DragDropUiComponent::OnDrag(const Touch& touch) {
    isDragging = true;
    const auto clamp = [](float value, Vec2 range) {
        return value < range.x ? range.x : std::min(value, range.y);
    };
    const Vec2 place = grabOffset + touch.position * UiManager::uiScale;
    targetPosition = {clamp(place.x, minMaxX), clamp(place.y, minMaxY)};
}

void DragDropUiComponent::LateUpdate() {
    if (!isDragging) return;
    rectTransform->anchoredPosition = targetPosition;
    positionChangedEvent();
}

void DragDropUiComponent::OnPointerUp(const Touch&) {
    isDragging = false;
    // Hiding the element during a drag ends it without this event.
    if (object->IsActive()) pointerUpEvent();
}
