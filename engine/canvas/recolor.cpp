/*
 * Names the graphic and colour that are swapped on enabling and swapped back on disabling.
 */
#include "engine/canvas/recolor.h"

COMPONENT(Recolor, graphic, color)
