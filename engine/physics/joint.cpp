/*
 * Keeps a Bullet cone twist constraint between two bodies. FixedUpdate ties it once both are
 * simulated, and Tie takes the old one out of the world before it puts in the new. The
 * constraint's user pointer marks that this joint still has it there.
 */
#include "engine/physics/joint.h"

#include <numbers>

#include "engine/object/link.h"
#include "engine/physics/physics_world.h"

COMPONENT(Joint, to, swing, twist)

Joint::Joint() = default;
Joint::~Joint() = default;

// A body that is reshaped has left its joints, and the next step ties them again.
void Joint::FixedUpdate() {
    // While it is tied nothing is read again, so a changed limit or partner counts only from the
    // next tie.
    if (constraint_ && constraint_->getUserConstraintPtr() == this) return;
    auto* here = PhysicsWorld::SimulatedSolidOf(*object);
    auto* there = to ? PhysicsWorld::SimulatedSolidOf(*to->object) : nullptr;
    if (!here || !there) return;

    // The library twists about the x axis.
    const btQuaternion axis(btVector3(0, 0, 1), std::numbers::pi_v<float> / 2);
    const auto turn = object->Rotation();
    // A quarter turn about z brings x onto y, so the twist goes about the object's y axis.
    const btTransform place(btQuaternion(turn.x, turn.y, turn.z, turn.w) * axis,
                            ToBullet(object->Position()));
    constexpr float degree = std::numbers::pi_v<float> / 180;
    auto* cone = new btConeTwistConstraint(*there, *here, there->getWorldTransform().inverse() * place,
                                           here->getWorldTransform().inverse() * place);
    cone->setLimit(swing * degree, swing * degree, twist * degree);
    Tie(cone);
}

void Joint::OnDisabled() { Tie(nullptr); }

void Joint::Tie(btTypedConstraint* constraint) {
    auto& dynamics = PhysicsWorld::Get().dynamics;
    if (constraint_ && constraint_->getUserConstraintPtr() == this)
        dynamics.removeConstraint(constraint_.get());
    constraint_.reset(constraint);
    if (!constraint) return;
    constraint->setUserConstraintPtr(this);
    dynamics.addConstraint(constraint, true);
}
