#pragma once

#include "engine/data/enumeration.h"
#include "game/common/string_key_list.h"

/// Names every text of the interface. A new one is a new line in a sheet of content/Localized; the number at
/// its end is its value.
enum class StringKey : int { None = 0, STRING_KEYS };

const EnumTable& TableOf(StringKey);
