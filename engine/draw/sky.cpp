/*
 * Keeps the enabled skies in the order of their enabling and returns the front one.
 */
#include "engine/draw/sky.h"

COMPONENT(Sky, top, horizon, hasFog, fog, fogDensity)

namespace {
std::vector<Sky*> skies;
}

Ref<Sky> Sky::Current() { return skies.empty() ? nullptr : skies.front(); }
void Sky::OnEnabled() { skies.push_back(this); }
void Sky::OnDisabled() { std::erase(skies, this); }
