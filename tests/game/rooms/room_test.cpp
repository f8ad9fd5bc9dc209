/*
 * Plays the server for everything around a friends' room: entering, teams, starting, settings,
 * invitations, chat and lost connections. Enter goes through RoomEntrance and answers with a room,
 * upon which the game itself asks for a team, and TakeTeam grants that request. Most tests begin
 * with these two calls in this order and then send further messages, tap, and check the screen or
 * the next request. Names tell the players apart, and "Lan" is the one who plays here.
 */
#include "engine/canvas/input_field.h"
#include "engine/draw/screen.h"
#include "game/data/friend_records.h"
#include "game/data/match_records.h"
#include "game/data/room_records.h"
#include "game/lobby/lobby_panel.h"
#include "game/rooms/room_entrance.h"
#include "game/rooms/room_panel.h"
#include "game/rooms/setting_room_panel.h"
#include "game/social/game_server_friends.h"
#include "game/texts/confirm_popup.h"
#include "game/texts/network_error_code.h"
#include "game/texts/private_room.h"
#include "game/texts/toast_manager.h"
#include "game/ui/confirm_popup.h"
#include "tests/game/chat/fake_chat.h"
#include "tests/game/lobby/lobby_test.h"

namespace {

/// Lan enters the room of Ada, who plays in team 1.
class RoomTest : public LobbyTest {
protected:
    // The weapon is needed to play: without any, creating a room is refused with Error_Code_10, as
    // a test below checks.
    RoomTest() {
        player->WE = {Share<ItemRecord>()};
        player->WE[0]->IsWeapon = true;
        EnterLobby();
    }
    // The channel name is static and would otherwise be carried into the next test.
    ~RoomTest() override { RoomPanel::RoomChatChannelName.clear(); }

    // The server answers in two steps, first the consent and then the room itself. Both must come
    // before the panel opens. A player without "TI" has no team yet, so by default the game's
    // request for one is still open when this returns.
    void Enter(const std::string& players = R"({"N":"Ada","TI":1},{"N":"Lan"})", const char* host = "Ada") {
        RoomEntrance::Instance->Enter(NetworkKey::JoinRoom, JoinRoomRequest{.RID = 9, .PS = "12"});
        Receive(NetworkKey::JoinRoom, R"({"EC":0})");
        Receive(NetworkKey::Room, Join(R"({"EC":0,"TId":9,"M":"TEAM_DEATH_PRACTICE","Password":"12","H":")",
                                       host, R"(","P":[)", players, "]}"));
        RunFrames(20, 0.02f);
        TakeLoggedErrors();  // nobody carries a weapon
    }
    // The answer names no team, so player->TI can only come from the request that the game made
    // before. A request for the wrong team therefore fails here.
    void TakeTeam(int team) {
        Receive(NetworkKey::ChangeTeam, R"({"EC":0,"S":0})");
        EXPECT_EQ(player->TI, team);
        RunFrames(20, 0.02f);
    }
    static std::string NameIn(const char* place) { return TextOf(place + std::string("/Player/Name")); }
    // Hides the function of the base class, so that NameIn can pass a composed string.
    static std::string TextOf(const std::string& control) { return LobbyTest::TextOf(control.c_str()); }
    static std::string SaidByToast() { return TextOf("Toast/Message"); }
};

