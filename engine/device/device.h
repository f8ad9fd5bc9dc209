#pragma once

#include <string>

enum class DevicePlatform { Android, Ios, Desktop };

/// The phone or computer that the game runs on.
class Device {
public:
    /// Of its user: "en", "vi" and so on.
    static std::string Language();
    static DevicePlatform Platform();
    /// From 0 to 1; -1 where the device does not tell.
    static float MediaVolume() { return -1; }
    /// In the web browser.
    static void OpenPage(const std::string& address);
    /// Where a program of this name keeps its files.
    static std::string DataFolder(const std::string& program);
    /// Whether the screen stays on while nobody touches it.
    static void KeepAwake(bool isAwake);
};
