/*
 * Opens the screens behind the lobby's buttons and comes back, in four languages, then times the
 * way into the lobby and on into a match. The first test goes through the table of doors: it taps
 * a control, waits for the way out of the screen behind it, checks the texts there at three screen
 * sizes and returns. After each return the lobby is compared with a description of itself at rest,
 * so that whatever a screen leaves behind shows. Screen size and language are static state, which
 * the tests put back.
 */
#include "engine/draw/camera.h"
#include "engine/draw/sun.h"
#include "game/lobby/lobby_panel.h"
#include "game/match/gameplay.h"
#include "tests/journeys/journey.h"
#include "tests/text_check.h"

namespace {

// The control is a path below LobbyPanel and the way out a path below the screen. A row without a
// third entry leaves by "Back".
struct Door {
    std::string control, screen, wayOut = "Back";
};
const std::vector<Door> doors{
    {"Player/Frame", "ChangeCharacterPanel"},
    {"Money/Gold/More", "MonetizationPopup", "Close"},
    {"Money/Gems/More", "MonetizationPopup", "Close"},
    {"Money/Mail", "MailboxPopup", "Close"},
    {"Money/Chat", "ChatPopup", "Close"},
    {"Money/Settings", "SettingPanel"},
    {"Events/Daily", "DailyLoginPanel"},
    {"Events/Quests", "DailyQuestPopup", "Close"},
    {"Events/Race", "RaceIsCommingPopup", "Close"},
    {"Events/Road", "VarnokRoadPanel"},
    {"Places/Shop", "ShopPanel"},
    {"Places/Bag", "InventoryPanel"},
    {"Places/Hero", "CharacterInformationPanel"},
    {"Places/Friends", "FriendPanel"},
    {"Places/Ranking", "RankingPopup"},
    {"Play/Mode", "SelectGameModePanel"},
    {"GiftCode", "GiftCodePopup", "Close"},
};

}  // namespace

class Lobby : public Journey {
protected:
    ~Lobby() override { SetScreen({1920, 1080}); }

    void EnterWithALevel() {
        EnterLobbyWith([](Account& account) {
            account.Characters.at(0).Experience = 100'000;
            account.Characters.at(0).Gold = 100'000;
        });
    }

    // An open window keeps its size, so CheckTexts then checks the same size three times.
    static void SetScreen(Vec2 size) {
        if (Window::IsOpen()) return;
        Screen::width = size.x;
        Screen::height = size.y;
        Pass(0.2f);
    }

    /// All that must be the same whenever the lobby is at rest.
    static std::string Counters() {
        // A text rather than a sum, so that a failed comparison names the camera, sun or popup
        // that is too many or missing.
        std::string all = std::to_string(GameManager::Instance->loadingCount);
        const auto add = [&](const auto& components) {
            for (const auto& each : components) {
                if (each->object->IsActive()) all += " " + each->object->Path();
            }
        };
        add(World::Scene().GetAllBelow<Camera>());
        add(World::Scene().GetAllBelow<Sun>());
        add(World::Scene().GetAllBelow<GamePopup>());
        return all;
    }

    void CheckTexts(const std::string& where) {
        for (const Vec2 size : {Vec2{1920, 1080}, Vec2{1440, 1080}, Vec2{2400, 1080}}) {
            SetScreen(size);
            for (const auto& fault : TextCheck::Faults())
                ADD_FAILURE() << language << ", " << size.x << ", " << where << ": " << fault;
        }
        // The taps that follow in the test are made at the usual size again.
        SetScreen({1920, 1080});
    }
};

TEST_F(Lobby, EachDoorLeadsSomewhereAndBackInAllLanguages) {
    EnterWithALevel();
    std::string atRest;
    for (const auto speech :
         {LanguageType::English, LanguageType::Vietnamese, LanguageType::Thailand, LanguageType::Indonesia}) {
        SaveLoadData::Data.CurrentLanguageType = speech;
        LocalizeSystem::ApplyLanguage();
        // CheckTexts puts this name into its failure messages, so it has to change together with
        // the applied language.
        language = NameOf(speech);
        CheckTexts("LobbyPanel");
        for (const auto& door : doors) {
            Tap("LobbyPanel/" + door.control);
            WaitFor(door.screen + "/" + door.wayOut);
            // A fatal failure inside a called function ends just that function, so the test has to
            // ask for it before it taps on.
            if (HasFatalFailure()) return;
            Pass(0.5f);
            CheckTexts(door.screen);
            Tap(door.screen + "/" + door.wayOut);
            WaitFor("LobbyPanel/Battle");
            if (HasFatalFailure()) return;
            Pass(0.5f);
            // Taken once, after the first door has closed, and kept through the four languages.
            // Something that piles up with every visit therefore differs at the next door at the
            // latest.
            if (atRest.empty()) atRest = Counters();
            EXPECT_EQ(Counters(), atRest) << "after " << door.screen;
        }
    }
    language = "English";
}

TEST_F(Lobby, IsReachedAndLeftForAMatchInSeconds) {
    // Measures real time, not game time. If the condition is not met, the failure is recorded and
    // the time waited is still returned.
    const auto secondsUntil = [](const std::function<bool()>& isSo) {
        const auto begin = std::chrono::steady_clock::now();
        EXPECT_TRUE(WaitUntil(isSo));
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
    };
    EnterLobby();
    // The account exists by now, so the time measured is that of a returning player, without the
    // steps of a first sign-in.
    Restart();
    const double toLobby =
        secondsUntil([] { return UiManager::Instance && UiManager::Instance->IsShowing<LobbyPanel>(); });
    // Stands between the two measurements, so waiting for the button counts for neither of them.
    WaitFor("LobbyPanel/Battle");
    player.Tap("LobbyPanel/Battle");
    const double toMatch = secondsUntil([] {
        return Gameplay::Current->State == GameplayState::Playing && !ChangeSceneManager::IsChangingScene;
    });
    std::cout << "to the lobby " << toLobby << " s, from there into a match " << toMatch << " s\n";
    EXPECT_LT(toLobby, 5);  // 2 on a machine that has nothing else to do
    EXPECT_LT(toMatch, 9);  // 6
}
