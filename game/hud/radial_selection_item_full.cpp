#include "game/hud/radial_selection_item_full.h"

#include "game/data/match_records.h"
#include "game/net/network_manager.h"

COMPONENT(RadialSelectionItemFull, selected)

void RadialSelectionItemFull::SetSelected(bool isSelected) {
    background->color = isSelected ? backgroundColorSelected : backgroundColorNormal;
    selected->SetActive(isSelected);
}

void RadialSelectionItemFull::ListenReloadReply() {
    if (std::exchange(isListening, true)) return;
    NetworkManager::Instance->AddResponseHandler(NetworkKey::ReloadWeapon,
                                                 {this, &RadialSelectionItemFull::OnReloadRespond});
}

void RadialSelectionItemFull::OnReloadRespond(int key, int resultCode) {
    const auto session = NetworkManager::Instance;
    if (!session->ItemUseRespondData || session->ItemUseRespondData->I != Index) return;
    isListening = false;
    session->RemoveResponseHandler(key, {this, &RadialSelectionItemFull::OnReloadRespond});
    const auto seconds = ReloadSeconds(resultCode, *session->ItemUseRespondData);
    if (seconds) StartCooldown(*seconds, 0, false);
}
