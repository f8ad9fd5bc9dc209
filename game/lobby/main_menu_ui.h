#pragma once

#include "engine/object/object.h"

class MainMenuUi : public Component {
public:
    static inline Ref<MainMenuUi> Instance;

    /// The lobby's camera is on while it was asked for at least as often as dismissed.
    void SetMainCameraVisible(bool isVisible) { mainCameraCounter += isVisible ? 1 : -1; }

    int mainCameraCounter = 0;

private:
    void OnCreated() override { Instance = this; }
};
