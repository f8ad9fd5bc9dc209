#pragma once

#include "engine/draw/mesh_renderer.h"

/// Makes a whole character see-through: when it hides, and when the camera comes too near.
class FadeInOut : public Component {
public:
    /// With the materials that they have now.
    void SetRenderers(std::vector<Ref<MeshRenderer>> all);
    /// 1: as they were.
    void SetOpacity(float opacity);

private:
    using Look = std::vector<Shared<Material>>;

    std::vector<Ref<MeshRenderer>> renderers;
    std::vector<Look> rendererMaterials, ditherMaterials;  // of each
    float opacity = 1;
};
