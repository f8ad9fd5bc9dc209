#pragma once

/// Draws all canvases into the window, after the cameras.
void DrawCanvases();
