/*
 * Counts the requests that still await an answer and runs one stored action when the last is
 * confirmed. Each Begin needs one OnAnswer; a refusal drops both the count and the action.
 */
#include "game/inventory/pending_changes.h"

#include "game/net/network_manager.h"
#include "game/startup/change_scene_manager.h"
#include "game/startup/game_manager.h"
#include "game/ui/confirm_popup.h"

COMPONENT(PendingChanges)

void PendingChanges::Begin(bool isWaitedFor) {
    ++count;
    if (isWaitedFor) HoldLoading(true);
}

void PendingChanges::OnAnswer(int key, int resultCode) {
    if (resultCode == 0) {
        count = std::max(count - 1, 0);
        if (count == 0) GoOn();
    } else {
        // Has to come before Forget, which clears the flag without hiding the loading screen;
        // afterwards this call would see no change and do nothing.
        HoldLoading(false);
        Forget();
        NetworkManager::ShowErrorPopup(key, resultCode,
                                       ConfirmPopupData{.onConfirm = &ChangeSceneManager::BackToStart});
    }
}

void PendingChanges::Forget() {
    isLoadingHeld = false;
    count = 0;
    next = {};
}

void PendingChanges::GoOn() {
    HoldLoading(count > 0);
    // Emptied before it runs, so an action that sets a new next does not lose it.
    if (count == 0) std::exchange(next, {})();
}

void PendingChanges::HoldLoading(bool hold) {
    if (std::exchange(isLoadingHeld, hold) != hold) GameManager::ShowLoading(hold);
}
