/*
 * Checks the parts of GameManager that span scenes: the loading overlay, the render quality, the
 * item data for rewards, the start and the abandoning of matches, and the answer to low memory.
 * The fixture loads its prefab and keeps the overlay object. Tests of a match fill a session by
 * hand and call StartNewGame, then watch MapIndex. It holds the map while the match is pending and
 * is -1 once the start has gone ahead or been given up.
 */
#include "game/startup/game_manager.h"

#include "engine/content/scene.h"
#include "engine/draw/render_quality.h"
#include "engine/draw/window.h"
#include "engine/object/scene_file.h"
#include "engine/sound/audio_clip.h"
#include "engine/time/time.h"
#include "game/core/game_event_hub.h"
#include "game/core/user_setting_manager.h"
#include "game/data/match_result_records.h"
#include "game/data/room_records.h"
#include "game/match/gameplay.h"
#include "game/net/network_manager.h"
#include "game/results/scoreboard_panel.h"
#include "game/startup/change_scene_manager.h"
#include "tests/web_server.h"
#include "tests/world_test.h"

class GameManagerTest : public WorldTest {
protected:
    GameManagerTest() {
        Scene::Load("startup/GameManager.prefab");
        RunFrames(2);
        overlay = GameManager::Instance->object->Find("Loading");
    }
    static void Show(bool show, float delay = 0, bool force = false) {
        GameManager::Instance->ShowLoading(show, delay, force);
    }
    Ref<Object> overlay;
};

TEST_F(GameManagerTest, TheOverlayStaysUntilItWasHiddenAsOftenAsShown) {
    // Hiding what was never shown must not count. If it took the count to -1, the two shows and
    // one hide that follow would end at 0, and the overlay would already be gone at the first
    // check.
    Show(false);
    Show(true);
    Show(true);
    Show(false);
    EXPECT_TRUE(overlay->IsActive());
    Show(false);
    EXPECT_FALSE(overlay->IsActive());
    Show(true);
    Show(true);
    // A forced call drops the whole count. The overlay disappears although two shows are open and
    // the first argument is true.
    Show(true, 0, true);
    EXPECT_FALSE(overlay->IsActive());
}

TEST_F(GameManagerTest, AShortWaitShowsNothing) {
    const auto group = overlay->Get<CanvasGroup>();
    Show(true, 2);
    // These frames lie within the delay of 2, so the overlay is requested but still invisible.
    RunFrames(8);
    EXPECT_EQ(group->alpha, 0);
    Show(false);
    Show(true);
    RunFrames(10);
    EXPECT_EQ(group->alpha, 1);
    // Hiding and showing again without a frame between them keeps the overlay opaque, so a chain
    // of requests does not flicker.
    Show(false);
    Show(true);
    EXPECT_EQ(group->alpha, 1) << "the next request follows at once";
}

TEST_F(GameManagerTest, HeroesLookBetterOutsideMatches) {
    struct Case {
        int chosen;
        SceneType scene;
        int level;
    };
    // The middle choice of 1 is raised to level 2 in the menu and stays 1 in a match. The choices
    // 0 and 3 keep their level in the menu, and 3 keeps it in a match too.
    for (const auto& [chosen, scene, level] : {Case{0, SceneType::Main_Menu, 0},
                                               {1, SceneType::Main_Menu, 2},
                                               {3, SceneType::Main_Menu, 3},
                                               {1, SceneType::Gameplay, 1},
                                               {3, SceneType::Gameplay, 3}}) {
        UserSettingManager::Current->GraphicQuality = chosen;
        ChangeSceneManager::CurrentSceneType = scene;
        // The quality is worked out anew when this event comes, so the choice and the scene type
        // have to be set before it.
        GameEventHub::Trigger(GameEvent::Change_Scene_Done);
        EXPECT_EQ(RenderQuality::current.renderScale, RenderQuality::levels[level].renderScale);
        EXPECT_EQ(RenderQuality::current.shadowSize, RenderQuality::levels[level].shadowSize);
    }
}

