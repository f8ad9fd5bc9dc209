/*
 * Follows the main menu through invitations, rejoined matches and refusals, and through the camera
 * and light that its screens switch. The tests play both sides: they tap the popups as the player
 * and answer as the server with Receive or ReceiveRefusal. The order of these messages is what
 * matters, because a room or a match may begin only after the right ones have come. IsWaiting
 * tells whether the menu still holds the player, so a path that has ended must leave it false.
 */
#include "game/lobby/main_menu_ui.h"

#include "game/data/account_records.h"
#include "game/data/inventory_records.h"
#include "game/data/room_records.h"
#include "game/lobby/lobby_panel.h"
#include "game/texts/confirm_popup.h"
#include "game/texts/warning_afk_popup.h"
#include "game/ui/input_popup.h"
#include "tests/game/lobby/lobby_test.h"
#include "tests/temporary_content.h"

class MainMenuTest : public LobbyTest {
protected:
    // The id is the 9 that OfferRejoin gives to the session as its match.
    static constexpr auto room = R"({"EC":0,"TId":9,"S":2,"P":[{"N":"Lan","TI":1}]})";

    MainMenuTest() {
        session->ResetRoomState();
        player->WE = {Share<ItemRecord>()};
        player->WE[0]->IsWeapon = true;
    }

    // A MatchId that is set before the lobby opens makes it ask whether to go back. The player is
    // left waiting for an answer, which the calling test has to play.
    void OfferRejoin() {
        session->MatchId = 9;
        EnterLobby();
        RunFrames(3);
        finger.Tap("ConfirmPopup/Confirm");
        EXPECT_TRUE(HasAsked(NetworkKey::EnterRoom));
        EXPECT_TRUE(IsWaiting());
    }
    // The number 5 and the password "12" are the ones that OpensRoom sends. The name carries a
    // tag, so the check looks only for the name itself.
    void AcceptInvitation() {
        Receive(NetworkKey::RoomInvitation, R"({"N":"<b>Minh","RID":5,"PS":"12"})");
        RunFrames(4);
        EXPECT_NE(TextOf("ConfirmPopup/Message").find("Minh"), std::string::npos);
        finger.Tap("ConfirmPopup/Confirm");
        RunFrames(10, 0.02f);
    }
    void CloseError() {
        RunFrames(4, 0.02f);
        finger.Tap("ConfirmPopup/Confirm");
        RunFrames(20, 0.02f);
        TakeLoggedErrors();
    }
    // This is a step and not just a question: it sends the room and then tells whether the menu
    // has opened it. A room that is not wanted must be ignored.
    bool OpensRoom() {
        Receive(NetworkKey::Room,
                R"({"EC":0,"TId":5,"M":"TEAM_DEATH_PRACTICE","P":[{"N":"Lan","TI":1}],"Password":"12"})");
        RunFrames(10, 0.02f);
        return bool(Player::Find("RoomPanel"));
    }
};

TEST_F(MainMenuTest, ScreensSwitchTheCameraByTurns) {
    EnterLobby();
    const auto menu = MainMenuUi::Instance;
    const auto eye = menu->object->Find("Eye");
    EXPECT_FALSE(eye->IsActive()) << "the lobby has a stage of its own";
    finger.Tap("LobbyPanel/Settings");
    RunFrames(4);
    EXPECT_TRUE(eye->IsActive());
    finger.Tap("SettingPanel/Back");
    RunFrames(4);
    EXPECT_FALSE(eye->IsActive());
    GamePopup::CloseAll(true);
    // The table below starts from a visible camera and would mean nothing otherwise.
    ASSERT_TRUE(eye->IsActive());
    struct Case {
        bool visible, isSeen;
    };
    // The calls add up: from 0 they give -1, -2, -1, 0, 1, 0, and the camera is on from 0 upwards.
    // So two screens that hide it must both let go, and the extra call with true makes up for the
    // last one with false.
    for (const auto& [visible, isSeen] :
         {Case{false, false}, {false, false}, {true, false}, {true, true}, {true, true}, {false, true}}) {
        menu->SetMainCameraVisible(visible);
        EXPECT_EQ(eye->IsActive(), isSeen);
    }
}

using LobbyLight = PlayerTest;

