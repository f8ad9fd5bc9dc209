/*
 * Uses the settings panel by taps and checks when a choice reaches the player's stored settings.
 * Most controls are held by the panel and taken over together when it closes, when its scene ends
 * or when the program is paused; a volume is written at once. The fixture collects the names of
 * the change events in one string, which Open empties, so a test sees only what came after
 * opening. Settings, language and scene type are static, and the fixture sets them up or puts them
 * back around each test.
 */
#include "game/settings/setting_panel.h"

#include "engine/canvas/scroll_view.h"
#include "engine/draw/screen.h"
#include "engine/sound/audio_mixer.h"
#include "game/chat/vivox_manager.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/core/sound_manager.h"
#include "game/core/user_setting_manager.h"
#include "game/hud/custom_gameplay_ui_panel.h"
#include "game/lobby/lobby_panel.h"
#include "game/net/network_manager.h"
#include "game/startup/change_scene_manager.h"
#include "game/ui/confirm_popup.h"
#include "game/ui/select_language_popup.h"
#include "tests/game/chat/fake_chat.h"
#include "tests/game/ui/ui_test.h"
#include "tests/player.h"

/// Opens the settings in the lobby and uses them as a player does.
class SettingPanelTest : public UiTest {
protected:
    SettingPanelTest() {
        ChangeSceneManager::CurrentSceneType = SceneType::Main_Menu;
        // The names are joined in the order in which the events come, each followed by a space, so
        // a comparison covers the order and the number of events as well.
        for (const auto event : {GameEvent::User_Setting_Data_Changed, GameEvent::Gameplay_Ui_Element_Changed,
                                 GameEvent::Gameplay_Ui_Element_Default_Changed})
            GameEventHub::Register(event,
                                   {owner, [this, event] { told += std::string(NameOf(event)) + " "; }});
    }
    ~SettingPanelTest() override {
        if (owner) owner->Destroy();
        RunFrames(1);  // or it would hear of an open panel when the world ends
        // The language is applied after the saved data were reset, so that a language chosen in
        // one test does not stay for the next.
        SaveLoadData::Data = {};
        LocalizeSystem::ApplyLanguage();
    }

    void Open() {
        UiManager::Instance->ShowPopup<SettingPanel>();
        RunFrames(3);
        // Opening may itself trigger events; they are dropped here.
        told.clear();
    }
    void Close() {
        player.Tap("SettingPanel/Back");
        RunFrames(3);
    }
    static std::string TextOf(const char* control) { return Player::Find(control)->Get<Text>()->text; }

    Player player;
    Ref<Object> owner = Object::Create("owner");
    std::string told;
};

TEST_F(SettingPanelTest, TakesOverWhatWasChosenWhenItCloses) {
    const auto settings = UserSettingManager::Current;
    settings->RotateNormalSpeed = 0.7f;
    Open();
    player.Tap("SettingPanel/Tabs/Controls");
    player.Tap("Aim/Off");
    player.Tap("Joystick/Floating");
    // Scrolls the page before a control further along it is tapped.
    Player::Find("SettingPanel/Controls")->Get<ScrollView>()->SetPosition({0, 0});
    player.Tap("Empty/Next");
    player.Tap("SettingPanel/Tabs/Sensitivity");
    // The stored 0.7 is shown as a percentage, 0.7 * 100 = 70. It is not touched here and must
    // come back from closing unchanged.
    EXPECT_EQ(TextOf("Normal/Value"), "70");
    player.Tap("Gyroscope/Always");
    EXPECT_EQ(settings->EnableAimAssist, 1) << "not before it closes";
    Close();
    EXPECT_EQ(settings->EnableAimAssist, 0);
    EXPECT_EQ(settings->FixedMovementJoystick, 1);
    EXPECT_EQ(settings->AutoSwitchGunType, 1);
    EXPECT_EQ(settings->GyroMode, 2);
    EXPECT_FLOAT_EQ(settings->RotateNormalSpeed, 0.7f);
    EXPECT_FALSE(AppState::AreSettingsOpen);
    // Each event comes once although several controls were tapped, and the one for the layout
    // precedes the one for the settings.
    EXPECT_EQ(told, "Gameplay_Ui_Element_Default_Changed User_Setting_Data_Changed ");
}

