/*
 * Checks how a character and his items are built from server records and kept up to date: packed
 * texts, levels, skill points, weapon skins, road rewards and counted textures. The fixture puts a
 * few small entries into the static tables of GameData, and many of the expected numbers follow
 * from them. Records look these tables up while they calculate, so a table has to be filled before
 * the record that needs it is built, initialized or updated.
 */
#include "game/core/save_load_data.h"
#include "game/data/data2.h"
#include "game/data/game_data.h"
#include "game/data/inventory_records.h"
#include "game/data/match_result_records.h"
#include "game/data/ranking_records.h"
#include "game/data/room_records.h"
#include "game/data/shop_records.h"
#include "game/net/network_manager.h"
#include "game/startup/game_manager.h"
#include "tests/world_test.h"

class CharacterTest : public WorldTest {
protected:
    // Levels are only worked out while the state is Success; LevelsFollowTheExperience takes it
    // away to show the difference. The four ids serve the room test, where an item without an
    // entry here is dropped.
    CharacterTest() {
        GameData::IsInitialized = DataLoadState::Success;
        GameData::ExpCharacterDatas = {0, 100, 250};
        // One grade whose levels begin at 0, 50 and 120 points, so 100 points lie on level 1.
        GameData::ExpUpgradeItemDatas = {Share(ExpUpgradeItemData{{0, 50, 120}})};
        for (const int id : {5, 6, 61, 91}) GameData::ItemIconDatas[id] = Share<ItemIconData>();
    }

    static Shared<WeaponSkinRecord> Skin(std::int64_t id, std::int64_t weapon, bool isWorn,
                                         std::string color = "") {
        return Share(WeaponSkinRecord{.WSID = id, .CO = std::move(color), .IE = isWorn, .PIID = weapon});
    }
    // IT 2 together with IST 1 becomes SubItemType::SMG when the item is initialized.
    static Shared<ItemRecord> Weapon(std::int64_t id) {
        auto weapon = Share<ItemRecord>();
        weapon->PIID = id;
        weapon->IT = 2;
        weapon->IST = 1;
        return weapon;
    }
};

TEST_F(CharacterTest, IsBuiltFromThePlayersOfARoom) {
    RoomPlayerRecord player;
    player.N = "Ann";
    // Two of the six entries survive: 5 with 100 points and PIID 77, and 6, whose absent third
    // part becomes PIID 0. 7 has no icon entry, x is no number, the second 6 has no points and the
    // last entry is empty. PK counts the kept entries only, hence 1 and 2.
    player.WE = "7|1|1,5|100|77,6|0,x|1,6,";
    player.SIW = 61;
    // 92 has no icon entry and is dropped. The items from SIW and SIR get PIID -1, and their PK
    // starts at 10 and 11, clear of the weapons.
    player.SIR = "91|20,92|1";
    player.SX = 2;
    player.AVI = 100001;
    player.LWS = {Skin(3, 77, true)};
    player.KP = player.MP = 4;
    const auto character = CharacterRecord::OfRoomPlayer(player);
    std::string items;
    for (const auto& item : character->WE) {
        items += std::to_string(item->SIID) + "/" + std::to_string(item->REXP) + "/" +
                 std::to_string(item->PIID) + "@" + std::to_string(item->PK) + " ";
    }
    EXPECT_EQ(items, "5/100/77@1 6/0/0@2 61/0/-1@10 91/20/-1@11 ");
    EXPECT_EQ(character->WE[0]->CurrentEnhanceLevel, 1);
    EXPECT_EQ(character->WE[0]->WS->size(), 1u);
    EXPECT_TRUE(character->IsBot);
    EXPECT_EQ(character->AV->SAI, 100001);
    EXPECT_EQ(character->ScoreLastBattle->MP, 8);
    EXPECT_EQ(character->GetDataWeaponStatus, WeaponInfoLoadState::NotYet);

    Object::Create("GameManager")->Add<GameManager>();
    int calls = 0;
    // A success would add 100 and a failure adds 1, so a total of 1 means exactly one call, and
    // that a failure. The call comes some frames later, which is why the loop has to run them.
    character->TryGetInfoAllWeapon(
        {Object::Create("caller"), [&](bool success, auto) { calls += success ? 100 : 1; }}, 0);
    while (calls == 0) RunFrames(1);  // there is no server
    EXPECT_EQ(calls, 1);
    EXPECT_NE(TakeLoggedErrors(), "");
    // The record in the reply has PIID 0 while the weapon carries 77; what they have in common is
    // SIID 5. The reply brings the values of the kind, and the skin already on the weapon has to
    // survive the merge.
    const auto reply = Share<ItemKindsReply>();
    reply->LI = {Weapon(0)};
    reply->LI[0]->SIID = 5;
    reply->LI[0]->G = 3;
    reply->LI[0]->DM = 62;
    character->GetDataAllWeaponDone(true, reply);
    EXPECT_EQ(character->WE[0]->DM, 62);
    EXPECT_EQ(character->WE[0]->SubItemType, SubItemType::SMG);
    EXPECT_EQ(character->WE[0]->WS->size(), 1u) << "others see his paint in the list of kills";
}

