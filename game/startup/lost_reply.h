#pragma once

#include "game/startup/change_scene_manager.h"
#include "game/ui/confirm_popup.h"

/// For ShowErrorPopup: what had no answer may have been done, and paid for, so the account is read anew.
inline ConfirmPopupData ReadAnewIfLost(int resultCode) {
    ConfirmPopupData notice;
    if (resultCode < 0) notice.onConfirm = &ChangeSceneManager::BackToStart;
    return notice;
}
