/*
 * Takes one side from the parent's room and derives the other from the proportions.
 */
#include "engine/canvas/keep_aspect.h"

COMPONENT(KeepAspect, aspect, covers)

Vec2 KeepAspect::Change(Vec2, Vec2 room) const {
    // A room of 200 by 100 and an aspect of 1 give 100 by 100 inside, or 200 by 200 when covering.
    const bool fillsWidth = (room.x > room.y * aspect) == covers;
    return fillsWidth ? Vec2{room.x, room.x / aspect} : Vec2{room.y * aspect, room.y};
}
