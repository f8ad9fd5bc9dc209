/*
 * Checks how LocalizeSystem gets its texts from sheets, finds one by key and language, and passes
 * a change of language on to a screen. Load runs one whole download against the web server of
 * CoreTest, while other tests hand a sheet straight to ParseSheet or read those in the content.
 * Texts, language and load state are static and outlast a LocalizeSystem object, so within a test
 * one sheet builds on those before it; the destructor of CoreTest puts them back.
 */
#include "engine/content/scene.h"
#include "game/core/game_event_hub.h"
#include "game/core/on_language_changed.h"
#include "game/data/remote_config_manager.h"
#include "game/net/network_manager.h"
#include "game/startup/game_manager.h"
#include "game/texts/confirm_popup.h"
#include "game/texts/items.h"
#include "game/texts/lobby_panel.h"
#include "game/texts/network_error_code.h"
#include "game/texts/race.h"
#include "tests/game/core/core_test.h"
#include "tests/temporary_content.h"

class LocalizeSystemTest : public CoreTest {
protected:
    LocalizeSystemTest() { NetworkManager::AssetBaseUrl = web.Address(); }

    // Begins to load and runs until that has ended.
    DataLoadState Load(std::vector<std::string> links) {
        RemoteConfigManager::Config->LDLT = std::move(links);
        const auto system = Object::Create("Localize")->Add<LocalizeSystem>();
        system->StartLoading();
        // The wait ends at the first state other than InProgress, so it relies on StartLoading
        // having left None before it returns.
        RunUntil([] { return LocalizeSystem::LoadState != DataLoadState::InProgress; });
        system->object->Destroy();
        const auto state = LocalizeSystem::LoadState;
        // The state is static; without this the next LocalizeSystem would begin with the result of
        // this run.
        LocalizeSystem::LoadState = DataLoadState::None;
        return state;
    }

    static std::string Sheet(const std::string& english) {
        return "Key\tEnglish\r\nButton_yes\t" + english + "\r\n";
    }
    static std::string Yes() { return LocalizeSystem::GetText(StringKey::Button_yes); }
};

TEST_F(LocalizeSystemTest, LoadsOnlySheetsThatItDoesNotKeep) {
    web.Put("/a", Sheet("from a"));
    web.Put("/b", Sheet("from b"));
    EXPECT_EQ(Load({"a"}), DataLoadState::Success);
    EXPECT_EQ(web.TakeRequests(), "GET /a\n");
    EXPECT_EQ(LocalizeSystem::LoadProgressText, " (1/1)");

    // Only b is fetched, as a is kept from the first run. Both sheets hold Button_yes, and the
    // later link wins.
    EXPECT_EQ(Load({"a", "b"}), DataLoadState::Success);
    EXPECT_EQ(web.TakeRequests(), "GET /b\n");
    EXPECT_EQ(Yes(), "from b");
    // This changes the text in memory only. The next Load sends no request and still brings back
    // "from b", so it must parse the kept sheets again.
    LocalizeSystem::ParseSheet(Sheet("changed"));
    EXPECT_EQ(Load({"a", "b"}), DataLoadState::Success);
    EXPECT_EQ(web.TakeRequests(), "");
    EXPECT_EQ(Yes(), "from b");

    // A run that fails half-way leaves the new sheet under no link.
    web.Put("/c", Sheet("from c"));
    EXPECT_EQ(Load({"c", "missing"}), DataLoadState::Error);
    EXPECT_EQ(Load({"a"}), DataLoadState::Success);
    // The request for a shows that the failed run also gave up the sheet that was kept before it.
    EXPECT_EQ(web.TakeRequests(), "GET /c\nGET /missing\nGET /a\n");
    EXPECT_EQ(Yes(), "from a");

    EXPECT_EQ(Load({}), DataLoadState::Success);
    EXPECT_EQ(LocalizeSystem::LoadProgressText, " (0/0)");
}

TEST_F(LocalizeSystemTest, ReadsSheets) {
    struct Case {
        std::string sheet, english, thai;
    };
    // The cases run in order on the same texts. In the first, columns go by their header, \n in a
    // cell becomes a line break, and the lower-case row does not replace the first. In the second,
    // spaces around the key are dropped and the missing Thai cell takes the English "only". In the
    // third, the "y" behind a column without a name is not taken, so Thai keeps "only" while
    // English becomes empty. The fourth skips an unknown language, and the last two change
    // nothing.
    for (const auto& [sheet, english, thai] : {
             Case{"Key\tThailand\tEnglish\nButton_yes\tchai\tyes\\nyes\nbutton_yes\tx\ty\n\nremark",
                  "yes\nyes", "chai"},
             Case{"Key\tValue\tEnglish\tThailand\n Button_yes \t1050020\tonly", "only", "only"},
             Case{"Key\tEnglish\t\tThailand\nButton_yes\t\tx\ty", "", "only"},
             Case{"Key\tEnglish\tKlingon\tThailand\nButton_yes\ta\tb\tc", "a", "c"},
             Case{"", "a", "c"},
             Case{"no header", "a", "c"},
         }) {
        LocalizeSystem::ParseSheet(sheet);
        EXPECT_EQ(Yes(), english) << sheet;
        LocalizeSystem::CurrentLanguage = LanguageType::Thailand;
        EXPECT_EQ(Yes(), thai) << sheet;
        LocalizeSystem::CurrentLanguage = LanguageType::English;
    }
}

