#pragma once

#include "game/ui/connection_popup.h"

/// The connection is lost while the player is active: leads back through the start screen, which signs in
/// again.
class ReconnectPopup : public ConnectionPopup {
public:
    static inline bool IsReconnecting = false;

    void Hide(Any result) override;
};