// Two menus stand in one scene, so each is found by its name and not through Instance. No lobby is
// needed, hence the simpler fixture.
TEST_F(LobbyLight, IsOnWhenMoreWantItThanNot) {
    const TemporaryContent content;
    content.Write("Menu.scene",
                  "Menu:\n  MainMenuUi  directionalLight = Lamp\n  Lamp:\n"
                  "Dark:\n  MainMenuUi  directionalLight = Lamp\n  Lamp:\n    active = false\n");
    BuildFromFile("Menu.scene", World::Scene());
    const auto expect = [](const char* name, std::vector<std::pair<bool, bool>> steps) {
        const auto menu = World::Scene().Find(name)->Get<MainMenuUi>();
        for (const auto& [visible, isOn] : steps) {
            menu->SetDirectionalLightVisible(visible);
            EXPECT_EQ(menu->object->Find("Lamp")->IsActive(), isOn);
        }
    };
    // The sum starts at 1 for a lamp that the scene has lit and at 0 for a dark one, and the light
    // is on above 0. Here it goes 0, -1, 0, 1, and in the dark menu 1, 0, -1, 0.
    expect("Menu", {{false, false}, {false, false}, {true, false}, {true, true}});
    expect("Dark", {{true, true}, {false, false}, {false, false}, {true, false}});
}

TEST_F(MainMenuTest, ANewAccountMakesACharacterFirst) {
    // Without player data the menu has to lead to the creation of a character instead of the
    // lobby.
    NetworkManager::PlayerData = nullptr;
    EnterLobby();
    EXPECT_TRUE(Player::Find("CreateCharacterPanel/Create"));
    EXPECT_FALSE(Player::Find("LobbyPanel"));
    EXPECT_FALSE(IsWaiting());
}

TEST_F(MainMenuTest, ARoomOpensOnlyForTheInvitationThatWasAccepted) {
    EnterLobby();
    AcceptInvitation();
    EXPECT_TRUE(HasAsked(NetworkKey::JoinRoom));
    ReceiveRefusal(NetworkKey::JoinRoom, R"({"EC":14,"EM":"gone"})");
    EXPECT_FALSE(IsWaiting());
    CloseError();
    // The refusal ends the acceptance, so a room that arrives afterwards must stay closed.
    EXPECT_FALSE(OpensRoom()) << "nobody has asked for this room";

    session->ResetRoomState();
    AcceptInvitation();
    Receive(NetworkKey::JoinRoom, R"({"EC":0})");
    // The join was granted, but the search that starts now outranks it, and the room that comes
    // late is ignored. The second toggle ends the search, so that the third round begins without
    // it.
    UiManager::Instance->GetPopup<LobbyPanel>()->ToggleAutoMatch();  // he goes another way
    Receive(NetworkKey::AutoMatch, R"({"EC":0})");
    EXPECT_FALSE(OpensRoom());
    UiManager::Instance->GetPopup<LobbyPanel>()->ToggleAutoMatch();

    AcceptInvitation();
    // An answer about leaving that comes between the acceptance and the grant must not cancel the
    // join.
    Receive(NetworkKey::LeaveRoom, R"({"EC":0})");
    Receive(NetworkKey::JoinRoom, R"({"EC":0})");
    EXPECT_TRUE(IsWaiting()) << "he could open another one";
    EXPECT_TRUE(OpensRoom());
    EXPECT_EQ(session->RoomInfoRespondData->Password, "12");
}

TEST_F(MainMenuTest, NobodyFollowsAnInvitationWithAWornOutWeapon) {
    EnterLobby();
    // The weapon is spoilt only after the lobby has opened, so it is the accepted invitation that
    // has to notice it.
    player->WE[0]->UT = static_cast<int>(UnitType::WearsOut);
    Asked();
    AcceptInvitation();
    EXPECT_FALSE(HasAsked(NetworkKey::JoinRoom));
    EXPECT_FALSE(IsWaiting());
    EXPECT_EQ(TextOf("ConfirmPopup/Message"), LobbyPanel::CheckEquipmentForMatch(*player).text);
}

TEST_F(MainMenuTest, WhoLeavesAMatchAsksWhatIsLeftOfHisThings) {
    EnterLobby();
    // The same call is made from two scenes, and only a player who leaves from Gameplay asks for
    // his inventory. The notes are emptied first, so that older questions do not count.
    const auto asksAfterLeaving = [this](SceneType scene) {
        Asked();
        SceneState::CurrentSceneType = scene;
        session->LeaveRoom(LeaveRoomRequest::LeaveRoomType_LoadDataGameplayFailed, {});
        return HasAsked(NetworkKey::Inventory);
    };
    EXPECT_TRUE(asksAfterLeaving(SceneType::Gameplay)) << "the last use may not be confirmed yet";
    EXPECT_FALSE(asksAfterLeaving(SceneType::Main_Menu));
}

