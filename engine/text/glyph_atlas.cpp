/*
 * Packs glyph pictures into one shared picture, row by row from left to right. Find draws a glyph
 * only when its key is new and lets Add choose the place. TakeChanges hands out the altered rows
 * and marks what is there as old, which decides whether a full atlas grows or begins anew.
 */
#include "engine/text/glyph_atlas.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr int gap = 1;  // neighbours must not shine through when a letter is scaled
}

const GlyphAtlas::Place& GlyphAtlas::Find(const FontFile& file, std::uint32_t glyph, float pixels,
                                          int penQuarters, float outline) {
    const auto quarters = [](float value) { return static_cast<std::uint64_t>(std::lround(value * 4)); };
    // The fields must not overlap: penQuarters has 2 bits and must be 0 to 3, the outline has 10,
    // size and glyph have 20 each. An outline of 1.5 with penQuarters 3 gives 6 << 2 | 3, which is
    // 27.
    const auto key = static_cast<std::uint64_t>(file.number) << 52 | std::uint64_t(glyph) << 32 |
                     quarters(pixels) << 12 | quarters(outline) << 2 | penQuarters;
    if (const auto known = places_.find(key); known != places_.end()) return known->second;
    const auto picture = file.Draw(glyph, pixels, static_cast<float>(penQuarters) / 4, outline);
    const auto place = Add(picture);  // may forget all others
    return places_[key] = place;
}

GlyphAtlas::Place GlyphAtlas::Add(const GlyphPicture& picture) {
    const int wide = std::min(picture.width, width - gap), high = std::min(picture.height, maxHeight - gap);
    if (x_ + wide + gap > width) {
        x_ = 0;
        y_ += rowHeight_;
        rowHeight_ = 0;
    }
    const bool isFull = y_ + high + gap > Height() && Height() >= usualHeight;
    if ((isFull && hasOldOnes_) || y_ + high + gap > maxHeight) BeginAnew();
    while (y_ + high + gap > Height()) {
        // The added rows count as changed too. Existing places stay valid, as the width is fixed.
        changed_.end = Height() * 2;
        pixels_.resize(pixels_.size() * 2);
    }
    for (int row = 0; row < high; ++row)
        std::copy_n(&picture.pixels[row * picture.width], wide, &pixels_[(y_ + row) * width + x_]);

    const Place place{static_cast<std::uint16_t>(x_),          static_cast<std::uint16_t>(y_),
                      static_cast<std::uint16_t>(wide),        static_cast<std::uint16_t>(high),
                      static_cast<std::int16_t>(picture.left), static_cast<std::int16_t>(picture.top)};
    changed_ = {std::min(changed_.begin, y_), std::max(changed_.end, y_ + high)};
    x_ += wide + gap;
    rowHeight_ = std::max(rowHeight_, high + gap);
    return place;
}

void GlyphAtlas::BeginAnew() {
    ++edition_;
    places_.clear();
    std::ranges::fill(pixels_, 0);
    x_ = y_ = rowHeight_ = 0;
    changed_ = {0, Height()};
    hasOldOnes_ = false;
}

GlyphAtlas::Rows GlyphAtlas::TakeChanges() {
    const auto changed = changed_;
    // An empty range, which the next change narrows to its own rows.
    changed_ = {Height(), 0};
    hasOldOnes_ = true;
    return changed;
}
