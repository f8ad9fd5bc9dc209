#pragma once

#include "engine/canvas/size_rule.h"

/// Makes a rectangle as large as its parent allows while it keeps its proportions.
class KeepAspect : public SizeRule {
public:
    float aspect = 1;     // width by height
    bool covers = false;  // fills the parent and sticks out, instead of lying inside

    Vec2 Change(Vec2 size, Vec2 room) const override;
};
