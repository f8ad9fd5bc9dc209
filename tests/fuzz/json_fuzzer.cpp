#include "engine/data/json.h"
#include "engine/data/math.h"
#include "engine/data/record.h"
#include "tests/fuzz/fuzzer.h"

struct Fuzzed {
    bool flag = false;
    std::int16_t number = 0;
    double real = 0;
    std::string text;
    std::vector<Vec3> places;
    Shared<Fuzzed> next;
    std::vector<Shared<Fuzzed>> list;
};
RECORD(Fuzzed, flag, number, real, text, places, next, list)

void Fuzz(const std::string& text) {
    Fuzzed record;
    try {
        FromJson(text, record);
        const auto written = ToJson(record);
        Fuzzed again;
        FromJson(written, again);
        if (ToJson(again) != written) std::abort();
    } catch (const std::exception&) {
    }
}
