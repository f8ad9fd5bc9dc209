#pragma once

#include <array>
#include <string>

/// Writes large amounts short: 1500000 becomes 1.5M.
class BigNumberFormatter {
public:
    /// Short above the threshold, else in full. The decimal point is that of the program's locale.
    static std::string Format(double value, double threshold);

    static constexpr int suffixCount = 120;
    /// What stands for each power of 1000: K, M, B, T, aa, ab and so on.
    static const std::array<std::string, suffixCount>& BuildSuffixes();
};
