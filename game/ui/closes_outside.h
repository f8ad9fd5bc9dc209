#pragma once

#include "engine/object/object.h"

/// Hides its object, such as an explanation, as soon as a finger comes down elsewhere.
class ClosesOutside : public Component {
private:
    void Update() override;
};
