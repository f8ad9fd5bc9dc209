#pragma once

#include <string>

/// Notes in a file what happens on the connections: when and how much, never what they carry.
class ConnectionLog {
public:
    /// The file begins anew.
    static void Open(const std::string& path);
    static void Close();

    static void Write(const std::string& line);
};
