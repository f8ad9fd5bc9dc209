/*
 * Draws a picture so that it fills its frame undistorted, cutting off what is too much.
 */
#include "game/ui/leaning_picture.h"

COMPONENT(LeaningPicture, sprite, lean, radius)

void LeaningPicture::Draw(CanvasPainter& painter) const {
    if (!sprite) return;
    auto quad = painter.Place(painter.rect, color, lean);
    const float corner = radius * painter.Scale();
    quad.corners = {corner, corner, corner, corner};
    // Frame shape over picture shape: a square frame and a 200 x 100 picture give 0.5, so x is
    // 0.25 and the middle half is seen.
    const float seen = painter.rect.width / painter.rect.height * sprite->Height() / sprite->Width();
    const float x = seen < 1 ? (1 - seen) / 2 : 0, y = seen > 1 ? (1 - 1 / seen) / 2 : 0;
    quad.part = {x, 1 - y, 1 - x, y};
    painter.Add(quad, sprite);
}