// As when a match is found, ends or is left. Amid a call the phone may end the program.
TEST_F(SettingPanelTest, TakesOverWhatWasChosenWhenItsSceneEndsOrACallComes) {
    const auto settings = UserSettingManager::Current;
    Open();
    player.Tap("SettingPanel/Tabs/Controls");
    player.Tap("Aim/Off");
    // The panel stays open through the pause, yet the choice must be stored already. The next tap
    // turns the aim on again, which shows that a later change is still taken over when the scene
    // goes.
    World::ChangePause(true);
    EXPECT_EQ(settings->EnableAimAssist, 0);
    player.Tap("Aim/On");
    GamePopup::CloseAll(true);
    Scene::Load("scenes/Greeting.scene");
    RunFrames(3);
    EXPECT_EQ(settings->EnableAimAssist, 1);
    EXPECT_FALSE(AppState::AreSettingsOpen);
}

TEST_F(SettingPanelTest, ChoosesAmongFourLayoutsAndTheOwnOne) {
    // Looks a control up by name among the built-in places, not among the player's own. A name
    // that is missing gives a default element instead of ending the test.
    const auto left = [](const char* name) {
        for (const auto& element : UserSettingManager::Current->GameplayUiElementDefault) {
            if (element.name == name) return element;
        }
        return GameplayUiElementData();
    };
    Open();
    player.Tap("SettingPanel/Tabs/Controls");
    player.Tap("Layout/Three");
    player.Tap("Weapons/Bar");
    Close();
    EXPECT_EQ(left("Fire Left").scale, 1);
    EXPECT_EQ(left("Information").anchoredPosition, (Vec2{0, 185}));
    Open();
    player.Tap("SettingPanel/Tabs/Controls");
    player.Tap("Layout/Own");
    Close();
    // Open emptied the string, so these are the events of the second round alone: the own layout
    // reports another event than the built-in ones do.
    EXPECT_EQ(told, "Gameplay_Ui_Element_Changed User_Setting_Data_Changed ");
    EXPECT_EQ(left("Fire Left").scale, 1) << "the built-in one stays as it was";
}

TEST_F(SettingPanelTest, AListOfOptionsClosesByATapElsewhere) {
    Open();
    player.Tap("SettingPanel/Tabs/Controls");
    Player::Find("SettingPanel/Controls")->Get<ScrollView>()->SetPosition({0, 0});
    player.Tap("Scope/Dropdown");
    EXPECT_TRUE(Player::Find("List/Option"));
    // The place of the Back button is taken while the list lies open. Raw events carry only a
    // position, so whatever is on top there receives them, and the settings staying open proves
    // that it was not the button.
    const auto back = Player::Find("SettingPanel/Back")->Get<RectTransform>()->ScreenRect().Center();
    rawEvents.push_back({.kind = RawEvent::Kind::FingerDown, .position = back});
    rawEvents.push_back({.kind = RawEvent::Kind::FingerUp, .position = back});
    RunFrames(3);
    EXPECT_TRUE(AppState::AreSettingsOpen) << "the tap only closes the list";
    EXPECT_FALSE(Player::Find("List/Option"));
    player.Tap("Scope/Dropdown");
    player.Tap("List/Option");  // the last one
    EXPECT_FALSE(Player::Find("List/Option"));
    Close();
    EXPECT_EQ(UserSettingManager::Current->ZoomAndShootType, UserSettingData::ZoomAndShootType_StayInZoom);
}

