#pragma once

#include <string>

/// The keyring of the desktop. All of these throw when it does not answer.
class Keyring {
public:
    /// Whether it can keep something; asks the user to open it if need be.
    static bool IsThere();

    static std::string Get(const std::string& folder, const std::string& name);
    static void Set(const std::string& folder, const std::string& name, const std::string& secret);
};
