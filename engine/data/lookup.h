#pragma once

#include <type_traits>

/// What a map has for a key; 0, an empty text or none where it has nothing.
template <class Map, class Key>
auto Lookup(const Map& map, const Key& key) {
    const auto found = map.find(key);
    using Value = std::remove_cvref_t<decltype(found->second)>;
    return found == map.end() ? Value() : found->second;
}
