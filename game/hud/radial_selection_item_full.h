#pragma once

#include "game/hud/gameplay_item_ui.h"

/// A button of the open weapon wheel. It shows the same thing as one of the bar.
class RadialSelectionItemFull : public GameplayItemUi {
public:
    void SetSelected(bool isSelected) override;

    /// The button of the bar has asked for a reload: this one shows it too.
    void ListenReloadReply();
    void OnReloadRespond(int resultCode, const Shared<ReloadWeaponReply>& reply) override;

private:
    Ref<Object> selected;
    bool isListening = false;
};
