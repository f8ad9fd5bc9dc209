#pragma once

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/rect_transform.h"
#include "game/core/user_setting_data.h"

/// A control of the match as the layout editor shows it. The settings know it by the name of its object.
class GameplayUiElement : public Component {
public:
    /// As it is now.
    GameplayUiElementData Data() const;
    void Take(const GameplayUiElementData& data);
    void SetScale(float scale) { object->SetLocalScale(Vec3{1, 1, 1} * scale); }
    void Select(bool isSelected) { outlineSelected->SetActive(isSelected); }

    /// In units of the canvas, from its lower left corner.
    Vec2 Centre() const;
    Vec2 Size() const;

    bool isCanChangeOpacity = true;

private:
    Ref<Object> outlineSelected;
};
