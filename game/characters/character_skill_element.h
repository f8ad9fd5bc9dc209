#pragma once

/// A skill on the sheet of a hero. The sheet does not exist yet.
class CharacterSkillElement {
public:
    static inline int SkillPointsRemain = 0;  // after the upgrades that are planned
};
