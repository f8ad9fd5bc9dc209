/*
 * Gives a hero plenty to work with and opens the screen of a single item directly, without the way
 * through the bag. The account is changed in the server's database and read by a restart, after
 * which tests pick records by kind and hand them to the panel. OpenAsARichPlayer therefore comes
 * first, then Owned, then Open.
 */
#pragma once

#include "game/core/user_setting_manager.h"
#include "game/inventory/item_information_panel.h"
#include "game/net/network_manager.h"
#include "game/ui/ui_manager.h"
#include "tests/journeys/journey.h"

/// Journeys to the screen of a single item.
class ItemJourney : public Journey {
protected:
    static constexpr int hornet = 3, roughRuby = 231;  // a submachine gun and a gem

    /// With a gun in the hand, and all that makes guns better.
    void OpenAsARichPlayer() {
        constexpr int steel = 109, lightning = 220003, waves = 200003;
        EnterLobbyWith([](Account& account) {
            auto& hero = account.Characters.at(0);
            hero.Experience = 2'000'000;
            hero.Gold = 500'000;
            account.Gems = 1'000;
            // Frees the slot before the new gun takes it, or two things would be worn there.
            for (auto& item : hero.Items) {
                if (item.Slot == 1) item.Slot = 0;
            }
            hero.Items.push_back({.Id = account.NextId(), .Kind = hornet, .Slot = 1, .Order = 20});
            // With the worn gun this makes three of a kind, so two can be used up on one. Of the
            // four gems, three go into the one that is opened.
            for (const int kind : {hornet, hornet, roughRuby, roughRuby, roughRuby, roughRuby})
                hero.Items.push_back({.Id = account.NextId(), .Kind = kind, .Order = 20});
            for (const int units : {3, 5})
                hero.Items.push_back({.Id = account.NextId(), .Kind = steel, .Units = units, .Order = 20});
            hero.SkinTextures = {{.SSTID = waves, .GR = 3, .QU = 5}, {.SSTID = lightning, .GR = 4, .QU = 5}};
        });
        UserSettingManager::Current->IsTutorialWpSkin = true;
    }

    // A snapshot: the list does not follow later changes, so tests call this again to count. The
    // records are shared with the player's data and stay readable through it even after a restart,
    // though they are then the old ones. Nothing found gives an empty list.
    static std::vector<Shared<ItemRecord>> Owned(int kind) {
        std::vector<Shared<ItemRecord>> found;
        for (const auto& [tab, items] : NetworkManager::PlayerData->InventoryItemDatas) {
            for (const auto& item : *items) {
                if (item->SIID == kind) found.push_back(item);
            }
        }
        return found;
    }

    void Open(const Shared<ItemRecord>& item) {
        UiManager::Instance->ShowPopup<ItemInformationPanel>({.data = item});
        WaitFor("ItemInformationPanel/Details");
        // The model loads after the panel has appeared. The result is not checked, so a test goes
        // on after 15 seconds without it.
        WaitUntil([] { return bool(Stage()->itemPreview); });
    }
    // Only to be called while the panel is open, as Open makes sure before its first use.
    static Ref<ItemStage> Stage() { return UiManager::Instance->GetPopup<ItemInformationPanel>()->stage; }
};
