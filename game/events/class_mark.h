#pragma once

#include "engine/canvas/image.h"

/// Shows the class of a player: 1 guardian, 2 gunner, 3 assassin. What is none changes nothing.
inline void ShowClass(Image& icon, std::int64_t classId, const std::array<Shared<Texture>, 3>& marks) {
    if (classId >= 1 && classId <= std::ssize(marks)) icon.sprite = marks[classId - 1];
}
