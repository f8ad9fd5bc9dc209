#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

/// Pixels in the program's own memory: red, green, blue and alpha, from the top left.
struct Picture {
    int width = 0;
    int height = 0;
    std::vector<std::uint8_t> pixels;

    /// From a PNG, JPEG or WebP file; throws when it is none.
    static Picture Decode(std::string_view file);
    /// Knows its size only.
    static Picture DecodeSize(std::string_view file);
    std::string ToPng() const;

    Picture Scaled(int newWidth, int newHeight) const;

    /// Appends its smaller versions, each half as large as the one before, down to a single pixel.
    void AddSmaller();
};
