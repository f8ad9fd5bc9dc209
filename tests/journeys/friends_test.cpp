/*
 * Lets Ada, played through the screens, and Bob, who speaks to the server directly, deal with each
 * other as friends, in chat and in a match. Many steps are done on one side and checked on the
 * other, so they pass only if the server carries them across. What reaches Ada's screen comes
 * later than the call that caused it, hence the waiting in ExpectNewest and around it. Newest
 * reads the record behind a message element and not the drawn text, so markup in a message can be
 * compared character by character.
 */
#include "game/chat/vivox_manager.h"
#include "game/data/room_records.h"
#include "game/data/social_records.h"
#include "game/match/gameplay.h"
#include "game/net/network_manager.h"
#include "game/social/chat_message_element.h"
#include "game/texts/vivox_control.h"
#include "tests/journeys/company.h"

class Friends : public Company {
protected:
    /// The last message of the conversation on the screen.
    static std::string Newest() {
        std::string newest;
        const auto messages = Player::Find("ChatPopup/List/Messages");
        // Runs from the last child to the first without stopping, so the active message with the
        // lowest index wins: with B at 0 and A at 1 the result is B. A missing list starts at -1
        // and gives an empty string.
        for (int i = messages ? messages->ChildCount() - 1 : -1; i >= 0; --i) {
            const auto message = messages->Child(i)->Get<ChatMessageElement>();
            if (message && message->object->IsActive()) newest = message->Entry()->Message.Message;
        }
        return newest;
    }
    static int MessageCount() {
        int count = 0;
        Player::Find("ChatPopup/Talk/Messages")->ForEachChild([&](Object& child) {
            // The condition adds 1 or 0; an inactive child or one without a message element adds
            // nothing.
            count += child.IsActive() && child.Get<ChatMessageElement>();
        });
        return count;
    }
    static void ExpectNewest(const std::string& text) {
        // The text is fetched anew for the failure message, which then names what stood there
        // after the waiting.
        EXPECT_TRUE(WaitUntil([&] { return Newest() == text; })) << "'" << Newest() << "' is the last one";
    }
};

TEST_F(Friends, AreFoundAskedSeenAndRemoved) {
    EnterLobby();
    OpenFriends();
    Tap("FriendPanel/Side/Add");
    Type("FriendPanel/Search/Input", "bobw");
    Tap("FriendPanel/Search/Search");
    Tap("FriendPanel/FriendItem/Stranger/Add");
    // The record is seen from Bob's side, so the other member is Ada.
    EXPECT_EQ(BobHears<Relationship>(NetworkKey::RelationshipAdded).MemberId, adasId);
    WaitFor("FriendPanel/FriendItem/Outgoing/TakeBack");

    // His request meets hers, and the two become friends without an answer from her.
    bob.Ask(NetworkKey::AddFriend, Relationship{.MemberId = adasId});
    // The list shows whom she knows when she opens it.
    EXPECT_TRUE(WaitUntil([] { return !Player::Find("FriendPanel/FriendItem/Outgoing/TakeBack"); }));
    Tap("FriendPanel/Side/Friends");
    WaitFor("FriendPanel/FriendItem/More/Open");
    EXPECT_EQ(TextOf("FriendPanel/FriendItem/Name"), "BobWolf");
    ExpectText("FriendPanel/FriendItem/Status", "Online");
    bob.ShakeHands();
    bob.Connect("login");  // he leaves the game
    // Any text but Online will do here.
    EXPECT_TRUE(WaitUntil([] { return TextOf("FriendPanel/FriendItem/Status") != "Online"; }));
    bob.SignInAgain();
    ExpectText("FriendPanel/FriendItem/Status", "Online");
    bob.Ask(NetworkKey::AutoMatch, AutoMatchRequest{"TEAM_DEATH"});
    BobHears<Respond>(NetworkKey::MatchFound);  // his search has begun
    server.Pass(TimeSpan::FromSeconds(20));     // she could come, too
    ExpectText("FriendPanel/FriendItem/Status", "In a match");

    Tap("FriendPanel/FriendItem/More/Open");
    Tap("FriendPanel/FriendItem/All/Favorite");
    WaitFor("FriendPanel/FriendItem/Star");
    Tap("FriendPanel/Side/Favorites");
    WaitFor("FriendPanel/FriendItem/Star");

    // Bob invites her from his room.
    bob.Ask(NetworkKey::LeaveRoom, LeaveRoomRequest{});
    EXPECT_EQ(bob.Ask(NetworkKey::CreateRoom, CreateRoomRequest{"TEAM_DEATH_PRACTICE"}).EC, 0);
    EXPECT_EQ(bob.Ask(NetworkKey::InviteFriend, InviteFriendRequest{NetworkManager::Instance->UserId}).EC, 0);
    WaitFor("ConfirmPopup/Confirm");
    // The name stands inside a longer message, so it is searched for and not compared.
    EXPECT_NE(TextOf("ConfirmPopup/Message").find("BobWolf"), std::string::npos);
    // Declined, so she stays with the friend panel for the removal.
    Tap("ConfirmPopup/Cancel");

    Tap("FriendPanel/FriendItem/More/Open");
    Tap("FriendPanel/FriendItem/All/Remove");
    Tap("ConfirmPopup/Confirm");
    EXPECT_EQ(BobHears<Relationship>(NetworkKey::RelationshipRemoved).MemberId, adasId);
    Tap("FriendPanel/Side/Friends");
    ExpectText("FriendPanel/Sheet/Status/Text", "You have no friends here yet.");
}

