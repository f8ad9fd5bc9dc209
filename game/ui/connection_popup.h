#pragma once

#include "game/ui/game_popup.h"

/// The base of the popups that tell of a lost connection. While one of them is there, no other popup opens.
class ConnectionPopup : public GamePopup {
public:
    bool IsConnectionPopup() const override { return true; }

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    static inline int activeCount = 0;
};
