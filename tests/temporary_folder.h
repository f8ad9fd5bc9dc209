#pragma once

#include <unistd.h>

#include <filesystem>
#include <string>

/// An empty folder for one test.
class TemporaryFolder {
public:
    TemporaryFolder() { std::filesystem::create_directory(path); }
    ~TemporaryFolder() { std::filesystem::remove_all(path); }

    const std::string path = std::filesystem::temp_directory_path() / ("folder" + std::to_string(getpid()));
};
