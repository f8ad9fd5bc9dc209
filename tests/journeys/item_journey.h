#pragma once

#include "game/inventory/item_information_panel.h"
#include "game/net/network_manager.h"
#include "game/ui/ui_manager.h"
#include "tests/journeys/journey.h"

/// Journeys to the screen of a single item.
class ItemJourney : public Journey {
protected:
    static constexpr int hornet = 3;  // a submachine gun

    static std::vector<Shared<Data3>> Owned(int kind) {
        std::vector<Shared<Data3>> found;
        for (const auto& [tab, items] : NetworkManager::PlayerData->InventoryItemDatas) {
            for (const auto& item : *items) {
                if (item->SIID == kind) found.push_back(item);
            }
        }
        return found;
    }

    void Open(const Shared<Data3>& item) {
        UiManager::Instance->ShowPopup<ItemInformationPanel>({.data = item});
        WaitFor("ItemInformationPanel/Details");
        WaitUntil([] { return bool(Stage()->itemPreview); });
    }
    static Ref<ItemStage> Stage() { return UiManager::Instance->GetPopup<ItemInformationPanel>()->stage; }
};
