#pragma once

/// What enhancing uses up: one of the first two always, the others if the player likes.
inline constexpr int weaponSupplyKind = 109, ringSupplyKind = 111, stabilizerKind = 113, transfuserKind = 440;
