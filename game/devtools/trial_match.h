#pragma once

#include "game/data/data2.h"

/// Leads into a match of one player and nine bots without a server and without the lobby.
class TrialMatch : public Component {
public:
    /// Everything that the lobby and the server would have told before.
    static void Prepare(ClassType playerClass, GameMode mode, int level = 1);

    ClassType playerClass = ClassType::Gunner;
    GameMode mode = GameMode::TEAM_DEATH;
    int level = 1;           // of the player; the bots suit it
    int mapIndex = lastMap;  // among the maps of the mode

private:
    static inline int lastMap = 0;
    void OnStarted() override;
    static void EnterMap();
};
