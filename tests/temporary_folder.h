/*
 * Makes a folder with a unique name in the system's temporary directory and deletes it with all
 * its contents at the end of the object's life.
 */
#pragma once

#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <string>

/// An empty folder for one test.
class TemporaryFolder {
public:
    TemporaryFolder() = default;
    ~TemporaryFolder() { std::filesystem::remove_all(path); }

    const std::string path = Make();

private:
    static std::string Make() {
        std::string name = std::filesystem::temp_directory_path() / "folderXXXXXX";
        // mkdtemp overwrites the six X in place, so name holds the real path afterwards.
        if (!mkdtemp(name.data())) throw std::runtime_error("no temporary folder");
        return name;
    }
};
