/*
 * Tries friendship, presence, invitations and chat by handing requests straight to a GameServer,
 * without a network. All players share one fixture: As chooses who talks, and he goes on talking
 * until the next As, Befriend or SignIn. Pushes to all of them gather in heard, which every Ask
 * empties first, so they have to be looked at before the next request. The clock moves only in
 * Pass, which also lets the server do what was waiting; everything between two calls of it happens
 * at one moment.
 */
#include "engine/data/text.h"
#include "game/data/account_records.h"
#include "game/data/room_records.h"
#include "game/data/social_records.h"
#include "tests/server/test_player.h"

namespace {

using enum FriendRelationType;

/// Three players who know each other's ids: Ada1, Bob1 and Cem1.
class Social : public ServerTest {
public:
    // The fixture has already signed in Hero1, so he is online too. Each player's name also
    // becomes his id with the friend service, which is why the tests use names as ids.
    Social() {
        for (const std::string name : {"Ada1", "Bob1", "Cem1"}) {
            SignIn(name);
            EXPECT_EQ(Ask(NetworkKey::FriendService, FriendServiceRequest{.FI = name, .FN = name}).EC, 0);
        }
    }

    // Returns the fixture so that the request can follow in the same expression.
    Social& As(const std::string& name) {
        TalkAs(name);
        return *this;
    }
    // Gives the relation as the talker now sees it; None means that nothing came of it.
    FriendRelationType AddFriend(const std::string& id) {
        return Ask<RelationshipReply>(NetworkKey::AddFriend, Relationship{.MemberId = id}).Relationship.Type;
    }
    // Names the relation it believes in, and the server refuses when there is by now a different
    // one.
    int Remove(FriendRelationType type, const std::string& id) {
        return Ask(NetworkKey::RemoveRelationship, Relationship{type, id}).EC;
    }
    /// "Bob1 Friend Online, "
    std::string Relationships() {
        std::string all;
        for (const auto& each : Ask<RelationshipList>(NetworkKey::Relationships).Relationships) {
            all +=
                Join(each.MemberId, " ", NameOf(each.Type), " ", NameOf(each.Presence->Availability), ", ");
        }
        return all;
    }
    // Two requests that cross make a friendship. Afterwards the second player is the one who
    // talks.
    void Befriend(const std::string& one, const std::string& other) {
        As(one).AddFriend(other);
        EXPECT_EQ(As(other).AddFriend(one), Friend);
    }

