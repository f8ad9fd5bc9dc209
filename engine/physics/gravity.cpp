/*
 * Hands gravity to the Bullet world or to one body; without a simulated solid nothing happens.
 */
#include "engine/physics/gravity.h"

#include "engine/physics/physics_world.h"

void Gravity::Set(Vec3 pull) { PhysicsWorld::Get().dynamics.setGravity(ToBullet(pull)); }

void Gravity::Set(const Body& body, Vec3 pull) {
    if (auto* solid = PhysicsWorld::SimulatedSolidOf(*body.object)) solid->setGravity(ToBullet(pull));
}
