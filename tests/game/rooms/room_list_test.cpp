/*
 * Plays the server and the finger for RoomListPanel: tests hand it room lists and refusals as
 * JSON, then read the rows and the requests it sends. ReceiveRooms supplies the usual list, Shown
 * reads back the visible numbers and Search filters by number. Time matters throughout, because
 * the list is asked for again at an interval of Config->TARLR seconds and rows can change under
 * the finger.
 */
#include "engine/canvas/input_field.h"
#include "game/data/remote_config_manager.h"
#include "game/data/room_records.h"
#include "game/rooms/room_list_panel.h"
#include "game/texts/network_error_code.h"
#include "game/texts/private_room.h"
#include "game/texts/toast_manager.h"
#include "tests/game/lobby/lobby_test.h"

namespace {

class RoomList : public LobbyTest {
protected:
    RoomList() {
        player->WE = {Share<ItemRecord>()};
        player->WE[0]->IsWeapon = true;
        EnterLobby();
        UiManager::Instance->ShowPopup<RoomListPanel>();
        RunFrames(4, 0.02f);
    }

    // One that can be joined, one with a password, one in a match, and three that nobody can show.
    void ReceiveRooms() {
        // Room 4 drops out by its state 3, room 5 by map 99 and room 6 by a mode without
        // _PRACTICE. Room 2 writes its mode in small letters and must be shown nevertheless.
        Receive(NetworkKey::RoomList, R"({"EC":0,"LR":[
            {"RID":1,"H":"<b>Ada","GID":"TEAM_DEATH_PRACTICE","MID":0,"NP":9},
            {"RID":2,"H":"Bob","GID":"occupy_practice","MID":1,"NP":3,"RP":true},
            {"RID":3,"H":"Cem","GID":"TEAM_DEATH_PRACTICE","MID":3,"NP":4,"ST":2},
            {"RID":4,"GID":"TEAM_DEATH_PRACTICE","MID":0,"ST":3},
            {"RID":5,"GID":"TEAM_DEATH_PRACTICE","MID":99},
            {"RID":6,"GID":"TEAM_DEATH","MID":0}]})");
        RunFrames(20, 0.02f);
    }
    /// The numbers in the list, from above.
    static std::string Shown() {
        // Inactive rows are skipped. The result is "" when no row is visible, but also when the
        // list itself is not found.
        std::string shown;
        const auto rows = Player::Find("RoomListPanel/Rooms");
        for (int i = 0; rows && i < rows->ChildCount(); ++i) {
            if (rows->Child(i)->IsActive()) shown += rows->Child(i)->Find("Number/Text")->Get<Text>()->text;
        }
        return shown;
    }
    // Sets the text directly instead of typing it, so blanks and numbers that are too long reach
    // the search as they are.
    void Search(const std::string& text) {
        Player::Find("RoomListPanel/Search/Input")->Get<InputField>()->text = text;
        finger.Tap("RoomListPanel/Find");
    }
};

TEST_F(RoomList, ShowsWhatCanBeShownAndFindsIt) {
    EXPECT_TRUE(HasAsked(NetworkKey::RoomList));
    finger.Tap("RoomListPanel/Flags");  // nothing is known yet
    EXPECT_EQ(TextOf("Notice/Text"), LocalizeSystem::GetText(StringKey::Load_room_list));
    finger.Tap("RoomListPanel/All");
    ReceiveRooms();
    EXPECT_EQ(Shown(), "#1#2#3");
    finger.Tap("RoomListPanel/Flags");
    EXPECT_EQ(Shown(), "#2");
    // Blanks around a number are ignored. An empty text shows everything, and so does 3000000000,
    // which exceeds the 2147483647 of a signed 32-bit number. 4 is a proper number, but that room
    // is not among those shown.
    for (const auto& [text, shown] : std::initializer_list<std::pair<const char*, const char*>>{
             {" 3 ", "#3"}, {"", "#1#2#3"}, {"3000000000", "#1#2#3"}, {"4", ""}}) {
        Search(text);
        EXPECT_EQ(Shown(), shown) << text;
    }
    EXPECT_EQ(TextOf("Notice/Text"), LocalizeSystem::GetText(StringKey::Empty_room));
    finger.Tap("RoomListPanel/Flags");
    EXPECT_EQ(Shown(), "#2") << "the tab that was open before the search leads back from it";

    // Revealing the panel anew has to reset both the tab and the search text.
    UiManager::Instance->GetPopup<RoomListPanel>()->OnRevealed({});
    EXPECT_EQ(Shown(), "#1#2#3") << "the first tab is open again";
    EXPECT_EQ(Player::Find("RoomListPanel/Search/Input")->Get<InputField>()->text, "");
}

