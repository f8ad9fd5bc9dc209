#pragma once

#include "game/characters/weapon_skins/circle_slider.h"
#include "game/characters/weapon_skins/color_picker.h"

/// Binds one channel of a colour picker to the circular slider on the same object, both ways. A finger may
/// come down anywhere on the circle.
class ColorSliderCustome : public Component, public PressHandler {
public:
    void SliderClicked() { OnSliderValueChanged(slider->Value()); }
    void OnEndDrag() { onSliderChangeEndEvent(slider->NormalizedValue()); }

    void OnPointerDown(const Touch&) override { SliderClicked(); }

    Event<float> onSliderChangeEndEvent;

private:
    void OnCreated() override;
    void OnDestroyed() override;
    void OnPickerColorChanged(Color color);
    void OnPickerHsvChanged(Vec3 hsv);
    void OnSliderValueChanged(float value);
    void MoveSlider(float share);

    Ref<ColorPicker> picker;
    ColorChannel type = ColorChannel::R;
    Ref<CircleSlider> slider;
    bool forwardToPicker = true;
};
