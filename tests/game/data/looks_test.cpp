/*
 * Checks that templates load over several frames, that requests for the same one are joined, and
 * that a failed load can be tried again. The fixture writes tiny prefab files and counts
 * callbacks; RunFrames lets the loading move on. A count that has not changed shows that an answer
 * is still to come.
 */
#include "game/data/game_data.h"
#include "game/net/network_manager.h"
#include "tests/temporary_content.h"
#include "tests/world_test.h"

/// Templates that are loaded while the game goes on.
class LooksTest : public WorldTest {
protected:
    LooksTest() {
        NetworkManager::PlayerData = Share<CharacterRecord>();
        for (const auto* name : {"LocalPlayer", "RemotePlayer", "Bot", "MachineHeal", "Snare", "Gun"}) {
            content.Write(std::string("Gameplay/") + name + ".prefab", "Thing:\n");
        }
        gun->PrefabReference = "Gameplay/Gun.prefab";
        gun->ResetLoadFlags();
        // Id 5 is what the weapon in the match test refers to by its ResourceAssetId.
        GameData::ItemIconDatas = {{5, gun}};
    }
    ~LooksTest() override { GameData::ReleaseItemAssets(); }

    template <class... Args>
    Callback<Args...> Counted() {
        return {caller, [this] { ++calls; }};
    }

    const TemporaryContent content;
    const Shared<ItemIconData> gun = Share<ItemIconData>();
    const Ref<Object> caller = Object::Create("caller");
    int calls = 0;
};

TEST_F(LooksTest, AllWhoAskShareOneLoad) {
    gun->LoadPrefab(false, Counted<Shared<ItemIconData>>());
    gun->LoadPrefab(false, Counted<Shared<ItemIconData>>());
    // Nobody is called back from within the request itself while the template is still to be
    // loaded.
    EXPECT_EQ(calls, 0);
    RunFrames(3);
    EXPECT_EQ(calls, 2);
    EXPECT_TRUE(gun->Prefab);
    gun->LoadPrefab(false, Counted<Shared<ItemIconData>>());
    gun->LoadPreview(nullptr, false, Counted<Shared<ItemIconData>, Shared<ItemRecord>>());  // it has none
    // Both requests are answered at once, without a frame in between: one template is already
    // there, and the other has no file to wait for.
    EXPECT_EQ(calls, 4);

    GameData::ReleaseItemAssets();
    EXPECT_FALSE(gun->IsLoadPrefabDone);
    gun->LoadPrefab();
    RunFrames(3);
    EXPECT_TRUE(gun->IsLoadPrefabDone);
}

// Slow phones show 30 frames a second, and what is still missing after 0.2 seconds is seen to come.
TEST_F(LooksTest, AScreenFullOfThingsIsThereBeforeAnybodySeesThemCome) {
    std::vector<Shared<ItemIconData>> looks;
    for (int i = 0; i < 20; ++i) {
        // A copy of its own for each, so that the twenty loads are separate and none joins
        // another.
        looks.push_back(Share(*gun));
        looks.back()->LoadPrefab();
    }
    const auto loaded = [&] { return std::ranges::count(looks, true, &ItemIconData::IsLoadPrefabDone); };
    RunFrames(2);
    EXPECT_LT(loaded(), 20) << "one frame would take long";
    RunFrames(5);
    EXPECT_EQ(loaded(), 20);
}

TEST_F(LooksTest, AMatchWaitsForAllItsTemplates) {
    const auto weapon = Share<ItemRecord>();
    weapon->ResourceAssetId = 5;
    // The match also waits for the weapons that the player wears, which the last check confirms
    // through the gun.
    NetworkManager::PlayerData->WE = {weapon};
    std::filesystem::remove(contentFolder + "/Gameplay/Snare.prefab");

    GameData::LoadGameplayData(Counted<>());
    GameData::LoadGameplayData(Counted<>());
    EXPECT_EQ(calls, 0);
    RunFrames(5);
    // A failure answers everybody who waited, too.
    EXPECT_EQ(calls, 2);
    EXPECT_EQ(GameData::LoadGameplayDataState, GameData::LoadGameplayDataState_LoadFailed);
    EXPECT_NE(TakeLoggedErrors().find("snare prefab failed"), std::string::npos);

    content.Write("Gameplay/Snare.prefab", "Thing:\n");
    // After a failure a new request starts over. The one after it finds the templates loaded and
    // is answered at once, which makes four calls.
    GameData::LoadGameplayData(Counted<>());
    RunFrames(5);
    EXPECT_EQ(GameData::LoadGameplayDataState, GameData::LoadGameplayDataState_LoadSuccess);
    GameData::LoadGameplayData(Counted<>());
    EXPECT_EQ(calls, 4);
    EXPECT_TRUE(gun->IsLoadPrefabDone);
}
