#pragma once

#include <unordered_map>

#include "engine/text/font_file.h"

/// One picture that holds all letters in use, each in the size in which it is seen. When it is full it begins
/// anew, and everyone who remembers places in it must ask again. It grows large only for what is seen at
/// once.
class GlyphAtlas {
public:
    static constexpr int width = 2048;

    struct Place {
        std::uint16_t x, y, width, height;
        std::int16_t left, top;  // of its first pixel, from the pen; y points up
    };

    /// The pen stands some quarters of a pixel right of a whole one.
    const Place& Find(const FontFile& file, std::uint32_t glyph, float pixels, int penQuarters,
                      float outline);

    int Height() const { return static_cast<int>(pixels_.size()) / width; }
    const std::uint8_t* Row(int y) const { return &pixels_[y * width]; }

    /// Changes when it begins anew.
    int Edition() const { return edition_; }

    /// The rows that have changed since the last call.
    struct Rows {
        int begin, end;
    };
    Rows TakeChanges();

private:
    Place Add(const GlyphPicture& picture);
    void BeginAnew();

    static constexpr int usualHeight = 1024, maxHeight = 4096;
    std::vector<std::uint8_t> pixels_ = std::vector<std::uint8_t>(width * 512);
    std::unordered_map<std::uint64_t, Place> places_;
    int edition_ = 0;
    bool hasOldOnes_ = false;            // letters from before the last call of TakeChanges
    int x_ = 0, y_ = 0, rowHeight_ = 0;  // the row that is being filled
    Rows changed_{0, 512};
};
