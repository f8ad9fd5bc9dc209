#pragma once

#include "game/ui/connection_popup.h"

/// Connects again and signs in again.
class ReconnectPopup : public ConnectionPopup {
public:
    static inline bool IsReconnecting = false;
};
