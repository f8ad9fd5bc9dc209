#include "engine/draw/sun.h"

COMPONENT(Sun, color, skyLight, groundLight, shadow, shadowReach)

namespace {
std::vector<Sun*> suns;
}

Ref<Sun> Sun::Current() { return suns.empty() ? nullptr : suns.front(); }
void Sun::OnEnabled() { suns.push_back(this); }
void Sun::OnDisabled() { std::erase(suns, this); }