TEST_F(CharacterTest, LevelsFollowTheExperience) {
    // With levels at 0, 100 and 250, a total of 100 is level 2 with 0 of 150 gained. 260 is 10
    // past the last level, where the target becomes 1 because no further level exists.
    const struct {
        int experience, level, current, target;
        bool isMax;
    } cases[] = {{0, 1, 0, 100, false}, {100, 2, 0, 150, false}, {260, 3, 10, 1, true}};
    for (const auto& [experience, level, current, target, isMax] : cases) {
        CharacterRecord character;
        character.E = experience;
        character.CalculateCharacterLevel_BinarySearch();
        EXPECT_EQ(character.CurrentCharacterLevel, level);
        EXPECT_EQ(character.CurrentExp, current);
        EXPECT_EQ(character.TargetExpNextLevel, target);
        EXPECT_EQ(character.IsMaxCharacterLevel, isMax);
    }
    // Without loaded tables the calculation falls back to level 1 and calls it the highest,
    // whatever the experience is.
    GameData::IsInitialized = DataLoadState::None;
    CharacterRecord early;
    early.E = 260;
    early.CalculateCharacterLevel_BinarySearch();
    EXPECT_EQ(early.CurrentCharacterLevel, 1);
    EXPECT_TRUE(early.IsMaxCharacterLevel);
}

TEST_F(CharacterTest, SpendsSkillPointsOnEveryLearnedLevel) {
    CharacterRecord character;
    character.SP = 100;
    character.SE = {Share(SkillRecord{.SID = 3, .LV = 3, .PK = 2}),
                    Share(SkillRecord{.SID = 3, .LV = 1, .PK = 1}),
                    Share(SkillRecord{.SID = 4, .LV = 99, .PK = 3})};
    character.Initialize();
    // The amounts stand in the order of the skills above: 15 for level 3, nothing for level 1 and
    // 85 for level 99. Both records of skill 3 are counted, but only the one with level 3 ends up
    // in Skills.
    EXPECT_EQ(character.TotalSkillPointRemain, 100 - 15 - 0 - 85);
    EXPECT_EQ(character.Skills.at(3)->LV, 3);
}

