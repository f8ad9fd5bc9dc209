#pragma once

#include "engine/canvas/rect_transform.h"

/// Frames one rectangle of the screen with four panels that cover all around it.
class TestCrossUi : public Component {
public:
    void FocusOn(Ref<RectTransform> target);
    void RefreshBorders();

private:
    void MeasureOnce();
    void Click_FocusOn(int target) { FocusOn(targets.at(target)); }

    Ref<RectTransform> rectTransform;  // all of the screen that is covered
    Ref<RectTransform> leftBorder, topBorder, rightBorder, botBorder;
    Ref<RectTransform> highlight;
    std::vector<Ref<RectTransform>> targets;  // for buttons

    bool measured = false;
    float width = 0, height = 0;
    float leftSize = 0, rightSize = 0, topSize = 0, botSize = 0;
};
