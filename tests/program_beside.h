#pragma once

#include <filesystem>

/// Another program of the same build.
inline std::string ProgramBeside(const std::string& name) {
    return std::filesystem::read_symlink("/proc/self/exe").parent_path() / name;
}
