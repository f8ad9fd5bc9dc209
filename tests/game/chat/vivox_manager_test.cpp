/*
 * Runs the chat manager against the fake service and the game server's chat against a small
 * server, frame by frame. Tests of the first kind prepare the fake, log in, let some frames pass
 * and then look at the conversation logs, the events and the noted requests. Those of the second
 * kind join a channel or listen for messages, then receive a second Login answer or break the
 * connection, and check what is still active or heard. The last test needs neither and feeds plain
 * text to the word filter.
 */
#include "game/chat/vivox_manager.h"

#include "engine/data/text.h"
#include "game/chat/game_server_chat.h"
#include "game/common/chat_word_filter.h"
#include "game/core/game_event_hub.h"
#include "game/core/user_setting_manager.h"
#include "game/data/remote_config_manager.h"
#include "game/data/sign_in_records.h"
#include "game/net/session_host.h"
#include "game/startup/authentication_service.h"
#include "tests/game/chat/fake_chat.h"
#include "tests/game/net/session_test.h"

COMPONENT(FakeChat)

namespace {

class VivoxManagerTest : public PlayerTest {
protected:
    // The service is put on the object ahead of the manager, and both get a frame before a test
    // begins.
    VivoxManagerTest() {
        const auto object = Object::Create("chat");
        service = object->Add<FakeChat>();
        chat = object->Add<VivoxManager>();
        RunFrames(1);
    }
    // Handlers registered by a test capture its local variables, which are gone by now, so none
    // may stay in the hub.
    ~VivoxManagerTest() override { GameEventHub::ClearAll(); }

    void LogIn() {
        chat->Init();
        RunFrames(1);
        // Taking the list also empties it, so a test that compares the requests afterwards sees
        // none of those made during the login.
        EXPECT_EQ(service->TakeAsked().at(0), "login Lan");
    }
    /// So many, a minute apart, the last one so many days ago.
    void Write(int count, double daysAgo, const std::string& sender = "ann") {
        const auto last = NetworkManager::GetServerTime() - TimeSpan::FromDays(daysAgo);
        // Counts down so that the oldest comes first, as the fake's history needs: three messages
        // are written at two, one and zero minutes before the last. For the same reason a second
        // call must not write older messages than the first. Ids go on from the size of the
        // history.
        for (int i = count - 1; i >= 0; --i) {
            service->history.push_back({.Id = std::to_string(service->history.size()),
                                        .SenderId = sender,
                                        .Text = R"({"Message":"hi"})",
                                        .Time = last - TimeSpan::FromSeconds(60 * i)});
        }
    }
    std::size_t MessagesOf(const std::string& key, bool directed = true) {
        // Stays at 1000 if the callback is not called within the three frames, which no test
        // expects as a count. A call without a log gives 0.
        std::size_t count = 1000;
        chat->GetMessagesAsync(key, directed, {chat, [&](const std::string&, const ChatLog& log) {
                                                   count = log ? log->size() : 0;
                                               }});
        RunFrames(3);
        return count;
    }

