#pragma once

#include <string>

/// Replaces what a file holds. Whatever stops the program meanwhile, the file holds all of the old or all of
/// the new. Only its owner can read it. Throws when it cannot be written.
void ReplaceFile(const std::string& path, const std::string& content);

/// All that a file holds; empty when there is none.
std::string ReadFile(const std::string& path);
