#pragma once

#include "engine/canvas/button.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/image.h"
#include "engine/canvas/round_gauge.h"

using SkillRecord = struct Data5;

/// A skill on the sheet of a hero: characters/Skill. Its ring shows the level that the hero has and the one
/// that the player plans with plus and minus.
class CharacterSkillElement : public Component {
public:
    using Action = Callback<Ref<CharacterSkillElement>>;

    /// What the player can still spend, without what he has planned.
    static inline int AvailableSkillPoints = 0;

    void Init(const Shared<SkillRecord>& skill, Action onSelect);
    void Refresh();
    void ResetPending();
    void RefreshUpgradeHint();
    void Select();
    void Deselect();

    void Click_Upgrade();
    void Click_Downgrade();
    void Click_Select();

    Shared<SkillRecord> Skill;
    int PendingLevel = 1;
    bool IsChanged() const;

private:
    bool CanUpgrade() const;

    Ref<Image> skillIcon;
    Ref<RoundGauge> currentLevelSlider, nextLevelSlider;
    Ref<Object> buttons;  // only while it is selected
    std::vector<Ref<Object>> selectedEffects;
    Ref<Button> downgradeSkillLevelButton, upgradeSkillLevelButton;
    Ref<CanvasGroup> indicatorUpgradeSkill;

    Ref<Object> selectedEffect;
    Action onSelect;
};
