/*
 * Passes both calls to one painter, made on first use, so that the question and the drawing share
 * its memory of the last picture.
 */
#include "engine/canvas/canvas_drawing.h"

#include "engine/canvas/canvas_painter.h"

namespace {

CanvasPainter& Painter() {
    static CanvasPainter painter;
    return painter;
}

}  // namespace

void DrawCanvases() { Painter().DrawCanvases(); }
bool HaveCanvasesChanged() { return Painter().HaveChanged(); }
