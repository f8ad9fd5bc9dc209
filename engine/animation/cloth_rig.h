#pragma once

#include "engine/animation/rigs.h"

/// Blows at the cloth on its object and on all below.
class Wind : public Component {
public:
    Vec3 velocity;
    float gusts = 0.4f;  // how much it comes and goes, 0 to 1
};

/// Lets a chain of joints hang loose: a cape, a ponytail, the ends of a scarf. Each joint is a soft spring on
/// the one above and at rest lies as it was modelled. It swings by the way that the model takes through the
/// world; leaps to another place leave it alone. It stands beside the mesh that needs it.
class ClothRig : public Rig {
public:
    std::vector<std::string> joints;  // from the highest down
    float lastLength = 0.2f;          // of the last one, since none below it says where it ends
    float swings = 1.7f;              // a second: more for what is stiff
    float play = 0.02f;               // how much nearer to the body it comes than at rest

    void Solve(Pose& pose, ModelAnimator& animator) override;

private:
    struct Link {
        int joint;
        // As modelled, relative to the joint above
        Quat rest;
        Vec3 way, down;  // from the joint to its end; to the ground
        float side;      // 1: it hangs behind the body, -1: before it
        float depth;     // of the end, on that side of the joint that all hangs on
        // In the model
        Vec3 offset, speed;  // of the end, from where the model has it
        // In the world
        Vec3 place, velocity;  // of where the model has the end
    };
    void FindJoints(const Skeleton& skeleton);

    std::vector<Link> links_;
    int above_ = -1;  // the joint that all hangs on
    Ref<Wind> wind_;
    long frame_ = -2;  // the last one that it was solved in
    int frames_ = 0;   // in a row
};
