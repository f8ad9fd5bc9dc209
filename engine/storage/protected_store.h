#pragma once

#include <string>

/// Keeps passwords and the like between the runs: in the keyring of the desktop, or where there is none among
/// the preferences, which only their owner can read. The log says which.
class ProtectedStore {
public:
    /// Empty when there is none.
    static std::string Get(const std::string& name);
    static void Set(const std::string& name, const std::string& secret);
};
