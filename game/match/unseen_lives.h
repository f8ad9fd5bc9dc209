#pragma once

#include <map>

#include "game/data/match_state_records.h"

class IPlayerInGameplay;

/// What was told of players whose lives have not begun on this device yet. It counts as soon as they have.
class UnseenLives {
public:
    /// The server knows him alive, this device does not.
    bool Has(const std::string& name) const;
    void NoteHealth(const std::string& name, int health);
    void Take(const FighterState& fighter);
    /// In each frame.
    void HandOver();

private:
    struct Life {
        int health = 0;
        bool isProtected = true;
        void GiveTo(IPlayerInGameplay& player) const;
    };

    std::map<std::string, Life> lives;
};
