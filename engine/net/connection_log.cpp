/*
 * Keeps one stream for the whole program and flushes it after each line, so that notes survive a
 * crash; while no file is open, Write does nothing.
 */
#include "engine/net/connection_log.h"

#include <fstream>

#include "engine/data/date_time.h"

namespace {
std::ofstream file;
}

void ConnectionLog::Open(const std::string& path) {
    file = std::ofstream(path);
    file << std::endl;
}

void ConnectionLog::Close() { file.close(); }

void ConnectionLog::Write(const std::string& line) {
    if (file.is_open()) file << DateTime::UtcNow().ToString("HH:mm:ss ") << line << std::endl;
}
