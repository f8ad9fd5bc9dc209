#include "game/player/fade_in_out.h"

COMPONENT(FadeInOut)

void FadeInOut::SetRenderers(std::vector<Ref<MeshRenderer>> all) {
    SetOpacity(1);
    renderers = std::move(all);
    rendererMaterials.clear();
    ditherMaterials.clear();
    const auto source = Material::Load("materials/latent.material");
    for (const auto& renderer : renderers) {
        auto& dithered = ditherMaterials.emplace_back();
        for (const auto& material : rendererMaterials.emplace_back(renderer->Materials())) {
            dithered.push_back(Share(*source));
            if (const auto picture = material->GetTexture("_MainTex")) {
                dithered.back()->Set("_AlbedoTexture", picture);
            }
        }
    }
}

void FadeInOut::SetOpacity(float opacity) {
    if (opacity == this->opacity) return;
    const bool isWhole = opacity == 1, wasWhole = this->opacity == 1;
    this->opacity = opacity;
    for (std::size_t i = 0; i < renderers.size(); ++i) {
        for (const auto& material : ditherMaterials[i]) material->Set("_Opacity", opacity);
        if (isWhole != wasWhole && renderers[i]) {
            renderers[i]->SetMaterials(isWhole ? rendererMaterials[i] : ditherMaterials[i]);
        }
    }
}
