/*
 * Puts the look of a weapon's material into one line of text, so that two programs can compare
 * what they show.
 */
#pragma once

#include "engine/data/text.h"
#include "game/weapons/weapon_skin.h"

/// What is seen of a painted weapon.
inline std::string PaintOn(const Material& material) {
    const auto look = LookOf(material);
    const auto pattern = material.GetTexture("_Skin_Map");
    return Join(look.CO, " ", look.TI, " ", look.OF, " ", look.RO, " ",
                pattern == PatternPicture("materials/skins/200003.material") ? "waves" : "another pattern");
}
