/*
 * Builds one table on the first call and returns the same one afterwards.
 */
#include "game/common/string_key.h"

#define TEXT_OF(...) #__VA_ARGS__

const EnumTable& TableOf(StringKey) {
    static const EnumTable table("StringKey", TEXT_OF(None = 0, STRING_KEYS));
    return table;
}
