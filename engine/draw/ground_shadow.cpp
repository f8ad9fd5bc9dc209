/*
 * Draws one quad along the object's x and z axes, scaled by radius, and sets its material anew
 * each time, so changed colours show at once.
 */
#include "engine/draw/ground_shadow.h"

#include "engine/draw/quads.h"

COMPONENT(GroundShadow, radius, color)

void GroundShadow::Draw(DrawList& list) {
    material_.switches = "SHADE";
    material_.state = {.blend = Blend::Over, .hide = Hide::Nothing, .writesDepth = false};
    material_.queue = 10;
    material_.Set("_Color", color);
    const auto& [x, y, z, origin] = object->ToWorld();
    Quads::Set(list.AddQuads(material_, 1, origin), origin, x * radius, z * radius, Quads::ToBytes({}));
}
