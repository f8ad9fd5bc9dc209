#pragma once

#include "game/data/rcd.h"

class RemoteConfigManager {
public:
    static inline Shared<RCD> Config = Share<RCD>();
};
