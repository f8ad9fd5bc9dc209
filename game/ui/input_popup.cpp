/*
 * Shows a question with an empty field and hands the typed text to onConfirm after closing.
 */
#include "game/ui/input_popup.h"

#include "game/core/localize_system.h"
#include "game/core/sound_manager.h"
#include "game/texts/confirm_popup.h"
#include "game/ui/confirm_popup.h"

COMPONENT(InputPopup, titleText, contentText, inputField, Click_Confirm, Click_Cancel)

void InputPopup::Show(bool, Any data, Callback<Any> onClosed, bool) {
    GamePopup::Show(false, data, onClosed, true);
    SoundManager::PlaySfx(SoundId::popup_open, 1);
    this->data = data.As<InputPopupData>();
    inputField->text.clear();

    // A copy, so that missing data can be replaced by noData; its empty title then falls back to
    // the usual one below.
    const auto shown = this->data ? *this->data : InputPopupData{.content = noData};
    titleText->text =
        shown.title.empty() ? LocalizeSystem::GetText(StringKey::ConfirmPopup_title) : shown.title;
    contentText->text = shown.content;
    inputField->type = shown.contentType;
}

void InputPopup::Click_Confirm() {
    // An empty text is handed on too.
    if (CloseByButton() && data) data->onConfirm(inputField->text);
}
