#pragma once

#include <map>
#include <string>

using TextMap = std::map<std::string, std::string>;

/// Texts by key in one file. One that cannot be read is logged and counts as empty.
TextMap ReadTexts(const std::string& path);
void WriteTexts(const std::string& path, const TextMap& texts);