TEST_F(Friends, WriteToEachOtherAndFindItAllAgain) {
    EnterLobby();
    OpenFriends();
    Befriend();
    Tap("FriendPanel/Side/Friends");
    Tap("FriendPanel/FriendItem/Chat");
    Type("ChatPopup/Bottom/Input", "Hello <b>Bob</b>, you fuck");
    Tap("ChatPopup/Bottom/Send");
    // The tags must arrive as plain characters, and the swear word as three asterisks.
    EXPECT_EQ(BobReads(), "Hello <b>Bob</b>, you ***");
    BobWrites("Hi <size=300>Ada");
    ExpectNewest("Hi <size=300>Ada");
    // Checked first, since a missing entry would have no dot either.
    EXPECT_TRUE(Player::Find("ChatPopup/ChatFriend"));
    EXPECT_FALSE(Player::Find("ChatPopup/ChatFriend/Dot")) << "she reads it already";

    // Another hero goes on with the same conversation.
    VivoxManager::Instance->LogoutAsync();
    VivoxManager::Instance->LoginAsync();
    Tap("ChatPopup/Bottom/Quick");
    WaitFor("ChatPopup/Quick/Hi");
    // The same button opens and closes the quick phrases.
    Tap("ChatPopup/Bottom/Quick");
    EXPECT_TRUE(WaitUntil([] { return !Player::Find("ChatPopup/Quick/Hi"); }));
    Tap("ChatPopup/Tabs/World");
    Tap("ChatPopup/Tabs/Friends");
    ExpectNewest("Hi <size=300>Ada");
    // One message from each; the new login must not list them twice.
    EXPECT_EQ(MessageCount(), 2);

    Tap("ChatPopup/Tabs/World");
    Tap("ChatPopup/Picker/Join");
    WaitFor("ChatPopup/World/Change");
    // Bob has to be in the channel before she writes there, or he would not hear her.
    EXPECT_EQ(bob.Ask(NetworkKey::JoinChannel, ChannelRequest{"English_1"}).EC, 0);
    Type("ChatPopup/Bottom/Input", "Who plays?");
    Tap("ChatPopup/Bottom/Send");
    EXPECT_EQ(BobReads(), "Who plays?");
    ExpectNewest("Who plays?");
    // Covers accents, scripts written from right to left and an emoji that takes four bytes in
    // UTF-8.
    const std::string greetings = "Xin chào, สวัสดี, 你好, مرحبا, שלום 👍";
    BobWrites(greetings, "English_1");
    ExpectNewest(greetings);
    WaitFor("ChatPopup/World/Change");  // for its picture

    // Saved before the cut, so that the restart begins from what the device knew while it was
    // still connected.
    SaveLoadData::Save();
    NetworkManager::Instance->Disconnect();
    BobWrites("Are you there?");
    Restart();
    WaitFor("LobbyPanel/Chat/New");
    Tap("LobbyPanel/Chat");
    ExpectNewest("Are you there?");
    // The two from before and the one written while she was away; those of the world channel do
    // not count here.
    EXPECT_EQ(MessageCount(), 3);
}

