/*
 * Reads the text as a table of records with fields of many kinds.
 */
#include "engine/data/table.h"
#include "tests/fuzz/everything.h"
#include "tests/fuzz/fuzzer.h"

void Fuzz(const std::string& text) {
    WriteFuzzed("fuzzed.csv", text);
    Try([] { ReadTable<Everything>("fuzzed.csv"); });
}
