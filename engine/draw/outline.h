#pragma once

#include "engine/draw/mesh_renderer.h"

/// A line around all meshes on and below its object.
class Outline : public Renderer {
public:
    bool isHighlighted = true;
    Color color{1, 0.6f, 0, 1};
    float width = 3;       // pixels of a screen that is 1080 high
    float intensity = 1;   // 0: invisible
    bool isOnTop = false;  // also where something hides the meshes, unless its queue is 3 or later

    /// Call it when meshes were added or taken away.
    void Refresh() { meshes_ = object->GetAllBelow<MeshRenderer>(); }

    void Draw(DrawList& list) override;

private:
    void OnEnabled() override;
    void Prepare() override;
    void SetMaterials();

    std::vector<Ref<MeshRenderer>> meshes_;
    Material mark_, line_;
};