TEST_F(CharacterTest, KeepsSkinsWithTheirWeapons) {
    CharacterRecord character;
    character.WE = {Weapon(77)};
    character.Initialize();
    // The worn weapon and the one in the inventory are two records that share PIID 77, so a skin
    // has to find its weapon by that id.
    character.AddNewItemToInventory(Weapon(77), true);
    const auto& owned = *character.InventoryItemDatas.at(InventoryTab::Weapons)->at(0);

    character.AddWeaponSkin(Skin(1, 77, true, "red"));
    // The same WSID replaces the skin in its place instead of adding a second one. Skin 2 is not
    // worn, so it joins the weapon's list but not WST, which stays at one.
    character.AddWeaponSkin(Skin(1, 77, true, "blue"));
    character.AddWeaponSkin(Skin(2, 77, false));
    EXPECT_EQ(owned.WS->size(), 2u);
    EXPECT_EQ(owned.WS->at(0)->CO, "blue");
    ASSERT_EQ(character.WST.size(), 1u);
    character.RemoveWeaponSkin(77, 2);
    EXPECT_EQ(owned.WS->size(), 1u);

    character.WST.push_back(Skin(9, 77, true));
    // -1 names no particular skin. It removes the worn skin of weapon 77 if there is just one, and
    // with two of them it leaves WST as it was.
    character.RemoveWeaponSkin(77, -1);
    EXPECT_EQ(character.WST.size(), 2u);  // nobody knows which of the two is meant
    character.WST.pop_back();
    character.RemoveWeaponSkin(77, -1);
    EXPECT_TRUE(character.WST.empty());
}

TEST_F(CharacterTest, LightsTheRoadWhenANewTierIsReached) {
    GameData::VarnokRoadRewardDatas = {
        {1, {Share(VarnokRoadRewardData{.VarnokStar = 10}), Share(VarnokRoadRewardData{.VarnokStar = 20})}}};
    SaveLoadData::Data = {};
    Object::Create("NetworkManager")->Add<NetworkManager>();
    NetworkManager::Instance->StarPointRespondData = Share<StarPointsReply>();
    NetworkManager::Instance->StarPointRespondData->P = 12;
    // Parts that are no number are skipped, so only the tier at 10 stars counts as claimed. The 12
    // points reach that tier, but there is nothing new to collect.
    NetworkManager::Instance->StarPointRespondData->R = "10,x,";
    CharacterRecord character(1);
    character.Id = 4;
    character.UpdateVarnoksStarPoint();
    EXPECT_EQ(character.VarnokStarRewardReceived, std::vector{10});
    // A reference, so that each check below reads the present value in SaveLoadData.
    const auto& isLit = SaveLoadData::Data.Indicator(4).IsShowIndicatorVarnokRoad;
    EXPECT_FALSE(isLit) << "claimed already";

    ScoreRecord score;
    score.G = 50;
    score.EXP = 120;
    // 25 stars reach the tier at 20, which is not claimed, and the light goes on. The 120
    // experience points pass the threshold of 100 and give level 2.
    score.LS = 25;
    character.UpdateStats(score);
    EXPECT_EQ(character.G, 50);
    EXPECT_EQ(character.CurrentCharacterLevel, 2);
    EXPECT_EQ(character.IndexVarnokStarPassed, 1);
    EXPECT_TRUE(isLit);
    score.LS = 21;
    character.UpdateStats(score);
    EXPECT_TRUE(isLit) << "it still waits";
    // 18 and 13 stars fall back to the claimed tier 0, and 9 lies below the first tier, which is
    // written as -1.
    for (const auto& [stars, tier] : {std::pair(18, 0), {9, -1}, {13, 0}}) {  // the road goes back, too
        score.LS = stars;
        character.UpdateStats(score);
        EXPECT_EQ(character.IndexVarnokStarPassed, tier);
        EXPECT_FALSE(isLit) << "there is nothing to take any more";
    }
}

TEST_F(CharacterTest, CountsSkinTextures) {
    CharacterRecord character;
    EXPECT_EQ(character.AddNewSkinText(Share(SkinTextureRecord{.SSTID = 1, .QU = 3})), 3);
    // QU is the new total here, not an addition: going from 3 to 5 returns the gain of 2.
    // AddNewsSkinText below does add, so 5 and 2 make 7.
    EXPECT_EQ(character.AddNewSkinText(Share(SkinTextureRecord{.SSTID = 1, .QU = 5})), 2);
    character.AddNewsSkinText(
        {Share(SkinTextureRecord{.SSTID = 1, .QU = 2}), Share(SkinTextureRecord{.SSTID = 2, .QU = 1})});
    EXPECT_EQ(character.ST[0]->QU, 7);
    EXPECT_EQ(character.ST.size(), 2u);
}