TEST_F(RoomList, FindsTheRoomThatIsNotInIt) {
    const auto receiveList = [this] {
        Receive(NetworkKey::RoomList, R"({"EC":0,"LR":[{"RID":7,"GID":"TEAM_DEATH_PRACTICE"}]})");
    };
    receiveList();
    Asked();
    Search("3");
    // The search outlives a refresh: after TARLR seconds a list with only room 7 arrives, and room
    // 3 must be asked for once more. The second round starts with that repeated request instead of
    // a new Search.
    for (int answers = 0; answers < 2; ++answers) {
        EXPECT_EQ(AskedFor(NetworkKey::FindRoom), R"({"RID":3})");
        Receive(NetworkKey::FindRoom, R"({"EC":0,"LR":[{"RID":3,"GID":"TEAM_DEATH_PRACTICE"}]})");
        EXPECT_EQ(Shown(), "#3");
        RunFrames(RemoteConfigManager::Config->TARLR, 1);
        receiveList();
    }
    Search("8");
    Receive(NetworkKey::FindRoom, R"({"EC":0,"LR":[]})");
    EXPECT_EQ(TextOf("Notice/Text"), LocalizeSystem::GetText(StringKey::Empty_room));
}

TEST_F(RoomList, IsAskedForAgainAfterAWhile) {
    ReceiveRooms();
    Asked();
    EXPECT_FALSE(Player::Find("RoomListPanel/Refresh"));
    RunFrames(6, 1);
    finger.Tap("RoomListPanel/Refresh");
    EXPECT_TRUE(HasAsked(NetworkKey::RoomList));
    // 40 frames of 0.25 seconds are ten seconds of silence, after which the request counts as
    // failed.
    RunFrames(40, 0.25f);  // no answer
    EXPECT_EQ(TextOf("Notice/Text"), LocalizeSystem::GetText(StringKey::Error_Code__100));
    finger.Tap("RoomListPanel/TeamFight");
    EXPECT_EQ(Shown(), "#1#3") << "the old list is still there";
    // A failed request must not end the regular asking.
    RunFrames(RemoteConfigManager::Config->TARLR, 1);
    EXPECT_TRUE(HasAsked(NetworkKey::RoomList));
}

TEST_F(RoomList, IsUpToDateForWhoWasCalledAway) {
    ReceiveRooms();
    RunFrames(6, 1);
    Asked();
    // The clock jumps two minutes ahead, and a single frame must be enough to ask for a new list.
    Time::Skip(120);
    RunFrames(1);
    EXPECT_TRUE(HasAsked(NetworkKey::RoomList));
    ReceiveRefusal(NetworkKey::RoomList, R"({"EC":1})");  // the connection is gone, too
    // The reconnection asks at once, without waiting for the next interval.
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    EXPECT_TRUE(HasAsked(NetworkKey::RoomList));
    ReceiveRooms();
    EXPECT_EQ(Shown(), "#1#2#3");
}

TEST_F(RoomList, ATapDoesNotEnterTheRoomThatHasJustTakenThePlaceOfAnother) {
    const auto receive = [&](int room) {
        Receive(NetworkKey::RoomList,
                Join(R"({"EC":0,"LR":[{"RID":)", std::to_string(room), R"(,"GID":"TEAM_DEATH_PRACTICE"}]})"));
    };
    receive(7);
    // In the first round the row changes from room 7 to room 8 just before the tap, so no request
    // may go out. In the second round it showed room 8 already, and the same tap joins it.
    for (const char* asked : {"nothing", R"({"RID":8,"PS":""})"}) {  // the second time it is still the same
        RunFrames(RemoteConfigManager::Config->TARLR, 1);
        receive(8);
        Asked();
        finger.Tap("RoomListPanel/RoomRow/Join");
        EXPECT_EQ(AskedFor(NetworkKey::JoinRoom), asked);
    }
}

