#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/shape.h"
#include "engine/canvas/text.h"
#include "engine/time/tween.h"

/// Lets a shape follow its button: it goes down or shrinks under a finger, and is pale while it cannot be
/// used.
class PieceLook : public Component {
public:
    /// Other colours for the shape and for what lies on it.
    struct Colors {
        Paint paint;
        Color content;
        bool operator==(const Colors&) const = default;
    };

private:
    void OnEnabled() override;
    void Update() override;
    void Press(float share);
    void Wear(const Colors* colors);

    float depth = 6;  // how far it goes down
    float pressedScale = 1;
    Colors pressed{{}, {0, 0, 0, 0}};  // with clear content: only a little darker
    Ref<Object> neverPressed;          // keeps its colours meanwhile, with all below it
    Colors pale;
    bool tintsPictures = false;  // the pale colour of the content is also that of pictures, which else fade

    Ref<Button> button_;
    Ref<CanvasGroup> group_;
    Ref<Shape> shape_;
    float lip_ = 0;
    Shadow shadow_;
    Vec3 size_, pressedSize_;  // its own, and as it was last shown
    float share_ = 0;          // of being pressed
    bool wasPressed_ = false;
    Tween tween_;

    // What it looks like by itself, while it wears other colours.
    struct Own {
        Ref<Graphic> graphic;
        Color color;
        TextMaterial material;
        Color worn;
    };
    const Colors* worn_ = nullptr;
    Paint paint_;
    std::vector<Own> content_;
};
