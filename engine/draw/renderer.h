#pragma once

#include "engine/draw/draw_list.h"
#include "engine/object/object.h"

/// A set of the layers 0 to 31, one bit for each.
using DrawLayers = std::uint32_t;

/// The base of all that cameras see. SetEnabled hides it alone.
class Renderer : public Component {
public:
    int layer = 0;
    bool castsShadow = true;
    int earliest = 0;  // queue: its materials are drawn no earlier

    /// Everything that can be seen now.
    static const std::vector<Renderer*>& Shown();

    /// Adds what the view of this list sees of it.
    virtual void Draw(DrawList& list) = 0;
    /// Adds what darkens the ground, with a material that only writes depths.
    virtual void DrawShadow(DrawList& /*list*/, Material& /*material*/) {}

protected:
    Renderer();

    /// Lets the driver get ready for the first drawing.
    virtual void Prepare();

    void OnEnabled() override;
    void OnDisabled() override;
};