TEST_F(RoomList, SaysWhyARoomCannotBeEntered) {
    ReceiveRooms();
    Asked();
    // Needs a row with a Join button. The waiting sign must last from the tap until the refusal.
    const auto refuse = [&](int code) {
        finger.Tap("RoomListPanel/RoomRow/Join");
        EXPECT_TRUE(IsWaiting());
        ReceiveRefusal(NetworkKey::JoinRoom, Join(R"({"EC":)", std::to_string(code), "}"));
        RunFrames(10, 0.02f);
        EXPECT_FALSE(IsWaiting());
    };
    // Leaves room 1 as the single row, so that the tap in refuse is sure to hit it.
    Search("1");
    refuse(64);  // it has a password by now
    EXPECT_TRUE(Player::Find("RoomListPanel/Lock"));
    finger.Tap("InputPopup/Field");
    // The field keeps the digits only, so the password sent below is 12.
    finger.Type("-1a2");
    RunFrames(RemoteConfigManager::Config->TARLR, 1);  // the row shows another room by then
    Receive(NetworkKey::RoomList, R"({"EC":0,"LR":[{"RID":9,"GID":"TEAM_DEATH_PRACTICE","MID":0}]})");
    Asked();
    // The popup has to remember room 1, for which it was opened, although the row now shows room
    // 9.
    finger.Tap("InputPopup/Confirm");
    EXPECT_EQ(AskedFor(NetworkKey::JoinRoom), R"({"RID":1,"PS":"12"})");
    // The same code 64 now brings a message, where the first refusal opened the field for a
    // password.
    ReceiveRefusal(NetworkKey::JoinRoom, R"({"EC":64})");
    RunFrames(20, 0.02f);
    EXPECT_EQ(TextOf("ConfirmPopup/Message"), LocalizeSystem::GetText(StringKey::Error_Code_64));
    finger.Tap("ConfirmPopup/Confirm");
    RunFrames(20, 0.02f);

    Receive(NetworkKey::Room, R"({"EC":0,"TId":1,"M":"TEAM_DEATH_PRACTICE"})");
    RunFrames(10, 0.02f);
    EXPECT_TRUE(Player::Find("RoomListPanel")) << "nobody waits for this room";
    session->ResetRoomState();
}

TEST_F(RoomList, RemembersWhichRoomsAreFullOrGone) {
    ReceiveRooms();
    // Searching first makes the wanted room the only row, so the tap cannot join a different one.
    const auto join = [&](const char* room, const char* refusal) {
        Search(room);
        finger.Tap("RoomListPanel/RoomRow/Join");
        ReceiveRefusal(NetworkKey::JoinRoom, refusal);
        RunFrames(20, 0.02f);
    };
    // Room 1 came with 9 players. Code 13 says that it is full, so its row must jump to 10/10 and
    // lose the Join button without a new list.
    join("1", R"({"EC":13})");
    EXPECT_EQ(TextOf("RoomRow/Count"), "10/10");
    EXPECT_FALSE(Player::Find("RoomListPanel/RoomRow/Join"));
    RunFrames(6, 1);
    finger.Tap("RoomListPanel/Refresh");
    ReceiveRooms();
    join("1", R"({"EC":14})");
    EXPECT_EQ(TextOf("ConfirmPopup/Message"), LocalizeSystem::GetText(StringKey::Error_Code_14));
    finger.Tap("ConfirmPopup/Confirm");
    RunFrames(20, 0.02f);
    // Clearing the search shows that code 14 took room 1 out of the stored list and not just out
    // of the search result.
    Search("");
    EXPECT_EQ(Shown(), "#2#3");
    // Refresh appears only some seconds after a list has come. The new list brings room 1 back for
    // the next refusal.
    RunFrames(6, 1);
    finger.Tap("RoomListPanel/Refresh");
    ReceiveRooms();
    join("1", R"({"EC":27})");
    EXPECT_EQ(TextOf("Toast/Message"), LocalizeSystem::GetText(StringKey::Toast_cannot_join_room_playing));
}

}  // namespace
