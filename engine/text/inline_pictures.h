#pragma once

#include <string>
#include <string_view>

/// The pictures that texts may hold, as content/fonts/<sheet>.pictures lists them:
///     gold = "pictures/icons/gold.png"
/// Gives the address of the one with this name or number; none when the sheet does not have it.
std::string InlinePicture(const std::string& sheet, std::string_view nameOrNumber);
int CountInlinePictures(const std::string& sheet);
