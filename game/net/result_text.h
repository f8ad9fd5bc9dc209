#pragma once

#include <string>

/// What the result of a request means, in the player's language.
std::string ResultText(int resultCode);
