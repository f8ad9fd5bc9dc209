#pragma once

#include <cstdint>
#include <string>

/// A number with at most so many decimals, without idle zeros. It is cut to its significant digits first, so
/// that 1.005 rounds up as people expect although its binary form lies below it.
std::string RoundedText(double value, int significantDigits, int decimals);

/// How many things: x1,200.
std::string CountText(std::int64_t things);
/// How much of the whole is reached: 1,200/3,000.
std::string ProgressText(std::int64_t part, std::int64_t whole);
