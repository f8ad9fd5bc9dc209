/*
 * Puts its object where the chosen target is and, if asked, turns it alike; while it is inactive
 * or has no target, the object keeps its place.
 */
#include "game/player/copy_transform.h"

COMPONENT(CopyTransform, takeTransform, active, copyPos, copyLocalPos, copyRot, copyLocalRot)

void CopyTransform::SetTarget(const Ref<Object>& target) {
    takeTransform = target;
    active = true;
}

void CopyTransform::Update() {
    if (!active || !takeTransform) return;
    const auto& target = *takeTransform;
    if (copyPos) object->SetPosition(copyLocalPos ? target.LocalPosition() : target.Position());
    if (!copyRot) return;
    copyLocalRot ? object->SetRotation(target.LocalRotation()) : object->SetLocalRotation(target.Rotation());
}
