#pragma once

#include "engine/canvas/canvas_group.h"
#include "engine/canvas/rect_transform.h"
#include "game/core/user_setting_data.h"

/// Puts the controls where the player wants them. The settings know them by the names of their objects.
class HudLayout : public Component {
public:
    void Apply();
    const std::vector<Ref<RectTransform>>& Controls() const { return elementRectTransforms; }

    static Vec2 PlaceOf(const GameplayUiElementData& element, bool hasBar);
    /// Its middle stays on the screen, which may be narrower than the one that the place was chosen on.
    static void Put(const Ref<RectTransform>& control, Vec2 place);
    /// Beside the button that it belongs to, on the side where there is room: left-handed players have the
    /// one that jumps at the left edge. True when that is the right side.
    static bool PutBeside(const Ref<RectTransform>& part);

private:
    void Update() override;
    void PutStickArea() const;

    std::vector<Ref<RectTransform>> elementRectTransforms;
    std::string layout2fingerWheel;        // until the player has chosen another one
    Ref<RectTransform> stick, stickArea;   // where it is seen, and where a thumb may begin to walk
    Ref<RectTransform> wings, wayToWings;  // the button beside the one that jumps, and the arrow between them
    Ref<Object> gameplayItemsSelectType1, gameplayItemsSelectType2;  // the bar and the wheel
    Vec2 canvas;                                                     // that they were put on
};
