#include "engine/canvas/canvas_drawing.h"

void DrawCanvases() {}
