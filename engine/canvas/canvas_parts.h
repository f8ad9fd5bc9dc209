#pragma once

#include "engine/object/object.h"

class CanvasGroup;
class Graphic;
class Layout;
class Mask;
class RectTransform;
class SizeRule;

/// The components by which an object takes part in a canvas, found without a search. They enter themselves.
struct CanvasParts {
    RectTransform* rect = nullptr;
    Graphic* graphic = nullptr;
    CanvasGroup* group = nullptr;
    Mask* mask = nullptr;
    Layout* layout = nullptr;
    SizeRule* sizeRule = nullptr;

    static CanvasParts& Of(const Object& object) {
        if (object.Slot() >= bySlot.size()) bySlot.resize(object.Slot() + 1);
        return bySlot[object.Slot()];
    }

private:
    static std::vector<CanvasParts> bySlot;
};
