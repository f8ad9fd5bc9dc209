/*
 * Arranges the match controls in the layout editor as a player would, and checks what is kept in
 * the user settings. Open shows the editor, Drag moves a control by canvas units, and EndScene
 * takes the editor away without its buttons, as a change of scene does. Save and the end of a
 * scene keep the changes, while Quit with a confirmation drops them. Since the settings outlive
 * the popup, the tests reopen it to see what was really stored.
 */
#include "game/hud/custom_gameplay_ui_panel.h"

#include "game/core/save_load_data.h"
#include "game/core/user_setting_manager.h"
#include "game/net/network_manager.h"
#include "game/settings/setting_panel.h"
#include "tests/game/ui/ui_test.h"
#include "tests/player.h"

class CustomLayoutTest : public UiTest {
protected:
    CustomLayoutTest() {
        // The player record has to exist before the editor opens.
        NetworkManager::PlayerData = Share<CharacterRecord>();
        Open();
    }
    ~CustomLayoutTest() override { EndScene(); }

    void Open() {
        UiManager::Instance->ShowPopup<CustomGameplayUiPanel>();
        RunFrames(3);
    }
    /// As when a match is found, or ends.
    static void EndScene() {
        GamePopup::CloseAll(true);
        Scene::Load("scenes/Greeting.scene");
        RunFrames(3);
    }
    void Tap(const std::string& control) {
        player.Tap(control);
        RunFrames(4);
    }
    /// By so many units of the canvas.
    void Drag(const char* control, Vec2 way) {
        player.Press(control);
        RunFrames(1);
        // The finger moves in screen pixels, so the way is divided by the scale of the canvas.
        player.Move(way * (1 / UiManager::uiScale));
        RunFrames(2);
        player.Lift();
        RunFrames(1);
    }
    static Vec2 PlaceOf(const char* control) {
        return Player::Find(control)->Get<RectTransform>()->anchoredPosition;
    }
    // One unit of tolerance absorbs the conversion between canvas and screen.
    static void ExpectNear(Vec2 place, Vec2 expected) {
        EXPECT_NEAR(place.x, expected.x, 1);
        EXPECT_NEAR(place.y, expected.y, 1);
    }

    Player player;
};

TEST_F(CustomLayoutTest, KeepsWhatThePlayerHasChanged) {
    const auto before = PlaceOf("Zoom");
    Drag("Zoom", {-150, 200});
    ExpectNear(PlaceOf("Zoom"), before + Vec2{-150, 200});
    // The sliders act on the control that was touched last. They must therefore be set before the
    // health display is dragged, or the values would not go to Zoom.
    Player::Find("Scale/Slider")->Get<Slider>()->SetValue(80);
    Player::Find("Opacity/Slider")->Get<Slider>()->SetValue(50);
    EXPECT_EQ(Player::Find("Opacity/Value")->Get<Text>()->text, "50%");
    const auto health = PlaceOf("Controls/Information");
    Drag("Controls/Information", {30, 330});
    Tap("CustomGameplayUiPanel/Save");
    EXPECT_FALSE(CustomGameplayUiPanel::IsOpen);

    const auto& saved = UserSettingManager::Current->GameplayUiElementData;
    const auto zoom = std::ranges::find(saved, "Zoom", &GameplayUiElementData::name);
    // The search gives the end of the list when nothing was stored, and that must not be
    // dereferenced.
    ASSERT_NE(zoom, saved.end());
    EXPECT_FLOAT_EQ(zoom->scale, 0.8f);
    EXPECT_FLOAT_EQ(zoom->opacity, 0.5f);

    Open();
    ExpectNear(PlaceOf("Zoom"), before + Vec2{-150, 200});
    ExpectNear(PlaceOf("Controls/Information"), health + Vec2{30, 330});
    // A reset returns the controls to their first places but is not stored by itself: after Quit
    // the saved layout comes back.
    Tap("CustomGameplayUiPanel/Reset");
    Tap("ConfirmPopup/Confirm");
    EXPECT_EQ(PlaceOf("Zoom"), before);
    EXPECT_EQ(PlaceOf("Controls/Information"), health);
    Tap("CustomGameplayUiPanel/Quit");
    Tap("ConfirmPopup/Confirm");
    EXPECT_FALSE(CustomGameplayUiPanel::IsOpen);
    Open();
    ExpectNear(PlaceOf("Zoom"), before + Vec2{-150, 200});
    // Nothing has moved since opening, so Quit closes at once without a question.
    Tap("CustomGameplayUiPanel/Quit");
    EXPECT_FALSE(CustomGameplayUiPanel::IsOpen) << "there are no changes to ask about";
}

