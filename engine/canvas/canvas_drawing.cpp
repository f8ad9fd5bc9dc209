#include "engine/canvas/canvas_drawing.h"

#include "engine/canvas/canvas_painter.h"

void DrawCanvases() {
    static CanvasPainter painter;
    painter.DrawCanvases();
}