TEST_F(RoomTest, OnlyTheRoomThatWasAskedForOpensAndOnlyInTime) {
    LobbyPanel::IsAutoMatching = true;
    RoomEntrance::Instance->Enter(NetworkKey::JoinRoom, JoinRoomRequest{.RID = 9});
    // Room 8 comes from the automatic search while the player waits for room 9, so it must be left
    // and not kept in the session.
    Receive(NetworkKey::Room, R"({"EC":0,"TId":8,"S":1,"P":[{"N":"Lan","TI":1}]})");  // found meanwhile
    Receive(NetworkKey::LeaveRoom, R"({"EC":0})");
    // Clears the requests made so far, or the check for LeaveRoom below could be met by the one
    // for room 8.
    Asked();
    EXPECT_FALSE(session->RoomInfoRespondData);
    // 80 frames of 0.1 seconds are eight seconds, by which time the entrance must have given up.
    RunFrames(80, 0.1f);  // the server is slow
    EXPECT_FALSE(IsWaiting());
    EXPECT_TRUE(HasAsked(NetworkKey::LeaveRoom)) << "the others would wait for him";
    // Consent and room arrive after that and must no longer open anything.
    Receive(NetworkKey::JoinRoom, R"({"EC":0})");
    Receive(NetworkKey::Room, R"({"EC":0,"TId":9,"P":[{"N":"Lan"}]})");
    RunFrames(20, 0.02f);
    EXPECT_FALSE(Player::Find("RoomPanel"));
    Receive(NetworkKey::LeaveRoom, R"({"EC":0})");
    GamePopup::GetTop()->CloseImmediately();

    // Now the consent is in time but the room is missing, which has to end in the same way.
    RoomEntrance::Instance->Enter(NetworkKey::JoinRoom, JoinRoomRequest{.RID = 9});
    Receive(NetworkKey::JoinRoom, R"({"EC":0})");  // but the room itself does not come
    Asked();
    RunFrames(80, 0.1f);
    EXPECT_FALSE(IsWaiting());
    EXPECT_TRUE(HasAsked(NetworkKey::LeaveRoom));
    Receive(NetworkKey::LeaveRoom, R"({"EC":0})");
    GamePopup::GetTop()->CloseImmediately();
    // Neither failure may leave something behind that blocks a proper entry.
    Enter();
    EXPECT_TRUE(Player::Find("RoomPanel"));
}

// Ada makes it one against none, so team 2 is asked for first. When that is refused, the other
// team is tried without a tap.
TEST_F(RoomTest, PutsThePlayerIntoTheSmallerTeam) {
    Enter();
    EXPECT_EQ(AskedFor(NetworkKey::ChangeTeam), R"({"TI":2})");
    EXPECT_TRUE(IsWaiting());
    ReceiveRefusal(NetworkKey::ChangeTeam, R"({"EC":18})");  // somebody was faster
    EXPECT_EQ(AskedFor(NetworkKey::ChangeTeam), R"({"TI":1})");
    TakeTeam(1);
    EXPECT_FALSE(IsWaiting());
    EXPECT_EQ(NameIn("Blue1"), "Ada");
    EXPECT_EQ(NameIn("Blue2"), "Lan");

    EXPECT_FALSE(Player::Find("RoomPanel/Blue3/ChangeTeam")) << "it is his own team";
    finger.Tap("RoomPanel/Red2/ChangeTeam");
    EXPECT_EQ(AskedFor(NetworkKey::ChangeTeam), R"({"TI":2})");
    TakeTeam(2);
    // The tap was on Red2, but a team fills from its first place, so Lan appears in Red1.
    EXPECT_EQ(NameIn("Red1"), "Lan");
    EXPECT_EQ(session->RoomInfoRespondData->Password, "12");
}

// Ada is in team 1. Going down the list, Bob would fill team 2, which makes it one against one,
// and Lan is next and takes team 1. Asking for team 2 because it is empty now would put both
// there.
TEST_F(RoomTest, TeamsAreEvenAlsoWhenSeveralComeAtOnce) {
    Enter(R"({"N":"Ada","TI":1},{"N":"Bob"},{"N":"Lan"},{"N":"Cem"})");
    EXPECT_EQ(AskedFor(NetworkKey::ChangeTeam), R"({"TI":1})") << "Bob takes the other one";
}

TEST_F(RoomTest, TheHostStartsWhenEverybodyIsReady) {
    Enter(R"({"N":"Lan"})", "Lan");
    TakeTeam(1);
    finger.Tap("RoomPanel/Start");
    EXPECT_EQ(SaidByToast(), LocalizeSystem::GetText(StringKey::Toast_not_enough_player));
    Receive(NetworkKey::PlayerJoined, R"({"N":"Bob","TI":2})");
    // Bob's arrival logs errors, which are taken here because they do not matter to this test.
    TakeLoggedErrors();
    finger.Tap("RoomPanel/Start");
    EXPECT_EQ(SaidByToast(), LocalizeSystem::GetText(StringKey::Toast_have_player_not_ready));
    EXPECT_FALSE(HasAsked(NetworkKey::StartMatch));
    Receive(NetworkKey::ReadyChanged, R"({"N":"Bob","SR":true})");
    finger.Tap("RoomPanel/Start");
    EXPECT_TRUE(HasAsked(NetworkKey::StartMatch));
    // The button is gone while the request is open, which prevents a second one, and a refusal has
    // to bring it back.
    EXPECT_FALSE(Player::Find("RoomPanel/Start"));
    ReceiveRefusal(NetworkKey::StartMatch, R"({"EC":17})");
    EXPECT_TRUE(Player::Find("RoomPanel/Start"));
}

