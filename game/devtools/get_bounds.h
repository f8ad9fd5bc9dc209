#pragma once

#include "engine/draw/line_renderer.h"
#include "engine/draw/mesh_renderer.h"

/// Draws a box around all vertices of some meshes, and a ball in its middle.
class GetBounds : public Component {
public:
    std::vector<Ref<MeshRenderer>> renderers;
    bool drawBounds = false;
    Ref<LineRenderer> box, ball;

private:
    void LateUpdate() override;
};