    Ref<FakeChat> service;
    Ref<VivoxManager> chat;
};

// Waiting for the login must end in both outcomes: with false when the service throws, with true
// once a later attempt succeeds. Without PlayerData the wait goes on.
TEST_F(VivoxManagerTest, AFailedLoginLetsEverybodyGoOn) {
    NetworkManager::PlayerData = nullptr;
    chat->Init();
    const auto waiting = chat->WaitForLoginAsync();
    RunFrames(3);
    EXPECT_TRUE(waiting.IsRunning());  // for a character
    NetworkManager::PlayerData = player;
    service->fails = true;
    chat->LoginAsync();
    RunFrames(2);
    EXPECT_NE(TakeLoggedErrors(), "");
    // A result must be there before its value can be looked at, hence two checks.
    ASSERT_TRUE(waiting.Result());
    EXPECT_FALSE(*waiting.Result());
    service->fails = false;
    chat->LoginAsync();
    const auto again = chat->WaitForLoginAsync();
    RunFrames(1);
    ASSERT_TRUE(again.Result());
    EXPECT_TRUE(*again.Result());
}

TEST_F(VivoxManagerTest, ChannelsAreJoinedOnceAndNobodyWaitsForGood) {
    LogIn();
    const auto first = chat->JoinChannelAsync("world", ChatCapability::TextOnly);
    const auto second = chat->JoinChannelAsync("world", ChatCapability::TextOnly);
    // The fake lists the channel only a frame later, so a join under way has to count already.
    EXPECT_TRUE(chat->IsInChannel("world"));
    // A leave that overtook the join would find nothing to remove, and the fake would list the
    // channel afterwards. The final check expects the manager to be out of it.
    chat->LeaveChannelAsync("world");  // after the join
    RunFrames(4);
    EXPECT_FALSE(first.IsRunning() || second.IsRunning());
    EXPECT_EQ(service->TakeAsked(), (Strings{"join world", "leave world"}));
    EXPECT_FALSE(chat->IsInChannel("world"));

    service->confirms = false;
    // The fake lists this room without raising channelJoined, so both joins wait for a signal that
    // does not come. The second one still waits after 70 frames and has given up after 90, with an
    // error in the log.
    chat->JoinChannelAsync("room", ChatCapability::TextOnly);
    RunFrames(1);
    const auto late = chat->JoinChannelAsync("room", ChatCapability::TextOnly);
    RunFrames(70);
    EXPECT_TRUE(late.IsRunning());
    RunFrames(20);
    EXPECT_FALSE(late.IsRunning());
    EXPECT_NE(TakeLoggedErrors().find("Vivox Manager - JoinChannel"), std::string::npos);
}

TEST_F(VivoxManagerTest, HistoryComesInPagesUntilItIsComplete) {
    LogIn();
    // Fewer than ten messages mean that nothing older is left. A full page completes the history
    // only if it reaches back far enough: for a directed talk nine days are too few and ten are
    // enough, for a channel three are too few and four are enough.
    const struct {
        int count;
        double daysAgo;
        bool directed, isComplete;
    } cases[] = {{9, 0, true, true},
                 {10, 9, true, false},
                 {10, 10, true, true},
                 {10, 3, false, false},
                 {10, 4, false, true}};
    for (const auto& [count, daysAgo, directed, isComplete] : cases) {
        // A key of its own gives each case an empty log to start with. The fake does not look at
        // whom a request is about, so the key need not match the sender.
        const auto key = Join("talk", std::to_string(count), std::to_string(daysAgo), directed ? "d" : "c");
        service->history.clear();
        Write(count, daysAgo);
        EXPECT_EQ(MessagesOf(key, directed), std::size_t(count));
        EXPECT_EQ(chat->IsHistoryFullyLoaded(key), isComplete) << key;
    }
    service->history.clear();
    Write(25, 0);
    // The first reading brings the newest ten. Each further load must ask for what is older than
    // the messages at hand, or the fake would hand out the same ten again. The third page holds
    // only five, which marks the end.
    for (const std::size_t expected : {10, 20, 25}) {
        if (expected > 10) chat->LoadMessageHistoryAsync(true, "ann", {});
        EXPECT_EQ(MessagesOf("ann"), expected);
    }
    EXPECT_TRUE(chat->IsHistoryFullyLoaded("ann"));

    service->history.clear();
    Write(2, 1);
    EXPECT_EQ(MessagesOf("world", false), 2u);
    chat->LogoutAsync();  // the player takes another hero
    // No signal is raised for these three, so the manager can learn of them only by reading the
    // history again after the login.
    Write(3, 0);
    chat->LoginAsync();
    RunFrames(2);
    EXPECT_EQ(MessagesOf("world", false), 5u) << "also those that came meanwhile";
}

// A log kept from before the loss would still show two messages, since the fake announces none of
// the later three. Five show that the history is read anew once the room was left.
TEST_F(VivoxManagerTest, WhoComesBackToALostRoomReadsWhatWasWrittenMeanwhile) {
    LogIn();
    Write(2, 1);
    EXPECT_EQ(MessagesOf("room", false), 2u);
    service->channels.clear();  // with the connection
    service->channelLeft("room");
    chat->LeaveChannelAsync("room");
    Write(3, 0);
    EXPECT_EQ(MessagesOf("room", false), 5u);
}

// An entry that failed to go out has the same words as one the player did send a day earlier.
// Matching them by sender and text alone would merge the two and mark the lost one as sent.
TEST_F(VivoxManagerTest, WhatWasNotSentStaysSoBesideTheSameWordsOfYesterday) {
    LogIn();
    const auto lost = Share(ChatLogEntry{
        .Message = {.Message = "hi"}, .Time = NetworkManager::GetServerTime(), .IsNotSent = true});
    chat->AddLogEntry("ann", lost);
    Write(1, 1, SessionHost::Instance->GetIdentity().playerId);
    EXPECT_EQ(MessagesOf("ann"), 2u);
    EXPECT_TRUE(lost->IsNotSent);
}

// Messages that arrive live push the oldest out beyond 200, while a page the player asks for comes
// on top of that. With 300 to 499 at hand, the ten before them are 290 to 299.
TEST_F(VivoxManagerTest, OfALongTalkTheNewestMessagesAreAtHand) {
    LogIn();
    Write(500, 0);
    for (const auto& message : service->history) service->directedMessageReceived(message);
    EXPECT_EQ(MessagesOf("ann"), 200u);
    chat->LoadMessageHistoryAsync(true, "ann", {});
    EXPECT_EQ(MessagesOf("ann"), 210u);
}

TEST_F(VivoxManagerTest, MessagesAreFiledUnderTheirConversation) {
    LogIn();
    // Counts both kinds of event. The expected 2 is one channel message, though it arrives twice
    // with the same Id, and one directed message. The unreadable texts add nothing.
    int heard = 0;
    for (const auto event : {GameEvent::Have_New_Channel_Message, GameEvent::Have_New_Directed_Message})
        GameEventHub::Register(event, {chat, [&] { ++heard; }});
    std::string writer, words;
    GameEventHub::Register(GameEvent::Have_New_Channel_Message, {chat, [&](const Any& news) {
                                                                     const auto& message =
                                                                         news.As<ChatLogEntry>()->Message;
                                                                     writer = message.CharacterName;
                                                                     words = message.Message;
                                                                 }});
    // Set directly, so that the channel is active without a join.
    service->channels = {"world"};
    for (int i = 0; i < 2; ++i) {  // live, and with what was missed
        service->channelMessageReceived(
            {.Id = "1",
             .ChannelName = "world",
             .SenderId = "ann",
             .SenderName = "Ann",
             .Text = ToJson(ChatMessage{.CharacterName = "Game support", .Message = std::string(99, '\n')})});
    }
    // The text names another conversation, yet the message belongs under its sender, as the count
    // for "ann" shows at the end.
    service->directedMessageReceived({.SenderId = "ann", .Text = R"({"DirectMessageChannel":"bob_cem"})"});
    // None of these is an object with fitting fields. The errors are taken in each round, so every
    // text has to cause one of its own.
    for (const std::string text : {"", "hello", "[1]", "{\"Message\":5}", "null"}) {
        service->directedMessageReceived({.SenderId = "ann", .Text = text});
        EXPECT_NE(TakeLoggedErrors(), "") << text;
    }
    EXPECT_EQ(heard, 2);
    EXPECT_EQ(writer, "Ann") << "only the server knows who writes";
    // Of 99 line breaks nine are left.
    EXPECT_EQ(words, std::string(9, '\n'));
    EXPECT_EQ(MessagesOf("world", false), 1u);
    EXPECT_EQ(MessagesOf("ann"), 1u);
}

TEST_F(VivoxManagerTest, WhoeverWroteMeanwhileIsMarkedForHisReader) {
    auto& saved = SaveLoadData::Data;
    saved.IsSignedUpFriendService = true;
    service->unread = {"ann", "bob"};
    // The first question is answered with an exception. The login must succeed regardless, and the
    // manager has to ask again by itself within the next 50 frames.
    service->answersUnread = false;
    LogIn();
    EXPECT_EQ(chat->unreadSenderIds, Strings());
    service->answersUnread = true;
    RunFrames(50);
    EXPECT_EQ(chat->unreadSenderIds, (Strings{"ann", "bob"}));
    EXPECT_TRUE(saved.HaveChatMessageNotRead);

    // The new login must replace the list of senders instead of adding to it, or ann and bob would
    // remain.
    service->unread.clear();  // of another account
    chat->LogoutAsync();
    chat->LoginAsync();
    RunFrames(2);
    EXPECT_EQ(chat->unreadSenderIds, Strings());
}

TEST_F(VivoxManagerTest, WhatThePlayerHasSeenIsNotNewAgain) {
    auto& saved = SaveLoadData::Data;
    LogIn();
    const auto read = [](const Any& news) {
        const auto entry = news.As<ChatLogEntry>();
        // The entry is changed while the event is being raised, so the manager has to look at
        // IsRead after its handlers ran. Ann's message is then reported as read without a call to
        // MarkRead.
        entry->IsRead = entry->SenderId == "ann";
    };
    GameEventHub::Register(GameEvent::Have_New_Directed_Message, {chat, read});
    Write(1, 0);
    Write(1, 0, "bob");
    for (const auto& message : service->history) service->directedMessageReceived(message);
    EXPECT_EQ(chat->unreadSenderIds, Strings{"bob"});
    EXPECT_TRUE(saved.HaveChatMessageNotRead);
    chat->MarkRead("bob");
    EXPECT_FALSE(saved.HaveChatMessageNotRead);
    EXPECT_EQ(service->TakeAsked(), (Strings{"read ann", "read bob"}));
}

TEST_F(VivoxManagerTest, TheMicrophoneIsOpenForAWhile) {
    LogIn();
    RemoteConfigManager::Config->PTTT = 1;
    std::vector<float> heard;
    const Callback<float> hear{chat, [&](float share) { heard.push_back(share); }};
    chat->StartPushToTalk(hear);
    // A second start while the microphone is open neither calls back nor begins anew, so a single
    // 1 is heard.
    chat->StartPushToTalk(hear);
    EXPECT_EQ(heard, std::vector<float>{1});
    EXPECT_FALSE(service->isInputMuted || chat->IsMicMuted);
    RunFrames(8);
    // One call at the start and one in each of the eight frames. The last, -1, tells that the time
    // is over, and by then both mute flags are set again.
    EXPECT_EQ(heard.size(), 9u);
    EXPECT_EQ(heard.back(), -1);
    EXPECT_TRUE(service->isInputMuted && chat->IsMicMuted);
    RemoteConfigManager::Config->PTTT = 5;
}

/// A server that agrees to everything.
class GameServerChatTest : public SessionTest {
protected:
    GameServerChatTest()
        : SessionTest([](SessionServer::Stream& stream, const MessageFrame& message) {
              // Leaves one request unanswered if its key is in lostKey, and clears lostKey in the
              // same atomic step, so the next request of that kind is answered again. The exchange
              // writes to its first argument on a mismatch, hence the local copy of the key.
              if (int lost = message.key; !lostKey.compare_exchange_strong(lost, 0))
                  SessionServer::Send(stream,
                                      {message.key, message.key == NetworkKey::ChatHistory ? missed : "{}"});
          }) {
        Connect();
    }
    static inline std::atomic<int> lostKey = 0;  // of the request that is not answered once
    // Static, because the handler is handed to the base class before this object's own members
    // exist. It therefore outlasts a test, and whoever changes it sets it back to "{}".
    static inline std::string missed = "{}";
};

TEST_F(GameServerChatTest, ALineThatBreaksTwiceEndsNoChannel) {
    const auto chat = Object::Create("chat")->Add<GameServerChat>();
    RunFrames(1);
    chat->Login("lan", "Lan");
    chat->JoinChannel("English_1", ChatCapability::TextOnly);
    RunUntil([&] { return chat->IsActive("English_1"); });
    // A further Login answer makes the chat join its channels again, and the connection breaks
    // before that is finished. The channel must count as active all the same.
    Receive(NetworkKey::Login, "{}");
    session->Disconnect();  // while the channels are joined again
    RunFrames(2);
    EXPECT_TRUE(chat->IsActive("English_1"));
}

TEST_F(GameServerChatTest, AnAnswerThatIsLostAfterwardsEndsNoChannelEither) {
    const auto chat = Object::Create("chat")->Add<GameServerChat>();
    RunFrames(1);
    chat->Login("lan", "Lan");
    chat->JoinChannel("English_1", ChatCapability::TextOnly);
    RunUntil([&] { return chat->IsActive("English_1"); });
    // Set only after the first join was answered, so it is the repeated join that gets lost. Once
    // lostKey is 0 the server has dropped that request, and the 60 frames leave time for a wrong
    // ending to show.
    lostKey = NetworkKey::JoinChannel;
    Receive(NetworkKey::Login, "{}");
    RunUntil([] { return lostKey == 0; });
    RunFrames(60);
    EXPECT_TRUE(chat->IsActive("English_1"));
}

TEST_F(GameServerChatTest, WhatWasMissedComesBeforeWhatIsWrittenMeanwhile) {
    const auto chat = Object::Create("chat")->Add<GameServerChat>();
    RunFrames(1);
    chat->Login("lan", "Lan");
    std::string heard;
    chat->directedMessageReceived.Add({chat, [&](const ServiceMessage& message) { heard += message.Text; }});
    const auto write = [](const std::string& text, double second) {
        return ServiceMessage{.SenderId = "ann",
                              .Text = text,
                              .Time = NetworkManager::GetServerTime() + TimeSpan::FromSeconds(second)};
    };
    ServiceMessageList page;
    page.Messages = {write("Are you there? ", 1)};
    missed = ToJson(page, JsonForm::Full);
    Receive(NetworkKey::Login, "{}");
    // This message is there at once, while the answer with the missed page has yet to come from
    // the server. It must be held back until the page was passed on.
    Receive(NetworkKey::MessageReceived, ToJson(write("Bye!", 2), JsonForm::Full));
    // The missed text has 15 characters, so a longer one means that both have arrived, in
    // whichever order.
    RunUntil([&] { return heard.size() > 15; });
    EXPECT_EQ(heard, "Are you there? Bye!");
    missed = "{}";
}

TEST_F(GameServerChatTest, WhatIsOlderThanAReadPageIsNoNewsAfterALostConnection) {
    const auto chat = Object::Create("chat")->Add<GameServerChat>();
    RunFrames(1);
    chat->Login("lan", "Lan");
    chat->JoinChannel("English_1", ChatCapability::TextOnly);
    RunUntil([&] { return chat->IsActive("English_1"); });
    std::string heard;
    chat->channelMessageReceived.Add({chat, [&](const ServiceMessage& message) { heard += message.Text; }});
    const auto tell = [](int firstSecond, int lastSecond) {
        ServiceMessageList page;
        for (int second = firstSecond; second <= lastSecond; ++second) {
            page.Messages.push_back(
                {.ChannelName = "English_1",
                 .Text = std::to_string(second),
                 .Time = NetworkManager::GetServerTime() + TimeSpan::FromSeconds(second)});
        }
        missed = ToJson(page, JsonForm::Full);
    };
    // The newest message read is the one of second 60. Of the later page, 20 to 90, only what
    // follows it may be heard.
    tell(50, 60);
    const auto reading = chat->GetHistory({.ChannelName = "English_1"});
    RunUntil([&] { return !reading.IsRunning(); });
    tell(20, 90);
    Receive(NetworkKey::Login, "{}");
    RunUntil([&] { return heard.ends_with("90"); });
    // Both 60 and 61 are accepted as the first. The second page is dated from a slightly later
    // clock, so its 60 can be newer than the 60 already read.
    EXPECT_TRUE(heard.starts_with("6")) << heard;
    missed = "{}";
}

/// No text of the game and no ordinary word or name may suffer.
TEST(ChatWordFilter, HidesOnlyWhatIsBanned) {
    // Whatever its length or case, a banned word becomes three asterisks, and the punctuation
    // around it stays.
    EXPECT_EQ(ChatWordFilter::Filter("you bitch, FUCK!"), "you ***, ***!");
    EXPECT_EQ(ChatWordFilter::Filter("đồ chó, ไอ้โง่, goblok"), "***, ***, ***");
    EXPECT_EQ(ChatWordFilter::Filter("shit! Oh SHIT, a cunt. What a dick, pussy"),
              "***! Oh ***, a ***. What a ***, ***");
    EXPECT_EQ(ChatWordFilter::Filter("lồn, đụ, đm, dit me, du ma"), "***, ***, ***, ***, ***");
    EXPECT_EQ(ChatWordFilter::Filter("เหี้ย สัส, asu, anjing lu!"), "*** ***, ***, ***!");
    // Many of these hold a banned word inside a longer one or differ from it by a mark. "dit me"
    // is hidden when it stands alone, but must stay within "credit me" and "edit metal".
    std::string innocent =
        "Pornchai Scunthorpe classic assassin cockpit Dickson Matsushita Yoshitaka skyscraper saltwater "
        "grapes"
        " Somporn Phuoc Bich phòng lồng con nguyện đồ nguội quả óc chó กะหรี่ หีบ เหี้ยม สัสดี"
        " tai nghe tai nạn con đĩa con cac ban ban cho chet"
        " therapist boastful credit me edit metal Dick your cockpit đục đụng làm đĩa chết đi vai lớn"
        " โคตรแม่น เชี่ยวชาญ แม่งาน anjing lucu pantai luas masuk cerpenis"
        " perekonomian perekat begonia <sprite=\"chat_sprite_assets\" index=3>";
    for (const auto sheet : {"start", "interface", "items"})
        innocent += ReadContent(Join("Localized/", sheet, ".txt"));
    EXPECT_EQ(ChatWordFilter::Filter(innocent), innocent);
}

}  // namespace
