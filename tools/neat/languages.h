#pragma once

#include <map>
#include <set>

#include "game/core/language_type.h"

/// Knows which texts belong to which language.
class Languages {
public:
    Languages();
    /// Of others only.
    bool IsForeign(const std::string& text) const;

private:
    std::map<std::string, std::set<LanguageType>> texts_;
};
