#pragma once

#include <string>

/// The content of a phone's program lies in its package, where no file can be opened by its path. So it is
/// unpacked below the data folder: what is asked for at once, the rest in the background. tools/package makes it.
class ContentPackage {
public:
    /// From now on content is what this package holds. Each version is unpacked into a folder of its own, and
    /// older ones are forgotten.
    static void Open(const std::string& package, const std::string& dataFolder);
    /// False: the device is too full to unpack it.
    static bool HasRoom();
    /// Unpacks what is still missing; false: there is no room. Another thread may do it. Without a package
    /// all is there.
    static bool Unpack();
};
