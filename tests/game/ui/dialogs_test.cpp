/*
 * Opens the popups through UiManager, works them with taps and keys, and checks what they report
 * and when they close. Open shows a popup and gives it two frames before it is used. The callbacks
 * made by Tell append a word to one string, which thus records which answers came, in which order
 * and how often. Popups, saved data, language and scene type are shared by the whole program, so
 * tests put back what they change where it matters to the next step.
 */
#include "engine/draw/window.h"
#include "engine/input/key.h"
#include "engine/object/scene_file.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/match/gameplay.h"
#include "game/offline/tutorial_controller.h"
#include "game/startup/change_scene_manager.h"
#include "game/startup/disconnect_popup.h"
#include "game/ui/confirm_delete_popup.h"
#include "game/ui/confirm_invite_join_race.h"
#include "game/ui/confirm_monetization_popup.h"
#include "game/ui/confirm_upgrade_skill_popup.h"
#include "game/ui/input_popup.h"
#include "game/ui/select_language_popup.h"
#include "tests/game/ui/ui_test.h"
#include "tests/player.h"

/// Opens dialogs and uses them as a player does.
class DialogsTest : public UiTest {
protected:
    // The saved data is reset first, because the language is then applied from it.
    ~DialogsTest() override {
        SaveLoadData::Data = {};
        LocalizeSystem::ApplyLanguage();
    }

    template <class Popup>
    Ref<Popup> Open(Any data) {
        UiManager::Instance->ShowPopup<Popup>({.data = data});
        RunFrames(2);
        return UiManager::Instance->GetPopup<Popup>();
    }
    // The callback is tied to the owner object, which lives as long as the fixture, and it writes
    // into that fixture.
    Callback<> Tell(const char* text) {
        return {owner, [this, text] { told += text; }};
    }

    Player player;
    Ref<Object> owner = Object::Create("owner");
    std::string told;
};

TEST_F(DialogsTest, DeletesOnlyAfterTheRightWord) {
    const ConfirmDeletePopupData record{.confirmName = "DELETE", .onDelete = Tell("deleted ")};
    const auto popup = Open<ConfirmDeletePopup>(record);
    const auto type = [&](const char* text) {
        player.Tap("ConfirmDeletePopup/Field");
        // Ctrl+A selects what is already in the field, so that the next word replaces it and is
        // not added to it.
        rawEvents.push_back({.kind = RawEvent::Kind::KeyDown, .key = 'a', .hasCtrl = true});
        player.Type(text);
        player.PressKey(Key::Return);
    };
    // The case of the letters counts: "delete" brings up the warning, and the button then leaves
    // the popup open.
    type("delete");
    EXPECT_TRUE(Player::Find("ConfirmDeletePopup/Warning"));
    player.Tap("ConfirmDeletePopup/Delete");
    EXPECT_TRUE(popup->object->IsActive());
    type("DELETE ");  // as a phone's keyboard writes a word that it suggests
    EXPECT_FALSE(Player::Find("ConfirmDeletePopup/Warning"));
    player.Tap("ConfirmDeletePopup/Delete");
    // The popup may still be closing at the second tap, but onDelete must run only once.
    player.Tap("ConfirmDeletePopup/Delete");
    RunFrames(3);
    EXPECT_EQ(told, "deleted ");

    // The first handle still points to the popup, as a closed one is kept and used again. The
    // right word from the last time must not count any more.
    Open<ConfirmDeletePopup>(record);
    player.Tap("ConfirmDeletePopup/Delete");
    EXPECT_TRUE(popup->object->IsActive()) << "it begins anew";
}

TEST_F(DialogsTest, APhoneWithLittleMemoryKeepsOnlyWhatIsOpen) {
    const auto closed = Open<InputPopup>(InputPopupData());
    closed->Hide(nullptr);
    const auto open = Open<ConfirmDeletePopup>(ConfirmDeletePopupData());
    Window::lowMemory();
    RunFrames(1);
    // A handle turns false once its object is destroyed, which is how the test tells a popup that
    // was dropped from one that is merely hidden.
    EXPECT_FALSE(closed);
    EXPECT_TRUE(open);
    EXPECT_TRUE(Open<InputPopup>(InputPopupData())->object->IsActive()) << "it is made anew";
}

TEST_F(DialogsTest, HandsOverWhatWasTyped) {
    Open<InputPopup>(InputPopupData{.contentType = InputType::WholeNumber,
                                    .onConfirm = {owner, [this](const std::string& text) { told += text; }}});
    player.Tap("InputPopup/Field");
    player.Type("12ab3");
    player.Tap("InputPopup/Confirm");
    // A second answer would make this "123123". The letters never reach the text, since the field
    // takes whole numbers only.
    player.Tap("InputPopup/Confirm");
    EXPECT_EQ(told, "123");
}

