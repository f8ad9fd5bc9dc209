#pragma once

#include "engine/draw/mesh_renderer.h"

/// Makes a whole character see-through: when it hides, and when it is in the way of the camera.
class FadeInOut : public Component {
public:
    void SetRenderers(std::vector<Ref<MeshRenderer>> all);
    /// 1: as they were.
    void SetOpacity(float opacity);

private:
    void TakeLooks();

    struct Look {
        Ref<MeshRenderer> renderer;
        std::vector<Shared<Material>> whole, dithered;
    };
    std::vector<Look> looks;
    float opacity = 1;
};
