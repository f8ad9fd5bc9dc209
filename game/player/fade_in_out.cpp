/*
 * Swaps the materials of a set of renderers for dithered ones while the opacity is not 1, and puts
 * the kept ones back at 1. Dithered ones for painted materials are prepared when the renderers are
 * set; those in use are built afresh each time a fade begins.
 */
#include "game/player/fade_in_out.h"

#include "engine/draw/preparation.h"

COMPONENT(FadeInOut)

static bool IsPainted(const Material& look) { return look.Has("_Skin_Map"); }

// A painted weapon keeps its paint.
static Shared<Material> Dithered(const Material& look) {
    const auto dithered = Share(IsPainted(look) ? look : *Material::Load("materials/latent.material"));
    if (IsPainted(look)) dithered->switches += " DITHERED";
    if (const auto picture = look.GetTexture("_MainTex")) dithered->Set("_AlbedoTexture", picture);
    return dithered;
}

void FadeInOut::SetRenderers(std::vector<Ref<MeshRenderer>> all) {
    // Gives the old renderers their own materials back before they are forgotten.
    SetOpacity(1);
    looks.clear();
    for (const auto& renderer : all) {
        looks.push_back({.renderer = renderer});
        for (const auto& material : renderer->Materials()) {
            if (!IsPainted(*material)) continue;  // the match has prepared the others
            const auto prepare = [look = Dithered(*material)] {
                DrawList::Prepare(*look, Material::Shape::Still);
            };
            Preparation::Add(prepare);
        }
    }
}

// They may have changed since the last time.
void FadeInOut::TakeLooks() {
    for (auto& [renderer, whole, dithered] : looks) {
        if (!renderer) continue;
        whole = renderer->Materials();
        dithered.clear();
        for (const auto& material : whole) dithered.push_back(Dithered(*material));
    }
}

void FadeInOut::SetOpacity(float opacity) {
    if (opacity == this->opacity) return;
    const bool isWhole = opacity == 1, wasWhole = this->opacity == 1;
    this->opacity = opacity;
    // Only on leaving 1: later the renderers wear the dithered materials, which would then be kept
    // as the whole ones.
    if (wasWhole) TakeLooks();
    for (const auto& [renderer, whole, dithered] : looks) {
        for (const auto& material : dithered) material->Set("_Opacity", opacity);
        // From 0.5 to 0.3 only _Opacity changes; materials are swapped when 1 is left or reached.
        if (isWhole != wasWhole && renderer) renderer->SetMaterials(isWhole ? whole : dithered);
    }
}

const std::vector<Shared<Material>>& FadeInOut::WholeLook(const MeshRenderer& renderer) const {
    const auto look =
        std::ranges::find_if(looks, [&](const Look& each) { return each.renderer == &renderer; });
    // A renderer that isn't in the list shows what it wears.
    return opacity == 1 || look == looks.end() ? renderer.Materials() : look->whole;
}
