#pragma once

#include "engine/canvas/graphic.h"
#include "game/characters/weapon_skins/color_picker.h"

/// Shows what each place of a circular slider would make of the colour, clockwise from the top.
class ColorRing : public Graphic {
public:
    void Draw(CanvasPainter& painter) const override;
    bool ShowsOnlyFields() const override { return true; }

private:
    void OnCreated() override;
    void Follow(Vec3 hsv) { now = hsv; }

    Ref<ColorPicker> picker;
    ColorChannel channel = ColorChannel::Hue;
    float width = 58;
    Vec3 now;  // the colour that the picker has
};
