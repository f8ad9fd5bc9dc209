#pragma once

#include "engine/canvas/size_rule.h"

/// Makes a rectangle as large as the children of its layout, or else as its text or picture.
class FitContent : public SizeRule {
public:
    bool width = true;
    bool height = true;
    float maxWidth = 0;  // 0: none; longer texts break their lines

    Vec2 Change(Vec2 size, Vec2 room) const override;
};
