/*
 * Opens the invitation with a sound and calls onConfirm once the popup agrees to close; without
 * data it just closes.
 */
#include "game/ui/confirm_invite_join_race.h"

#include "game/core/sound_manager.h"

COMPONENT(ConfirmInviteJoinRace, contentText, Click_Confirm, Click_NotShowAgain, Click_Cancel)

void ConfirmInviteJoinRace::Show(bool, Any data, Callback<Any> onClosed, bool) {
    // Ignores the caller's wishes for hidePrevious and dim.
    GamePopup::Show(false, data, onClosed, true);
    SoundManager::PlaySfx(SoundId::popup_open, 1);
    this->data = data.As<ConfirmPopupData>();
}

void ConfirmInviteJoinRace::Click_Confirm() {
    if (CloseByButton(false) && data) data->onConfirm();
}
