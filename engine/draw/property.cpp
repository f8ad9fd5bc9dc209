#include "engine/draw/property.h"

#include <map>
#include <vector>

namespace {
std::map<std::string, int, std::less<>> numbers;
std::vector<const std::string*> names;
}  // namespace

Property::Property(std::string_view name) {
    auto found = numbers.find(name);
    if (found == numbers.end()) {
        found = numbers.emplace(name, static_cast<int>(names.size())).first;
        names.push_back(&found->first);
    }
    number_ = found->second;
}

const std::string& Property::Name() const { return *names[number_]; }
