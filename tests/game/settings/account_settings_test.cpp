/*
 * Checks what the settings do to an account when requests to the server succeed, fail or lose
 * their reply. The fixture answers by message key, loads the greeting scene and opens the settings
 * there; the tests then tap through the login and delete dialogs. Sign-in state and linked ids are
 * static, so they pass between the dialogs without the panel, and the fixture has to clear them
 * afterwards.
 */
#include "engine/canvas/scroll_view.h"
#include "engine/content/scene.h"
#include "engine/input/key.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/core/save_load_data.h"
#include "game/data/account_records.h"
#include "game/settings/select_login_popup.h"
#include "game/settings/setting_panel.h"
#include "game/startup/authentication_service.h"
#include "game/startup/authentication_service_manager.h"
#include "game/startup/game_manager.h"
#include "game/texts/confirm_popup.h"
#include "game/ui/ui_manager.h"
#include "tests/game/net/session_test.h"
#include "tests/player.h"

/// The account in the settings. The server refuses everything but links.
class AccountSettingsTest : public SessionTest {
protected:
    AccountSettingsTest()
        : SessionTest([](SessionServer::Stream& stream, const MessageFrame& message) {
              // A link gets an empty object, which carries no error code and so counts as done;
              // any other key gets code 5.
              const bool isLink = message.key == NetworkKey::LinkAccount;
              SessionServer::Send(stream, {.key = message.key, .text = isLink ? "{}" : R"({"EC": 5})"});
          }) {
        // Both are marked before the scene changes, because the managers below are added to the
        // session's object once the new scene is there.
        session->object->KeepAcrossScenes();
        listener->object->KeepAcrossScenes();
        GamePopup::CloseAll(false);
        Scene::Load("scenes/Greeting.scene");
        RunFrames(3);
        session->object->Add<AuthenticationServiceManager>();
        session->object->Add<GameManager>();
        UiManager::Instance->ShowPopup<SettingPanel>();
        RunFrames(3);
    }
    // The popups close first, while the account they show still exists. What follows is static and
    // would otherwise reach the next test.
    ~AccountSettingsTest() override {
        GamePopup::CloseAll(false);
        AuthenticationService::SignOut();
        AuthenticationService::links.clear();
        AuthenticationService::hasStandIns = false;
        AuthenticationServiceManager::PlayerName.clear();
    }

    static void SignInAsGuest() {
        AuthenticationService::SwitchProfile("Sign_Up_Guest");
        AuthenticationService::SignInAnonymously();
        AuthenticationService::hasStandIns = SaveLoadData::Data.IsSignedUpFriendService = true;
    }

    // Waits for both the notice and the end of loading before it taps, then closes the notice, so
    // a caller can go on with the panel below.
    void ExpectNotice(const std::string& text) {
        RunUntil([] { return Player::Find("ConfirmPopup") && GameManager::Instance->loadingCount == 0; });
        EXPECT_EQ(Player::Find("ConfirmPopup/Message")->Get<Text>()->text, text);
        RunFrames(3);
        player.Tap("ConfirmPopup/Confirm");
        RunFrames(3);
    }

    Player player;
};

TEST_F(AccountSettingsTest, AnAccountStaysWhenTheServerDoesNotDeleteIt) {
    Connect();
    SaveLoadData::Data.LastPlayerId = "Lan";
    Player::Find("SettingPanel/General")->Get<ScrollView>()->SetPosition({0, 0});
    player.Tap("SettingPanel/Delete/Open");
    RunFrames(3);
    player.Tap("ConfirmDeletePopup/Field");
    player.Type("DELETE");
    player.PressKey(Key::Return);
    player.Tap("ConfirmDeletePopup/Delete");
    // The notice takes its text from the server's code: 5 leads to Error_Code_5. The player id
    // saved above must outlast the refusal.
    ExpectNotice(LocalizeSystem::GetTextByName("Error_Code_5"));
    EXPECT_TRUE(AppState::AreSettingsOpen);
    EXPECT_EQ(SaveLoadData::Data.LastPlayerId, "Lan");
    TakeLoggedErrors();
}

TEST_F(AccountSettingsTest, AServiceThatIsLinkedIsNotOfferedAgain) {
    for (const bool isLinked : {false, true}) {
        // An empty id means that nothing is linked. The first pass leaves Google open to a tap,
        // the second blocks it; Facebook stays open in both.
        AuthenticationServiceManager::LinkedId(NetworkKey::LoginGoogle) = isLinked ? "Lan" : "";
        UiManager::Instance->ShowPopup<SelectLoginPopup>();
        RunFrames(3);
        EXPECT_EQ(Player::Find("SelectLoginPopup/Google")->Get<Button>()->interactable, !isLinked);
        EXPECT_TRUE(Player::Find("SelectLoginPopup/Facebook")->Get<Button>()->interactable);
        EXPECT_FALSE(Player::Find("SelectLoginPopup/Apple")) << "nobody could sign in with it here";
        UiManager::Instance->GetPopup<SelectLoginPopup>()->Hide(nullptr);
        RunFrames(3);
    }
}

TEST_F(AccountSettingsTest, ALinkThatFailsIsToldInThePlayersLanguage) {
    player.Tap("SettingPanel/Google/Bind");
    // The reason is appended as a number to the translated sentence, and the row still offers the
    // link afterwards.
    ExpectNotice(LocalizeSystem::GetText(StringKey::Link_account_failed) + " (-4)");
    EXPECT_TRUE(Player::Find("SettingPanel/Google/Bind"));
}

TEST_F(AccountSettingsTest, AnAccountThatHasJustBeenLinkedIsNotOfferedAgain) {
    Connect();
    SignInAsGuest();
    player.Tap("SettingPanel/Account/Login");
    RunFrames(3);
    player.Tap("SelectLoginPopup/Google");
    // The reply arrives over the connection, so the end of loading is awaited before the frames in
    // which the popup goes away.
    RunUntil([] { return GameManager::Instance->loadingCount == 0; });
    RunFrames(30);
    EXPECT_FALSE(Player::Find("SelectLoginPopup"));
    EXPECT_FALSE(Player::Find("SettingPanel/Account/Login"));
    EXPECT_FALSE(Player::Find("SettingPanel/Google/Bind"));
}

// The server tells at the next sign-in what it knows.
TEST_F(AccountSettingsTest, ALinkWhoseReplyIsLostIsSeenOnceTheConnectionIsBack) {
    SignInAsGuest();
    player.Tap("SettingPanel/Account/Login");
    RunFrames(3);
    // Written by hand, as if the sign-in after the lost reply had told of the link. The login
    // popup is still open at this moment, so the tap below meets a choice that is already settled
    // and must end without a notice.
    AuthenticationServiceManager::LinkedId(NetworkKey::LoginGoogle) = AuthenticationService::PlayerId();
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    EXPECT_FALSE(Player::Find("SettingPanel/Google/Bind"));
    player.Tap("SelectLoginPopup/Google");
    RunFrames(30);
    EXPECT_FALSE(Player::Find("ConfirmPopup") || Player::Find("SelectLoginPopup"));
}
