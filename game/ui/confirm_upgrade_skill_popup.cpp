/*
 * Fills the question from the data, shows the buttons it asks for, and calls back after a click
 * has closed the popup.
 */
#include "game/ui/confirm_upgrade_skill_popup.h"

#include "game/core/sound_manager.h"

COMPONENT(ConfirmUpgradeSkillPopup, titleText, contentText, cancelButton, confirmButton, Click_Confirm,
          Click_Cancel)

void ConfirmUpgradeSkillPopup::Show(bool, Any data, Callback<Any> onClosed, bool dim) {
    // Unlike hidePrevious, the caller's dim is passed on.
    GamePopup::Show(false, data, onClosed, dim);
    SoundManager::PlaySfx(SoundId::popup_open, 1);
    this->data = data.As<ConfirmUpgradeSkillPopupData>();
    titleText->text = this->data ? this->data->title : "NOT HAVE DATA";
    contentText->text = this->data ? this->data->content : noData;
    cancelButton->SetActive(this->data && this->data->showCancelButton);
    // Without data the confirm button is shown and the cancel button is not, so one button is left
    // to close with.
    confirmButton->SetActive(!this->data || this->data->showConfirmButton);
}

void ConfirmUpgradeSkillPopup::Click_Confirm() {
    if (CloseByButton() && data) data->onConfirm();
}

void ConfirmUpgradeSkillPopup::Click_Cancel() {
    if (CloseByButton() && data) data->onCancel();
}
