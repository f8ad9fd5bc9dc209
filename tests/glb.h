#pragma once

#include <string>

/// A glTF file with this description and data.
inline std::string ToGlb(std::string json, std::string data) {
    const auto number = [](std::size_t value) {
        std::string bytes;
        for (int i = 0; i < 4; ++i) bytes += static_cast<char>(value >> 8 * i);
        return bytes;
    };
    while (json.size() % 4) json += ' ';
    while (data.size() % 4) data += '\0';
    return "glTF" + number(2) + number(28 + json.size() + data.size()) + number(json.size()) + "JSON" + json +
           number(data.size()) + std::string("BIN\0", 4) + data;
}

/// For models that only have the right shape: zeros for the corners of triangles, then rising numbers.
inline std::string AnyGlbData() {
    std::string data(256, '\0');
    for (int i = 0; i < 500; ++i) {
        const float number = static_cast<float>(i) / 100;
        data.append(reinterpret_cast<const char*>(&number), sizeof number);
    }
    return data;
}
