#pragma once

/// Outfits come in pairs, for him and for her: the one that fits who wears another.
int FittingLook(int look, int worn);
