#pragma once

#include <string>

/// Ten players each fight whole matches of the three modes. Tells how they ended; false when not all players
/// heard the same end, or somebody was not paid.
bool PlayWholeMatches(const std::string& address);

/// So many matches of ten at the same time. Tells how long it takes until the others see what somebody does;
/// false when they see nothing.
bool MeasureMatches(const std::string& address, int matches, int serverProcess);
