#pragma once

class VivoxManager {
public:
    /// A desktop asks nobody.
    static bool HasMicPermission() { return true; }
};
