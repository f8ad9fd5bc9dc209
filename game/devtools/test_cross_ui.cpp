#include "game/devtools/test_cross_ui.h"

COMPONENT(TestCrossUi, rectTransform, leftBorder, topBorder, rightBorder, botBorder, highlight, targets,
          RefreshBorders, Click_FocusOn)

namespace {

// From the corners of its anchors.
void SetOffsets(RectTransform& rect, Vec2 lowerLeft, Vec2 upperRight) {
    rect.size = upperRight - lowerLeft;
    rect.anchoredPosition = lowerLeft + rect.size * rect.pivot;
}

void SetWidth(RectTransform& rect, float width) { rect.size.x += width - rect.LocalRect().width; }

}  // namespace

void TestCrossUi::MeasureOnce() {
    if (std::exchange(measured, true)) return;
    const Rect all = rectTransform->LocalRect();
    width = all.width;
    height = all.height;
}

void TestCrossUi::FocusOn(Ref<RectTransform> target) {
    const Vec2 middle = target->ScreenRect().Center();  // wherever its pivot is
    const Rect rect = target->LocalRect();
    highlight->object->SetPosition({middle.x, middle.y, 0});
    highlight->size = {rect.width, rect.height};
    RefreshBorders();
}

void TestCrossUi::RefreshBorders() {
    MeasureOnce();
    const Rect hole = highlight->LocalRect();
    const Vec2 middle = highlight->anchoredPosition;
    leftSize = std::clamp(width / 2 + middle.x - hole.width / 2, 0.f, width);
    rightSize = std::clamp(width / 2 - middle.x - hole.width / 2, 0.f, width);
    topSize = std::clamp(height / 2 - middle.y - hole.height / 2, 0.f, height);
    botSize = std::clamp(height / 2 + middle.y - hole.height / 2, 0.f, height);
    SetWidth(*leftBorder, leftSize);
    SetWidth(*rightBorder, rightSize);
    SetOffsets(*topBorder, {leftSize, -topSize}, {-rightSize, 0});
    SetOffsets(*botBorder, {leftSize, 0}, {-rightSize, botSize});
}
