#pragma once

#include <string>

/// Keeps banned words out of what players write.
class ChatWordFilter {
public:
    /// Each of them becomes "***", also inside a longer word, unless the list says where a word ends.
    static std::string Filter(std::string text);
};
