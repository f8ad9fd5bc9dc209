/*
 * Registers renderers for drawing while they are enabled and queues one preparation step for each
 * as it is constructed.
 */
#include "engine/draw/renderer.h"

#include "engine/draw/preparation.h"
#include "engine/draw/quads.h"

namespace {
std::vector<Renderer*> shown;
}

Renderer::Renderer() {
    // A virtual call made directly in this constructor would miss the overrides of derived
    // classes; the queued step reaches them.
    Preparation::Add([self = Ref(this)] {
        if (self) self->Prepare();
    });
}

// Most draw rectangles with one and the same program.
void Renderer::Prepare() { Quads::MaterialFor(Texture::White())->Use(Material::Shape::Quads); }

const std::vector<Renderer*>& Renderer::Shown() { return shown; }
void Renderer::OnEnabled() { shown.push_back(this); }
void Renderer::OnDisabled() { std::erase(shown, this); }