TEST_F(Friends, HearWhatWasNotSentAndWhatTheyMissed) {
    EnterLobby();
    OpenFriends();
    Befriend();
    Tap("FriendPanel/Side/Friends");
    Tap("FriendPanel/FriendItem/Chat");
    Type("ChatPopup/Bottom/Input", "Are you there?");
    // A stopped process keeps its connections open but answers nothing, so the message waits in
    // vain instead of failing at once.
    kill(server.Process(), SIGSTOP);
    player.Tap("ChatPopup/Bottom/Send");
    WaitFor("ChatPopup/Bubble/NotSent");

    // Now the connection breaks as well, and Bob loses his, too, which is why he signs in again.
    server.Kill();
    WaitFor("ReconnectPopup/Seconds");
    server.Start();
    bob.SignInAgain();
    BobWrites("I am back");
    // The conversation was left open and must go on without a tap.
    ExpectNewest("I am back");
}

TEST_F(Friends, ChooseInTheMatchWhomOfTheirTeamTheyHear) {
    EnterLobby();
    auto& session = *NetworkManager::Instance;
    session.SendDataToServer(NetworkKey::CreateRoom, CreateRoomRequest{.GID = "TEAM_DEATH_PRACTICE"}, {}, 5,
                             1);
    // The pointer is empty until the reply is there, and the next line reads the room from it.
    ASSERT_TRUE(WaitUntil([&] { return bool(session.RoomInfoRespondData); }));
    const auto room = session.RoomInfoRespondData->TId;
    EXPECT_EQ(bob.Ask(NetworkKey::JoinRoom, JoinRoomRequest{room}).EC, 0);
    EXPECT_EQ(bob.Ask(NetworkKey::ChangeTeam, ChangeTeamRequest{1}).EC, 0);
    EXPECT_EQ(bob.Ask(NetworkKey::Ready).EC, 0);
    // The same team as Bob's, and the number that the channel name below ends with.
    session.ChangeTeam(1, {});
    session.SendDataToServer(NetworkKey::StartMatch, StartMatchRequest{}, {}, 5, 1);
    ASSERT_TRUE(WaitUntil([] { return Gameplay::Current->State == GameplayState::Playing; }));

    Tap("Match/Settings");
    Tap("SettingPanel/Tabs/Sound");
    Tap("SettingPanel/Voice/On");
    Tap("SettingPanel/Back");
    // Room 42 gives the channel 42_1: the room, then the team both have chosen.
    const ChannelRequest team{Join(std::to_string(room), "_1"), ChatCapability::AudioOnly};
    EXPECT_EQ(bob.Ask(NetworkKey::JoinChannel, team).EC, 0);
    Tap("Voice/Speaker");
    ExpectText("Voice/Panel/First/Name", "BobWolf");
    Tap("Voice/Panel/First/On");
    // The button turns from On to Off once the choice has taken hold.
    WaitFor("Voice/Panel/First/Off");
    Tap("Voice/Talk");
    ExpectText("Toast/Message", LocalizeSystem::GetText(StringKey::Toast_nobody_hears_you));
    EXPECT_EQ(bob.Ask(NetworkKey::LeaveChannel, team).EC, 0);
    // His row goes when he leaves the channel, though he has not left the match.
    EXPECT_TRUE(WaitUntil([] { return !Player::Find("Voice/Panel/First"); }));
}
