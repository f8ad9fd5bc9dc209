/*
 * Numbers names from 0 in the order they are first seen, so that properties compare as ints.
 */
#include "engine/draw/property.h"

#include <map>
#include <vector>

namespace {

struct Names {
    std::map<std::string, int, std::less<>> numbers;
    std::vector<const std::string*> all;
};

Names& Known() {  // constants ask for it before main
    static Names names;
    return names;
}

}  // namespace

Property::Property(std::string_view name) {
    auto& [numbers, all] = Known();
    auto found = numbers.find(name);
    if (found == numbers.end()) {
        found = numbers.emplace(name, static_cast<int>(all.size())).first;
        // Nodes of a map do not move, so this pointer to the key stays good while more names come
        // in.
        all.push_back(&found->first);
    }
    number_ = found->second;
}

const std::string& Property::Name() const { return *Known().all[number_]; }