TEST_F(RoomTest, TheHostIsAskedBeforeAMatchWithoutEnemies) {
    Enter(R"({"N":"Lan"},{"N":"Bob","TI":1,"SR":true})", "Lan");
    TakeTeam(2);
    // Bob follows Lan into team 2 and team 1 is empty. Everybody is ready, so the popup is the one
    // thing between the tap and the start.
    Receive(NetworkKey::TeamChanged, R"({"N":"Bob","TI":2})");
    finger.Tap("RoomPanel/Start");
    RunFrames(20, 0.02f);
    EXPECT_FALSE(HasAsked(NetworkKey::StartMatch));
    finger.Tap("ConfirmPopup/Confirm");
    EXPECT_TRUE(HasAsked(NetworkKey::StartMatch));
}

TEST_F(RoomTest, TheMenuIsAboutAPlayerNotAboutAPlace) {
    Enter(R"({"N":"Lan"},{"N":"Bob","TI":2},{"N":"Cem","TI":2})", "Lan");
    TakeTeam(1);
    // Bob is Red1 and Cem is Red2. Tapping the second while the menu of the first is open must
    // lead to a usable menu, not just close it.
    finger.Tap("RoomPanel/Red1");
    RunFrames(20, 0.02f);
    finger.Tap("RoomPanel/Red2");
    RunFrames(20, 0.02f);
    EXPECT_TRUE(Player::Find("RoomPanel/Menu/Kick"));
    finger.Tap("RoomPanel/Lower/Map");
    finger.Tap("RoomPanel/Red1");
    RunFrames(20, 0.02f);
    finger.Tap("RoomPanel/Menu/Kick");
    RunFrames(20, 0.02f);
    Asked();
    // Bob leaves between the choice and its confirmation, and Cem moves up to Red1. The request
    // must still name Bob, or the host would throw out the wrong player.
    Receive(NetworkKey::PlayerLeft, R"({"N":"Bob","H":"Lan"})");
    EXPECT_EQ(NameIn("Red1"), "Cem");
    EXPECT_FALSE(Player::Find("RoomPanel/Menu"));
    finger.Tap("ConfirmPopup/Confirm");
    EXPECT_EQ(AskedFor(NetworkKey::KickPlayer), R"({"N":"Bob"})");
    ReceiveRefusal(NetworkKey::KickPlayer, R"({"EC":1})");
    RunFrames(20, 0.02f);
    EXPECT_TRUE(Player::Find("ConfirmPopup/Message")) << "he reads why it was not done";
}

TEST_F(RoomTest, TheMenuStaysBesideItsPlayerWhenThePhoneIsFolded) {
    Enter(R"({"N":"Lan"},{"N":"Bob","TI":2})", "Lan");
    TakeTeam(1);
    finger.Tap("RoomPanel/Red1");
    RunFrames(20, 0.02f);
    const auto placeOf = [](const char* part) {
        return Player::Find(part)->Get<RectTransform>()->ScreenRect().Center();
    };
    // The distance between the menu and its player is compared, as both may move when the screen
    // changes.
    const Vec2 before = placeOf("RoomPanel/Menu") - placeOf("RoomPanel/Red1");
    Screen::height = 1440;
    RunFrames(3);
    const Vec2 after = placeOf("RoomPanel/Menu") - placeOf("RoomPanel/Red1");
    EXPECT_NEAR(after.x, before.x, 1);
    EXPECT_NEAR(after.y, before.y, 1);
    // The height is shared by all tests, so it is set back.
    Screen::height = 1080;
}

