/*
 * Cuts rawEvents before the first release whose press lies in the same batch, and returns the rest
 * for the caller to bring back.
 */
#include "engine/input/raw_event.h"

#include <SDL.h>

#include <algorithm>
#include <iterator>

static bool IsReleaseOf(const RawEvent& press, const RawEvent& event) {
    using enum RawEvent::Kind;
    // Else a pasted text would take a frame for each letter, and hold up all fingers.
    const bool isMouse = press.key < 0;
    const bool isTyped = press.kind == KeyDown && !isMouse && SDL_IsTextInputActive();
    if (isTyped) return false;
    const bool isPair = (press.kind == FingerDown && event.kind == FingerUp) ||
                        (press.kind == MouseDown && event.kind == MouseUp) ||
                        (press.kind == KeyDown && event.kind == KeyUp);
    // Fields that a kind does not use are 0 on both sides and so agree.
    return isPair && press.finger == event.finger && press.button == event.button && press.key == event.key;
}

std::vector<RawEvent> TakeEarlyReleases() {
    const auto begin = rawEvents.begin(), end = rawEvents.end();
    auto early = begin;
    while (early != end &&
           std::none_of(begin, early, [&](const RawEvent& press) { return IsReleaseOf(press, *early); }))
        ++early;
    // Of A down, B down, A up, B up the first two stay and the others are returned. Without an
    // early release this is empty.
    std::vector<RawEvent> later(std::make_move_iterator(early), std::make_move_iterator(end));
    rawEvents.erase(early, end);
    return later;
}
