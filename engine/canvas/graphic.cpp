/*
 * Enters each graphic in the canvas parts of its object, where others such as FitContent find it.
 */
#include "engine/canvas/graphic.h"

#include "engine/canvas/canvas_parts.h"
#include "engine/log/log.h"

COMPONENT(Graphic, color, isTouchTarget)

Graphic::Graphic() {
    auto& parts = CanvasParts::Of(*object);
    if (parts.graphic) LogError("only one graphic is drawn on " + object->Path());
    parts.graphic = this;
}

Graphic::~Graphic() {
    auto& parts = CanvasParts::Of(*object);
    // A second graphic replaces the first there, so the first must not clear an entry that is no
    // longer its own.
    if (parts.graphic == this) parts.graphic = nullptr;
}
