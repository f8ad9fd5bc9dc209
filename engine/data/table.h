#pragma once

#include "engine/data/type.h"

/// Visits each row of a table file with a new record that it has filled. The file is text with commas, as
/// spreadsheets write it: the first line names the fields, a cell that is empty leaves the field as it is,
/// lists are separated by semicolons, and lines that begin with # are for people. Throws with file and line.
void ReadTable(const std::string& address, const Type& type, const std::function<void*()>& addRow);

template <class T>
std::vector<Shared<T>> ReadTable(const std::string& address) {
    std::vector<Shared<T>> rows;
    ReadTable(address, TypeOf<T>(), [&] { return rows.emplace_back(Share<T>()).get(); });
    return rows;
}
