#include "engine/draw/renderer.h"

namespace {
std::vector<Renderer*> shown;
}

const std::vector<Renderer*>& Renderer::Shown() { return shown; }
void Renderer::OnEnabled() { shown.push_back(this); }
void Renderer::OnDisabled() { std::erase(shown, this); }