TEST_F(RoomTest, OthersFollowTheHost) {
    // The menu offers to add a friend, which needs these two components in the world.
    const auto friends = Object::Create("friends");
    friends->Add<GameServerFriends>();
    friends->Add<FriendManager>();
    Enter();
    TakeTeam(2);
    finger.Tap("RoomPanel/Blue1");
    RunFrames(20, 0.02f);
    EXPECT_TRUE(Player::Find("Menu/AddFriend"));
    EXPECT_FALSE(Player::Find("Menu/Kick"));
    // A second tap on the same player closes the menu, as does a tap on something else further
    // down.
    finger.Tap("RoomPanel/Blue1");
    EXPECT_FALSE(Player::Find("RoomPanel/Menu"));
    finger.Tap("RoomPanel/Blue1");
    finger.Tap("RoomPanel/Lower/Map");
    EXPECT_FALSE(Player::Find("RoomPanel/Menu"));
    finger.Tap("RoomPanel/Blue1");
    RunFrames(20, 0.02f);
    finger.Tap("Menu/AddFriend");
    // Adding a friend was the only entry for someone who is not the host, so the menu closes with
    // it.
    EXPECT_FALSE(Player::Find("RoomPanel/Menu")) << "nothing is left in it";

    Receive(NetworkKey::RoomSettingsChanged, R"({"GID":"OCCUPY_PRACTICE","MID":1,"PS":"77"})");
    EXPECT_EQ(TextOf("RoomPanel/Map/Name"), "Shipwreck Island");
    finger.Tap("RoomPanel/Ready");
    Receive(NetworkKey::Ready, R"({"EC":0})");
    // Being ready does not give a guest the host's part. That comes with the next message, whose
    // "H" makes Lan the host.
    EXPECT_FALSE(Player::Find("RoomPanel/Go"));
    Receive(NetworkKey::PlayerLeft, R"({"N":"Ada","H":"Lan"})");
    EXPECT_TRUE(Player::Find("RoomPanel/Start"));
    EXPECT_NE(TextOf("RoomPanel/Facts/Host/Text").find("Lan"), std::string::npos);

    finger.Tap("RoomPanel/Blue3/ChangeTeam");
    // Lan is sent away while his change of team is still unanswered. The refusal that follows must
    // not replace the message that he was removed.
    Receive(NetworkKey::PlayerLeft, R"({"N":"Lan","H":"Bob"})");
    ReceiveRefusal(NetworkKey::ChangeTeam, R"({"EC":14})");
    RunFrames(30, 0.02f);
    EXPECT_EQ(TextOf("ConfirmPopup/Message"),
              LocalizeSystem::GetText(StringKey::Confirm_have_been_kick_out_room));
    EXPECT_TRUE(Player::Find("LobbyPanel"));
    EXPECT_FALSE(session->RoomInfoRespondData) << "he can be invited again";
}

TEST_F(RoomTest, ANewHostChangesTheMapAndKeepsThePassword) {
    Enter(R"({"N":"Lan"})", "Lan");
    TakeTeam(1);
    finger.Tap("RoomPanel/Map/Change");
    RunFrames(20, 0.02f);
    // The password in use is filled in, and so it goes along when only the map is changed.
    EXPECT_EQ(Player::Find("SettingRoomPanel/Input")->Get<InputField>()->text, "12");
    Asked();
    finger.Tap("SettingRoomPanel/Save");  // nothing has changed
    RunFrames(20, 0.02f);
    EXPECT_FALSE(HasAsked(NetworkKey::RoomSettings));
    finger.Tap("RoomPanel/Map/Change");
    RunFrames(20, 0.02f);
    finger.Tap("SettingRoomPanel/Modes/Zone");
    RunFrames(20, 0.02f);
    finger.Tap("SettingRoomPanel/MapCard");  // the last one
    finger.Tap("SettingRoomPanel/Save");
    // Changing the mode and the map sends all three settings together. An omitted password would
    // not show whether the old one is kept.
    EXPECT_EQ(AskedFor(NetworkKey::RoomSettings), R"({"GID":"CONTENTION_PRACTICE","MID":1,"PS":"12"})");
    Receive(NetworkKey::RoomSettings, R"({"EC":0})");
    RunFrames(20, 0.02f);
    EXPECT_EQ(TextOf("RoomPanel/Map/Name"), "Old China Town at Night");

    finger.Tap("RoomPanel/Map/Change");
    RunFrames(20, 0.02f);
    // The room vanishes under the open settings. Save then has nothing to apply to and simply
    // closes them.
    session->ResetRoomState();  // the connection was lost for a moment
    finger.Tap("SettingRoomPanel/Save");
    RunFrames(20, 0.02f);
    EXPECT_FALSE(Player::Find("SettingRoomPanel"));
    // Opened for editing without a room, the panel has to close by itself.
    UiManager::Instance->ShowPopup<SettingRoomPanel>({.data = SettingRoomPanel::OpenModeEdit});
    RunFrames(20, 0.02f);
    EXPECT_FALSE(Player::Find("SettingRoomPanel"));
}

