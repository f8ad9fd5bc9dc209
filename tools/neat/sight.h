#pragma once

#include <functional>
#include <span>

#include "engine/canvas/graphic.h"

/// A graphic as a player sees it.
struct Seen {
    Ref<Graphic> graphic;
    Rect whole, visible;  // in pixels; what masks and the edge of the screen leave of it
    float alpha;
    bool isInList;  // which players move
};

using FaultReport = std::function<void(const std::string& fault, const std::string& place)>;

/// Everything on the screen, from back to front.
std::vector<Seen> LookAtScreen();

/// Where the letters of a text stand.
Rect LettersOf(const Seen& text);

/// Nothing behind it shows through.
bool IsSolid(const Seen& seen);

/// Whether any of these, of which the first lies on it, hides the place.
bool IsHidden(const Rect& place, std::span<const Seen> above);

std::string TextOf(const Seen& seen);

/// The same as long as it shows the same, but for times that count down.
std::string NameOf(const Seen& seen);

inline float Area(const Rect& rect) { return rect.width * rect.height; }
