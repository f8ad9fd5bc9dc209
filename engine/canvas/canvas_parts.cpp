/*
 * Holds the table behind CanvasParts::Of, which grows when a higher slot is asked for; references
 * taken before may then dangle.
 */
#include "engine/canvas/canvas_parts.h"

std::vector<CanvasParts> CanvasParts::bySlot;
