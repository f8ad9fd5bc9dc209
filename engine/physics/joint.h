#pragma once

#include "engine/physics/body.h"

class btTypedConstraint;

/// Ties the body of its object to another one, at the origin of its object, like a shoulder: it swings and
/// twists about its own y axis so far. It holds while the physics moves both. The two do not bump into each
/// other.
class Joint : public Component {
public:
    Ref<Body> to;
    float swing = 45, twist = 20;  // degrees to each side

    Joint();
    ~Joint() override;

private:
    void FixedUpdate() override;
    void OnDisabled() override;
    void Tie(btTypedConstraint* constraint);

    std::unique_ptr<btTypedConstraint> constraint_;
};
