#pragma once

#include <unistd.h>

#include <fstream>
#include <string>

/// "VmRSS" now, "VmHWM" at its highest, in megabytes.
inline double MegabytesOf(int process, const std::string& kind) {
    std::ifstream status("/proc/" + std::to_string(process) + "/status");
    for (std::string line; std::getline(status, line);) {
        if (line.starts_with(kind)) return std::stod(line.substr(kind.size() + 1)) / 1024;
    }
    return 0;
}

/// That a process has used since its start, on all processors together.
inline double ProcessorSeconds(int process) {
    std::ifstream file("/proc/" + std::to_string(process) + "/stat");
    std::string text;
    std::getline(file, text);
    std::istringstream fields(text.substr(text.rfind(')') + 2));
    std::string skipped;
    for (int i = 0; i < 11; ++i) fields >> skipped;
    double user = 0, system = 0;
    fields >> user >> system;
    return (user + system) / static_cast<double>(sysconf(_SC_CLK_TCK));
}
