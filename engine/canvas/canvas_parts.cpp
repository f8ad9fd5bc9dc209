#include "engine/canvas/canvas_parts.h"

CanvasParts& CanvasParts::Of(const Object& object) {
    static std::vector<CanvasParts> bySlot;
    if (object.Slot() >= bySlot.size()) bySlot.resize(object.Slot() + 1);
    return bySlot[object.Slot()];
}
