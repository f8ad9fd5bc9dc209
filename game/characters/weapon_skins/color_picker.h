#pragma once

#include "engine/canvas/graphic.h"

ENUM(ColorChannel, R, G, B, A, Hue, Saturation, Value)

/// A colour that several controls change, each one channel of it.
class ColorPicker : public Component {
public:
    Color CurrentColor() const { return color; }
    void SetCurrentColor(Color newColor);
    Vec3 CurrentHsv() const { return hsv; }  // each from 0 to 1
    void AssignColor(ColorChannel channel, float value);

    static constexpr float seenOnRings = 0.4f;  // the least light, so that black has shades, too

    // On every change, in this order
    Event<Color> onColorChanged;
    Event<Vec3> onHSVChanged;

    static Color ToColor(Vec3 hsv, float alpha = 1);

private:
    void OnCreated() override { ShowColor(); }
    void Change(Color newColor, Vec3 newHsv);
    void ShowColor() const;

    Color color;
    Vec3 hsv{0, 0, 1};  // keeps its hue while the colour is grey
    std::vector<Ref<Graphic>> swatches;
};
