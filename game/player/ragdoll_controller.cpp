/*
 * Switches a character between its animation and a limp body: colliders change layer, the parts go
 * limp and the face is told. Blasts push every part.
 */
#include "game/player/ragdoll_controller.h"

COMPONENT(RagdollController, ragdoll, faceAnimator, currentLayer, ragdollLayer, deltaExplosion)

void RagdollController::SetRagdoll(bool on) {
    if (on == isRagdoll) return;
    isRagdoll = on;
    // The layer is the place of the mask's lowest bit, so a mask of 256 gives 8.
    const int layer = std::countr_zero(on ? ragdollLayer : currentLayer);
    for (const auto& part : ragdoll->parts) {
        for (const auto& collider : part->object->GetAllBelow<Collider>()) {
            collider->layer = layer;
            // Standing up does not disable them again.
            if (on) collider->SetEnabled(true);
        }
    }
    ragdoll->SetLimp(on);
    if (faceAnimator) faceAnimator->Set("IsDeath", on);
}

void RagdollController::AddExplosionForce(float force, Vec3 position, float radius, float upwardsModifier) {
    for (const auto& part : ragdoll->parts) {
        part->Blast(deltaExplosion * force, position, radius, upwardsModifier);
    }
}
