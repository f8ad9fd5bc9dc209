#pragma once

#include <string>

/// The phone or computer that the game runs on.
class Device {
public:
    /// Of its user: "en", "vi" and so on.
    static std::string Language();
    /// Where a program of this name keeps its files.
    static std::string DataFolder(const std::string& program);
    /// Whether the screen stays on while nobody touches it.
    static void KeepAwake(bool isAwake);
};
