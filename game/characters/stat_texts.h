/*
 * Writes a hero's strengths as whole numbers into a screen's texts.
 */
#pragma once

#include "engine/canvas/text.h"
#include "rules/equipment_stats.h"

/// Where a screen tells a hero's strengths.
struct StatTexts {
    // References to the screen's own fields, so this must not outlive the screen.
    const Ref<Text>&health, &defence, &healing, &recovery, &piercing, &armor;

    void Show(int ownHealth, const EquipmentStats& worn) const {
        const auto show = [](const Ref<Text>& text, int amount) { text->text = std::to_string(amount); };
        show(health, ownHealth + worn.health);
        show(defence, worn.defence);
        show(healing, worn.healing);
        show(recovery, worn.recovery);
        show(piercing, worn.piercing);
        show(armor, 0);
    }
};
