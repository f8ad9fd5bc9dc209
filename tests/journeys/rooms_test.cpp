/*
 * Plays a room's life up to the start of a match, with the player tapping through the panels and a
 * second client, Bob, who speaks to the server in plain requests. What one side does is checked on
 * the other: a tap must reach Bob as a news record, and his request must change what the panels
 * show. The room id kept in the fixture ties both together and has to be set before Bob can join.
 * The steps of a test build on each other, so moving one changes what later ones find.
 */
#include "engine/canvas/input_field.h"
#include "game/data/match_records.h"
#include "game/data/room_records.h"
#include "game/data/social_records.h"
#include "game/match/gameplay.h"
#include "game/net/network_manager.h"
#include "game/texts/vivox_control.h"
#include "tests/journeys/company.h"
#include "tests/journeys/network.h"

class RoomJourney : public Company {
protected:
    void OpenRoomList() {
        Tap("LobbyPanel/Play/Mode");
        Tap("SelectGameModePanel/Rooms/Touch2");
        Tap("SelectGameModePanel/Done");
        WaitFor("RoomListPanel/Create");
    }
    // Leaves the player in a new room and its id in room, which BobJoins sends. The password is
    // typed only after the gameplay data has loaded, and the id is read only once RoomPanel/Start
    // shows.
    void CreateRoom(const std::string& password) {
        OpenRoomList();
        Tap("RoomListPanel/Create");
        EXPECT_TRUE(WaitUntil(
            [] { return GameData::LoadGameplayDataState == GameData::LoadGameplayDataState_LoadSuccess; }));
        Type("SettingRoomPanel/Bottom/Input", password);
        Tap("SettingRoomPanel/Create");
        WaitFor("RoomPanel/Start");
        room = NetworkManager::Instance->RoomInfoRespondData->TId;
    }
    // Opens the menu on the first red place, so Bob must sit there already: BobTakesHisPlace comes
    // before it.
    void TapMenu(const std::string& action) {
        Tap("RoomPanel/Red1");
        Tap("RoomPanel/Menu/" + action);
        Tap("ConfirmPopup/Confirm");
    }
    // Gives back the server's code: 0 when Bob is in, something else for a wrong password.
    int BobJoins(const std::string& password) {
        return bob.Ask(NetworkKey::JoinRoom, JoinRoomRequest{room, password}).EC;
    }
    // Works only in a room whose password is 12. Team 2 brings Bob to the first red place, where
    // TapMenu looks for him. After a kick he has to join anew, so it runs a second time.
    void BobTakesHisPlace() {
        EXPECT_EQ(BobJoins("12"), 0);
        EXPECT_EQ(BobHears<RoomRecord>(NetworkKey::Room).TId, room);
        EXPECT_EQ(bob.Ask(NetworkKey::ChangeTeam, ChangeTeamRequest{2}).EC, 0);
        ExpectText("RoomPanel/Red1/Player/Name", "BobWolf");
    }

    // Taken while the fixture is built, before the player enters the lobby. CutConnections gets
    // this set so that Bob stays on the line and can hear the player drop out and return.
    const std::set<int> bobs = Connections();
    std::int64_t room = 0;
};

