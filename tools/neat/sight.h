#pragma once

#include "engine/canvas/graphic.h"

/// A graphic as a player sees it.
struct Seen {
    Ref<Graphic> graphic;
    Rect whole, visible;  // in pixels; what masks and the edge of the screen leave of it
    float alpha;
    bool isInList;  // which players move
};

/// Everything on the screen, from back to front.
std::vector<Seen> LookAtScreen();

/// Where the letters of a text stand.
Rect LettersOf(const Seen& text);

/// Nothing behind it shows through.
bool IsSolid(const Seen& seen);
