#pragma once

#include "engine/draw/decal_projector.h"

/// Lets the decal beside it vanish after a while, each time that they are activated.
class AutoFadeDecal : public Component {
public:
    float showTime = 2;  // seconds
    float fadeTime = 1;

private:
    void OnCreated() override;
    void OnEnabled() override;
    void Update() override;

    Ref<DecalProjector> decalProjector;
    float seconds = 0;  // since it is shown
};
