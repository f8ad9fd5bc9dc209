#include "engine/draw/sun.h"

COMPONENT(Sun, layers, color, skyLight, groundLight, shadow, shadowReach)

namespace {
std::vector<Sun*> suns;
}

Ref<Sun> Sun::Over(DrawLayers layers) {
    const auto found = std::ranges::find_if(suns, [&](auto* sun) { return sun->layers & layers; });
    return found == suns.end() ? nullptr : *found;
}

void Sun::OnEnabled() { suns.push_back(this); }
void Sun::OnDisabled() { std::erase(suns, this); }
