#pragma once

#include "engine/canvas/touch_handlers.h"
#include "engine/object/object.h"

/// One tab of a TabGroup, with a look for each of its two states.
class TabElement : public Component, public PressHandler {
public:
    void Setup(int index, Callback<int, bool> onClick);
    void SetSelected(bool selected);
    void OnPointerClick(const Touch&) override;

private:
    Ref<Object> tabNormal;  // when both are not set, they are the first two children
    Ref<Object> tabSelected;
    int index = 0;
    Callback<int, bool> onClick;
};
