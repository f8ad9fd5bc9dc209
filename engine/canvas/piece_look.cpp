#include "engine/canvas/piece_look.h"

COMPONENT(PieceLook, depth, pale, paleText)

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
    SetDepth(0);
    SetPale(!button_->interactable);
}

void PieceLook::Update() {
    if (isPale_ == button_->interactable) SetPale(!isPale_);
    const bool isPressed = button_->isPressed && button_->IsInteractable();
    if (isPressed == wasPressed_) return;
    wasPressed_ = isPressed;
    tween_.Kill();
    const auto step = [this, begin = depth_, end = isPressed ? depth : 0](float share) {
        SetDepth(Mix(begin, end, share));
    };
    tween_ = Tween::Run({this, step}, {.seconds = isPressed ? 0.06f : 0.12f,
                                       .ease = isPressed ? Ease::OutQuart : Ease::OutBack});
}

void PieceLook::SetDepth(float now) {
    depth_ = now;
    group_->offset = {0, -now};
    const float share = std::clamp(now / depth, 0.0f, 1.0f), light = 1 - 0.05f * share;
    group_->tint = {light, light, light};
    shape_->lip = lip_ - now;
    shape_->shadow.drop = shadow_.drop * (1 - 0.75f * share);
    shape_->shadow.blur = shadow_.blur * (1 - 0.7f * share);
}

void PieceLook::SetPale(bool isPale) {
    if (isPale_ == isPale) return;
    isPale_ = isPale;
    if (!isPale) {
        shape_->paint = paint_;
        for (const auto& [graphic, color, material] : below_) {
            if (!graphic) continue;
            graphic->color = color;
            if (const auto text = graphic.As<Text>()) text->material = material;
        }
        below_.clear();
        return;
    }
    paint_ = std::exchange(shape_->paint, pale);
    for (const auto& graphic : object->GetAllBelow<Graphic>()) {
        if (graphic == shape_) continue;
        const auto text = graphic.As<Text>();
        below_.push_back({graphic, graphic->color, text ? text->material : TextMaterial()});
        if (text) {
            text->color = paleText;
            text->material = {};
        } else {
            graphic->color.a *= 0.45f;
        }
    }
}
