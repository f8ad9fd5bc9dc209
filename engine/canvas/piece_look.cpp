/*
 * Update turns the state of the button into two things: a set of colours, which Wear puts on at
 * once, and a share of being pressed, which a tween moves and Press shows as depth, shadow, light
 * and size. Both start from a remembered look: lip and shadow are taken when it is first enabled,
 * colours whenever a set is put on. Enabling ends the tween and shows the released state.
 */
#include "engine/canvas/piece_look.h"

using PieceColors = PieceLook::Colors;
RECORD(PieceColors, paint, content)
COMPONENT(PieceLook, depth, pressedScale, pressed, neverPressed, pale, tintsPictures)

void PieceLook::OnEnabled() {
    if (!button_) {
        button_ = object->Get<Button>();
        group_ = object->Get<CanvasGroup>();
        shape_ = object->Get<Shape>();
        lip_ = shape_->lip;
        shadow_ = shape_->shadow;
    }
    tween_.Kill();
    wasPressed_ = false;
    if (share_ != 0) Press(0);
    Wear(button_->interactable ? nullptr : &pale);
}

void PieceLook::Update() {
    const bool isPressed = button_->isPressed && button_->IsInteractable();
    Wear(!button_->interactable ? &pale : isPressed && pressed.content.a > 0 ? &pressed : nullptr);
    if (isPressed == wasPressed_) return;
    wasPressed_ = isPressed;
    tween_.Kill();
    // It starts from the share that is shown now, so that a finger lifted halfway down causes no
    // jump.
    const auto step = [this, begin = share_, end = isPressed ? 1.0f : 0.0f](float share) {
        Press(Mix(begin, end, share));
    };
    tween_ = Tween::Run({this, step}, {.seconds = isPressed ? 0.06f : 0.12f,
                                       .ease = isPressed ? Ease::OutQuart : Ease::OutBack});
}

void PieceLook::Press(float share) {
    share_ = share;
    group_->offset = {0, -depth * share};
    shape_->lip = lip_ - depth * share;
    // OutBack runs past its end, so below 0 on release; shadow and light must not follow it there.
    const float near = std::clamp(share, 0.0f, 1.0f);
    shape_->shadow.drop = shadow_.drop * (1 - 0.75f * near);
    shape_->shadow.blur = shadow_.blur * (1 - 0.7f * near);
    const float light = 1 - 0.05f * near;
    if (pressed.content.a == 0) group_->tint = {light, light, light};
    if (pressedScale != 1) {
        // Only a scale other than the one set here last counts as its own; taking the pressed one
        // would shrink it further with each step.
        if (object->LocalScale() != pressedSize_) size_ = object->LocalScale();  // a new one meanwhile
        pressedSize_ = size_ * Mix(1, pressedScale, share);
        object->SetLocalScale(pressedSize_);
    }
}

void PieceLook::Wear(const Colors* colors) {
    if (worn_ == colors) return;
    // From one set to the other it goes through its own look, or the colours of the first would be
    // remembered as its own.
    if (worn_) {
        shape_->paint = paint_;
        for (const auto& [graphic, color, material, worn] : content_) {
            if (!graphic) continue;
            if (graphic->color == worn) graphic->color = color;  // else it has a new one meanwhile
            if (const auto text = graphic.As<Text>()) text->material = material;
        }
        content_.clear();
    }
    worn_ = colors;
    if (!worn_) return;

    paint_ = std::exchange(shape_->paint, worn_->paint);
    for (const auto& graphic : object->GetAllBelow<Graphic>()) {
        const bool isKept = worn_ == &pressed && neverPressed && graphic->object->IsIn(*neverPressed);
        if (graphic == shape_ || isKept) continue;
        const auto text = graphic.As<Text>();
        const Color own = graphic->color;
        graphic->color =
            text || worn_ == &pressed || tintsPictures ? worn_->content : own * Color{1, 1, 1, 0.45f};
        content_.push_back({graphic, own, text ? text->material : TextMaterial(), graphic->color});
        if (text) text->material = {};
    }
}
