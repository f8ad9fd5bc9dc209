#pragma once

#include <string>

enum class DevicePlatform { Android, Ios, Desktop };

/// In bytes. Phones tell only the last one.
struct MemoryUse {
    std::size_t allocated = 0;  // by the program
    std::size_t reserved = 0;   // for it, by the allocator
    std::size_t resident = 0;   // all that it holds of the device's memory
};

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
    static MemoryUse Memory();
    /// What large things took goes back to the system as soon as they are freed.
    static void KeepLittleMemory();
    /// What the program has freed goes back to the system, which takes a few milliseconds.
    static void GiveBackMemory();
    /// Whether the screen stays on while nobody touches it.
    static void KeepAwake(bool isAwake);
    /// Once, for a moment. Computers do not.
    static void Vibrate() {}
};
