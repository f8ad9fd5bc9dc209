#pragma once

/// The result of a match.
class ScoreboardPanel {
public:
    static inline bool isNextBattleRequested = false;  // the player wants to go on with the next match
};
