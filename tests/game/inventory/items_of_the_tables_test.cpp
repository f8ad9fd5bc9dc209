/*
 * Checks that the data tables agree with one another: catalogue items must have a name, a
 * description and an icon, and both templates of a weapon must hold the kind of weapon its record
 * names. The fixture first loads the assets and texts, which the checks read through static
 * members. The first test walks the catalogue and gathers the kinds of weapon it meets, then
 * compares each kind with the tables that are keyed or indexed by kind.
 */
#include <filesystem>

#include "engine/data/format.h"
#include "engine/data/text.h"
#include "engine/object/scene_file.h"
#include "game/core/localize_system.h"
#include "game/data/game_data.h"
#include "game/data/item_look.h"
#include "game/data/remote_config_manager.h"
#include "game/data/weapon_kinds.h"
#include "game/inventory/item_preview.h"
#include "game/weapons/character_item_in_gameplay.h"
#include "rules/catalogue.h"
#include "tests/world_test.h"

/// The tables name each other's rows, and nothing else notices one that is missing.
class ItemsOfTheTablesTest : public WorldTest {
protected:
    ItemsOfTheTablesTest() {
        GameData::LoadAssets();
        LocalizeSystem::ReadContentSheets();
        // The tests compare with English words, such as the ending "Needs a bow.", so the language
        // is fixed here.
        LocalizeSystem::CurrentLanguage = LanguageType::English;
    }

    /// What kind of weapon a template makes.
    template <class T>
    static std::string_view KindIn(const std::string& address) {
        // A failure comes back as words, so the EXPECT_EQ of the caller prints "no file" or "no
        // weapon" beside the kind it wanted.
        if (!std::filesystem::is_regular_file(contentFolder + "/" + address)) return "no file";
        auto& holder = World::Make(address, World::Templates());
        BuildFromFile(address, holder);
        const auto weapon = holder.GetBelow<T>();
        return weapon ? NameOf(weapon->subItemType) : "no weapon";
    }

    void ExpectAllOf(SubItemType kind) const {
        SCOPED_TRACE(NameOf(kind));
        EXPECT_EQ(KindOf(kind).type, kind) << "weapon_kinds.cpp";
        EXPECT_TRUE(ValueNamed<TextKey>(Join("Sub_Item_Type_", NameOf(kind)))) << "Localized/interface.txt";
        EXPECT_TRUE(GameData::CrosshairDatas.contains(kind)) << "crosshairs.csv";
        // These two lists are checked by length, with the distance from Region_Equipment as the
        // index. A kind three places after it has index 3, so each list needs at least four
        // entries.
        const auto place = static_cast<int>(kind) - static_cast<int>(SubItemType::Region_Equipment);
        EXPECT_LT(place, std::ssize(settings->TLFCW)) << "TLFCW of remote_config.json";
        EXPECT_LT(place, std::ssize(settings->BKDFW)) << "BKDFW of remote_config.json";
        // One level of BLD without a row for this kind is enough to fail.
        const auto knowsIt = [&](const BotLevelData& level) {
            return std::ranges::any_of(level.HPRD, [&](const auto& row) { return row.WT == kind; });
        };
        EXPECT_TRUE(std::ranges::all_of(settings->BLD, knowsIt)) << "HPRD of remote_config.json";
    }

    const Shared<RCD> settings =
        RemoteConfigManager::ReadConfig(ReadContent("tables/remote_config.json"), "");
};

TEST_F(ItemsOfTheTablesTest, LackNothing) {
    const Catalogue catalogue;
    std::set<SubItemType> weapons;
    for (const auto& [id, item] : catalogue.items) {
        // This is a copy taken before Initialize, so the comparison below shows whether that call
        // changed the name.
        const auto name = item->ItemName;
        SCOPED_TRACE(Join(name, ", item ", std::to_string(id)));
        item->Initialize();
        EXPECT_EQ(item->ItemName, name) << "Localized/items.txt";
        EXPECT_FALSE(item->ItemDescription.ends_with(" description")) << item->ItemDescription;
        EXPECT_TRUE(GameData::ItemIconDatas.contains(item->ResourceAssetId)) << "item_looks.csv";
        if (!item->IsWeapon) continue;
        const auto kind = NameOf(item->SubItemType);
        const auto& look = *ItemLook(item->ResourceAssetId);
        EXPECT_EQ(KindIn<CharacterItemInGameplay>(look.PrefabReference), kind) << look.PrefabReference;
        EXPECT_EQ(KindIn<ItemPreview>(look.PreviewReference), kind) << look.PreviewReference;
        weapons.insert(item->SubItemType);
    }
    // The set holds a kind once, however many items share it, so a gap in a table is not reported
    // again for each item.
    for (const auto kind : weapons) ExpectAllOf(kind);
}

/// Without it there is a lock on the button of the skill, and nothing else says why.
TEST_F(ItemsOfTheTablesTest, SayWhichWeaponASkillNeeds) {
    for (const auto& [skill, weapon] : {std::pair(SkillType::Rain_Of_Arrow, "a bow"),
                                        {SkillType::Spurt, "a knife"},
                                        {SkillType::Transfer, "a shield"}}) {
        const auto text = LocalizeSystem::GetTextByName(Format("Skill_{0}_effect", static_cast<int>(skill)));
        EXPECT_TRUE(text.ends_with(Join("Needs ", weapon, "."))) << text;
    }
}
