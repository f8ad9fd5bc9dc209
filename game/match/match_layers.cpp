/*
 * Points layerNames at the MatchLayer table during static initialisation.
 */
#include "game/match/match_layers.h"

#include "engine/data/value_text.h"

[[maybe_unused]] static const bool areNamed = (layerNames = &TableOf(MatchLayer()));