TEST_F(RoomTest, SpeaksTheLanguageThatWasChosenInTheSettings) {
    Enter();
    TakeTeam(2);
    const auto english = TextOf("RoomPanel/Facts/Number/Text");
    finger.Tap("RoomPanel/Settings");
    RunFrames(20, 0.02f);
    // The language changes while the room lies behind the settings, so its texts must be written
    // anew when it is revealed.
    SaveLoadData::Data.CurrentLanguageType = LanguageType::Vietnamese;
    LocalizeSystem::ApplyLanguage();
    finger.Tap("SettingPanel/Back");
    RunFrames(20, 0.02f);
    EXPECT_NE(TextOf("RoomPanel/Facts/Number/Text"), english);
    // Saved data and texts are shared, and other tests compare English words.
    SaveLoadData::Data.CurrentLanguageType = LanguageType::English;
    LocalizeSystem::ApplyLanguage();
}

TEST_F(RoomTest, IsOnlyMadeByWhoCanPlay) {
    UiManager::Instance->ShowPopup<SettingRoomPanel>({.data = SettingRoomPanel::OpenModeCreate});
    RunFrames(20, 0.02f);
    // Presses Create, expects the given reason, and closes the popup so that the button can be
    // reached again. No request may have been sent.
    const auto expectRefusal = [&](TextKey reason) {
        finger.Tap("SettingRoomPanel/Create");
        RunFrames(20, 0.02f);
        EXPECT_EQ(TextOf("ConfirmPopup/Message"), LocalizeSystem::GetText(reason));
        UiManager::Instance->GetPopup<ConfirmPopup>()->Close(false);
        EXPECT_FALSE(HasAsked(NetworkKey::CreateRoom));
    };
    GameData::LoadGameplayDataState = GameData::LoadGameplayDataState_LoadFailed;
    expectRefusal(StringKey::Loading_data_gameplay_failed);
    GameData::LoadGameplayDataState = GameData::LoadGameplayDataState_LoadSuccess;
    // Takes the weapons away and keeps them, so that only this one condition fails. They are put
    // back before the attempt that succeeds.
    const auto weapons = std::exchange(player->WE, {});
    expectRefusal(StringKey::Error_Code_10);
    player->WE = weapons;
    finger.Tap("SettingRoomPanel/Create");
    EXPECT_EQ(AskedFor(NetworkKey::CreateRoom), R"({"GID":"TEAM_DEATH_PRACTICE","MID":0,"PS":""})");
    Receive(NetworkKey::Room, R"({"EC":0,"TId":9,"M":"TEAM_DEATH_PRACTICE","H":"Lan","P":[{"N":"Lan"}]})");
    RunFrames(20, 0.02f);
    EXPECT_TRUE(Player::Find("RoomPanel/Start"));
    TakeTeam(1);
    // The name is Lan's own, so he is out of the room. The lobby must come up and not the settings
    // from which the room was made.
    Receive(NetworkKey::PlayerLeft, R"({"N":"Lan"})");
    RunFrames(30, 0.02f);
    EXPECT_TRUE(Player::Find("LobbyPanel")) << "the settings have made room";
}

// The second invitation waits until the first is answered, and a refusal must move the queue on as
// well. The toast names Cem, whose invitation was the one accepted.
TEST_F(RoomTest, InvitesOneFriendAfterTheOther) {
    Enter();
    TakeTeam(2);
    const auto panel = UiManager::Instance->GetPopup<RoomPanel>();
    for (const auto& [id, name] : {std::pair(1, "Bob"), {2, "Cem"}}) {
        const auto person = Share<FriendRecord>();
        person->UID = id;
        person->FN = name;
        panel->Invite(person);
    }
    EXPECT_EQ(AskedFor(NetworkKey::InviteFriend), R"({"UID":1})");
    ReceiveRefusal(NetworkKey::InviteFriend, R"({"EC":40})");
    EXPECT_EQ(AskedFor(NetworkKey::InviteFriend), R"({"UID":2})");
    Receive(NetworkKey::InviteFriend, R"({"EC":0})");
    EXPECT_EQ(SaidByToast(), "Cem has been invited.");
}

