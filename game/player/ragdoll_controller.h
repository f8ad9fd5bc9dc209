#pragma once

#include "engine/animation/ragdoll.h"
#include "engine/physics/collider.h"

/// Lets a character fall limp, and stand up again.
class RagdollController : public Component {
public:
    void SetRagdoll(bool on);

    /// The layer of its body while it stands, as a mask of one bit.
    void SetCurrentLayer(LayerMask layer) { currentLayer = layer; }

    void AddExplosionForce(float force, Vec3 position, float radius, float upwardsModifier);

private:
    Ref<Ragdoll> ragdoll;
    Ref<ModelAnimator> faceAnimator;
    LayerMask currentLayer = 1, ragdollLayer = 1;
    float deltaExplosion = 300;

    bool isRagdoll = false;
};
