/*
 * Runs GameManager::RefreshInventory on an inventory made by hand and checks which stacks pay for
 * the units used, what is packed again and what is still worn. Two more tests follow the way from
 * a match to its result. Refresh fills the player data, gives the game manager the units from
 * before the match, runs the refresh and writes the outcome as one line of text, so that a case is
 * just numbers and a string. The player data, the scene type and the load state are static, so a
 * test sets what it needs before it calls the game manager.
 */
#include "game/data/match_result_records.h"
#include "game/startup/change_scene_manager.h"
#include "game/startup/game_manager.h"
#include "tests/game/net/player_test.h"

/// Comes back from a match in which consumables of kind 7 were used. There is no connection, so that every
/// request fails.
class InventoryRefreshTest : public PlayerTest {
protected:
    using Items = std::vector<Shared<ItemRecord>>;

    InventoryRefreshTest() {
        // PlayerData is static, so a new record keeps one test's items out of the next. The list
        // of the Items tab has to be there before Refresh is called, because Refresh takes a
        // reference to it.
        NetworkManager::PlayerData = Share<CharacterRecord>();
        NetworkManager::PlayerData->InventoryItemDatas[InventoryTab::Items] = Share<Items>();
    }

    static Shared<ItemRecord> Consumable(std::int64_t id, int units) {
        const auto item = Share<ItemRecord>();
        item->PIID = id;
        item->SIID = 7;
        item->MainItemType = MainItemType::Items;
        item->InventoryTab = InventoryTab::Items;
        item->UN = units;
        return item;
    }

    /// "used: 1:0 2:4 packed: 2@3:2 left: 2" for stacks with these units, of which slot 3 had so many.
    std::string Refresh(const std::vector<int>& stackUnits, int before, int after) {
        auto& stacks = *NetworkManager::PlayerData->InventoryItemDatas[InventoryTab::Items];
        stacks.clear();
        // The size is read before the stack is added, so the ids count from 1 in the order of the
        // list: {3, 5} gives id 1 with 3 units and id 2 with 5.
        for (const int units : stackUnits) stacks.push_back(Consumable(std::ssize(stacks) + 1, units));
        // The worn item shares its id with the first stack, so the report shows whether the slot
        // has passed to another stack.
        const auto slot = Consumable(1, before);
        slot->PK = 3;
        slot->TU = after;
        NetworkManager::PlayerData->WE = {slot};
        // The key is the SIID that Consumable gives to its items. With 6 before and 2 after, 4
        // units have to come out of the stacks.
        game->matchConsumableUnits = {{7, before}};
        game->RefreshInventory();

        std::string report = "used:";
        for (const auto& used : game->UsedItemUnits)
            report += " " + std::to_string(used->Player_Item_Id) + ":" + std::to_string(used->Unit);
        report += " packed:";
        for (const auto& packed : game->RepackedItems) {
            report += " " + std::to_string(packed->Player_Item_Id) + "@" + std::to_string(packed->Pack) +
                      ":" + std::to_string(packed->Unit);
        }
        report += " worn:";
        for (const auto& worn : NetworkManager::PlayerData->WE) report += " " + std::to_string(worn->PIID);
        return report;
    }

    Ref<GameManager> game = Object::Create("game")->Add<GameManager>();
};

TEST_F(InventoryRefreshTest, TakesWhatWasUsedFromTheOldestStacks) {
    // With {3, 5}, 6 before and 2 after, stack 1 gives its 3 units and stack 2 gives 1 and keeps
    // 4; slot 3 then holds 2 units of stack 2. With {2, 5}, 4 and 2, stack 1 covers the loss
    // alone, and stack 2 is reported with its full 5 as it takes over the slot. In the last case
    // nothing is left to pack or to wear.
    const struct {
        std::vector<int> stacks;
        int before, after;
        std::string report;
    } cases[] = {
        {{10}, 5, 5, "used: packed: worn: 1"},
        {{10}, 5, 3, "used: 1:8 packed: 1@3:3 worn: 1"},
        {{3, 5}, 6, 2, "used: 1:0 2:4 packed: 2@3:2 worn: 2"},
        {{2, 5}, 4, 2, "used: 1:0 2:5 packed: 2@3:2 worn: 2"},
        {{4}, 4, 0, "used: 1:0 packed: worn:"},
    };
    for (const auto& match : cases) {
        EXPECT_EQ(Refresh(match.stacks, match.before, match.after), match.report);
        // The stacks in the list are numbered from 1 without gaps, in list order.
        int place = 0;
        for (const auto& stack : *NetworkManager::PlayerData->InventoryItemDatas[InventoryTab::Items])
            EXPECT_EQ(stack->SEQ, ++place) << match.report;
    }
}

TEST_F(InventoryRefreshTest, LeadsNobodyToTheResultWhoIsBackAtTheStart) {
    GameData::LoadGameplayDataState = GameData::LoadGameplayDataState_LoadSuccess;
    session->CurrentRoomState = RoomState::Result;
    ChangeSceneManager::CurrentSceneType = SceneType::Gameplay;
    game->OnMatchSceneReady();
    // The scene changes before a frame has run, so whatever OnMatchSceneReady leaves for later
    // frames finds the player at the start.
    ChangeSceneManager::CurrentSceneType = SceneType::Loading;
    RunFrames(60);
    EXPECT_EQ(TakeLoggedErrors(), "") << "there are no other scenes";
}

TEST_F(InventoryRefreshTest, AMatchHasItsResultAlsoWhenTheInventoryCannotBeHad) {
    Refresh({4}, 4, 0);
    // The request for the inventory fails here, so the flag has to survive for a later attempt,
    // and the failure must not send the player back to the start.
    NetworkManager::PlayerData->IsNeedCheckInventoryDataFromServer = true;
    GameData::LoadGameplayDataState = GameData::LoadGameplayDataState_LoadSuccess;
    session->CurrentRoomState = RoomState::Result;
    session->MatchResultRespondData = Share<MatchResultNews>();
    ChangeSceneManager::CurrentSceneType = SceneType::Gameplay;
    game->OnMatchSceneReady();
    RunFrames(60);
    EXPECT_EQ(ChangeSceneManager::CurrentSceneType, SceneType::Gameplay) << "not back at the start";
    EXPECT_TRUE(NetworkManager::PlayerData->IsNeedCheckInventoryDataFromServer) << "the lobby asks for it";
    TakeLoggedErrors();  // there is no other scene
}

TEST_F(InventoryRefreshTest, WearsWeaponsOutButNeverBelowNothing) {
    const auto weapon = Share<ItemRecord>();
    weapon->MainItemType = MainItemType::Weapons;
    weapon->UT = 2;
    // A loss of 2 would take this to -1, so the result has to be held at 0.
    weapon->DUR = 1;
    NetworkManager::PlayerData->WE = {weapon};
    game->leaveDurabilityLoss = 2;
    game->RefreshInventory();
    EXPECT_EQ(weapon->DUR, 0);
}
