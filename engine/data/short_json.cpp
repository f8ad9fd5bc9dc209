/*
 * Lets a JsonWriter append to a local text, then returns that text.
 */
#include "engine/data/short_json.h"

#include "engine/data/json_writer.h"

std::string ToShortJson(const Type& type, const void* record, void* fresh, JsonForm form) {
    std::string text;
    JsonWriter(form, text).WriteShort(type, record, fresh);
    return text;
}
