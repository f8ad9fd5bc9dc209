/*
 * Keeps the delete button locked until the typed text matches the name in the data. Show resets
 * the form, each input updates button and warning, and the two clicks close the popup before they
 * call back.
 */
#include "game/ui/confirm_delete_popup.h"

#include "engine/data/text.h"
#include "game/core/sound_manager.h"

COMPONENT(ConfirmDeletePopup, titleText, contentText, inputField, warningTextInputNotSame, deleteButton,
          Click_Delete, Click_Cancel, OnInputNameToConfirmDone)

void ConfirmDeletePopup::Show(bool, Any data, Callback<Any> onClosed, bool) {
    GamePopup::Show(false, data, onClosed, true);
    SoundManager::PlaySfx(SoundId::popup_open, 1);
    this->data = data.As<ConfirmDeletePopupData>();
    titleText->text = this->data ? this->data->title : noData;
    contentText->text = this->data ? this->data->content : noData;
    // What was typed the last time must not unlock the button for another item.
    inputField->text.clear();
    warningTextInputNotSame->SetActive(false);
    deleteButton->interactable = false;
}

void ConfirmDeletePopup::Click_Delete() {
    if (CloseByButton() && data) data->onDelete();
}

void ConfirmDeletePopup::Click_Cancel() {
    if (CloseByButton() && data) data->onCancel();
}

void ConfirmDeletePopup::OnInputNameToConfirmDone(std::string input) {
    if (!data) return;
    // Only outer blanks of the input are dropped: "Bob " matches "Bob", but "bob" does not.
    const bool isSame = Trim(input) == data->confirmName;  // keyboards add a blank
    warningTextInputNotSame->SetActive(!isSame);
    deleteButton->interactable = isSame;
}
