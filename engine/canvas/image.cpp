/*
 * Draws a sprite, or a plain rectangle without one, as a single quad or as nine slices. Draw first
 * fits the picture, which changes the place on the canvas or the part of the picture, and then
 * cuts both by the fill amount. Both are counted from the lower left until the part is turned over
 * for the texture. Slices take a path of their own, which uses neither fill nor radius.
 */
#include "engine/canvas/image.h"

#include "engine/canvas/rect_transform.h"

COMPONENT(Image, sprite, fit, border, radius, fillAmount, fillMethod, fillOrigin, isClockwise, SetNativeSize)

namespace {

// The picture keeps its proportions: it lies in the rectangle, or the rectangle cuts it.
void KeepProportions(Rect& place, Vec4& part, float proportion, bool covers) {
    // How many times wider the rectangle is than the picture, in proportion. An empty height
    // counts as a match, which avoids the division.
    const float wider = place.height > 0 ? place.width / place.height / proportion : 1;
    if (covers) {
        // For a square picture in 200 by 100 this is 2, so y is 0.25 and the middle half of the
        // picture's height is seen.
        const float x = wider < 1 ? (1 - wider) / 2 : 0, y = wider > 1 ? (1 - 1 / wider) / 2 : 0;
        part = {x, y, 1 - x, 1 - y};
    } else {
        // The same picture lying inside loses 200 * (1 - 1 / 2) = 100 of the width, 50 on each
        // side.
        const float x = wider > 1 ? place.width * (1 - 1 / wider) : 0;
        const float y = wider < 1 ? place.height * (1 - wider) : 0;
        place = {place.xMin + x / 2, place.yMin + y / 2, place.width - x, place.height - y};
    }
}

}  // namespace

void Image::SetNativeSize() {
    if (sprite) object->Get<RectTransform>()->size = PreferredSize(0);
}

Vec2 Image::PreferredSize(float) const {
    return sprite ? Vec2{static_cast<float>(sprite->Width()), static_cast<float>(sprite->Height())} : Vec2();
}

void Image::Draw(CanvasPainter& painter) const {
    if (sprite && fit == ImageFit::Slice) return DrawSlices(painter);
    auto place = painter.rect;
    Vec4 part{0, 0, 1, 1};
    const auto size = PreferredSize(0);
    if (sprite && (fit == ImageFit::Contain || fit == ImageFit::Cover))
        KeepProportions(place, part, size.x / size.y, fit == ImageFit::Cover);
    // Counts repetitions: a place 250 wide and a picture of 100 give 2.5.
    if (sprite && fit == ImageFit::Tile) part = {0, 0, place.width / size.x, place.height / size.y};

    const float amount = std::clamp(fillAmount, 0.0f, 1.0f);
    if (amount == 0) return;
    if (fillMethod != ImageFill::Radial && amount < 1) {
        const bool isFlat = fillMethod == ImageFill::Horizontal;
        // An amount of 0.25 covers 0 to 0.25 from origin 0, and 0.75 to 1 from origin 1. Origins
        // between them slide the visible piece along.
        const float begin = fillOrigin * (1 - amount), end = begin + amount;
        const auto cut = [&](float& from, float& length, float& low, float& high) {
            // Uses the whole length, so it must come before the length is cut.
            from += length * begin;
            length *= amount;
            // Cutting the part by the same shares reveals the picture without squeezing it.
            const float whole = high - low, first = low;
            low = first + whole * begin;
            high = first + whole * end;
        };
        isFlat ? cut(place.xMin, place.width, part.x, part.z) : cut(place.yMin, place.height, part.y, part.w);
    }
    auto quad = painter.Place(place, color);
    // At most half the shorter side, so that opposite corners do not overlap.
    const float corner = std::min(radius, std::min(place.width, place.height) / 2) * painter.Scale();
    quad.corners = {corner, corner, corner, corner};
    if (fillMethod == ImageFill::Radial && amount < 1) {
        quad.arcShare = amount;
        // Going the other way, the arc has to end at the origin: origin 0 and amount 0.25 begin at
        // -0.25.
        quad.arcBegin = isClockwise ? fillOrigin : fillOrigin - amount;
    }
    if (!sprite) return painter.Add(quad);
    // The texture counts its height from the top, the part from below.
    quad.part = {part.x, 1 - part.y, part.z, 1 - part.w};
    quad.isTiled = fit == ImageFit::Tile;
    painter.Add(quad, sprite);
}

void Image::DrawSlices(CanvasPainter& painter) const {
    const auto& rect = painter.rect;
    const auto size = PreferredSize(0);
    // Four edges make three columns: a width of 100 with borders of 10 and 20 gives 10, 70 and 20.
    // Only the middle changes with the rectangle.
    const float x[] = {rect.xMin, rect.xMin + border.x, rect.XMax() - border.z, rect.XMax()};
    const float y[] = {rect.yMin, rect.yMin + border.y, rect.YMax() - border.w, rect.YMax()};
    // The same edges as shares of the picture: with those borders and 40 pixels of width, 0, 0.25,
    // 0.5 and 1.
    const float u[] = {0, border.x / size.x, 1 - border.z / size.x, 1};
    const float v[] = {1, 1 - border.y / size.y, border.w / size.y, 0};
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            const Rect place{x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]};
            // Leaves out slices without a border, and the middle when the borders take up all the
            // room.
            if (place.width <= 0 || place.height <= 0) continue;
            auto quad = painter.Place(place, color);
            quad.SnapToPixels();  // else the seams would be seen
            quad.part = {u[column], v[row], u[column + 1], v[row + 1]};
            painter.Add(quad, sprite);
        }
    }
}