TEST_F(CustomLayoutTest, ShowsTheButtonToFlyWhereTheMatchHasIt) {
    EXPECT_LT(PlaceOf("Controls/Jump/Fly").x, 0);
    // The button to fly sits to the left of Jump. With Jump dragged 1500 units to the left it
    // changes to the other side.
    Drag("Controls/Jump", {-1500, 0});
    EXPECT_GT(PlaceOf("Controls/Jump/Fly").x, 0);
}

TEST_F(CustomLayoutTest, KeepsWhatWasArrangedWhenItsSceneEnds) {
    const auto& settings = *UserSettingManager::Current;
    // Ending the scene without a change must not turn the player's layout into a custom one.
    EndScene();
    EXPECT_EQ(settings.LayoutType, UserSettingData::LayoutType_TwoFinger) << "he has only looked";

    UiManager::Instance->ShowPopup<SettingPanel>();  // it keeps what was chosen there, too
    Open();
    Drag("Zoom", {-150, 200});
    const auto place = PlaceOf("Zoom");
    EndScene();
    EXPECT_EQ(settings.LayoutType, UserSettingData::LayoutType_CustomLayout);
    const auto& saved = settings.GameplayUiElementData;
    const auto zoom = std::ranges::find(saved, "Zoom", &GameplayUiElementData::name);
    ASSERT_NE(zoom, saved.end());
    EXPECT_EQ(zoom->anchoredPosition, place);

    Open();
    // This change is given up by Quit, so the end of the scene must not store it after all; the
    // earlier place remains.
    Drag("Zoom", {100, 0});
    Tap("CustomGameplayUiPanel/Quit");
    Tap("ConfirmPopup/Confirm");
    EndScene();
    EXPECT_EQ(std::ranges::find(saved, "Zoom", &GameplayUiElementData::name)->anchoredPosition, place);
}

TEST_F(CustomLayoutTest, WhatWasDroppedOnTheBarOrAButtonCanBeMovedAway) {
    const auto place = PlaceOf("Zoom");
    const auto centre = [](const char* control) {
        return Player::Find(control)->Get<RectTransform>()->ScreenRect().Center() * UiManager::uiScale;
    };
    const Vec2 free{-150, 200};  // where nothing is to snap to
    struct Case {
        const char *cover, *touched;
    };
    // Zoom is dropped on the bar or on a button and then picked up again where it lies. In the
    // last two cases the press is aimed at the button beneath, yet Zoom has to receive it;
    // otherwise Quit or Save would act and Zoom would stay.
    for (const auto& [cover, touched] : {Case{"CustomGameplayUiPanel/Bar", "Zoom"},
                                         {"CustomGameplayUiPanel/Quit", "CustomGameplayUiPanel/Quit"},
                                         {"CustomGameplayUiPanel/Save", "CustomGameplayUiPanel/Save"}}) {
        Drag("Zoom", centre(cover) - centre("Zoom"));
        // The way is worked out from where Zoom lies now, so the three rounds end at the same
        // place.
        Drag(touched, place + free - PlaceOf("Zoom"));
        ExpectNear(PlaceOf("Zoom"), place + free);
    }
    EXPECT_TRUE(CustomGameplayUiPanel::IsOpen);
    EXPECT_FALSE(Player::Find("ConfirmPopup"));
}

TEST_F(CustomLayoutTest, SnapsToANeighbour) {
    const auto joystick = PlaceOf("Joystick");
    // Dropped 8 units beside the joystick's axis, the button snaps onto it and the line X appears.
    // Upward the distance is 190, too far to snap, so there is no line Y.
    Drag("Fire Left", joystick + Vec2{8, 190} - PlaceOf("Fire Left"));
    ExpectNear(PlaceOf("Fire Left"), joystick + Vec2{0, 190});
    EXPECT_TRUE(Player::Find("CustomGameplayUiPanel/Lines/X"));
    EXPECT_FALSE(Player::Find("CustomGameplayUiPanel/Lines/Y"));

    // Counted from the snapped place, 12 units are beyond the reach that 8 was still within.
    Drag("Fire Left", {12, 0});  // out of reach
    ExpectNear(PlaceOf("Fire Left"), joystick + Vec2{12, 190});
    EXPECT_FALSE(Player::Find("CustomGameplayUiPanel/Lines/X"));
}
