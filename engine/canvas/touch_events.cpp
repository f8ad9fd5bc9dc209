/*
 * Raises click for every tap and doubleClick after the second of two quick ones.
 */
#include "engine/canvas/touch_events.h"

#include "engine/time/time.h"

COMPONENT(TouchEvents, press, release, click, doubleClick, enter, exit)

void TouchEvents::OnPointerClick(const Touch& touch) {
    click(touch);
    const bool isSecond = Time::RealNow() - lastClick_ < 0.35;
    // Starting anew keeps a third quick tap from making another double click.
    lastClick_ = isSecond ? -1 : Time::RealNow();
    if (isSecond) doubleClick(touch);
}
