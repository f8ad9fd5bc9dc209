#pragma once

#include "engine/draw/mesh_renderer.h"

/// Makes a whole character see-through: when it hides, and when it is in the way of the camera.
class FadeInOut : public Component {
public:
    void SetRenderers(std::vector<Ref<MeshRenderer>> all);
    /// 1: as they were.
    void SetOpacity(float opacity);
    /// What the renderer shows while nobody sees through it.
    const std::vector<Shared<Material>>& WholeLook(const MeshRenderer& renderer) const;

private:
    void TakeLooks();

    struct Look {
        Ref<MeshRenderer> renderer;
        std::vector<Shared<Material>> whole, dithered;
    };
    std::vector<Look> looks;
    float opacity = 1;
};
