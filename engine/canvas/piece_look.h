#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/shape.h"
#include "engine/canvas/text.h"
#include "engine/time/tween.h"

/// Lets a moulded piece follow its button: it goes down under a finger, and is pale while it cannot be used.
class PieceLook : public Component {
private:
    void OnEnabled() override;
    void Update() override;
    void SetDepth(float depth);
    void SetPale(bool isPale);

    float depth = 6;
    Paint pale;
    Color paleText;

    Ref<Button> button_;
    Ref<CanvasGroup> group_;
    Ref<Shape> shape_;
    float lip_ = 0, depth_ = 0;
    Shadow shadow_;
    bool wasPressed_ = false, isPale_ = false;
    Tween tween_;

    // How it looks when it can be used.
    struct Own {
        Ref<Graphic> graphic;
        Color color;
        TextMaterial material;
    };
    Paint paint_;
    std::vector<Own> below_;
};