TEST_F(MainMenuTest, WhoWasTakenOutOfAMatchBecauseHeWasAwayReadsSo) {
    // There is no menu yet that could show a message, so the reason has to be kept until the lobby
    // opens.
    GameManager::Instance->LeaveMatchForAfk();
    EnterLobby();
    RunFrames(4);
    EXPECT_EQ(TextOf("ConfirmPopup/Message"), LocalizeSystem::GetText(StringKey::Has_left_idle));
}

TEST_F(MainMenuTest, AnInvitationWaitsForTheAnswerToAnotherQuestion) {
    EnterLobby();
    const auto isAskedBy = [](const std::string& name) {
        return TextOf("ConfirmPopup/Message").find(name) != std::string::npos;
    };
    Receive(NetworkKey::RoomInvitation, R"({"N":"Minh","RID":5})");
    RunFrames(4, 0.02f);
    // The second invitation must neither replace the open question nor get lost. It is asked once
    // the first has been declined.
    Receive(NetworkKey::RoomInvitation, R"({"N":"Ploy","RID":6})");
    RunFrames(4);
    EXPECT_TRUE(isAskedBy("Minh"));
    EXPECT_EQ(TextOf("ConfirmPopup/Title/Label"), "Custom room") << "nobody is warned of a friend";
    finger.Tap("ConfirmPopup/Cancel");
    RunFrames(30, 0.02f);
    EXPECT_TRUE(isAskedBy("Ploy"));
    // A third one comes just before the player accepts the second. Accepting drops it for good, so
    // it must not turn up even after the room has opened.
    Receive(NetworkKey::RoomInvitation, R"({"N":"Bao","RID":7})");
    finger.Tap("ConfirmPopup/Confirm");
    RunFrames(30, 0.02f);
    EXPECT_FALSE(Player::Find("ConfirmPopup")) << "he is on his way to Ploy";
    EXPECT_TRUE(OpensRoom());
    RunFrames(30, 0.02f);
    EXPECT_FALSE(Player::Find("ConfirmPopup"));
}

TEST_F(MainMenuTest, AnInvitationDoesNotCoverADialogThatThePlayerTypesIn) {
    EnterLobby();
    UiManager::Instance->ShowPopup<InputPopup>();
    RunFrames(10, 0.02f);
    // The invitation is held back while the input dialog is open and asked after it closes.
    Receive(NetworkKey::RoomInvitation, R"({"N":"Minh","RID":5})");
    RunFrames(10, 0.02f);
    EXPECT_FALSE(Player::Find("ConfirmPopup"));
    finger.Tap("InputPopup/Cancel");
    RunFrames(30, 0.02f);
    EXPECT_NE(TextOf("ConfirmPopup/Message").find("Minh"), std::string::npos);
}

TEST_F(MainMenuTest, NoQuestionHidesThatAnotherDeviceHasTakenOver) {
    // This alone would bring up the question about rejoining. The message about the other device
    // has to be the one on top.
    session->MatchId = 9;
    EnterLobby();
    Receive(NetworkKey::SessionTakenOver, "{}");
    RunFrames(4, 0.02f);
    EXPECT_EQ(TextOf("ConfirmPopup/Message"),
              LocalizeSystem::GetText(StringKey::Confirm_login_in_other_device));
}

TEST_F(MainMenuTest, AMatchBeginsOnlyWithoutAnError) {
    EnterLobby();
    Receive(NetworkKey::Room, room);
    Receive(NetworkKey::MatchCountdown, R"({"EC":7})");
    TakeLoggedErrors();
    // -1 stands for no match, and 0 is already a valid map. The countdown with an error must leave
    // the -1 in place.
    EXPECT_EQ(GameManager::MapIndex, -1);
    Receive(NetworkKey::Room, room);
    Receive(NetworkKey::MatchCountdown, R"({"EC":0,"MI":0})");
    EXPECT_EQ(GameManager::MapIndex, 0);
}

TEST_F(MainMenuTest, AnInvitationThatCameBeforeTheLobbyIsAskedThereOnce) {
    // No menu is there to ask yet, so the session keeps the invitation. It has to be cleared once
    // it has been asked.
    Receive(NetworkKey::RoomInvitation, R"({"N":"Minh","RID":5})");
    EnterLobby();
    RunFrames(10, 0.02f);
    EXPECT_NE(TextOf("ConfirmPopup/Message").find("Minh"), std::string::npos);
    EXPECT_FALSE(session->RoomInvitationRespondData) << "the next visit would ask again";
}

