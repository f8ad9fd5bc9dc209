#pragma once

#include "engine/time/task.h"
#include "game/data/protocol_enumerations.h"

/// Shows the interface of a match with all kinds of made-up news, for pictures of it.
class HudSample : public Component {
private:
    void OnCreated() override;
    void OnStarted() override { Play(); }
    Task<> Play();

    ClassType playerClass = ClassType::Gunner;
    GameMode mode = GameMode::TEAM_DEATH;
    bool hasBar = false;  // instead of the weapon wheel
};
