#pragma once

#include <filesystem>

#include "game/common/cipher_utility.h"

/// A folder that is gone after the test.
class TestFolder {
public:
    TestFolder()
        : path(std::filesystem::temp_directory_path() / ("server_" + CipherUtility::RandomString(8))) {
        std::filesystem::create_directories(path);
    }
    ~TestFolder() { std::filesystem::remove_all(path); }

    const std::string path;
};
