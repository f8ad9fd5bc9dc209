/*
 * Shows what is lacking and reports the answer, where a tap on the background counts as a cancel.
 */
#include "game/ui/confirm_monetization_popup.h"

#include "game/core/sound_manager.h"

COMPONENT(ConfirmMonetizationPopup, contentText, Click_Confirm, Click_Cancel)

void ConfirmMonetizationPopup::Show(bool, Any data, Callback<Any> onClosed, bool) {
    GamePopup::Show(false, data, onClosed, true);
    SoundManager::PlaySfx(SoundId::popup_open, 1);
    this->data = data.As<ConfirmMonetizationPopupData>();
    // Without data the text stays as it was.
    if (this->data) contentText->text = this->data->content;
}

// At once, so that the offers open over the screen below.
void ConfirmMonetizationPopup::Click_Confirm() {
    if (CloseByButton(false) && data) data->onConfirm();
}

void ConfirmMonetizationPopup::Click_Cancel() {
    if (CloseByButton() && data) data->onCancel();
}

void ConfirmMonetizationPopup::Click_BackgroundPopup() {
    // Close gives no answer that is used here, so this check keeps a tap during closing from
    // calling onCancel again.
    if (IsClosing()) return;
    Close(true);
    if (data) data->onCancel();
}
