#pragma once

#include "engine/canvas/text.h"
#include "game/texts/confirm_popup.h"
#include "game/ui/game_popup.h"

struct ConfirmMonetizationPopupData {
    TextKey titleKey = StringKey::ConfirmPopup_title;  // its layout has the title and the labels
    std::string content;
    std::string confirmText;
    Callback<> onConfirm;
    std::string cancelText;
    Callback<> onCancel;
};

/// Tells the player what he lacks for something, and leads to the offers.
class ConfirmMonetizationPopup : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void Click_BackgroundPopup() override;
    void Click_Confirm();
    void Click_Cancel();

private:
    Ref<Text> contentText;
    Shared<ConfirmMonetizationPopupData> data;
};
