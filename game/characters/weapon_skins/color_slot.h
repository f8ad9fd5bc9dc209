#pragma once

#include "engine/canvas/graphic.h"

/// The pot of one of the three colours of a skin.
class ColorSlot : public Component {
public:
    void Click_Select();
    Color GetColor() const { return Swatch()->color; }
    /// Hides it when the colour is clear: the pattern has no such part.
    void SetColor(Color color);
    Ref<Graphic> Swatch() const { return object->Get<Graphic>(); }

    static inline Ref<ColorSlot> currentSlot;

private:
    void OnEnabled() override { ShowSelection(isSelected); }
    void ShowSelection(bool selected);

    bool isSelected = false;
};
