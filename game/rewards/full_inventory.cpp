/*
 * Shows a notice if the session has marked the inventory as full, and clears that mark only when
 * the player confirms, so that otherwise a later call shows it again.
 */
#include "game/rewards/full_inventory.h"

#include "game/core/localize_system.h"
#include "game/net/network_manager.h"
#include "game/texts/varnok_road_panel.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/ui_manager.h"

void TellOfFullInventory() {
    const auto session = NetworkManager::Instance;
    if (!session->InventoryFullNotice) return;
    const auto forget = [session] { session->InventoryFullNotice = false; };
    UiManager::Instance->ShowPopup<ConfirmPopup>(
        {.data = ConfirmPopupData{.content = LocalizeSystem::GetText(StringKey::Inventory_full),
                                  .onConfirm = {session, forget}}});
}
