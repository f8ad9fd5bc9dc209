#pragma once

#include "engine/canvas/image.h"
#include "engine/canvas/shape.h"
#include "engine/canvas/slider.h"
#include "engine/canvas/text.h"

using SkillRecord = struct Data5;

/// The card of a skill, for the sheet of a hero: inventory/SkillInformationSubPopup.
class SkillInformationSubPopup : public Component {
public:
    /// At the level that the sheet plans.
    void Show(const Shared<SkillRecord>& skill, int level);

private:
    // Colours by class
    Ref<Shape> skillNameBg;
    std::vector<Paint> skillNameBgPaints;
    Ref<Image> skillIcon;
    Ref<Text> skillNameText;
    Ref<Text> skillLevelText;
    Ref<Slider> skillProgressSlider;
    Ref<Shape> skillProgressFillImage;
    std::vector<Paint> skillProgressFillPaints;  // too few points, enough
    Ref<Text> skillProgressText;
    Ref<Text> skillTypeText;
    Ref<Text> skillEffectText;
    Ref<Text> currentLevelInfoText;
    Ref<Object> nextLevel;  // none at the highest one
    Ref<Text> nextLevelInfoText;
};
