#pragma once

#include <filesystem>
#include <fstream>

#include "engine/data/content_file.h"

/// Each fuzzer defines it: reads the text and must neither crash nor hang, whatever it is.
void Fuzz(const std::string& text);

/// Puts the text where a reader of content finds it, beside the real templates.
inline void WriteFuzzed(const std::string& address, const std::string& text) {
    static const bool prepared = [] {
        const auto folder = std::filesystem::temp_directory_path() / ("fuzz" + std::to_string(getpid()));
        std::filesystem::create_directories(folder);
        std::filesystem::copy("content/ui", folder / "ui", std::filesystem::copy_options::recursive);
        contentFolder = folder;
        return true;
    }();
    static_cast<void>(prepared);
    std::ofstream(contentFolder + "/" + address, std::ios::binary) << text;
}

extern "C" int LLVMFuzzerTestOneInput(const char* data, std::size_t size) {
    Fuzz({data, size});
    return 0;
}
