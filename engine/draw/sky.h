#pragma once

#include "engine/object/object.h"

/// What lies behind everything, and the air between. The first one that is active counts.
class Sky : public Component {
public:
    Color top{0.32f, 0.6f, 0.93f, 1};
    Color horizon{0.72f, 0.9f, 1, 1};
    bool hasFog = true;
    Color fog{0.72f, 0.9f, 1, 1};
    float fogDensity = 0.012f;  // half of the colours is lost after one divided by this

    static Ref<Sky> Current();

private:
    void OnEnabled() override;
    void OnDisabled() override;
};
