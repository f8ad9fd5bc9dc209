/*
 * Shortens a number by dividing it by the largest fitting power of 1000 and adding that power's
 * suffix. Format picks the power from the decimal logarithm, Write rounds and sets the locale's
 * decimal point, and the suffix list is built once on first use.
 */
#include "game/common/big_number_formatter.h"

#include <cmath>
#include <locale>

#include "game/common/number_text.h"

namespace {

std::string Write(double value, int decimals) {
    auto text = RoundedText(value, 15, decimals);
    const auto point = std::use_facet<std::numpunct<char>>(std::locale()).decimal_point();
    std::ranges::replace(text, '.', point);
    return text;
}

}  // namespace

const std::array<std::string, BigNumberFormatter::suffixCount>& BigNumberFormatter::BuildSuffixes() {
    static const auto suffixes = [] {
        std::array<std::string, suffixCount> list{"", "K", "M", "B", "T"};
        // Single names fill 0 to 4, so "aa" stands for 1000 to the 5th.
        std::size_t next = 5;
        for (char first = 'a'; first <= 'z'; ++first) {
            // The second letter starts at the first, so "az" is followed by "bb" and there is no
            // "ba". The list is full at "eu".
            for (char second = first; second <= 'z' && next < list.size(); ++second)
                list[next++] = {first, second};
        }
        return list;
    }();
    return suffixes;
}

std::string BigNumberFormatter::Format(double value, double threshold) {
    // Written as a negation so that NaN, which fails every comparison, also ends here.
    if (!(value > threshold)) return Write(value, 0);
    // For 1500000 the logarithm is 6.17, floored to 6, which gives group 2: 1.5 and "M".
    const auto group = static_cast<int>(std::floor(std::log10(value))) / 3;
    if (!std::isfinite(value) || group >= suffixCount) return "Infinity";
    return Write(value / std::pow(10, 3 * group), 1) + BuildSuffixes()[std::max(group, 0)];
}
