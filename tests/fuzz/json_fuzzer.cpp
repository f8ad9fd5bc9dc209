/*
 * Reads a record from the text, writes it, and aborts unless reading and writing that once more
 * gives the same. An abort is no exception, so Try does not swallow it.
 */
#include "engine/data/json.h"
#include "tests/fuzz/everything.h"
#include "tests/fuzz/fuzzer.h"

void Fuzz(const std::string& text) {
    Try([&] {
        const auto written = ToJson(FromJson<Everything>(text), JsonForm::Full);
        if (ToJson(FromJson<Everything>(written), JsonForm::Full) != written) std::abort();
    });
}
