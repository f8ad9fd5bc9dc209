#pragma once

#include "engine/object/object.h"

/// Turns its object about its own upright axis.
class Twist : public Component {
public:
    float speed = 10;  // degrees a second

private:
    void Update() override;
};
