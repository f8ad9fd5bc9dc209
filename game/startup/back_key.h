#pragma once

#include "engine/object/object.h"

/// The back key or gesture of a phone; on a computer Escape, where it does not free the mouse. It taps
/// whatever leads back from what is shown, so that it can do nothing which a finger could not do.
class BackKey : public Component {
private:
    /// After all others, of which one may have handled the key.
    void LateUpdate() override;
};
