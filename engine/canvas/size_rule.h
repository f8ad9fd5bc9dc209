#pragma once

#include "engine/object/object.h"

/// Changes the size of its rectangle.
class SizeRule : public Component {
public:
    SizeRule();
    ~SizeRule() override;

    /// The size, when it would have this one otherwise and has this room around it.
    virtual Vec2 Change(Vec2 size, Vec2 room) const = 0;
};
