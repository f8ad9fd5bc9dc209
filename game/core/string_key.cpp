#include "game/core/string_key.h"

#define TEXT_OF(...) #__VA_ARGS__
#define EXPANDED_TEXT_OF(...) TEXT_OF(__VA_ARGS__)

const EnumTable& TableOf(StringKey) {
    static const EnumTable table("StringKey", EXPANDED_TEXT_OF(None = 0, STRING_KEYS));
    return table;
}