TEST_F(SettingPanelTest, ShowsVolumesAsPercent) {
    UserSettingManager::Current->MusicVolume = 0.5f;
    UserSettingManager::Current->HorizontalSensGyro = 12;
    Open();
    player.Tap("SettingPanel/Tabs/Sensitivity");
    // The stored 12 lies beyond the slider's end. The text still tells the stored value, 12 * 10 =
    // 120, while the slider stops at 10.
    EXPECT_EQ(TextOf("Horizontal/Value"), "120");
    EXPECT_EQ(Player::Find("Horizontal/Slider")->Get<Slider>()->Value(), 10);
    player.Tap("SettingPanel/Tabs/Sound");
    EXPECT_EQ(TextOf("Sound/Music/Value"), "50");
    const auto slider = Player::Find("Sound/Music/Slider")->Get<Slider>();
    slider->SetValue(1);
    EXPECT_EQ(TextOf("Sound/Music/Value"), "100");
    // No Close comes before this line: a volume has to be heard while the slider moves, so it does
    // not wait like the other settings.
    EXPECT_EQ(UserSettingManager::Current->MusicVolume, 1) << "whoever had lowered it sets it anew";
    // 0.503 is 50.3 percent and is shown without the fraction. The same text after reopening shows
    // that the stored value is read back alike.
    slider->SetValue(0.503f);
    EXPECT_EQ(TextOf("Sound/Music/Value"), "50");
    Close();
    Open();
    player.Tap("SettingPanel/Tabs/Sound");
    EXPECT_EQ(TextOf("Sound/Music/Value"), "50");
}

TEST_F(SettingPanelTest, WhoTurnsTheEffectsDownHearsNoGuideEither) {
    owner->Add<SoundManager>();
    Open();
    player.Tap("SettingPanel/Tabs/Sound");
    const auto slider = Player::Find("Sound/Effects/Slider")->Get<Slider>();
    // The mixer counts in decibels: 0.1 gives 20 * log10(0.1) = -20 and 1 gives 0. One slider has
    // to move all three groups.
    for (const float volume : {0.1f, 1.f}) {
        slider->SetValue(volume);
        for (const auto* group : {"Sound Effect Volume", "Voice Volume", "Loading Volume"})
            EXPECT_FLOAT_EQ(AudioMixer::Volume(group), 20 * std::log10(volume)) << group;
    }
}

// The settings are named after the axes around which the phone turns.
TEST_F(SettingPanelTest, SaysWhichWayTheGyroscopeTurnsTheView) {
    // The names are compared in plain words, so the real texts are loaded first; the load state is
    // put back at the end because it is static.
    LocalizeSystem::ReadContentSheets();
    UserSettingManager::Current->VerticalSensGyro = 7;
    UserSettingManager::Current->HorizontalSensGyro = 2;
    Open();
    player.Tap("SettingPanel/Tabs/Sensitivity");
    // The vertical axis turns the view left and right, 7 * 10 = 70, and the horizontal one turns
    // it up and down, 2 * 10 = 20.
    EXPECT_EQ(TextOf("Vertical/Name") + " " + TextOf("Vertical/Value"), "Left and right 70");
    EXPECT_EQ(TextOf("Horizontal/Name") + " " + TextOf("Horizontal/Value"), "Up and down 20");
    LocalizeSystem::LoadState = DataLoadState::None;
}

TEST_F(SettingPanelTest, OffersTheWayOutThatTheSceneHas) {
    struct Case {
        SceneType scene;
        bool isMatching;
        bool logOut, leave;
    };
    // In the menu one can log out, but not while a match is being sought; in a match one can only
    // leave it. No case offers both.
    for (const auto& [scene, isMatching, logOut, leave] :
         {Case{SceneType::Main_Menu, false, true, false}, Case{SceneType::Main_Menu, true, false, false},
          Case{SceneType::Gameplay, false, false, true}}) {
        ChangeSceneManager::CurrentSceneType = scene;
        LobbyPanel::IsAutoMatching = isMatching;
        Open();
        EXPECT_EQ(bool(Player::Find("SettingPanel/LogOut")), logOut);
        EXPECT_EQ(bool(Player::Find("SettingPanel/LeaveMatch")), leave);
        Close();
    }
    // The flag is static and would hide the way out in later tests.
    LobbyPanel::IsAutoMatching = false;
}