// A thumb may miss the button of a friend.
TEST_F(RoomTest, ATapOnTheListOfFriendsLeavesItOpen) {
    Enter();
    TakeTeam(2);
    finger.Tap("RoomPanel/Red2/Invite");
    RunFrames(20, 0.02f);
    finger.Tap("RoomPanel/Friends/Sheet");
    EXPECT_TRUE(Player::Find("RoomPanel/Friends"));
    // The veil around the sheet is what closes the list.
    finger.Tap("RoomPanel/Friends/Veil");
    EXPECT_FALSE(Player::Find("RoomPanel/Friends"));
}

TEST_F(RoomTest, WhoMovesUpInTheListOfFriendsIsNotInvitedByATapForAnother) {
    Enter();
    TakeTeam(2);
    const auto panel = UiManager::Instance->GetPopup<RoomPanel>();
    panel->OpenInviteList();
    const auto sheet = panel->object->Find("Friends/Sheet");
    // Makes the presence of a friend who is online at the given place, such as the lobby or a
    // match.
    const auto isIn = [](int place) {
        return Share(FriendPresence{Availability::Online, {}, Share(FriendActivity{.Status = place})});
    };
    Shared<FriendRecord> friends[2];
    for (int id = 0; auto& person : friends) {
        person = Share<FriendRecord>();
        person->UID = ++id;
        person->CurrentPresence = isIn(FriendActivity::Status_Lobby);
        // The rows are cloned by hand from the template in the sheet, so the order is fixed:
        // friend 1 above friend 2.
        Clone(sheet->Find("InviteRow")->Get<InviteFriendElement>(), sheet->Find("List/Rows"))
            ->SetFriend(panel, person);
    }
    RunFrames(20, 0.02f);
    // Friend 1 enters a match and friend 2 moves up to his place. The tap that follows at once was
    // meant for friend 1 and must do nothing, while the same tap 0.4 seconds later invites friend
    // 2.
    friends[0]->UpdatePresenceData(isIn(FriendActivity::Status_InGame));
    finger.Tap("InviteRow/Invite");
    EXPECT_FALSE(HasAsked(NetworkKey::InviteFriend));
    RunFrames(20, 0.02f);
    finger.Tap("InviteRow/Invite");
    EXPECT_TRUE(HasAsked(NetworkKey::InviteFriend));
    // With friend 2 invited as well, nobody is left to invite, and the status text has to say so.
    Player::Find("InviteRow")->Get<InviteFriendElement>()->OnInvited(friends[1], true);
    EXPECT_EQ(TextOf("RoomPanel/Friends/Sheet/Status"),
              LocalizeSystem::GetText(StringKey::All_friend_is_offline));
}

TEST_F(RoomTest, ADeadChatKeepsNobodyInTheRoom) {
    const auto chat = Object::Create("chat");
    chat->Add<FakeChat>();
    chat->Add<VivoxManager>();  // never gets a session
    Enter();
    TakeTeam(2);
    EXPECT_EQ(RoomPanel::RoomChatChannelName, "Room_Chat_9");
    finger.Tap("RoomPanel/Back");
    Receive(NetworkKey::LeaveRoom, R"({"EC":0})");
    // After three seconds the game still waits for the chat to end, although the server has
    // confirmed the leaving. After six it must have given up, or the player would be stuck.
    RunFrames(30, 0.1f);
    EXPECT_TRUE(IsWaiting());
    RunFrames(30, 0.1f);
    EXPECT_FALSE(IsWaiting());
    EXPECT_FALSE(Player::Find("RoomPanel"));
}

