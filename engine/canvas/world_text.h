#pragma once

#include "engine/canvas/text.h"
#include "engine/draw/renderer.h"

/// A text that stands in the world like a sprite: it is read from behind, along its object's forward axis.
class WorldText : public Renderer {
public:
    std::string text;
    std::string font = "Text";
    float fontSize = 0.2f;  // in the world's units
    Color color;
    TextMaterial material;  // its measures are shares of the size of 32
    TextAlign align = TextAlign::Center;
    bool facesCamera = false;

    void Draw(DrawList& list) override;

private:
    void LayOut();

    std::string laidText_, laidFont_;
    RichText rich_;
    TextLayout layout_;
};
