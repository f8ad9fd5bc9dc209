/*
 * Writes a double as plain decimal text. The second rounding, to the decimals, works on the digits
 * as characters, so no new binary error comes in.
 */
#include "game/common/number_text.h"

#include <charconv>
#include <cmath>

std::string RoundedText(double value, int significantDigits, int decimals) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value < 0 ? "-Infinity" : "Infinity";

    // "d.ddde+xx" becomes the digits and the place of the point among them.
    char buffer[64];
    const auto end = std::to_chars(buffer, buffer + sizeof buffer, std::abs(value),
                                   std::chars_format::scientific, significantDigits - 1)
                         .ptr;
    std::string digits(buffer, end);
    const auto exponent = digits.find('e');
    int point = 1 + std::stoi(digits.substr(exponent + 1));
    digits.resize(exponent);
    if (digits.size() > 1) digits.erase(1, 1);
    // Zeros in front give a small number its whole part: 0.05 arrives as 5 with the point at -1
    // and becomes 005 with the point at 1.
    if (point <= 0) {
        digits.insert(0, 1 - point, '0');
        point = 1;
    }
    digits.resize(std::max<std::size_t>(digits.size(), point + decimals + 1), '0');

    const bool roundsUp = digits[point + decimals] >= '5';
    digits.resize(point + decimals);
    if (roundsUp) {
        // Nines at the end become zeros and the digit before them grows. If all are nines, a new
        // zero takes the carry: 9.996 with two decimals goes from 999 over 0999 to 1000, read as
        // 10.
        auto place = digits.find_last_not_of('9');
        if (place == digits.npos) {
            digits.insert(0, 1, '0');
            ++point;
            place = 0;
        }
        ++digits[place];
        std::fill(digits.begin() + place + 1, digits.end(), '0');
    }

    auto text = digits.substr(0, point);
    const auto last = digits.find_last_not_of('0');
    if (last != digits.npos && last >= static_cast<std::size_t>(point))
        text += "." + digits.substr(point, last + 1 - point);
    // With two decimals -0.001 ends as 0 and gets no sign.
    return value < 0 && text != "0" ? "-" + text : text;
}
