/*
 * Ties a circular slider to one channel of a colour picker. Changes in the picker move the slider,
 * and changes of the slider are assigned to the picker, with a flag that tells the two directions
 * apart.
 */
#include "game/characters/weapon_skins/color_slider_custome.h"

COMPONENT(ColorSliderCustome, picker, type, onSliderChangeEndEvent)

void ColorSliderCustome::OnCreated() {
    // The slider must be found before the two calls at the end, which move it to the picker's
    // present colour.
    slider = object->Get<CircleSlider>();
    picker->onColorChanged.Add({this, &ColorSliderCustome::OnPickerColorChanged});
    picker->onHSVChanged.Add({this, &ColorSliderCustome::OnPickerHsvChanged});
    slider->onValueChanged = {this, &ColorSliderCustome::OnSliderValueChanged};
    slider->onDragEnded = {this, &ColorSliderCustome::OnEndDrag};
    OnPickerColorChanged(picker->CurrentColor());
    OnPickerHsvChanged(picker->CurrentHsv());
}

void ColorSliderCustome::OnDestroyed() {
    if (picker) {
        picker->onColorChanged.Remove({this, &ColorSliderCustome::OnPickerColorChanged});
        picker->onHSVChanged.Remove({this, &ColorSliderCustome::OnPickerHsvChanged});
    }
    if (slider) slider->onValueChanged = {};
}

void ColorSliderCustome::OnPickerColorChanged(Color color) {
    forwardToPicker = false;
    const float channels[] = {color.r, color.g, color.b, color.a};
    // Both events reach each slider, but RGBA channels follow this one and HSV channels the other.
    if (type < ColorChannel::Hue) MoveSlider(channels[static_cast<int>(type)]);
}

void ColorSliderCustome::OnPickerHsvChanged(Vec3 hsv) {
    forwardToPicker = false;
    const float channels[] = {hsv.x, hsv.y, hsv.z};
    if (type >= ColorChannel::Hue)
        MoveSlider(channels[static_cast<int>(type) - static_cast<int>(ColorChannel::Hue)]);
}

void ColorSliderCustome::MoveSlider(float share) {
    // The share is spread over the slider's own range: from 0 to 200, a share of 0.25 becomes 50.
    slider->SetValue(Mix(slider->MinValue(), slider->MaxValue(), std::clamp(share, 0.f, 1.f)));
}

// What the picker has told is not told back to it.
void ColorSliderCustome::OnSliderValueChanged(float) {
    if (forwardToPicker) picker->AssignColor(type, slider->NormalizedValue());
    forwardToPicker = true;
}
