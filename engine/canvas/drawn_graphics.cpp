/*
 * Remembers a drawing as a list of places and one run of bytes. Clear and Add record it; NextIs
 * then walks it in the same order, and Restart ends the walk.
 */
#include "engine/canvas/drawn_graphics.h"

#include <cstring>

#include "engine/canvas/graphic.h"

void DrawnGraphics::Clear() {
    all_.clear();
    fields_.clear();
    next_ = 0;
}

void DrawnGraphics::Add(const Graphic& graphic, const GraphicPlace& place) {
    const auto bytes = graphic.Bytes();
    all_.push_back({place, fields_.size()});
    fields_.insert(fields_.end(), bytes.begin(), bytes.end());
}

// The bytes hold the identity of the graphic, too.
bool DrawnGraphics::NextIs(const Graphic& graphic, const GraphicPlace& place) {
    if (next_ == all_.size()) return false;
    const auto& drawn = all_[next_++];
    const auto bytes = graphic.Bytes();
    // The size is checked first to keep memcmp inside the stored bytes. A graphic that shows more
    // than its fields counts as changed.
    return bytes.size() <= fields_.size() - drawn.fields && drawn.place == place &&
           std::memcmp(&fields_[drawn.fields], bytes.data(), bytes.size()) == 0 && graphic.ShowsOnlyFields();
}

// Fewer graphics than last time leave the walk short of the end, which is a change too.
bool DrawnGraphics::Restart() { return std::exchange(next_, 0) == all_.size(); }