TEST_F(MainMenuTest, ARejoinedMatchBeginsWhenTheTeamIsKnown) {
    OfferRejoin();
    // The team alone is not enough. After the room has come, the refusal with code 51 neither ends
    // the wait nor counts as a failure, and the next message about the team starts the match.
    Receive(NetworkKey::TeamChanged, R"({"N":"Lan","TI":1})");
    EXPECT_EQ(GameManager::MapIndex, -1) << "the room is missing";
    Receive(NetworkKey::Room, room);
    ReceiveRefusal(NetworkKey::EnterRoom, R"({"EC":51})");
    EXPECT_TRUE(IsWaiting());
    Receive(NetworkKey::TeamChanged, R"({"N":"Lan","TI":1})");
    EXPECT_EQ(GameManager::MapIndex, 0);
    EXPECT_FALSE(IsWaiting());
}

TEST_F(MainMenuTest, AFailedRejoinEndsTheWaitAndSaysSo) {
    OfferRejoin();
    // Two refusals arrive for one attempt, yet only one message may show. Closing it must not
    // start another attempt.
    ReceiveRefusal(NetworkKey::Room, R"({"EC":33,"EM":"not now"})");
    ReceiveRefusal(NetworkKey::EnterRoom, R"({"EC":33,"EM":"not now"})");
    EXPECT_FALSE(IsWaiting());
    CloseError();
    EXPECT_FALSE(Player::Find("ConfirmPopup")) << "it is said once";
    EXPECT_FALSE(HasAsked(NetworkKey::EnterRoom));
}

TEST_F(MainMenuTest, WhoRejoinsTooLateIsToldThatTheMatchWasOver) {
    OfferRejoin();
    // Code 14 is treated apart from the 33 above: the match is over, so closing the message leads
    // to the Loading scene instead of back to the lobby.
    ReceiveRefusal(NetworkKey::EnterRoom, R"({"EC":14,"EM":"gone"})");
    RunFrames(4, 0.02f);
    EXPECT_EQ(TextOf("ConfirmPopup/Message"), LocalizeSystem::GetText(StringKey::The_match_was_over));
    CloseError();
    EXPECT_EQ(SceneState::CurrentSceneType, SceneType::Loading)
        << "he signs in anew, and sees what it has paid";
}

TEST_F(MainMenuTest, WhoDeclinesAMatchThatIsOverSignsInAnewToo) {
    session->MatchId = 9;
    EnterLobby();
    RunFrames(2);
    finger.Tap("ConfirmPopup/Cancel");
    // Declining leaves the match, and the same code 14 as an answer to that also leads to the
    // Loading scene.
    ReceiveRefusal(NetworkKey::LeaveRoom, R"({"EC":14})");
    RunFrames(4, 0.02f);
    EXPECT_EQ(SceneState::CurrentSceneType, SceneType::Loading);
    TakeLoggedErrors();
}

TEST_F(MainMenuTest, ARejoinWithoutARoomCanBeTriedAgain) {
    OfferRejoin();
    Receive(NetworkKey::EnterRoom, R"({"EC":0})");
    // The entry was granted, but no room follows. After nine frames of 1 the menu still waits, and
    // two more end the wait.
    RunFrames(9, 1);
    EXPECT_TRUE(IsWaiting());
    RunFrames(2, 1);
    EXPECT_FALSE(IsWaiting());
    // A room that comes after the wait has ended must not open. Confirming the message then sends
    // the request to enter once more.
    EXPECT_FALSE(OpensRoom());
    Asked();
    CloseError();
    EXPECT_TRUE(HasAsked(NetworkKey::EnterRoom));
}

TEST_F(MainMenuTest, FriendsComeBackToTheirRoomForTheNextMatch) {
    // The wish for the next battle carries a room here, so the lobby joins it with its number and
    // password instead of searching for a match. The answer "{}" without an error code counts as
    // granted.
    ScoreboardPanel::RequestNextBattle(Share(RoomRecord{.TId = 5, .Password = "12"}));
    EnterLobby();
    RunFrames(10, 0.02f);
    const auto asked = FromJson<JoinRoomRequest>(AskedFor(NetworkKey::JoinRoom));
    EXPECT_EQ(asked.RID, 5);
    EXPECT_EQ(asked.PS, "12");
    Receive(NetworkKey::JoinRoom, "{}");
    EXPECT_TRUE(OpensRoom());
    EXPECT_FALSE(LobbyPanel::IsAutoMatching);
}