TEST_F(SettingPanelTest, SaysThatNobodyHearsThePlayerOnlyWhenHeWantsToBeHeard) {
    const auto chat = Object::Create("chat");
    // The chat carries no voices and is switched off at first, so there is nothing to tell until
    // the player turns his voice on.
    chat->Add<FakeChat>()->carriesVoices = false;
    chat->Add<VivoxManager>()->SetEnabled(false);
    const auto isSaid = [] { return bool(Player::Find("Toast/Message")); };
    Open();
    player.Tap("SettingPanel/Tabs/Sound");
    Player::Find("SettingPanel/Sound")->Get<ScrollView>()->SetPosition({0, 0});
    player.Tap("Voice/On");
    EXPECT_TRUE(isSaid());
    Close();
    // Gives the first toast time to vanish; otherwise it would be mistaken for a second one after
    // reopening.
    RunFrames(40);
    Open();
    EXPECT_FALSE(isSaid());
    chat->Destroy();
}

TEST_F(SettingPanelTest, LetsNoTouchThroughToTheFightBelow) {
    Open();
    constexpr float step = 20;
    // Probes the screen in a grid of 20 units. A point where nothing is hit fails just like one
    // that belongs to another object, and the first such point ends the test.
    for (float x = step; x < Screen::width; x += step) {
        for (float y = step; y < Screen::height; y += step) {
            const auto touched = Canvas::ObjectAt({x, y});
            ASSERT_TRUE(touched && touched->IsIn(*Player::Find("SettingPanel"))) << x << ", " << y;
        }
    }
}

// Else a dead player would wait for them to close, and a living one would play with one finger.
TEST_F(SettingPanelTest, ALostConnectionHoldsBackAllThatOpeningBrings) {
    ChangeSceneManager::CurrentSceneType = SceneType::Gameplay;
    NetworkManager::PlayerData = Share<CharacterRecord>();
    Touches::allowsSeveral = true;
    UiManager::Instance->ShowPopup<ConfirmPopup>();
    RunFrames(3);
    // Set before anything is opened, since this is what holds the settings and the layout editor
    // back. It is static, so it is cleared again before the results are read.
    GamePopup::isConnectionPopupShowing = true;
    Open();
    UiManager::Instance->ShowPopup<CustomGameplayUiPanel>();
    RunFrames(3);
    GamePopup::isConnectionPopupShowing = false;
    EXPECT_FALSE(AppState::AreSettingsOpen || CustomGameplayUiPanel::IsOpen);
    // Open settings would allow one finger only; as they never opened, several must still be
    // allowed.
    EXPECT_TRUE(Touches::allowsSeveral);
}

TEST_F(SettingPanelTest, StaysVisibleBelowTheLanguages) {
    Open();
    player.Tap("Language/Change");
    RunFrames(3);
    EXPECT_TRUE(Player::Find("SettingPanel/Back"));
    player.Tap("SelectLanguagePopup/Vietnamese");
    player.Tap("SelectLanguagePopup/Close");
    RunFrames(3);
    // The expected text is looked up after the change, so it is already in the new language.
    EXPECT_EQ(TextOf("Language/Change/Label"), LocalizeSystem::GetTextByName("Vietnamese"));

    UiManager::Instance->ShowPopup<SelectLanguagePopup>();
    player.Tap("SelectLanguagePopup/Thailand");
    // The popup is destroyed without its Close button, and the language tapped before must be
    // taken over all the same.
    GamePopup::GetTop()->object->Destroy();  // a match has begun
    RunFrames(3);
    EXPECT_EQ(LocalizeSystem::CurrentLanguage, LanguageType::Thailand);
}