TEST_F(RoomJourney, FriendsMeetChooseTeamsAndBegin) {
    EnterLobby();
    OpenFriends();
    Befriend();
    Tap("FriendPanel/Back");
    CreateRoom("12");
    EXPECT_NE(BobJoins("13"), 0);

    Tap("RoomPanel/Red1/Invite");
    WaitFor("RoomPanel/InviteRow");
    // Bob is the only friend, so a room of his own leaves nobody to invite until he leaves it.
    bob.Ask(NetworkKey::CreateRoom, CreateRoomRequest{"TEAM_DEATH_PRACTICE"});
    // Takes the news of Bob's own room out of the way; the next RoomRecord he hears, in
    // BobTakesHisPlace, must carry the player's room.
    EXPECT_NE(BobHears<RoomRecord>(NetworkKey::Room).TId, room);
    ExpectText("RoomPanel/Sheet/Status", "None of your friends is free right now.");
    bob.Ask(NetworkKey::LeaveRoom, LeaveRoomRequest{});
    Tap("RoomPanel/InviteRow/Invite");
    const auto invitation = BobHears<RoomInvitationNews>(NetworkKey::RoomInvitation);
    EXPECT_EQ(invitation.RID, room);
    EXPECT_EQ(invitation.PS, "12");
    Tap("RoomPanel/Sheet/Close");
    BobTakesHisPlace();

    const auto channel = "Room_Chat_" + std::to_string(room);
    EXPECT_EQ(bob.Ask(NetworkKey::JoinChannel, ChannelRequest{channel}).EC, 0);
    // The checks below look for the name alone, so they hold whatever the chat line makes of the
    // size tag.
    BobWrites("Hi <size=300>Ada", channel);
    EXPECT_TRUE(WaitUntil([] { return TextOf("RoomPanel/Chat/Line").find("Ada") != std::string::npos; }));
    Tap("RoomPanel/Switches/Microphone");
    ExpectText("Toast/Message", LocalizeSystem::GetText(StringKey::Toast_nobody_hears_you));
    Tap("RoomPanel/Chat");
    Type("ChatPopup/Bottom/Input", "Ready?");
    Tap("ChatPopup/Bottom/Send");
    EXPECT_EQ(BobReads(), "Hi <size=300>Ada");  // what he has written himself
    EXPECT_EQ(BobReads(), "Ready?");
    Tap("ChatPopup/Close");

    Tap("RoomPanel/Map/Change");
    Tap("SettingRoomPanel/MapCard");  // the last one
    Tap("SettingRoomPanel/Save");
    ExpectText("RoomPanel/Map/Name", "Shipwreck Island");
    const auto settings = BobHears<RoomSettingsChangedNews>(NetworkKey::RoomSettingsChanged);
    EXPECT_EQ(settings.MID, 3);
    // Only the map was changed, and the password must survive the saving.
    EXPECT_EQ(settings.PS, "12");

    TapMenu("MakeHost");
    WaitFor("RoomPanel/Ready");
    // Bob hands the room back because the kick below is the host's to give; Start instead of Ready
    // shows that the player has it again.
    EXPECT_EQ(bob.Ask(NetworkKey::ChangeHost, ChangeHostRequest{NetworkManager::PlayerData->N}).EC, 0);
    WaitFor("RoomPanel/Start");
    TapMenu("Kick");
    EXPECT_EQ(BobHears<PlayerLeftNews>(NetworkKey::PlayerLeft).N, "BobWolf");
    BobTakesHisPlace();
    EXPECT_EQ(bob.Ask(NetworkKey::Ready).EC, 0);
    WaitFor("RoomPanel/Red1/Ready");

    CutConnections(bobs);
    // H names the host after the departure: with the player gone, the room passes to Bob.
    EXPECT_EQ(BobHears<PlayerLeftNews>(NetworkKey::PlayerLeft).H, "BobWolf");
    EXPECT_EQ(BobHears<RoomPlayerRecord>(NetworkKey::PlayerJoined).N, NetworkManager::PlayerData->N);
    WaitFor("RoomPanel/Start");
    EXPECT_EQ(bob.Ask(NetworkKey::JoinChannel, ChannelRequest{channel}).EC, 0);
    BobWrites("There you are", channel);
    EXPECT_TRUE(WaitUntil([] { return TextOf("RoomPanel/Chat/Line").find("There") != std::string::npos; }));

    Tap("RoomPanel/Start");
    // The same 3 that the changed settings carried, so the match uses the map chosen above.
    EXPECT_EQ(BobHears<MatchCountdownNews>(NetworkKey::MatchCountdown).MI, 3);
    EXPECT_EQ(BobHears<PlayerSpawnedNews>(NetworkKey::PlayerSpawned).P, "BobWolf");
    EXPECT_EQ(BobHears<PlayerSpawnedNews>(NetworkKey::PlayerSpawned).P, NetworkManager::PlayerData->N);
    EXPECT_TRUE(WaitUntil([] { return Gameplay::Current->State == GameplayState::Playing; }));
    EXPECT_EQ(GameManager::CurrentGameMode, GameMode::TEAM_DEATH_PRACTICE);
    EXPECT_FALSE(NetworkManager::Instance->UseFakeServer);
}

TEST_F(RoomJourney, SayWhyNobodyMayEnter) {
    Client cem(server.Address(), "cem");
    cem.SignIn();
    cem.CreateCharacter("CemOwl");
    EXPECT_EQ(cem.Ask(NetworkKey::CreateRoom, CreateRoomRequest{"TEAM_DEATH_PRACTICE", 0, "11"}).EC, 0);
    EXPECT_EQ(bob.Ask(NetworkKey::CreateRoom, CreateRoomRequest{"OCCUPY_PRACTICE", 1, "12"}).EC, 0);
    room = BobHears<RoomRecord>(NetworkKey::Room).TId;
    EnterLobby();
    OpenRoomList();
    const auto join = [&](const std::string& password) {
        Tap("RoomListPanel/RoomRow/Join");  // the last one
        Type("InputPopup/Field", password);
        Tap("InputPopup/Confirm");
    };
    // Cem's room must be in the list before he leaves it; only then can the player tap a row whose
    // room is gone.
    WaitFor("RoomListPanel/RoomRow/Join");
    cem.Ask(NetworkKey::LeaveRoom, LeaveRoomRequest{});
    join("11");
    ExpectText("ConfirmPopup/Message", "This room does not exist any more.");
    Tap("ConfirmPopup/Confirm");

    join("13");
    ExpectText("ConfirmPopup/Message", "The password of the room is wrong.");
    Tap("ConfirmPopup/Confirm");

    std::vector<std::unique_ptr<Client>> guests;
    // Bob and nine guests make ten, so the room is full when the player tries the right password.
    for (int i = 0; i < 9; ++i) {
        const auto name = "Guest" + std::to_string(i);
        auto& guest = *guests.emplace_back(std::make_unique<Client>(server.Address(), name));
        guest.SignIn();
        guest.CreateCharacter(name);
        EXPECT_EQ(guest.Ask(NetworkKey::JoinRoom, JoinRoomRequest{room, "12"}).EC, 0);
    }
    join("12");
    ExpectText("RoomListPanel/RoomRow/Count", "10/10");
}
