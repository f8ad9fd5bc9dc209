#pragma once

#include "game/ui/game_popup.h"

/// Connects again and signs in again.
class ReconnectPopup : public GamePopup {
public:
    static inline bool IsReconnecting = false;
};
