#pragma once

#include "engine/data/enumeration.h"

/// The languages of the interface; the sheets of texts have a column for each. None: nothing was chosen yet.
ENUM(LanguageType, None = -1, English, Vietnamese, Thailand, Indonesia)
