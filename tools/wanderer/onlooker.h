#pragma once

#include <map>

#include "tools/wanderer/wanderer.h"

struct Way;

/// Sees when a screen shows what is no longer so, or has a dead button: to somebody who has just started it
/// looks different.
class Onlooker : public Wanderer {
protected:
    using Wanderer::Wanderer;

    /// The open screen, the lobby and some others. The program has started anew then.
    void CompareWithNewProgram();

    Account Stored();
    /// All that is on the screen by its place: texts, pictures, colours and buttons.
    std::map<std::string, std::string> Look();

    int comparisons_ = 0;

private:
    struct View {
        std::string step;
        std::map<std::string, std::string> look;
    };

    bool HasLooseStacks();
    const Way* WayToOpenScreen() const;
    /// Views that are expected may take longer.
    std::vector<View> LookAround(const std::vector<const Way*>& chosen, bool isInside,
                                 const std::vector<View>& expected = {});
    static std::string DifferencesBetween(const std::vector<View>& before, const std::vector<View>& after);
};
