#pragma once

#include "engine/data/enumeration.h"

ENUM(GameplayState, None, Init, Playing, GameOver, Disconnected = 5, WaitReconnectDone)

class GameplayController {
public:
    static inline GameplayState State = GameplayState::None;
};
