/*
 * Draws lines around meshes with the stencil: mark_ marks the pixels they cover, without colour or
 * depth, then line_ draws them wider where no mark is. Refresh gathers the meshes, and Draw adds
 * both passes for those in view.
 */
#include "engine/draw/outline.h"

COMPONENT(Outline, isHighlighted, color, width, intensity, isOnTop, Refresh)

void Outline::OnEnabled() {
    Renderer::OnEnabled();
    Refresh();
}

void Outline::Prepare() {
    SetMaterials();
    // The gathered meshes may be of either kind.
    for (const auto shape : {Material::Shape::Still, Material::Shape::Skinned})
        DrawList::Prepare(line_, shape);
}

// The meshes mark where they are; wider ones then show everywhere else.
void Outline::SetMaterials() {
    mark_.switches = "SHADOW";
    mark_.state = {.stencil = DrawState::Stencil::Mark,
                   .testsDepth = !isOnTop,
                   .writesDepth = false,
                   .writesColor = false};
    // Lower than the line's queue in both cases, so all marks are there before the first line.
    mark_.queue = isOnTop ? 1 : 5;  // still below what is drawn later
    line_.switches = "OUTLINE";
    line_.state = {.blend = Blend::Over,
                   .stencil = DrawState::Stencil::Unmarked,
                   .testsDepth = !isOnTop,
                   .writesDepth = false};
    line_.queue = isOnTop ? 2 : 6;
    line_.Set("_Color", Color{color.r, color.g, color.b, color.a * intensity});
    line_.Set("_Width", width);
}

void Outline::Draw(DrawList& list) {
    if (!isHighlighted || intensity <= 0) return;
    // Set anew for each view, so changed fields take effect without another call.
    SetMaterials();
    for (const auto& mesh : meshes_) {
        if (!mesh || !mesh->object->IsActive() || !mesh->IsEnabled() || !mesh->mesh) continue;
        if (!list.view.Sees(mesh->Middle(), mesh->Radius())) continue;
        mesh->DrawWith(list, mark_);
        mesh->DrawWith(list, line_);
    }
}