TEST_F(LocalizeSystemTest, AlwaysHasSomethingToSay) {
    EXPECT_EQ(LocalizeSystem::GetTextByName("ConfirmPopup_title"), "Warning");
    EXPECT_EQ(LocalizeSystem::GetTextByName("Nothing"), "StringKey Nothing is not defined");
    EXPECT_EQ(LocalizeSystem::GetText(TextKey(99)), "Text localize is not defined");
    EXPECT_EQ(LocalizeSystem::GetGameModeName(GameMode(99)), "");
    EXPECT_EQ(LocalizeSystem::GetFeatureUnlockText(1), "");
    std::string text;
    // A miss returns -1 and still fills the text with a name made from the number; a hit returns
    // 0.
    EXPECT_EQ(LocalizeSystem::TryGetItemName(42, text), -1);
    EXPECT_EQ(text, "Item 42 name");
    EXPECT_EQ(LocalizeSystem::TryGetItemName(1, text), 0);
    EXPECT_EQ(LocalizeSystem::TryGetWeaponSkinDescription(5, text), -1);
    EXPECT_EQ(text, "Weapon Skin 5 description");
}

TEST_F(LocalizeSystemTest, KnowsEveryKeyByItsNumber) {
    struct Case {
        TextKey key;
        int value;
    };
    // The number is not the one in the name: Item_1000000_name is 1999999. A key whose number
    // shifts fails here.
    for (const auto& [key, value] : {Case{StringKey::Avatar_102001_name, 40004001},
                                     {StringKey::Item_1000000_name, 1999999},
                                     {StringKey::Wpskin_220013_description, 440026},
                                     {StringKey::Cannot_start_game, 1050034},
                                     {StringKey::Race_Top_10, 1471015},
                                     {StringKey::Error_Code_99, 10000063}}) {
        EXPECT_EQ(static_cast<int>(key), value);
    }
    LocalizeSystem::ReadContentSheets();
    int tips = 0;
    for (const auto& [name, value] : ValuesOf<TextKey>()) {
        if (value == 0) continue;  // None
        // The comparison yields 1 for a tip and 0 for another key, so tips ends as their count,
        // which GTM has to match.
        tips += std::string_view(name).starts_with("Gameplay_tip_");
        EXPECT_NE(LocalizeSystem::GetText(TextKey(value)), "Text localize is not defined") << name;
    }
    const auto settings = RemoteConfigManager::ReadConfig(ReadContent("tables/remote_config.json"), "");
    EXPECT_EQ(settings->GTM, tips) << "loading screens show each tip";
    LocalizeSystem::CurrentLanguage = LanguageType::Vietnamese;
    EXPECT_EQ(LocalizeSystem::GetText(StringKey::Lobby_tab_shop), "Cửa hàng");
    EXPECT_FALSE(ValueNamed<TextKey>("Item_42_name"));
}

TEST_F(LocalizeSystemTest, ChangesEveryTextOnAScreen) {
    TemporaryContent content;
    // A names its key in lower case and still gets its text. B names "None", so it keeps its text
    // but takes the font. C names an unknown key and keeps its font. D carries the same component
    // on a WorldText.
    content.Write("Screen.scene",
                  "Localize:\n"
                  "  LocalizeSystem  fontDatas = [{languageType = Thailand, fontAsset = \"Thai\"}]\n"
                  "A:\n  Text text = \"\"\n  OnLanguageChanged stringKeyName = \"button_no\"\n"
                  "B:\n  Text text = \"kept\"\n  OnLanguageChanged stringKeyName = \"None\"\n"
                  "D:\n  WorldText text = \"\"\n  OnLanguageChanged stringKeyName = \"Button_yes\"\n"
                  "C:\n  Text text = \"kept\"\n  OnLanguageChanged stringKeyName = \"Nothing\"\n");
    Scene::Load("Screen.scene");
    RunFrames(2);
    const auto text = [](const char* name) { return World::Scene().Find(name)->Get<Text>(); };
    EXPECT_EQ(text("A")->text, "");  // the texts are not loaded yet
    LocalizeSystem::LoadState = DataLoadState::Success;
    GameManager::GameDataLoadState = DataLoadState::Success;
    RunFrames(2);
    EXPECT_EQ(text("A")->text, "No");

    // ApplyLanguage takes the language from the saved data, so that has to be set first.
    SaveLoadData::Data.CurrentLanguageType = LanguageType::Thailand;
    LocalizeSystem::ApplyLanguage();
    EXPECT_EQ(text("A")->text, "ไม่");
    EXPECT_EQ(text("A")->font, "Thai");
    EXPECT_EQ(text("B")->text, "kept");
    EXPECT_EQ(text("B")->font, "Thai");
    EXPECT_NE(text("C")->font, "Thai");
    EXPECT_EQ(World::Scene().Find("D")->Get<WorldText>()->text, "ใช่");

    World::Scene().Find("A")->SetActive(false);  // it waits for the next scene, as the loading screen does
    // With its registration gone, A cannot hear of the change to English; it has to catch up when
    // it is made active again.
    GameEventHub::ClearAll();
    SaveLoadData::Data.CurrentLanguageType = LanguageType::English;
    LocalizeSystem::ApplyLanguage();
    World::Scene().Find("A")->SetActive(true);
    EXPECT_EQ(text("A")->text, "No");
    // The destructor of CoreTest resets LocalizeSystem::LoadState but not this state.
    GameManager::GameDataLoadState = DataLoadState::None;
}
