#pragma once

#include "engine/object/object.h"

/// Writes the player's name into the text beside it.
class GuestName : public Component {
private:
    void OnStarted() override;
};
