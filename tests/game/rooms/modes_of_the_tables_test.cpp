/*
 * Compares the table of game modes with the data, texts and prefabs that players choose from. Both
 * prefabs are built once, and then every entry of gameModes is checked against them. A mode for
 * friends needs a tab in the room list, any other needs a window of its own.
 */
#include "engine/canvas/shape.h"
#include "engine/data/text.h"
#include "engine/data/value_text.h"
#include "engine/object/scene_file.h"
#include "game/core/localize_system.h"
#include "game/data/game_data.h"
#include "game/rooms/select_game_mode_element.h"
#include "game/ui/tab_element.h"
#include "rules/game_modes.h"
#include "tests/world_test.h"

/// Players can choose each mode that the table has.
class ModesOfTheTablesTest : public WorldTest {
protected:
    // Builds the prefab into a new holder below World::Templates() and collects its parts of type
    // T. The order of the result matters for the tabs, which are looked up by index.
    template <class T>
    static std::vector<Ref<T>> AllIn(const std::string& address) {
        auto& holder = World::Make(address, World::Templates());
        BuildFromFile(address, holder);
        return holder.GetAllBelow<T>();
    }
};

TEST_F(ModesOfTheTablesTest, LackNothing) {
    GameData::LoadAssets();
    const auto windows = AllIn<SelectGameModeElement>("Popups/SelectGameModePanel.prefab");
    const auto tabs = AllIn<TabElement>("rooms/ModeTabs.prefab");
    for (const auto& rules : gameModes) {
        SCOPED_TRACE(NameOf(rules.mode));
        // An ASSERT, since the next line reads the entry. It ends the whole test, so later modes
        // go unchecked until this one is there.
        ASSERT_TRUE(GameData::GameModeDatas.contains(rules.mode)) << "game_modes.csv";
        const auto& mode = *GameData::GameModeDatas.at(rules.mode);
        for (const auto* text : {"name", "description_short", "description_full"}) {
            const auto key = Join("GameModeType_", NameOf(rules.mode), "_", text);
            EXPECT_TRUE(ValueNamed<TextKey>(key)) << key << " in Localized/interface.txt";
        }
        if (!rules.isForFriends) {
            const auto isOwn = [&](const auto& window) { return window->GameModeType() == rules.mode; };
            EXPECT_EQ(std::ranges::count_if(windows, isOwn), 1) << "its window in SelectGameModePanel.prefab";
            continue;
        }
        Paint paint;
        EXPECT_NO_THROW(FromText(mode.paint, TypeOf<Paint>(), &paint, nullptr)) << "game_modes.csv";
        // The mode's number is its index among the tabs: with five tabs, 0 to 4 pass and 5 stops
        // the test before tabs[place] reads past the end.
        const std::size_t place = NumberInRooms(rules.mode);
        ASSERT_LT(place, tabs.size()) << "its tab in rooms/ModeTabs.prefab";
        EXPECT_EQ(tabs[place]->object->Find("Picture")->Get<Image>()->sprite, Texture::Load(mode.icon))
            << "its tab in rooms/ModeTabs.prefab stands elsewhere or has another glyph";
    }
}
