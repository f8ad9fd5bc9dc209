/*
 * Keeps the enabled suns and picks the one that shares a layer with the given set and differs from
 * it in the fewest bits.
 */
#include "engine/draw/sun.h"

#include <bit>

COMPONENT(Sun, layers, color, skyLight, groundLight, shadow, shadowReach)

namespace {
std::vector<Sun*> suns;
}

Ref<Sun> Sun::Over(DrawLayers layers) {
    const auto difference = [layers](const Sun* sun) { return std::popcount(sun->layers ^ layers); };
    Sun* found = nullptr;
    for (auto* sun : suns) {
        // For layers 0011 a sun with 0111 differs by one bit and beats one with 1111.
        if ((sun->layers & layers) && (!found || difference(sun) < difference(found))) found = sun;
    }
    return found;
}

void Sun::OnEnabled() { suns.push_back(this); }
void Sun::OnDisabled() { std::erase(suns, this); }
