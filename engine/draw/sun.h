#pragma once

#include "engine/draw/renderer.h"

/// The light from far away, in the direction in which its object looks. For each camera the active one counts
/// whose layers are most like its own, if they share any; of several the first.
class Sun : public Component {
public:
    DrawLayers layers = ~DrawLayers(0);
    Color color{0.92f, 0.82f, 0.66f, 1};
    Color skyLight{0.34f, 0.43f, 0.58f, 1};     // on what looks up
    Color groundLight{0.36f, 0.28f, 0.33f, 1};  // on what looks down
    float shadow = 0.75f;                       // how dark it is; 0: none
    float shadowReach = 14;                     // from the camera

    /// None in the dark.
    static Ref<Sun> Over(DrawLayers layers);

private:
    void OnEnabled() override;
    void OnDisabled() override;
};
