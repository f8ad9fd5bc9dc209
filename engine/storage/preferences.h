#pragma once

#include <string>

/// What the program remembers between its runs: texts by key, all in one file.
class Preferences {
public:
    /// Reads what a folder holds. Where another run of the program has it, the next free one inside is taken,
    /// for another player. Until a folder is open, nothing outlives the run.
    static void Open(std::string folder);
    static const std::string& Folder();

    /// Empty when there is none.
    static std::string Get(const std::string& key);
    static void Set(const std::string& key, std::string text);

    /// Writes all of it at once: after a crash everything is there as it was before or after this call.
    /// False when it cannot be written, and then all of it is as it was.
    static bool Flush();

    /// There is a file, but neither it nor the one before can be read. Nothing is written until the player
    /// agrees to begin anew.
    static bool AreDamaged();
    static void BeginAnew();
};
