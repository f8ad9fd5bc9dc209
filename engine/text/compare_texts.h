#pragma once

#include <string_view>

/// Below 0 when the first one comes first in a list for people, whatever their languages.
int CompareTexts(std::string_view one, std::string_view other);
