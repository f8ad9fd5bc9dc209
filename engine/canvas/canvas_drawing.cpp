#include "engine/canvas/canvas_drawing.h"

#include "engine/canvas/canvas.h"

void DrawCanvases() {
    CanvasPainter painter;
    Canvas::DrawAll(painter);
}
