#pragma once

#include "engine/object/object.h"

/// Puts an object where another one is, turned back by the roll of a third one.
class TestMove : public Component {
public:
    void UpdatePosition();

    Ref<Object> rollSource, positionSource, target;
};
