#pragma once

#include "engine/animation/rigs.h"
#include "engine/physics/body.h"

/// Lets a model fall as physics has it. Its parts are objects that follow joints of the model, each with a
/// Collider, a kinematic Body and, except for the first, a Joint; while the ragdoll is limp they lead the
/// joints instead, and stay in the world wherever the character goes. It stands on an object of its own below
/// the animator. Switch the character's capsule off meanwhile.
class Ragdoll : public Rig {
public:
    std::vector<Ref<Body>> parts;  // from the hips on

    void SetLimp(bool limp);

    void Solve(Pose& pose, ModelAnimator& animator) override;

private:
    bool isLimp_ = false;
    Vec3 place_;  // of its object, since it is limp
    Quat turn_;
};
