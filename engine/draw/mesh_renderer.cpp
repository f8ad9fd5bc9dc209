#include "engine/draw/mesh_renderer.h"

COMPONENT(Renderer, layer, castsShadow)
COMPONENT(MeshRenderer, mesh, materials)

const std::vector<Shared<Material>>& MeshRenderer::Materials() const {
    return materials.empty() && mesh ? mesh->materials : materials;
}

void MeshRenderer::Draw(DrawList& list) {
    if (!mesh || !list.view.Sees(Middle(), Radius())) return;
    const auto& all = Materials();
    const int parts = static_cast<int>(mesh->data.parts.size());
    for (int i = 0; i < static_cast<int>(all.size()); ++i) {
        if (all[i]) DrawWith(list, *all[i], i < parts && parts > 1 ? i : -1);
    }
}

void MeshRenderer::DrawShadow(DrawList& list, Material& material) {
    if (mesh && list.view.Sees(Middle(), Radius())) DrawWith(list, material);
}

void MeshRenderer::DrawWith(DrawList& list, Material& material, int part) {
    list.Add(material, *mesh, part, object->ToWorld());
}

Vec3 MeshRenderer::Middle() const {
    const auto& [x, y, z, origin] = object->ToWorld();
    return origin + x * mesh->middle.x + y * mesh->middle.y + z * mesh->middle.z;
}

float MeshRenderer::Radius() const {
    const Vec3 scale = object->Scale();
    return mesh->radius * std::max({scale.x, scale.y, scale.z});
}
