#pragma once

#include <string>

/// A number with at most so many decimals, without idle zeros. It is cut to its significant digits first, so
/// that 1.005 rounds up as people expect although its binary form lies below it.
std::string RoundedText(double value, int significantDigits, int decimals);
