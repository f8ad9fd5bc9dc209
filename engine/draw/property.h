#pragma once

#include <string>
#include <string_view>

/// The name of a value that a shader takes, such as "_Color". Comparing two costs nothing; keep those that
/// are set often in static constants.
class Property {
public:
    Property(std::string_view name);
    Property(const char* name) : Property(std::string_view(name)) {}

    const std::string& Name() const;
    bool operator==(const Property&) const = default;

private:
    int number_;
};
