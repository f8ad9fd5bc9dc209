#pragma once

#include "engine/draw/renderer.h"

/// Draws a mesh at the place of its object.
class MeshRenderer : public Renderer {
public:
    Shared<Mesh> mesh;

    /// One for each part of the mesh, in their order; each further one draws all of it again. These are the
    /// very materials that are shown: copy one before you change it for this object alone.
    const std::vector<Shared<Material>>& Materials() const;
    void SetMaterials(std::vector<Shared<Material>> all) { materials = std::move(all); }
    void SetMaterial(Shared<Material> material) { materials = {std::move(material)}; }

    void Draw(DrawList& list) override;
    void DrawShadow(DrawList& list, Material& material) override;

    /// Adds the mesh with this material.
    void DrawWith(DrawList& list, Material& material) { DrawPart(list, material, {0, mesh->CornerCount()}); }
    /// A ball around what is drawn.
    virtual Vec3 Middle() const;
    virtual float Radius() const;

protected:
    virtual Material::Shape Shape() const { return Material::Shape::Still; }
    void Prepare() override;
    virtual void DrawPart(DrawList& list, Material& material, DrawList::Range range);

    std::vector<Shared<Material>> materials;  // none: those of the mesh
};