TEST_F(CharacterTest, ItemsKnowWhatTheyAre) {
    const struct {
        int type, kind;
        bool isShared;
        SubItemType subType;
        InventoryTab tab;
        ClassType user;
    } cases[] = {
        {2, 2, false, SubItemType::Sniper, InventoryTab::Weapons, ClassType::Assassin},
        {2, 7, false, static_cast<SubItemType>(20007), InventoryTab::Weapons, ClassType::All},
        {2, 1, true, SubItemType::SMG, InventoryTab::Share, ClassType::Guardian},
        {4, 1, false, static_cast<SubItemType>(40001), InventoryTab::None, ClassType::All},
        {9, 103, false, SubItemType::Ring, InventoryTab::Rings, ClassType::All},
    };
    for (const auto& expected : cases) {
        ItemRecord item;
        item.IT = static_cast<std::uint8_t>(expected.type);
        item.IST = expected.kind;
        item.ISS = expected.isShared;
        item.SIID = 15;
        // A resource of 0 stands for none of its own, so ResourceAssetId falls back to the SIID of
        // 15.
        item.RES = "0";
        item.Initialize();
        EXPECT_EQ(item.SubItemType, expected.subType);
        EXPECT_EQ(item.InventoryTab, expected.tab);
        EXPECT_EQ(item.ClassType, expected.user);
        EXPECT_EQ(item.ResourceAssetId, 15);
        EXPECT_TRUE(item.IsMaxEnhanceLevel);  // a first grade has no levels
    }
}

TEST_F(CharacterTest, ItemsReadTheirBonuses) {
    ItemRecord item;
    item.OC = 30;
    // Empty parts, a key without a value, a second equals sign and nan are all skipped without
    // spoiling their neighbours. DN keeps its 4.5, while OC goes in as 2 and comes out as 4.
    item.RP = "OC=2;DN=4.5;;CR;a=b=c;SS=nan";
    // A repeated key keeps its last value, so HP is 40, and armor is dropped because x is no
    // number.
    item.PLU = "HP=30;HP=40;armor=x";
    // A key may be a name or the number of the enumeration value: 7 is Time_To_Reach_Max_Height.
    // Nothing matches neither and is left out.
    item.PAR = "Countdown_Time=3.5;7=1;Nothing=1";
    item.DT = "Duration=6";
    item.UpdateData();
    EXPECT_EQ(item.EnhancePluses, (OrderedMap<std::string, float>{{"OC", 4}, {"DN", 4.5f}}));
    EXPECT_EQ(item.ItemPluses, (OrderedMap<std::string, int>{{"HP", 40}}));
    EXPECT_EQ(item.ParameterWing.at(WingParamKey::Time_To_Reach_Max_Height), 1);
    EXPECT_EQ(item.ParameterWing.size(), 2u);
    EXPECT_EQ(item.DataSkillAndItem.at(SkillStatKey::Duration), 6);

    item.UpdateNewSIID("12|34,5");
    EXPECT_EQ(item.SIID, 12);
    EXPECT_EQ(item.ResourceAssetId, 34);
    EXPECT_EQ(item.G, 5);
    // The text holds SIID, resource and grade. Without a grade G goes back to 0 instead of keeping
    // the 5 from before.
    item.UpdateNewSIID("12");
    EXPECT_EQ(item.G, 0);
    EXPECT_NE(TakeLoggedErrors(), "");
}

TEST_F(CharacterTest, CopiesOfAnItemShareItsSkins) {
    const auto item = Weapon(1);
    item->ISS = true;
    item->SIID = 5;
    const auto copy = item->MakeCopy();
    // The copy holds the same list of skins, so a skin added through it shows up on the original
    // as well. ISS is not carried over.
    copy->AddWeaponSkin(Skin(1, 1, false));
    EXPECT_EQ(item->WS->size(), 1u);
    EXPECT_EQ(copy->SIID, 5);
    EXPECT_FALSE(copy->ISS);
}
