/*
 * Lets a button of the open wheel show a reload that another button asked for: it hooks itself to
 * the reload reply, waits for the one with its own Index, then unhooks and starts the cooldown.
 */
#include "game/hud/radial_selection_item_full.h"

#include "game/data/match_records.h"
#include "game/net/network_manager.h"

COMPONENT(RadialSelectionItemFull, selected)

void RadialSelectionItemFull::SetSelected(bool isSelected) {
    background->color = isSelected ? backgroundColorSelected : backgroundColorNormal;
    selected->SetActive(isSelected);
}

void RadialSelectionItemFull::ListenReloadReply() {
    // A repeated call while a reply is awaited must not add the handler twice.
    if (std::exchange(isListening, true)) return;
    NetworkManager::Instance->AddResponseHandler(NetworkKey::ReloadWeapon,
                                                 {this, &RadialSelectionItemFull::OnReloadRespond});
}

void RadialSelectionItemFull::OnReloadRespond(int resultCode, const Shared<ReloadWeaponReply>& reply) {
    // Replies for other slots leave the handler in place.
    if (!reply || reply->I != Index) return;
    isListening = false;
    NetworkManager::Instance->RemoveResponseHandler(NetworkKey::ReloadWeapon,
                                                    {this, &RadialSelectionItemFull::OnReloadRespond});
    const auto seconds = ReloadSeconds(resultCode, *reply);
    if (seconds) StartCooldown(*seconds, 0, false);
}
