#include "engine/animation/ragdoll.h"

COMPONENT(Ragdoll, parts)

// Limp parts lie below the ragdoll, so that the animator no longer places them.
void Ragdoll::SetLimp(bool limp) {
    if (std::exchange(isLimp_, limp) == limp) return;
    place_ = object->Position();
    turn_ = object->Rotation();
    const auto animator = object->GetAbove<ModelAnimator>();
    for (const auto& part : parts) {
        if (!part) continue;
        part->object->SetParentInPlace(limp ? object : animator->object);
        part->SetKinematic(!limp);
    }
    animator->FindParts();
}

void Ragdoll::Solve(Pose& pose, ModelAnimator& animator) {
    if (!isLimp_) return;
    // A character who died in the air falls by himself, and would press the parts into the ground.
    if (!(object->Position() == place_)) object->SetPosition(place_);
    if (!(object->Rotation() == turn_)) object->SetRotation(turn_);
    const Quat toModel = Inverse(animator.object->Rotation());
    for (std::size_t i = 0; i < parts.size(); ++i) {
        if (!parts[i]) continue;
        const auto& part = *parts[i]->object;
        const int joint = pose.skeleton.FindJoint(part.name);
        if (i == 0) pose.Place(joint, animator.ToModel(part.Position()));
        pose.Turn(joint, toModel * part.Rotation() * Inverse(pose[joint].rotation));
    }
}
