#pragma once

#include <string>

/// What the program remembers between its runs: texts by key.
class Preferences {
public:
    /// Reads what a folder holds. Until a folder is open, nothing outlives the run.
    static void Open(std::string folder);
    static const std::string& Folder();

    /// Empty when there is none.
    static std::string Get(const std::string& key);
    static void Set(const std::string& key, std::string text);

    /// Writes all of it at once: after a crash everything is there as it was before or after this call.
    /// False when it cannot be written, and then all of it is as it was.
    static bool Flush();
};
