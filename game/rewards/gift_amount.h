#pragma once

#include <string>

/// How much a gift brings, as its card tells it: "x5", or how long it lasts.
std::string GiftAmount(int unitType, int units);
