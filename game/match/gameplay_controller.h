#pragma once

#include <string>

#include "engine/data/enumeration.h"

ENUM(GameplayState, None, Init, Playing, GameOver, Disconnected = 5, WaitReconnectDone)

/// The match. There are none yet.
class GameplayController {
public:
    static inline GameplayState State = GameplayState::None;
    static inline std::string TeamVoiceChannel;

    static void Disconnect() { State = GameplayState::Disconnected; }
};
