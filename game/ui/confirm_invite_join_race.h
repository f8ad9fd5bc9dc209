#pragma once

#include "game/ui/confirm_popup.h"

/// Invites to a race. Its texts are part of its layout.
class ConfirmInviteJoinRace : public GamePopup {
public:
    void Show(bool hidePrevious, Any data, Callback<Any> onClosed, bool dim) override;
    void Click_BackgroundPopup() override { Close(true); }
    void Click_Confirm();
    void Click_NotShowAgain() { Click_Confirm(); }
    void Click_Cancel() { CloseByButton(); }

private:
    Ref<Text> contentText;
    Shared<ConfirmPopupData> data;
};
