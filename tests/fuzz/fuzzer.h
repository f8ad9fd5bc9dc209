#pragma once

#include <filesystem>
#include <fstream>

#include "engine/data/content_file.h"
#include "tests/temporary_folder.h"

/// Each fuzzer defines it: reads the text and must neither crash nor hang, whatever it is.
void Fuzz(const std::string& text);

/// Mistakes are welcome as long as they are told.
inline void Try(const auto& read) {
    try {
        read();
    } catch (const std::exception&) {
    }
}

/// Puts a text where the readers of content find it.
inline void WriteFuzzed(const std::string& address, const std::string& text) {
    static const TemporaryFolder folder;
    contentFolder = folder.path;
    std::ofstream(folder.path + "/" + address, std::ios::binary) << text;
}

extern "C" int LLVMFuzzerTestOneInput(const char* data, std::size_t size) {
    Fuzz({data, size});
    return 0;
}
