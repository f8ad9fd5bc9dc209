#pragma once

#include "tools/neat/languages.h"
#include "tools/neat/sight.h"

/// Sees texts that nobody can read, or that say something wrongly.
class Texts {
public:
    explicit Texts(FaultReport report) : report_(std::move(report)) {}

    /// Now and then, with all that is on the screen.
    void Watch(const std::vector<Seen>& all);

private:
    void CheckWords(const Seen& seen, const std::string& name);
    void CheckCover(const Seen& text, const std::string& name, const Rect& letters,
                    std::span<const Seen> above);

    FaultReport report_;
    Languages languages_;
    std::map<std::string, Rect> places_;  // the last time; what still moves is judged later
};
