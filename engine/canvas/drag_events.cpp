/*
 * Lists the three events of DragEvents for COMPONENT; the forwarding stands in the header.
 */
#include "engine/canvas/drag_events.h"

COMPONENT(DragEvents, begin, drag, end)