TEST_F(RoomTest, WhoLosesHisConnectionComesBackToItAndToWhatHeWasDoing) {
    Enter(R"({"N":"Ada","TI":1},{"N":"Lan"})", "Lan");
    TakeTeam(2);
    finger.Tap("RoomPanel/Change");
    RunFrames(20, 0.02f);
    finger.Tap("SettingRoomPanel/Modes/Zone");
    session->ResetRoomState();
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    // Only a part of the request is compared, so further fields in it do not matter. The password
    // has to be remembered, since the session has just lost the room.
    EXPECT_NE(AskedFor(NetworkKey::JoinRoom).find(R"("RID":9,"PS":"12")"), std::string::npos);
    Receive(NetworkKey::JoinRoom, R"({"EC":0})");
    Receive(
        NetworkKey::Room,
        R"({"EC":0,"TId":9,"M":"TEAM_DEATH_PRACTICE","Password":"12","H":"Lan","P":[{"N":"Lan","TI":2}]})");
    TakeTeam(2);
    TakeLoggedErrors();  // nobody carries a weapon
    // The choice of Zone was made before the connection was lost and must still be there. No map
    // was tapped, hence MID 0.
    finger.Tap("SettingRoomPanel/Save");
    EXPECT_EQ(AskedFor(NetworkKey::RoomSettings), R"({"GID":"CONTENTION_PRACTICE","MID":0,"PS":"12"})");
}

TEST_F(RoomTest, OthersNeedNotWaitForWhoPutsHisPhoneAway) {
    Enter();
    TakeTeam(2);
    Asked();
    World::ChangePause(true);
    EXPECT_TRUE(HasAsked(NetworkKey::PlayerIdle));
    // Coming back sends no such message.
    World::ChangePause(false);
    EXPECT_FALSE(HasAsked(NetworkKey::PlayerIdle));
}

TEST_F(RoomTest, WhoWasReadyIsSoWhenHeComesBackToIt) {
    Enter();
    TakeTeam(2);
    EXPECT_FALSE(Player::Find("Ready/Tick"));
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    Receive(NetworkKey::JoinRoom, R"({"EC":0})");
    // The room says that Lan is ready but gives him no team. The tick must follow the server's
    // word, while the team is asked for again.
    Receive(NetworkKey::Room, R"({"EC":0,"TId":9,"H":"Ada","P":[{"N":"Ada","TI":1},{"N":"Lan","SR":true}]})");
    TakeTeam(2);
    TakeLoggedErrors();  // nobody carries a weapon
    EXPECT_TRUE(Player::Find("Ready/Tick"));
    EXPECT_EQ(TextOf("RoomPanel/Waiting"), "Ada starts the match.");
}

TEST_F(RoomTest, WhoLosesItWithTheConnectionIsTold) {
    Enter(R"({"N":"Lan"})", "Lan");
    TakeTeam(1);
    finger.Tap("RoomPanel/Change");
    RunFrames(20, 0.02f);
    ASSERT_TRUE(Player::Find("SettingRoomPanel"));
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    // Code 14 means that the room is gone. Both the room and the settings above it must close.
    Receive(NetworkKey::JoinRoom, R"({"EC":14})");
    TakeLoggedErrors();
    Receive(NetworkKey::LeaveRoom, R"({"EC":0})");
    RunFrames(20, 0.02f);
    EXPECT_FALSE(Player::Find("RoomPanel") || Player::Find("SettingRoomPanel"));
    EXPECT_EQ(SaidByToast(), LocalizeSystem::GetText(StringKey::Room_not_available));
    Enter();
    // Lan was in team 1 before. Ada holds that one here, so asking for team 1 again would show
    // that the old choice was kept.
    TakeTeam(2);  // the smaller one of the next room
}

TEST_F(RoomTest, ItsChatEndsWithIt) {
    const auto chat = Object::Create("chat");
    chat->Add<FakeChat>();
    chat->Add<VivoxManager>();
    Enter();
    TakeTeam(2);
    finger.Tap("RoomPanel/Chat");
    RunFrames(10, 0.05f);
    EXPECT_FALSE(Player::Find("ChatPopup/Warning"));
    Receive(NetworkKey::PlayerLeft, R"({"EC":0,"H":"Ada","N":"Lan"})");  // he is sent away
    // Eight seconds are enough for the chat to be left, even if that takes as long as the game is
    // willing to wait.
    RunFrames(80, 0.1f);
    finger.Tap("ConfirmPopup/Buttons/Confirm");
    RunFrames(10, 0.05f);
    EXPECT_TRUE(Player::Find("ChatPopup/Warning")) << "nobody would read what he writes";
}

}  // namespace
