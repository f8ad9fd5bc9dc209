#pragma once

/// Draws all canvases into the window, after the cameras.
void DrawCanvases();
/// Whether they look different than when they were drawn last; to be asked before each drawing.
bool HaveCanvasesChanged();