TEST_F(DialogsTest, ASecondTapDoesNothing) {
    // The first callback belongs to Cancel and the second to Confirm. The loop taps Confirm first,
    // so "yes " is told before "no ".
    const ConfirmUpgradeSkillPopupData upgrade("Upgrade?", "", true, Tell("no "), true, Tell("yes "));
    for (const auto* button : {"ConfirmUpgradeSkillPopup/Confirm", "ConfirmUpgradeSkillPopup/Cancel"}) {
        Open<ConfirmUpgradeSkillPopup>(upgrade);
        player.Tap(button);
        player.Tap(button);
        RunFrames(3);
    }
    const auto race = Open<ConfirmInviteJoinRace>(ConfirmPopupData{.onConfirm = Tell("race ")});
    // Called directly and not through taps. Both together must give the answer once.
    race->Click_NotShowAgain();
    race->Click_Confirm();
    EXPECT_EQ(told, "yes no race ");
}

TEST_F(DialogsTest, ALostConnectionEndsTheMatchAndLeadsBackToTheStart) {
    ChangeSceneManager::CurrentSceneType = SceneType::Gameplay;
    BuildFromFile("lobby/Tutorial.prefab", *UiManager::Instance->object);
    // The tutorial is opened first so that there is something on the screen that the lost
    // connection has to clear away.
    TutorialController::Instance->ShowSkipInventory();
    Open<DisconnectPopup>(nullptr);
    EXPECT_EQ(Gameplay::Current->State, GameplayState::Disconnected);
    // With the 2 frames of Open this makes 15, when the button is still missing; 2 more bring it
    // up. Showing the popup again in between must not start that wait anew, or the button would
    // come too late for the tap.
    RunFrames(13);
    UiManager::Instance->ShowPopup<DisconnectPopup>();  // changes nothing
    EXPECT_FALSE(Player::Find("DisconnectPopup/Restart"));
    RunFrames(2);
    EXPECT_FALSE(TutorialController::isOutgameTutorialShowing) << "it would cover the button";
    player.Tap("DisconnectPopup/Restart");
    RunFrames(3);
    EXPECT_EQ(ChangeSceneManager::CurrentSceneType, SceneType::Loading);
    EXPECT_FALSE(DisconnectPopup::isOpen);
    EXPECT_FALSE(GamePopup::isConnectionPopupShowing);
    TakeLoggedErrors();  // the start misses its servers
}

// The offers open over the screen below, so it must have left the stack by then.
TEST_F(DialogsTest, LeavesForTheOffersAtOnce) {
    const ConfirmMonetizationPopupData record{
        .onConfirm = {owner, [this] { told += GamePopup::GetTop() ? "covered " : "offers "; }},
        .onCancel = Tell("no ")};
    Open<ConfirmMonetizationPopup>(record);
    player.Tap("ConfirmMonetizationPopup/Confirm");
    Open<ConfirmMonetizationPopup>(record);
    // A tap beside the popup counts as Cancel, and a second one adds nothing.
    UiManager::Instance->Click_Background();
    UiManager::Instance->Click_Background();
    EXPECT_EQ(told, "offers no ");
}

TEST_F(DialogsTest, TheLanguageChangesWhenItsPopupCloses) {
    int changes = 0;
    GameEventHub::Register(GameEvent::Language_Changed, {owner, [&] { ++changes; }});
    SaveLoadData::Data.CurrentLanguageType = LanguageType::English;
    // Returns how often the language changed during one visit to the popup. The count must still
    // be 0 after the tap on a language and may rise only on closing. The exchange sets it back to
    // 0 for the next visit.
    const auto choose = [&](const char* language) {
        Open<SelectLanguagePopup>(nullptr);
        player.Tap(std::string("SelectLanguagePopup/") + language);
        EXPECT_EQ(changes, 0);
        player.Tap("SelectLanguagePopup/Close");
        RunFrames(3);
        return std::exchange(changes, 0);
    };
    EXPECT_EQ(choose("English"), 0);
    EXPECT_EQ(choose("Thailand"), 1);
    EXPECT_EQ(LocalizeSystem::CurrentLanguage, LanguageType::Thailand);
    // Choosing the language that is already in use is not a change, so nobody is told.
    EXPECT_EQ(choose("Thailand"), 0);
    // The handler refers to the local counter, so it has to go before the test ends.
    GameEventHub::ClearEvent(GameEvent::Language_Changed);
}
