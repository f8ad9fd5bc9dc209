#include "game/core/string_key.h"

#include "game/core/string_key_list.h"

#define TEXT_OF(...) #__VA_ARGS__
#define EXPANDED_TEXT_OF(...) TEXT_OF(__VA_ARGS__)

enum class EveryName : int { STRING_KEYS };  // does not compile when two texts share a name

const EnumTable& TableOf(TextKey) {
    static const EnumTable table("StringKey", EXPANDED_TEXT_OF(STRING_KEYS));
    return table;
}