    int Enter(const std::string& channel, ChatCapability capability = {}) {
        return Ask(NetworkKey::JoinChannel, ChannelRequest{channel, capability}).EC;
    }
    // Say and Write send the same key; whether the channel or the recipient is filled in decides
    // where the text goes.
    int Say(const std::string& channel, const std::string& text) {
        return Ask(NetworkKey::SendMessage, ServiceMessage{.ChannelName = channel, .Text = text}).EC;
    }
    int Write(const std::string& player, const std::string& text) {
        return Ask(NetworkKey::SendMessage, ServiceMessage{.RecipientId = player, .Text = text}).EC;
    }
    std::string Texts(const HistoryRequest& request) {
        std::string all;
        for (const auto& each : Ask<ServiceMessageList>(NetworkKey::ChatHistory, request).Messages)
            all += Join(each.SenderId, ": ", each.Text, ", ");
        return all;
    }
    /// How many of the last pushes had this key.
    auto Heard(int key) { return std::ranges::count(heard, key, &MessageFrame::key); }
};

TEST_F(Social, TwoPlayersBecomeFriendsAndPart) {
    EXPECT_EQ(As("Ada1").AddFriend("Bob1"), Outgoing_Request);
    // Counted over all players, so one push means that just one of the two was told this way; Ada
    // has her reply.
    EXPECT_EQ(Heard(NetworkKey::RelationshipAdded), 1);
    EXPECT_EQ(AddFriend("Bob1"), Outgoing_Request);  // once more changes nothing
    EXPECT_EQ(Heard(NetworkKey::RelationshipAdded), 0);
    EXPECT_EQ(AddFriend("Ada1"), None);
    EXPECT_EQ(AddFriend("nobody"), None);
    EXPECT_EQ(As("Bob1").Relationships(), "Ada1 Incoming_Request Online, ");
    // So far there is only a request, so there is no friend to remove.
    EXPECT_NE(Remove(Friend, "Ada1"), 0);
    EXPECT_EQ(AddFriend("Ada1"), Friend);
    EXPECT_NE(Remove(Incoming_Request, "Ada1"), 0);  // it has become more than that
    EXPECT_EQ(As("Ada1").Relationships(), "Bob1 Friend Online, ");

    EXPECT_EQ(Remove(Friend, "Bob1"), 0);
    EXPECT_EQ(Heard(NetworkKey::RelationshipRemoved), 1);
    EXPECT_EQ(As("Bob1").Relationships(), "");
    // Removing a friend who is already gone succeeds but tells nobody, so two who part at once
    // both get a good answer.
    EXPECT_EQ(Remove(Friend, "Ada1"), 0) << "both at the same moment";
    EXPECT_EQ(Heard(NetworkKey::RelationshipRemoved), 0);
    EXPECT_EQ(AddFriend("Cem1"), Outgoing_Request);
    // The one who was asked may refuse by removing the request from his side.
    EXPECT_EQ(As("Cem1").Remove(Incoming_Request, "Bob1"), 0);
    EXPECT_EQ(Relationships(), "");
}

TEST_F(Social, WhoAcceptsARequestThatIsGoneAsksNobody) {
    As("Ada1").AddFriend("Bob1");
    EXPECT_EQ(Remove(Outgoing_Request, "Bob1"), 0);
    // Unlike AddFriend, this names the type Friend: it accepts a request that is there, but must
    // not start a new one when it has been withdrawn.
    const auto accept = [this] {
        return Ask<RelationshipReply>(NetworkKey::AddFriend, Relationship{Friend, "Ada1"}).Relationship.Type;
    };
    As("Bob1");
    EXPECT_EQ(accept(), None);
    EXPECT_EQ(Relationships(), "");
    As("Ada1").AddFriend("Bob1");
    As("Bob1");
    EXPECT_EQ(accept(), Friend);
}

TEST_F(Social, BothHearOfARequestThatMakesWayForANewOne) {
    // The first to ask, and so the one who has to make way later.
    As("Cem1").AddFriend("Bob1");
    const auto bob = players["Bob1"]->account.Id;
    // With Cem's, the 99 fans bring the requests waiting for Bob to 100; Ada's is the one too
    // many.
    for (int i = 1; i < 100; ++i) {
        const auto name = "Fan" + std::to_string(i);
        SignIn(name);
        server.friends.Ask(players[name]->account.Id, bob);
    }
    heard.clear();
    EXPECT_EQ(As("Ada1").AddFriend("Bob1"), Outgoing_Request);
    // One for Cem, whose request is dropped, and one for Bob, who had it in his list.
    EXPECT_EQ(Heard(NetworkKey::RelationshipRemoved), 2);
    EXPECT_EQ(As("Cem1").Relationships(), "");
}

TEST_F(Social, FriendsSeeWhoIsThereAndWhoPlays) {
    Befriend("Ada1", "Bob1");
    As("Ada1").Ask(NetworkKey::AutoMatch, AutoMatchRequest{"TEAM_DEATH"});
    heard.clear();
    // News of presence is not pushed at once, so time has to pass first.
    Pass(20);
    // Only Bob is her friend, so one push is all there may be; without it the search below would
    // find nothing to read.
    ASSERT_EQ(Heard(NetworkKey::PresenceChanged), 1);
    // Heard of this class hides the template of the same name in ServerTest, so the push is looked
    // up by hand.
    const auto news = std::ranges::find(heard, NetworkKey::PresenceChanged, &MessageFrame::key)->text;
    const auto playing = FromJson<Relationship>(news);
    EXPECT_EQ(playing.MemberId, "Ada1");
    EXPECT_EQ(playing.Presence->Activity->Status, FriendActivity::Status_InGame);
    EXPECT_EQ(playing.Presence->Activity->CharacterName, "Ada1");

    // Into a room, but only friends, and only while there is one.
    const auto bob = players["Bob1"]->account.Id, cem = players["Cem1"]->account.Id;
    // Bob is a friend, but a room from AutoMatch is not one to invite into.
    EXPECT_NE(Ask(NetworkKey::InviteFriend, InviteFriendRequest{bob}).EC, 0);
    Ask(NetworkKey::LeaveRoom, LeaveRoomRequest{});
    Ask(NetworkKey::CreateRoom, CreateRoomRequest{"TEAM_DEATH_PRACTICE"});
    EXPECT_EQ(Ask(NetworkKey::InviteFriend, InviteFriendRequest{bob}).EC, 0);
    EXPECT_EQ(Heard(NetworkKey::RoomInvitation), 1);
    // The room is right this time, but Cem is no friend.
    EXPECT_NE(Ask(NetworkKey::InviteFriend, InviteFriendRequest{cem}).EC, 0);
    // Ada is his friend, but Bob is in no room.
    EXPECT_NE(As("Bob1").Ask(NetworkKey::InviteFriend, InviteFriendRequest{players["Ada1"]->account.Id}).EC,
              0);

    heard.clear();
    // Called directly and not through Ask, so heard had to be emptied by hand.
    server.Leave(players["Ada1"]);
    EXPECT_EQ(Heard(NetworkKey::PresenceChanged), 1);
    EXPECT_EQ(As("Bob1").Relationships(), "Ada1 Friend Offline, ");
}

TEST_F(Social, WhoIsInvitedComesInAlsoWhenThePasswordHasChangedMeanwhile) {
    Befriend("Ada1", "Bob1");
    As("Ada1").Ask(NetworkKey::CreateRoom, CreateRoomRequest{"TEAM_DEATH_PRACTICE"});
    Ask(NetworkKey::InviteFriend, InviteFriendRequest{players["Bob1"]->account.Id});
    // Has to be read now, since the next Ask empties heard.
    const auto invitation = std::ranges::find(heard, NetworkKey::RoomInvitation, &MessageFrame::key)->text;
    // Carries the room's number and no password, for Cem and Bob alike.
    const JoinRoomRequest request{.RID = FromJson<RoomInvitationNews>(invitation).RID};
    Ask(NetworkKey::RoomSettings, RoomSettingsRequest{"TEAM_DEATH_PRACTICE", 0, "12"});
    EXPECT_NE(As("Cem1").Ask(NetworkKey::JoinRoom, request).EC, 0);
    // The same request that failed for Cem works for Bob, because the server remembers that he was
    // invited.
    EXPECT_EQ(As("Bob1").Ask(NetworkKey::JoinRoom, request).EC, 0);
    As("Ada1").Ask(NetworkKey::KickPlayer, KickPlayerRequest{"Bob1"});
    // Being kicked out uses up the invitation.
    EXPECT_NE(As("Bob1").Ask(NetworkKey::JoinRoom, request).EC, 0);
}

TEST_F(Social, NobodyPestersHisFriends) {
    Befriend("Ada1", "Bob1");
    const InviteFriendRequest bob{players["Bob1"]->account.Id};
    As("Ada1");
    std::ptrdiff_t questions = 0, news = 0;
    // All 30 rounds happen at the same moment, as the clock stands still. The answers to the
    // invitations are not checked, because most are refused.
    for (int i = 0; i < 30; ++i) {
        Ask(NetworkKey::CreateRoom, CreateRoomRequest{"TEAM_DEATH_PRACTICE"});
        news += Heard(NetworkKey::PresenceChanged);
        Ask(NetworkKey::InviteFriend, bob);
        questions += Heard(NetworkKey::RoomInvitation);
        Ask(NetworkKey::LeaveRoom, LeaveRoomRequest{});
        news += Heard(NetworkKey::PresenceChanged);
    }
    // Of 30 invitations three get through.
    EXPECT_EQ(questions, 3);
    // She enters and leaves a room 30 times each, yet at most five of those 60 changes are told.
    EXPECT_LE(news, 5);

    Ask(NetworkKey::CreateRoom, CreateRoomRequest{"TEAM_DEATH_PRACTICE"});
    heard.clear();
    Pass(20);
    // What was held back arrives as one piece of news with the latest state.
    EXPECT_EQ(Heard(NetworkKey::PresenceChanged), 1) << "in the end they know where she is";
    EXPECT_EQ(Ask(NetworkKey::InviteFriend, bob).EC, 0);
}

TEST_F(Social, WhoWasThereWhenTheServerEndedLeftThen) {
    Befriend("Ada1", "Bob1");
    const auto bob = players["Bob1"]->account.Id;
    // Ada is Bob's only tie, so the first entry is hers.
    const auto lastSeen = [&](GameServer& some) {
        return DateTime::Parse(some.friends.TiesOf(bob)[0].lastSeen);
    };
    const auto came = now;
    Pass(3600);
    // Opens the same folder while the first server still runs and has not signed anybody off, just
    // as it would be found after a kill. All it can know is when she came.
    GameServer afterAKill(folder.path);
    EXPECT_EQ(lastSeen(afterAKill), came);
    {
        GameServer stopped(folder.path);
        // Every server has a clock of its own, so this one must be set to the test's time like the
        // first.
        stopped.clock = server.clock;
        // She has to be there when this server ends with the block, since that is what writes down
        // the time.
        stopped.SignIn(players["Ada1"]);
    }
    // The time is an hour later than before, though this server was opened earlier: it reads what
    // the other one has stored.
    EXPECT_EQ(lastSeen(afterAKill), now);
}

TEST_F(Social, ChannelsAreOpenToThoseWhoBelongThere) {
    As("Ada1");
    // A language needs a number that exists, and 0 and 6 are outside. A space at the end, a
    // language nobody offers, a room she is not in and a made-up conversation are refused too.
    for (const std::string name : {"", "English", "English_0", "English_6", "Klingon_1", "English_1 ",
                                   "Room_Chat_1", "Ada1 Bob1", "' OR 1=1 --"})
        EXPECT_NE(Enter(name), 0) << name;
    EXPECT_NE(Say("English_1", "hi"), 0);
    for (const auto name : {"Ada1", "Bob1"}) EXPECT_EQ(As(name).Enter("English_1"), 0);
    EXPECT_EQ(As("Ada1").Say("English_1", "hi"), 0);
    EXPECT_EQ(Heard(NetworkKey::MessageReceived), 2);  // the writer too
    EXPECT_NE(As("Cem1").Say("English_1", "hi"), 0);
    // Whoever is outside gets an empty history instead of the text.
    EXPECT_EQ(Texts({.ChannelName = "English_1", .Count = 10}), "");
    EXPECT_EQ(As("Bob1").Texts({.ChannelName = "English_1", .Count = 10}), "Ada1: hi, ");
    Ask(NetworkKey::LeaveChannel, ChannelRequest{"English_1"});
    EXPECT_EQ(As("Ada1").Say("English_1", "hi"), 0);
    EXPECT_EQ(Heard(NetworkKey::MessageReceived), 1);

    // Two rooms with the same number are two conversations.
    for (const auto name : {"Ada1", "Bob1"}) {
        As(name).Ask(NetworkKey::AutoMatch, AutoMatchRequest{"TEAM_DEATH"});
        Pass(20);
        // The player has just come in, and the test takes the first in the room's list to be
        // himself.
        const auto& room = *Player().Match.Room;
        const auto number = std::to_string(room.TId), team = std::to_string(room.P[0]->TI);
        EXPECT_EQ(Enter("Room_Chat_" + number), 0);
        EXPECT_EQ(Enter(number + "_" + team, ChatCapability::AudioOnly), 0);
        EXPECT_EQ(Heard(NetworkKey::ParticipantChanged), 1);  // himself
        // The other team's channel: 2 for team 1, otherwise 1.
        EXPECT_NE(Enter(number + "_" + (team == "1" ? "2" : "1"), ChatCapability::AudioOnly), 0);
        EXPECT_EQ(Say("Room_Chat_" + number, "my room"), 0);
        // In the second round Ada's room is still there, but she must not hear what Bob says in
        // his.
        EXPECT_EQ(Heard(NetworkKey::MessageReceived), 1);
    }
}

TEST_F(Social, OnlyFriendsWriteToEachOtherAndAllIsKept) {
    EXPECT_NE(As("Ada1").Write("Bob1", "hi"), 0);
    Befriend("Ada1", "Bob1");
    for (int i = 1; i <= 4; ++i) EXPECT_EQ(As("Ada1").Write("Bob1", std::to_string(i)), 0);
    EXPECT_EQ(Heard(NetworkKey::MessageReceived), 1);  // not the writer
    EXPECT_EQ(As("Bob1").Write("Ada1", "5"), 0);
    // Count takes the latest messages, but they come oldest first.
    EXPECT_EQ(Texts({.PlayerId = "Ada1", .Count = 2}), "Ada1: 4, Bob1: 5, ");
    const auto page =
        Ask<ServiceMessageList>(NetworkKey::ChatHistory, HistoryRequest{.PlayerId = "Ada1", .Count = 2});
    // End itself is left out: the page began with 4, so the two before it are 2 and 3.
    EXPECT_EQ(Texts({.PlayerId = "Ada1", .Count = 2, .End = page.Messages[0].Time}), "Ada1: 2, Ada1: 3, ");
    // Without a player or channel the request covers all his conversations.
    EXPECT_EQ(Texts({.Count = 1}), "Bob1: 5, ");
    EXPECT_EQ(As("Cem1").Texts({.Count = 10}), "");
    // Naming Ada gives Cem his own talk with her, which is empty, and not Bob's.
    EXPECT_EQ(Texts({.PlayerId = "Ada1", .Count = 10}), "");

    As("Ada1").Ask(NetworkKey::DeleteAccount);
    EXPECT_EQ(Heard(NetworkKey::RelationshipRemoved), 1) << "Bob hears that his friend is gone";
    SignIn("Ada1");  // whoever names the id of somebody who is gone
    // The new account has the old name, but the messages of the deleted one do not come with it.
    EXPECT_EQ(Texts({.Count = 10}), "");
}

TEST_F(Social, WhatWasWrittenIsNewUntilItIsRead) {
    for (const auto name : {"Ada1", "Cem1"}) {
        // Befriend leaves Bob talking, so the writer has to be chosen again.
        Befriend(name, "Bob1");
        As(name).Write("Bob1", "hi");
    }
    const auto unread = [this] { return Ask<UnreadSenders>(NetworkKey::UnreadMessages).SenderIds; };
    using Names = std::vector<std::string>;
    // Cem talks here, and what one has written oneself is not unread.
    EXPECT_EQ(unread(), Names());
    EXPECT_EQ(As("Bob1").Write("Ada1", "hi"), 0);
    // Answering Ada does not count as reading her; only MarkMessagesRead does.
    EXPECT_EQ(unread(), (Names{"Ada1", "Cem1"}));
    EXPECT_EQ(Ask(NetworkKey::MarkMessagesRead, ReadRequest{"Ada1"}).EC, 0);
    EXPECT_EQ(unread(), Names{"Cem1"});
    As("Ada1").Write("Bob1", "still there?");
    As("Bob1");
    // A newer message makes her unread again after she had been marked as read.
    EXPECT_EQ(unread(), (Names{"Ada1", "Cem1"}));
}

TEST_F(Social, AFloodIsRefusedUntilItsWriterHasWaited) {
    for (const auto name : {"Ada1", "Bob1"}) As(name).Enter("Thai_1");
    int taken = 0;
    for (int i = 0; i < 50; ++i) taken += As("Ada1").Say("Thai_1", "spam") == 0;
    // No time passes between the 50 attempts, so this is all one writer may say at once.
    EXPECT_EQ(taken, 5);
    // The limit belongs to the writer, not to the channel.
    EXPECT_EQ(As("Bob1").Say("Thai_1", "hello"), 0);
    Pass(1);
    EXPECT_EQ(As("Ada1").Say("Thai_1", "sorry"), 0);
    // Too long in itself, while the 7000 characters below can be taken.
    EXPECT_NE(Say("Thai_1", std::string(8001, 'x')), 0);

    auto& listeners = server.conversations["Thai_1"].listeners;
    // Repeats the first listener until there are 1000, which makes the channel large without
    // signing in as many players.
    listeners.resize(1000, listeners[0]);
    Pass(5);
    taken = 0;
    for (int i = 0; i < 5; ++i) taken += Say("Thai_1", std::string(7000, 'x')) == 0;
    // Five short texts went through at once above. Here each would mean 7000 characters for 1000
    // listeners, 7 million in all, so the rest have to wait.
    EXPECT_EQ(taken, 1) << "in a large channel long texts wait for each other";
}

}  // namespace
