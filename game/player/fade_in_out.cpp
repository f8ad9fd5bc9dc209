#include "game/player/fade_in_out.h"

COMPONENT(FadeInOut)

void FadeInOut::SetRenderers(std::vector<Ref<MeshRenderer>> all) {
    SetOpacity(1);
    looks.clear();
    for (const auto& renderer : all) looks.push_back({.renderer = renderer});
}

// They may have changed since the last time.
void FadeInOut::TakeLooks() {
    const auto source = Material::Load("materials/latent.material");
    for (auto& [renderer, whole, dithered] : looks) {
        if (!renderer) continue;
        whole = renderer->Materials();
        dithered.clear();
        for (const auto& material : whole) {
            dithered.push_back(Share(*source));
            if (const auto picture = material->GetTexture("_MainTex"))
                dithered.back()->Set("_AlbedoTexture", picture);
        }
    }
}

void FadeInOut::SetOpacity(float opacity) {
    if (opacity == this->opacity) return;
    const bool isWhole = opacity == 1, wasWhole = this->opacity == 1;
    this->opacity = opacity;
    if (wasWhole) TakeLooks();
    for (const auto& [renderer, whole, dithered] : looks) {
        for (const auto& material : dithered) material->Set("_Opacity", opacity);
        if (isWhole != wasWhole && renderer) renderer->SetMaterials(isWhole ? whole : dithered);
    }
}