TEST_F(GameManagerTest, RewardsOfGoldCanBeShownSoonAfterABadMomentOfTheLine) {
    WebServer web;
    NetworkManager::ConfigServerUrl = web.Address();
    // The web server answers in real time, so each round sleeps a millisecond besides running a
    // frame. The limit of 2000 rounds ends the wait if the answer never comes.
    const auto runUntil = [](const std::function<bool()>& isDone) {
        for (int i = 0; i < 2000 && !isDone(); ++i) {
            RunFrames(1, 0.01f);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    };
    GameEventHub::Trigger(GameEvent::Change_Scene_Done);
    // The host has nothing to give yet, so the first request fails. Taking the errors here also
    // removes them from the log.
    runUntil([] { return !TakeLoggedErrors().empty(); });
    web.Put("/config/item_Info", R"({"EC":0,"LI":[{"SIID":1000000},{"SIID":1000001}]})");
    // No further event is raised, so the manager has to repeat the failed request by itself.
    runUntil([] { return bool(GameManager::GoldItemInfo); });
    EXPECT_TRUE(GameManager::GoldItemInfo);
    GameManager::GoldItemInfo = GameManager::GemItemInfo = nullptr;
}

TEST_F(GameManagerTest, AMatchThatIsFoundWhileTheLobbyComesUpBegins) {
    Object::Create("Session")->Add<NetworkManager>();
    NetworkManager::PlayerData = NetworkManager::Instance->PlayersInRoom["Stranger"] =
        Share<CharacterRecord>();
    // The match is asked for before the lobby has finished coming up. The event that follows must
    // leave the pending index at 3.
    GameManager::Instance->StartNewGame(3, {});
    GameEventHub::Trigger(GameEvent::Change_Scene_Done);
    EXPECT_EQ(GameManager::MapIndex, 3);
}

TEST_F(GameManagerTest, AMatchBeginsWhenTheServerHasToldTheLastTeamAndWhoIsUnknownHasLeft) {
    const auto session = Object::Create("Session")->Add<NetworkManager>();
    session->RoomInfoRespondData = Share<RoomRecord>();
    // One record serves as the own player and as a member of the room, so a change made through
    // this pointer is seen in both places.
    const auto player = NetworkManager::PlayerData = session->PlayersInRoom["Stranger"] =
        Share<CharacterRecord>();
    const auto guest = session->PlayersInRoom["Guest"] = Share<CharacterRecord>();
    guest->TI = 2;
    // A record that is still being fetched holds up the start for the whole room.
    guest->GetDataWeaponStatus = WeaponInfoLoadState::Getting;
    constexpr int unknownMap = 99;  // so that it only says that it wants to begin
    GameManager::Instance->StartNewGame(unknownMap, {});
    RunFrames(8);  // nobody answers
    EXPECT_EQ(GameManager::MapIndex, unknownMap);
    player->TI = 1;
    // The own record is complete now, but the guest's is still being fetched, so even these frames
    // do not begin the match.
    RunFrames(32);
    EXPECT_EQ(GameManager::MapIndex, unknownMap);
    // Whoever has left the room is no longer waited for, and the match begins within two frames.
    session->PlayersInRoom.erase("Guest");
    RunFrames(2);
    EXPECT_EQ(GameManager::MapIndex, -1);
    EXPECT_TRUE(TakeLoggedErrors().starts_with("Start New Game: MapIndex: 99"));
    EXPECT_FALSE(overlay->IsActive());
}

TEST_F(GameManagerTest, AMatchWaitsForAnAnswerHoweverLateButNotForever) {
    const auto session = Object::Create("Session")->Add<NetworkManager>();
    const auto player = NetworkManager::PlayerData = session->PlayersInRoom["Stranger"] =
        Share<CharacterRecord>();
    player->TI = 1;
    player->GetDataWeaponStatus = WeaponInfoLoadState::Getting;
    GameManager::Instance->StartNewGame(3, {});
    // The wait is not ended by time alone: after a skip of 20 the record is still marked as being
    // fetched, and the index stays.
    Time::Skip(20);  // the line is silent
    RunFrames(2);
    EXPECT_EQ(GameManager::MapIndex, 3);
    // A failed fetch ends the wait at once. The index goes back to -1 and the error is logged.
    player->GetDataWeaponStatus = WeaponInfoLoadState::Failed;
    RunFrames(2);
    EXPECT_EQ(GameManager::MapIndex, -1);
    EXPECT_TRUE(TakeLoggedErrors().starts_with("Get data player too long"));
}

TEST_F(GameManagerTest, NobodyWaitsForAMatchWhoseRoomIsGone) {
    const auto session = Object::Create("Session")->Add<NetworkManager>();
    NetworkManager::PlayerData = session->PlayersInRoom["Stranger"] = Share<CharacterRecord>();
    GameManager::Instance->StartNewGame(3, {});
    RunFrames(8);
    EXPECT_TRUE(overlay->IsActive());
    // Without its room the pending match has nobody left to wait for, so the overlay must be taken
    // down as well.
    session->ResetRoomState();
    RunFrames(32);
    EXPECT_FALSE(overlay->IsActive());
}

TEST_F(GameManagerTest, WhoseMatchIsCancelledGoesOnWithWhoIsLeft) {
    const auto session = Object::Create("Session")->Add<NetworkManager>();
    NetworkManager::PlayerData = Share<CharacterRecord>();
    BuildFromFile("startup/SceneChanger.prefab", World::Scene());
    ChangeSceneManager::IsChangingScene = true;  // the way to the lobby does not matter here
    struct Case {
        GameMode mode;
        std::vector<std::string> left;
        bool goesOn, hasRoom;
    };
    // The first mode goes on with a single player left and makes no friends' room. The practice
    // mode needs a second one: with "Lan" and "Minh" it goes on and keeps a room, with "Lan" alone
    // it does neither.
    for (const auto& [mode, left, goesOn, hasRoom] :
         {Case{GameMode::TEAM_DEATH, {"Lan"}, true, false},
          {GameMode::TEAM_DEATH_PRACTICE, {"Lan", "Minh"}, true, true},
          {GameMode::TEAM_DEATH_PRACTICE, {"Lan"}, false, false}}) {
        // Both fields are static and would carry the result of one case into the next.
        ScoreboardPanel::isNextBattleRequested = false;
        ScoreboardPanel::friendsRoom = nullptr;
        GameManager::CurrentGameMode = mode;
        session->RoomInfoRespondData = Share<RoomRecord>();
        Gameplay::Current = Share<Gameplay>();
        // The scores of the current match tell who is left in it.
        for (const auto& name : left) Gameplay::Current->Book.scores[name] = Share<ScoreRecord>();
        GameManager::Instance->AbandonMatch();
        EXPECT_EQ(ScoreboardPanel::isNextBattleRequested, goesOn);
        EXPECT_EQ(bool(ScoreboardPanel::friendsRoom), hasRoom);
    }
    ChangeSceneManager::IsChangingScene = false;
}

TEST_F(GameManagerTest, LittleMemoryIsReportedAndWhatNobodyHearsGivenBack) {
    const auto heard = AudioClip::Named("sounds/click_button.ogg");
    // The shared pointer returned here dies with the statement, so afterwards only the store of
    // clips can keep this one alive.
    const std::weak_ptr over = AudioClip::Named("sounds/match_found.ogg");
    Window::lowMemory();
    const auto report = TakeLoggedErrors();
    EXPECT_TRUE(report.starts_with("On Low Memory: Total Allocated Memory: ")) << report;
    // The leading blank and the 0 are matched together, so a total such as 1024 passes and a total
    // of nothing does not.
    EXPECT_EQ(report.find("Allocated Memory: 0 "), report.npos) << report;
    EXPECT_TRUE(over.expired());
    // A clip that is still held elsewhere must stay in the store. Otherwise the same name would
    // give a second copy.
    EXPECT_EQ(AudioClip::Named("sounds/click_button.ogg"), heard);
}
