#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/round_gauge.h"
#include "game/data/data3.h"

class RadialSelectionItemFull;

/// A part of the closed weapon wheel: what lies in this direction, and how soon it can be used again.
class RadialSelectionItem : public Component {
public:
    void Bind(const Shared<ItemRecord>& item, const Ref<RadialSelectionItemFull>& full);
    void SetSelected(bool selected);

private:
    void OnCooldownProgress(float remaining);
    void ShowColor();

    Ref<Image> itemIcon;
    Ref<RoundGauge> cooldownImage;
    Color normalColor, selectedColor, cooldownColor;

    bool isSelected = false, isCoolingDown = false;
};
