#pragma once

#include "engine/data/type.h"

/// Reads a table file: text with commas, as spreadsheets write it. The first line names the fields, an empty
/// cell leaves its field as it is, and lists are separated by semicolons. Lines and columns that begin with #
/// are for people. Throws with file and line.
void ReadTable(const std::string& address, const Type& type, const std::function<void*()>& addRow);

template <class T>
std::vector<Shared<T>> ReadTable(const std::string& address) {
    std::vector<Shared<T>> rows;
    ReadTable(address, TypeOf<T>(), [&] { return rows.emplace_back(Share<T>()).get(); });
    return rows;
}
