#pragma once

#include <string>

/// Keeps banned words out of what players write.
class ChatWordFilter {
public:
    /// Each of them becomes "***", also inside a longer word, unless a blank in the list ends it there.
    static std::string Filter(std::string text);
};
