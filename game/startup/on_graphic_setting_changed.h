#pragma once

#include "engine/object/object.h"

/// Shows the plain or the rich version of an effect, as the player's graphics quality wants it.
class OnGraphicSettingChanged : public Component {
private:
    void OnCreated() override;
    void OnDestroyed() override;
    void ApplyGraphicQuality();

    Ref<Object> lowVfx;
    Ref<Object> highVfx;
};
