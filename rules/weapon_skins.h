#pragma once

/// What it costs to paint a weapon with a pattern of this grade.
int SkinPrice(int patternGrade);

/// How many skins a weapon of this grade can have.
int SkinSlotsOf(int weaponGrade);
