/*
 * Drives the friend panel, the chat and the match result as a player would, with the network
 * played by hand. The fixture sets up the services for friends and chat and answers their first
 * questions; after that a test opens a popup, taps objects by their path, and passes in replies or
 * news with Receive. Replies are given only after the frames in which the question is sent, so the
 * order of Wait and Receive matters. Results are read from the texts on the screen, from the saved
 * data, and from the list of messages the client has sent.
 */
#include "engine/data/format.h"
#include "engine/input/key.h"
#include "game/chat/game_server_chat.h"
#include "game/chat/vivox_manager.h"
#include "game/data/match_result_records.h"
#include "game/data/social_records.h"
#include "game/match/gameplay.h"
#include "game/results/befriending.h"
#include "game/results/scoreboard_panel.h"
#include "game/rooms/room_panel.h"
#include "game/social/chat_popup.h"
#include "game/social/friend_panel.h"
#include "game/social/game_server_friends.h"
#include "game/startup/authentication_service_manager.h"
#include "game/texts/chat_popup.h"
#include "game/texts/friend_panel.h"
#include "tests/game/lobby/lobby_test.h"

namespace {

/// Ann and Cem are here, Bob has gone.
class SocialScreensTest : public LobbyTest {
protected:
    // The steps follow the order in which the services ask: Init asks for the relationships, then
    // the presence is sent, then the chat asks for unread messages. The sign-up flag is set before
    // the lobby is entered, as without it the friend panel shows its Google button instead of
    // people.
    SocialScreensTest() {
        const auto services = Object::Create("services");
        services->Add<GameServerFriends>();
        services->Add<FriendManager>();
        services->Add<GameServerChat>();
        services->Add<VivoxManager>();
        SaveLoadData::Data.IsSignedUpFriendService = true;
        EnterLobby();
        FriendManager::Init();
        TellFriends();
        Receive(NetworkKey::SetPresence, "{}");
        VivoxManager::Instance->Init();
        Receive(NetworkKey::UnreadMessages, "{}");
        Wait();
    }

    // Ten frames of 0.05 make 0.5 in all, time for a popup to open or for a question to be sent.
    static void Wait() { RunFrames(10, 0.05f); }
    // Leaves the question for the channel's history open, so each test decides whether it is
    // answered, refused or ignored.
    void JoinWorldChat() {
        UiManager::Instance->ShowPopup<ChatPopup>({.data = ChatPopupData{.tabIndex = ChatPopupData::World}});
        Wait();
        finger.Tap("ChatPopup/Picker/Join");
        Wait();
        Receive(NetworkKey::JoinChannel, "{}");
        Wait();
    }
    // Comes without any presence, so who is online is decided by the profiles alone until a test
    // sends a change.
    void TellFriends() {
        RelationshipList friends;
        for (const auto* id : {"ann", "bob", "cem"})
            friends.Relationships.push_back({FriendRelationType::Friend, id});
        Receive(NetworkKey::Relationships, ToJson(friends));
    }
    // Answers one question for profiles, so it must be called once for each question that is open.
    // The id also serves as every name, which lets tests compare rows with ids.
    void TellProfiles(const std::vector<std::string>& ids = {"ann", "bob", "cem"}) {
        FriendListReply profiles;
        for (const auto& id : ids) {
            const auto person = profiles.FRS.emplace_back(Share<FriendRecord>());
            person->UID = 1;
            person->FI = person->FN = person->PN = id;
            person->LL = "2030-01-01 00:00:00";
            // Whoever is in `gone` gets an LO one day after LL and is shown as offline; the others
            // have no LO and count as online. That makes two of three with the default ids.
            if (std::ranges::count(gone, id) > 0) person->LO = "2030-01-02 00:00:00";
        }
        Receive(NetworkKey::FriendList, ToJson(profiles));
        Wait();
    }
    // The text is also the message's id, so two messages in one test need different texts. No
    // frames run here; the caller waits if it has to.
    void Write(const std::string& friendId, const std::string& text) {
        const ServiceMessage message{.Id = text,
                                     .SenderId = friendId,
                                     .SenderName = friendId,
                                     .Text = ToJson(ChatMessage{.Message = text}),
                                     .Time = NetworkManager::GetServerTime()};
        Receive(NetworkKey::MessageReceived, ToJson(message));
    }
    // Inactive rows and rows without the wanted child are left out, and each text is followed by a
    // blank: two rows give "ann bob ". The list itself must exist, as it is used without a check.
    static std::string Texts(const char* list, const char* what) {
        std::string all;
        Player::Find(list)->ForEachChild([&](Object& row) {
            const auto text = row.IsActive() ? row.Find(what) : nullptr;
            if (text) all += text->Get<Text>()->text + " ";
        });
        return all;
    }

    // Read anew by each TellProfiles, so a test can add an id and have that person offline from
    // the next reply on.
    std::vector<std::string> gone = {"bob"};
};

TEST_F(SocialScreensTest, AFormerFriendStaysAwayFromTheList) {
    UiManager::Instance->ShowPopup<FriendPanel>();
    Wait();
    const auto names = [] { return Texts("FriendPanel/Rows", "Name"); };
    const auto count = [] { return TextOf("FriendPanel/Head/Online"); };
    EXPECT_EQ(count(), "Online") << "until they are known";
    TellProfiles();
    EXPECT_EQ(names(), "ann bob cem ");
    EXPECT_TRUE(count().ends_with("(2/3)")) << count();
    // Read without a Wait: the count must follow in the same call. Ann was online, so both numbers
    // fall, from 2/3 to 1/2.
    Receive(NetworkKey::RelationshipRemoved, ToJson(Relationship{FriendRelationType::Friend, "ann"}));
    EXPECT_TRUE(count().ends_with("(1/2)")) << count();
    // Two taps turn the order by name around. Sorting builds the rows again, and it must not bring
    // ann back from the profiles loaded earlier.
    finger.Tap("FriendPanel/Head/Name");
    finger.Tap("FriendPanel/Head/Name");
    EXPECT_EQ(names(), "cem bob ");
    EXPECT_TRUE(count().ends_with("(1/2)")) << count();

    // Nobody is a favourite here, so the count is 0/0. News about bob, who is a friend but not in
    // this list, must not change it.
    finger.Tap("FriendPanel/Side/Favorites");
    Receive(NetworkKey::PresenceChanged, ToJson(Relationship{FriendRelationType::Friend, "bob",
                                                             Share(FriendPresence{Availability::Online})}));
    EXPECT_TRUE(count().ends_with("(0/0)")) << "he is none of them: " << count();
}

TEST_F(SocialScreensTest, FriendsWhoWereLostWithTheConnectionAreAskedForAgain) {
    UiManager::Instance->ShowPopup<FriendPanel>();
    Wait();
    // The panel and the chat each ask for profiles and each are refused. Both must ask again after
    // the reconnect, the covered panel too, which is why two replies follow.
    ReceiveRefusal(NetworkKey::FriendList, R"({"EC":1})");
    UiManager::Instance->ShowPopup<ChatPopup>();
    Wait();
    ReceiveRefusal(NetworkKey::FriendList, R"({"EC":1})");
    GameEventHub::Trigger(GameEvent::Reconnect_Done);
    TellProfiles();
    TellProfiles();
    EXPECT_EQ(Texts("FriendPanel/Rows", "Name"), "ann bob cem ");
    // The chat puts those who are online first, so bob comes last here, while the panel keeps him
    // between the other two.
    EXPECT_EQ(Texts("ChatPopup/Friends/People/Rows", "Name"), "ann cem bob ");
}

TEST_F(SocialScreensTest, FriendsWhoDoNotComeInTimeAreAskedForAgain) {
    UiManager::Instance->ShowPopup<FriendPanel>();
    // Waits at most 400 frames of 0.05, which is 20 in all, for the popup that offers another try.
    // Nothing answers the question in the meantime.
    for (int i = 0; i < 400 && !Player::Find("ConfirmPopup/Confirm"); ++i) RunFrames(1, 0.05f);
    Wait();
    TakeLoggedErrors();  // others hear nothing either
    // Takes away what has been sent so far, so the check below sees only what the tap on Confirm
    // has caused.
    Asked();
    finger.Tap("ConfirmPopup/Confirm");
    Wait();
    EXPECT_TRUE(HasAsked(NetworkKey::FriendList));
    TellProfiles();
    EXPECT_EQ(Texts("FriendPanel/Rows", "Name"), "ann bob cem ");
}

TEST_F(SocialScreensTest, TheResultOffersOnlyPeopleWhoAreNoFriendsYet) {
    // The result screen can recognise friends by name only once their profiles are loaded, so they
    // are fetched before it opens.
    FriendManager::Instance->GetFriends({});
    Wait();
    TellProfiles();
    // The scene type is static, so the old one is kept and put back at the end for the tests that
    // follow.
    const auto scene = std::exchange(SceneState::CurrentSceneType, SceneType::Scoreboard);
    const auto own = Share(ScoreRecord{.N = player->N, .TI = 1, .EXP = 1});
    own->IsScoreLocalPlayer = true;
    const auto result = Share(MatchResultNews{.LP = {own}, .LocalPlayerScore = own});
    // One of each kind: ann is a friend, bot is marked as a bot below, and zoe is a stranger.
    // Together with the player's own row, only zoe may be left with buttons.
    for (const auto* name : {"ann", "bot", "zoe"}) {
        result->LP.push_back(Share(ScoreRecord{.N = name, .TI = 2}));
        session->PlayersInRoom[name] = Share<CharacterRecord>();
    }
    session->PlayersInRoom["bot"]->IsBot = true;
    session->MatchResultRespondData = result;
    UiManager::Instance->ShowPopup<ScoreboardPanel>({.data = Gameplay::Current});
    Wait();
    const auto panel = UiManager::Instance->GetPopup<ScoreboardPanel>();
    panel->Click_Next();
    panel->Click_Next();  // there are no cards, and the room is forgotten
    std::string offered;
    for (const auto& row : panel->object->GetAllBelow<Befriending>()) {
        // Every row is clicked, also those that must not react. A row counts as an offer only if
        // its buttons have really become active.
        row->Click_ShowButtons();
        const auto score = row->object->Get<ScoreboardDetailItem>()->Score();
        if (score && row->object->Find("Buttons")->IsActive()) offered += score->N + " ";
    }
    EXPECT_EQ(offered, "zoe ");
    SceneState::CurrentSceneType = scene;
}

TEST_F(SocialScreensTest, TheChatCountsWhoComesWhileItIsOpen) {
    UiManager::Instance->ShowPopup<ChatPopup>();
    Wait();
    TellProfiles();
    const auto count = [] { return TextOf("ChatPopup/Friends/Online"); };
    EXPECT_TRUE(count().ends_with("(2/3)")) << count();
    // Bob's profile still says that he is gone; the later news of his presence must win and raise
    // the count from 2 to 3 of 3.
    Receive(NetworkKey::PresenceChanged, ToJson(Relationship{FriendRelationType::Friend, "bob",
                                                             Share(FriendPresence{Availability::Online})}));
    EXPECT_TRUE(count().ends_with("(3/3)")) << count();
}

TEST_F(SocialScreensTest, AFriendWhoChangesHisHeroHasTheNewName) {
    UiManager::Instance->ShowPopup<ChatPopup>({.data = ChatPopupData{.friendId = "cem"}});
    Wait();
    TellProfiles();
    // Only the activity of cem changes. His row and the heading of the open conversation must both
    // take the new name, while ann and bob still show the one from their profiles, which equals
    // their id.
    const auto hero = Share(FriendActivity{.CharacterId = 2, .CharacterName = "Zed"});
    Receive(NetworkKey::PresenceChanged,
            ToJson(Relationship{FriendRelationType::Friend, "cem",
                                Share(FriendPresence{Availability::Online, DateTime(), hero})}));
    EXPECT_EQ(Texts("ChatPopup/Friends/People/Rows", "Character"), "ann Zed bob ");
    EXPECT_TRUE(TextOf("ChatPopup/Talk/Name").find("(Zed)") != std::string::npos);
}

TEST_F(SocialScreensTest, FriendsComeIntoTheOpenChatAndGo) {
    UiManager::Instance->ShowPopup<ChatPopup>({.data = ChatPopupData{.friendId = "cem"}});
    Wait();
    TellProfiles();
    Receive(NetworkKey::RelationshipAdded, ToJson(Relationship{FriendRelationType::Friend, "dan"}));
    // Dan is known only by his id until this reply, and then takes his place among those who are
    // online, before bob.
    TellProfiles({"dan"});
    EXPECT_EQ(Texts("ChatPopup/Friends/People/Rows", "Name"), "ann cem dan bob ");
    EXPECT_TRUE(TextOf("ChatPopup/Talk/Name").find("cem") != std::string::npos) << "he was talking to him";
    // The one he was talking to is gone, so the conversation moves to the first in the list, which
    // is ann.
    Receive(NetworkKey::RelationshipRemoved, ToJson(Relationship{FriendRelationType::Friend, "cem"}));
    Wait();
    EXPECT_EQ(Texts("ChatPopup/Friends/People/Rows", "Name"), "ann dan bob ");
    EXPECT_TRUE(TextOf("ChatPopup/Talk/Name").find("ann") != std::string::npos);
    TakeLoggedErrors();  // of the chat, which nobody has answered
}

TEST_F(SocialScreensTest, WhatIsBeingWrittenToAFriendWhoGoesIsForNobodyElse) {
    UiManager::Instance->ShowPopup<ChatPopup>({.data = ChatPopupData{.friendId = "cem"}});
    Wait();
    TellProfiles();
    const auto input = Player::Find("ChatPopup/Bottom/Input")->Get<InputField>();
    input->Focus();
    input->text = "Ann is so slow";
    // Both changes rebuild the list of people while the player is typing to cem. Neither concerns
    // cem, so text and focus have to survive.
    Receive(NetworkKey::RelationshipRemoved, ToJson(Relationship{FriendRelationType::Friend, "bob"}));
    Receive(NetworkKey::RelationshipAdded, ToJson(Relationship{FriendRelationType::Friend, "dan"}));
    TellProfiles({"dan"});
    EXPECT_EQ(input->text, "Ann is so slow");
    EXPECT_TRUE(input->IsFocused()) << "nobody else interrupts him";
    // What is being written belongs to a friend, not to the input field: ann's field is empty, and
    // cem's text is there again on the way back.
    for (const std::string friendId : {"ann", "cem"}) {
        UiManager::Instance->ShowPopup<ChatPopup>({.data = ChatPopupData{.friendId = friendId}});
        Wait();
        EXPECT_EQ(input->text, friendId == "cem" ? "Ann is so slow" : "");
    }
    input->Focus();
    // The conversation moves on to somebody else. Unless the text and the focus go with cem, the
    // next key or Send would bring words meant for him to another friend.
    Receive(NetworkKey::RelationshipRemoved, ToJson(Relationship{FriendRelationType::Friend, "cem"}));
    Wait();
    EXPECT_EQ(input->text, "");
    EXPECT_FALSE(input->IsFocused());
    TakeLoggedErrors();  // of the chat, which nobody has answered
}

TEST_F(SocialScreensTest, TheTabOfFriendsTellsOfThoseWhoWroteBeforeTheChatWasOpened) {
    // Set before the popup exists, so no event can tell the tab about it; the popup has to look at
    // the senders when it opens. It opens on another tab, as looking at the friends could remove
    // the dot.
    VivoxManager::Instance->unreadSenderIds = {"cem"};
    UiManager::Instance->ShowPopup<ChatPopup>({.data = ChatPopupData{.tabIndex = ChatPopupData::Room}});
    Wait();
    EXPECT_TRUE(Player::Find("ChatPopup/Tabs/Friends/Dot"));
}

TEST_F(SocialScreensTest, NoDotLeadsToARoomThatThePlayerHasLeft) {
    // Opens the chat on the world tab, so that the room's messages are not read by looking at
    // them, and closes it again for a fresh start of the next check.
    const auto hasDot = [this] {
        UiManager::Instance->ShowPopup<ChatPopup>({.data = ChatPopupData{.tabIndex = ChatPopupData::World}});
        Wait();
        const bool isThere = bool(Player::Find("ChatPopup/Tabs/Room/Dot"));
        finger.Tap("ChatPopup/Top/Close");
        Wait();
        return isThere;
    };
    EXPECT_FALSE(hasDot());
    RoomPanel::RoomChatChannelName = "Room_Chat_5";
    Receive(NetworkKey::MessageReceived,
            ToJson(ServiceMessage{.Id = "1", .ChannelName = "Room_Chat_5", .SenderId = "ann", .Text = "{}"}));
    EXPECT_TRUE(hasDot());
    // The message is still unread, but its channel is no longer the player's room, so the dot must
    // not be shown for it.
    RoomPanel::RoomChatChannelName.clear();
    EXPECT_FALSE(hasDot());
}

TEST_F(SocialScreensTest, WhoLeavesAChannelWithoutMessagesReadsThatHeJoinsTheNext) {
    JoinWorldChat();
    // A refused history leaves a notice in the status, and that notice must not stay when the
    // player goes to another channel.
    Receive(NetworkKey::ChatHistory, R"({"EC": 1})");
    Wait();
    EXPECT_EQ(TextOf("ChatPopup/Status"), LocalizeSystem::GetText(StringKey::Chat_unavailable));
    finger.Tap("ChatPopup/World/Change");
    finger.Tap("ChatPopup/Picker/Two");
    finger.Tap("ChatPopup/Picker/Join");
    // The second join is left unanswered on purpose, so the status is read while the client is
    // still joining.
    Wait();
    EXPECT_EQ(TextOf("ChatPopup/Status"), LocalizeSystem::GetText(StringKey::Joining_world_channel));
    TakeLoggedErrors();
}

TEST_F(SocialScreensTest, WhoHasAskedAndGoneIsNotShownAsOnline) {
    UiManager::Instance->ShowPopup<FriendPanel>();
    Wait();
    TellProfiles();
    Receive(NetworkKey::RelationshipAdded, ToJson(Relationship{FriendRelationType::Incoming_Request, "eve",
                                                               Share(FriendPresence{Availability::Online})}));
    const auto status = [] { return Texts("FriendPanel/Rows", "Status"); };
    finger.Tap("FriendPanel/Side/Requests");
    TellProfiles({"eve"});
    EXPECT_EQ(status(), LocalizeSystem::GetText(StringKey::Online_title) + " ");
    // Her presence came with the request and said Online. Returning to the tab asks for her
    // profile again, and this newer answer must replace what the request said.
    gone.push_back("eve");
    finger.Tap("FriendPanel/Side/Friends");
    finger.Tap("FriendPanel/Side/Requests");
    TellProfiles({"eve"});
    EXPECT_TRUE(status().starts_with("Last seen")) << status();
}

TEST_F(SocialScreensTest, TheBackKeyLeavesFriendsWithoutTakingARequestBack) {
    UiManager::Instance->ShowPopup<FriendPanel>();
    Wait();
    TellProfiles();
    Receive(NetworkKey::RelationshipAdded, ToJson(Relationship{FriendRelationType::Outgoing_Request, "eve"}));
    finger.Tap("FriendPanel/Side/Requests");
    TellProfiles({"eve"});
    EXPECT_TRUE(Player::Find("FriendPanel/Rows/Outgoing"));
    // Clears the record of sent messages, so that a removal found below could come only from the
    // Back key.
    Asked();
    // The row of an outgoing request has a button of its own that takes it back. The key must
    // close the panel and not press that button.
    finger.PressKey(Key::Back);
    Wait();
    EXPECT_FALSE(HasAsked(NetworkKey::RemoveRelationship));
    EXPECT_FALSE(Player::Find("FriendPanel"));
}

TEST_F(SocialScreensTest, ANewFriendComesIntoTheListThatIsSeen) {
    UiManager::Instance->ShowPopup<FriendPanel>();
    Wait();
    TellProfiles();
    Receive(NetworkKey::RelationshipAdded, ToJson(Relationship{FriendRelationType::Friend, "dan"}));
    Receive(NetworkKey::RelationshipAdded, ToJson(Relationship{FriendRelationType::Incoming_Request, "eve"}));
    // Only dan belongs to the list on the screen. He is seen at once, so his tab gets no dot,
    // while eve's request stays marked until its own tab is opened.
    TellProfiles({"dan"});
    EXPECT_EQ(Texts("FriendPanel/Rows", "Name"), "ann bob cem dan ");
    EXPECT_FALSE(Player::Find("FriendPanel/Side/Friends/Dot"));
    EXPECT_TRUE(SaveLoadData::Data.IsShowIndicatorNewFriendRequest) << "nobody has seen it yet";
}

TEST_F(SocialScreensTest, ANameIsLookedForAmongHeroesWithoutTypingItAgain) {
    UiManager::Instance->ShowPopup<FriendPanel>();
    Wait();
    TellProfiles();
    finger.Tap("FriendPanel/Side/Add");
    const auto input = Player::Find("FriendPanel/Right/Input")->Get<InputField>();
    input->text = "Dan";
    const auto panel = UiManager::Instance->GetPopup<FriendPanel>();
    // Changing from one kind of name to the other keeps the text. The kind chosen next accepts
    // only numbers, so "Dan" is removed there.
    panel->Click_ChangeSearchPlayerType(2);
    EXPECT_EQ(input->text, "Dan");
    panel->Click_ChangeSearchPlayerType(1);
    EXPECT_EQ(input->text, "") << "it is no number";
}

TEST_F(SocialScreensTest, ASearchThatWasLostWithTheConnectionIsMadeAgain) {
    UiManager::Instance->ShowPopup<FriendPanel>();
    Wait();
    TellProfiles();
    finger.Tap("FriendPanel/Side/Add");
    Player::Find("FriendPanel/Right/Input")->Get<InputField>()->text = "Dan";
    // Forgets what was sent, plays a reconnect and looks for a new search. It is used before and
    // after the click, since only a search that was really begun may be repeated.
    const auto isSearchedAfterLoss = [this] {
        Asked();
        GameEventHub::Trigger(GameEvent::Reconnect_Done);
        return HasAsked(NetworkKey::FriendSearch);
    };
    EXPECT_FALSE(isSearchedAfterLoss()) << "he is still typing";
    UiManager::Instance->GetPopup<FriendPanel>()->Click_SearchPlayer();
    EXPECT_TRUE(isSearchedAfterLoss());
}

TEST_F(SocialScreensTest, EachListOfPeopleBeginsAtItsTop) {
    UiManager::Instance->ShowPopup<FriendPanel>();
    Wait();
    TellProfiles();
    // A reference to the position itself, so later reads show what the panel has done to it. This
    // relies on the Rows object staying the same from list to list.
    auto& place = Player::Find("FriendPanel/Rows")->Get<RectTransform>()->anchoredPosition;
    place = {0, 300};
    // Refreshing keeps the place at 300, as the player is still reading the same list; changing to
    // the favourites puts it back to zero.
    UiManager::Instance->GetPopup<FriendPanel>()->Click_RefreshPlayer();
    EXPECT_EQ(place, (Vec2{0, 300})) << "it is the same one";
    finger.Tap("FriendPanel/Side/Favorites");
    EXPECT_EQ(place, Vec2());
}

TEST_F(SocialScreensTest, FriendsComeOnceTheirServiceAnswers) {
    const auto unavailable = LocalizeSystem::GetText(StringKey::Friends_unavailable);
    // Begins as after a new sign-in, with nothing known and the first question open.
    const auto begin = [] {
        FriendManager::ResetService();
        FriendManager::Init();
    };
    begin();
    UiManager::Instance->ShowPopup<ChatPopup>({.data = ChatPopupData()});
    Wait();
    EXPECT_EQ(TextOf("ChatPopup/Status"), unavailable);
    TellFriends();
    // These 15 frames of 0.1 make 1.5, so the open popup has time to notice that the service is
    // ready and to ask for the profiles, which are then told.
    RunFrames(15, 0.1f);
    TellProfiles();
    EXPECT_NE(TextOf("ChatPopup/Status"), unavailable);

    begin();
    UiManager::Instance->ShowPopup<FriendPanel>();
    Wait();
    EXPECT_EQ(TextOf("FriendPanel/Status/Text"), unavailable);
    TellFriends();
    RunFrames(15, 0.1f);
    TellProfiles();
    EXPECT_EQ(Texts("FriendPanel/Rows", "Name"), "ann bob cem ");
    TakeLoggedErrors();  // of the service for friends, which nobody has answered
}

TEST_F(SocialScreensTest, ALinkWhoseReplyWasLostOpensTheFriendsNonetheless) {
    // Either the way back tells that the player is signed up, or he is signed up on it.
    for (const auto news : {GameEvent::Reconnect_Done, GameEvent::Signed_Up_Friend_Service_Done}) {
        // The flag is cleared for each round, so the panel opens with the Google button. The flag
        // then changes without a reply, and only the event can make the open panel look at it
        // again.
        SaveLoadData::Data.IsSignedUpFriendService = false;
        UiManager::Instance->ShowPopup<FriendPanel>();
        Wait();
        EXPECT_TRUE(Player::Find("FriendPanel/Google"));
        SaveLoadData::Data.IsSignedUpFriendService = true;
        GameEventHub::Trigger(news);
        EXPECT_FALSE(Player::Find("FriendPanel/Google"));
        EXPECT_TRUE(Player::Find("FriendPanel/Side/Requests"));
        // The next round needs a panel that is built anew while the player is not signed up.
        UiManager::Instance->GetPopup<FriendPanel>()->Hide(nullptr);
    }
}

TEST_F(SocialScreensTest, OfTwoNewsInOneFrameTheLaterOneCounts) {
    FriendManager::Instance->AcceptFriendRequest("dan", {});
    const Relationship friendship{FriendRelationType::Friend, "dan"};
    RelationshipReply reply;
    reply.Relationship = friendship;
    // No frame runs between the two messages, so the code waiting for the reply may go on only
    // after the removal is handled. It must not then write dan into the saved friends.
    Receive(NetworkKey::AddFriend, ToJson(reply));
    Receive(NetworkKey::RelationshipRemoved, ToJson(friendship));
    Wait();
    EXPECT_FALSE(std::ranges::count(SaveLoadData::Data.OldFriend, "dan"));
}

TEST_F(SocialScreensTest, WhoseRequestIsAcceptedTooSlowlyIsAFriendNonetheless) {
    FriendManager::Instance->AcceptFriendRequest("dan", {});
    // 140 frames of 0.05 make 7, long enough for the client to give up on the request. The reply
    // that follows comes too late for the one who asked.
    RunFrames(140, 0.05f);
    TakeLoggedErrors();  // that nobody answers
    const Relationship friendship{FriendRelationType::Friend, "dan"};
    RelationshipReply reply;
    reply.Relationship = friendship;
    Receive(NetworkKey::AddFriend, ToJson(reply));
    RunFrames(140, 0.05f);  // what has become of it is not told in time either
    RelationshipList now;
    now.Relationships = {friendship};
    // The full list settles it. It names dan alone, so he must be in OldFriend, and ann, bob and
    // cem from the fixture must not.
    Receive(NetworkKey::Relationships, ToJson(now));
    Wait();
    EXPECT_EQ(SaveLoadData::Data.OldFriend, std::vector<std::string>{"dan"});
}

TEST_F(SocialScreensTest, WhenAFriendWasHereIsOneLine) {
    UiManager::Instance->ShowPopup<FriendPanel>();
    Wait();
    TellProfiles();
    const auto status = Player::Find("FriendPanel/Rows")->Child(1)->Find("Status")->Get<Text>();
    using enum LanguageType;
    // Each language has its own sentence around the time. English comes last, which leaves the
    // language in which other tests compare their texts.
    for (const auto language : {Vietnamese, Thailand, Indonesia, English}) {
        LocalizeSystem::CurrentLanguage = language;
        status->text = Format(LocalizeSystem::GetText(StringKey::Offline), "10h");
        // Measured with a limit of 1000, so the text stays on one line. The factor allows for some
        // shrinking: a text 100 wide counts as 88 and must fit into the row's width.
        const float shrunk = 0.88f * status->PreferredSize(1000).x;  // a little
        EXPECT_LE(shrunk, status->object->Get<RectTransform>()->LocalRect().width) << status->text;
    }
}

TEST_F(SocialScreensTest, AListThatEverybodyHasLeftSaysSo) {
    UiManager::Instance->ShowPopup<FriendPanel>();
    Wait();
    TellProfiles();
    EXPECT_FALSE(Player::Find("FriendPanel/Status/Text"));
    for (const auto* id : {"ann", "bob", "cem"})
        Receive(NetworkKey::RelationshipRemoved, ToJson(Relationship{FriendRelationType::Friend, id}));
    // The list was filled and loses one after the other. The last removal has to bring up the
    // notice, which otherwise appears when an empty list is opened.
    Wait();
    EXPECT_EQ(TextOf("FriendPanel/Status/Text"), LocalizeSystem::GetText(StringKey::You_dont_have_friend));
}

TEST_F(SocialScreensTest, ATapOnAFriendDoesNotOpenTheOneWhoMovesThere) {
    UiManager::Instance->ShowPopup<ChatPopup>({.data = ChatPopupData{.friendId = "ann"}});
    Wait();
    TellProfiles();
    Write("bob", "one");  // he comes to the top, and Cem to where he was
    for (const char* open : {"ann", "cem"}) {
        // The same tap is made twice. The first comes right after the rows have moved and must be
        // ignored, so ann stays open; after the Wait the same place opens cem.
        finger.Tap("ChatPopup/People/ChatFriend");
        EXPECT_TRUE(TextOf("ChatPopup/Talk/Name").find(open) != std::string::npos);
        Wait();
    }
    TakeLoggedErrors();  // of the chat, which nobody has answered
}

TEST_F(SocialScreensTest, AConversationHasWhatWasWrittenWhileItWasCovered) {
    UiManager::Instance->ShowPopup<ChatPopup>({.data = ChatPopupData{.friendId = "cem"}});
    Wait();
    TellProfiles();
    Receive(NetworkKey::ChatHistory, "{}");
    Write("cem", "one");
    UiManager::Instance->ShowPopup<FriendPanel>();
    Wait();
    // The conversation is open but lies under the friend panel, so this message counts as unread.
    // On the way back it must be added to the list, newest first, and both the dot and the flag
    // must go.
    Write("cem", "two");
    EXPECT_TRUE(SaveLoadData::Data.HaveChatMessageNotRead);
    finger.Tap("FriendPanel/Back");
    Wait();
    EXPECT_EQ(Texts("ChatPopup/Talk/Messages", "Bubble/Message"), "two one ");
    EXPECT_FALSE(Player::Find("ChatPopup/Tabs/Friends/Dot"));
    EXPECT_FALSE(SaveLoadData::Data.HaveChatMessageNotRead);
}

TEST_F(SocialScreensTest, TheChatOpensWhereItsFriendIsInTheListOrWhoeverHasWritten) {
    std::vector<std::string> ids = {"ann", "bob", "cem"};
    // The 26 more friends make the list longer than its view, and "friend z" is the last of them
    // who is online, so he is visible only if the list has scrolled or has moved him up.
    for (char letter = 'a'; letter <= 'z'; ++letter) {
        ids.push_back(std::string("friend ") + letter);
        Receive(NetworkKey::RelationshipAdded, ToJson(Relationship{FriendRelationType::Friend, ids.back()}));
    }
    // Who has written stands at the top.
    for (const auto& [writer, chosen] :
         {std::pair("nobody", "friend z"), {"friend z", "friend z"}, {"friend z", ""}}) {
        // "nobody" is no friend and has no row, so there only the chosen friend can decide where
        // the list opens. In the last case no one is chosen and the writer has to be in view.
        VivoxManager::Instance->unreadSenderIds = {writer};
        UiManager::Instance->ShowPopup<ChatPopup>({.data = ChatPopupData{.friendId = chosen}});
        Wait();
        TellProfiles(ids);
        bool isSeen = false;
        Player::Find("ChatPopup/Friends/People/Rows")->ForEachChild([&](Object& row) {
            if (!row.IsActive() || row.Find("Name")->Get<Text>()->text != "friend z") return;
            // Asks what a finger would touch in the middle of the row. A row that is active but
            // scrolled out of view is not hit, so being in the list is not enough.
            const auto touched = Canvas::ObjectAt(row.Get<RectTransform>()->ScreenRect().Center());
            isSeen = touched && touched->IsIn(row);
        });
        EXPECT_TRUE(isSeen) << writer << " has written, chosen: " << chosen;
        finger.Tap("ChatPopup/Top/Close");
        Wait();
    }
}

TEST_F(SocialScreensTest, WhoLooksAtTheWorldComesBackToTheFriendHeTalksWith) {
    UiManager::Instance->ShowPopup<ChatPopup>();
    Wait();
    TellProfiles();
    EXPECT_TRUE(TextOf("ChatPopup/Talk/Name").find("ann") != std::string::npos);
    // Picks cem by his row, not through the popup's data, because a choice made by hand is what
    // has to survive the change of tabs.
    for (const auto& row : Player::Find("ChatPopup/Friends/People")->GetAllBelow<ChatFriendElement>()) {
        if (row->FriendData()->FI == "cem") row->Click_ReadMessage();
    }
    finger.Tap("ChatPopup/Tabs/World");
    finger.Tap("ChatPopup/Tabs/Friends");
    Wait();
    EXPECT_TRUE(TextOf("ChatPopup/Talk/Name").find("cem") != std::string::npos);
    // The chat is open already with cem. A friend named in the popup's data goes before the one
    // remembered.
    UiManager::Instance->ShowPopup<ChatPopup>({.data = ChatPopupData{.friendId = "bob"}});
    Wait();
    EXPECT_TRUE(TextOf("ChatPopup/Talk/Name").find("bob") != std::string::npos);
    TakeLoggedErrors();  // of the chat, which nobody has answered
}

TEST_F(SocialScreensTest, WhatHasArrivedIsNotCalledUnsent) {
    UiManager::Instance->ShowPopup<ChatPopup>({.data = ChatPopupData{.friendId = "cem"}});
    Wait();
    TellProfiles();
    Receive(NetworkKey::ChatHistory, "{}");
    Asked();
    Player::Find("ChatPopup/Bottom/Input")->Get<InputField>()->text = "Hello";
    finger.Tap("ChatPopup/Bottom/Send");
    // Builds the page from the very message that the client sent, so whatever the client uses to
    // recognise its own message is in it. Id, sender and time are then set as the service would
    // give them.
    ServiceMessageList page;
    for (const auto& message : Asked()) {
        if (message.key == NetworkKey::SendMessage) page.Messages = {FromJson<ServiceMessage>(message.text)};
    }
    ASSERT_EQ(page.Messages.size(), 1u);
    page.Messages[0].Id = "5";
    page.Messages[0].SenderId = AuthenticationServiceManager::GetPlayerId();
    page.Messages[0].Time = NetworkManager::GetServerTime() + TimeSpan::FromSeconds(1);
    // Nobody confirms the message, so its bubble is marked as not sent within at most 200 frames
    // of 0.05, which is 10.
    for (int i = 0; i < 200 && !Player::Find("ChatPopup/Bubble/NotSent"); ++i) RunFrames(1, 0.05f);
    EXPECT_TRUE(Player::Find("ChatPopup/Bubble/NotSent"));
    TakeLoggedErrors();  // the friends do not answer either
    // The history proves that the message did arrive. It must take the place of the marked bubble
    // and not stand beside it, so "Hello" appears once.
    Receive(NetworkKey::ChatHistory, ToJson(page, JsonForm::Full));
    RunFrames(2);
    EXPECT_FALSE(Player::Find("ChatPopup/Bubble/NotSent"));
    EXPECT_EQ(Texts("ChatPopup/Talk/Messages", "Bubble/Message"), "Hello ");
}

TEST_F(SocialScreensTest, NobodyIsSentBlanks) {
    UiManager::Instance->ShowPopup<ChatPopup>({.data = ChatPopupData{.friendId = "cem"}});
    Wait();
    TellProfiles();
    Receive(NetworkKey::ChatHistory, "{}");
    finger.Tap("ChatPopup/Bottom/Input");
    finger.Type("  ");
    finger.Tap("ChatPopup/Bottom/Send");
    EXPECT_FALSE(HasAsked(NetworkKey::SendMessage));
    // Even an empty bubble would add a blank to this text, so "" means that there is none.
    EXPECT_EQ(Texts("ChatPopup/Talk/Messages", "Bubble/Message"), "");
}

TEST_F(SocialScreensTest, ASmileyLeavesWhatIsBeingWritten) {
    UiManager::Instance->ShowPopup<ChatPopup>({.data = ChatPopupData{.friendId = "cem"}});
    Wait();
    TellProfiles();
    Receive(NetworkKey::ChatHistory, "{}");
    finger.Tap("ChatPopup/Bottom/Input");
    finger.Type("Shall we");
    finger.Tap("ChatPopup/Bottom/Quick");
    Wait();
    // The smiley is sent at once as a message of its own. The text in the field stays, and goes
    // out only with the tap on Send, as the newer of the two.
    finger.Tap("ChatPopup/Quick/Smile");
    Receive(NetworkKey::SendMessage, "{}");
    EXPECT_FALSE(Player::Find("ChatPopup/Quick/Smile"));
    EXPECT_EQ(Player::Find("ChatPopup/Bottom/Input")->Get<InputField>()->text, "Shall we");
    finger.Tap("ChatPopup/Bottom/Send");
    EXPECT_EQ(Player::Find("ChatPopup/Bottom/Input")->Get<InputField>()->text, "");
    EXPECT_EQ(Texts("ChatPopup/Talk/Messages", "Bubble/Message"),
              "Shall we <sprite=\"chat_sprite_assets\" index=0> ");
}

TEST_F(SocialScreensTest, WhatIsBeingWrittenOutlivesAMatch) {
    const auto input = [] { return Player::Find("ChatPopup/Bottom/Input")->Get<InputField>(); };
    const auto open = [] {
        UiManager::Instance->ShowPopup<ChatPopup>({.data = ChatPopupData{.friendId = "cem"}});
        Wait();
    };
    open();
    TellProfiles();
    input()->text = "Shall we";
    // Destroyed and not closed with its button, so the text must be kept somewhere other than in
    // the popup and its input field.
    Player::Find("ChatPopup")->Destroy();  // with all of the lobby
    GamePopup::CloseAll(false);
    RunFrames(2);
    open();
    EXPECT_EQ(input()->text, "Shall we");
    TakeLoggedErrors();  // of the chat, which nobody has answered
}

TEST_F(SocialScreensTest, LongNamesLeaveRoomForTheTimeOfAMessage) {
    UiManager::Instance->ShowPopup<ChatPopup>({.data = ChatPopupData{.friendId = "cem"}});
    Wait();
    TellProfiles();
    Receive(NetworkKey::ChatHistory, "{}");
    // Sender and user name differ and have 14 characters each, so a heading that shows either or
    // both is long enough to push the time outwards.
    const ServiceMessage message{.Id = "1",
                                 .SenderId = "cem",
                                 .SenderName = "ShadowHunter77",
                                 .Text = ToJson(ChatMessage{.UserName = "DragonSlayer99", .Message = "hi"})};
    Receive(NetworkKey::MessageReceived, ToJson(message));
    Wait();
    const auto list = Player::Find("ChatPopup/Talk/List")->Get<RectTransform>()->ScreenRect();
    const auto time = Player::Find("ChatPopup/Talk/Messages/Bubble/Head/Time");
    ASSERT_TRUE(time);
    // Being there is not enough: the right edge of the time has to lie inside the list, or it
    // would be cut off.
    EXPECT_LT(time->Get<RectTransform>()->ScreenRect().XMax(), list.XMax());
}

TEST_F(SocialScreensTest, WhoReadsOlderMessagesGoesOnReading) {
    const auto write = [this](const std::string& id, const std::string& sender) {
        const ServiceMessage message{.Id = id,
                                     .ChannelName = "English_1",
                                     .SenderId = sender,
                                     .SenderName = sender,
                                     .Text = ToJson(ChatMessage{.Message = id}),
                                     .Time = NetworkManager::GetServerTime()};
        Receive(NetworkKey::MessageReceived, ToJson(message));
        Wait();
    };
    JoinWorldChat();
    Receive(NetworkKey::ChatHistory, "{}");
    Wait();
    // Twenty messages overfill the view, and the position stays at 0 throughout: whoever is at the
    // newest message follows the new ones.
    for (int i = 0; i < 20; ++i) write(std::to_string(i), "ann");
    const auto list = Player::Find("ChatPopup/World/List")->Get<ScrollView>();
    EXPECT_EQ(list->Position().y, 0);

    // Scrolls half way up and notes where one message stands on the screen. A message from ann may
    // not move it by more than 1, although the content grows.
    list->SetPosition({0, 0.5f});
    const auto read = list->content->object->Child(8)->Get<RectTransform>();
    const float place = read->ScreenRect().yMin;
    write("new", "ann");
    EXPECT_NEAR(read->ScreenRect().yMin, place, 1);
    // The player's own message is the exception: it takes the list back to the newest end, so he
    // sees what he has sent.
    write("own", AuthenticationServiceManager::GetPlayerId());
    EXPECT_EQ(list->Position().y, 0);
    TakeLoggedErrors();  // of the service for friends, which nobody has answered
}

TEST_F(SocialScreensTest, TheWorldChatOffersTheChannelsOfTheOwnLanguage) {
    LocalizeSystem::CurrentLanguage = LanguageType::Thailand;
    UiManager::Instance->ShowPopup<ChatPopup>({.data = ChatPopupData{.tabIndex = ChatPopupData::World}});
    Wait();
    // The language changes back before the channel is joined, so the Thai name can come only from
    // the channels chosen when the picker opened.
    LocalizeSystem::CurrentLanguage = LanguageType::English;
    finger.Tap("ChatPopup/Picker/Join");
    Wait();
    Receive(NetworkKey::JoinChannel, "{}");
    Wait();
    EXPECT_EQ(Player::Find("ChatPopup/World/Head/Name")->Get<Text>()->text, "ไทย 1");
    TakeLoggedErrors();  // of the service for friends, which nobody has answered
}

TEST_F(SocialScreensTest, TheBackKeyClosesWhatLiesOverAConversationFirst) {
    JoinWorldChat();
    // Both things that can lie over the conversation are tried. Back must close only the upper one
    // and leave the world chat open.
    for (const auto& [button, panel] :
         {std::pair("Bottom/Quick", "Quick/Pictures"), {"World/Change", "Picker"}}) {
        finger.Tap(Join("ChatPopup/", button));
        Wait();
        EXPECT_TRUE(Player::Find(Join("ChatPopup/", panel)));
        finger.PressKey(Key::Back);
        Wait();
        EXPECT_FALSE(Player::Find(Join("ChatPopup/", panel)));
        EXPECT_TRUE(Player::Find("ChatPopup/World"));
    }
    finger.Tap("ChatPopup/Bottom/Quick");
    finger.Tap("ChatPopup/Bottom/Quick");
    EXPECT_FALSE(Player::Find("ChatPopup/Quick/Pictures")) << "its button closes it, too";
    // Nothing lies over the conversation any more, so the same key now closes the chat itself. A
    // closed panel that was still counted as open would use up this key press.
    finger.PressKey(Key::Back);
    Wait();
    EXPECT_FALSE(Player::Find("ChatPopup"));
    TakeLoggedErrors();  // of the service for friends, which nobody has answered
}

TEST_F(SocialScreensTest, AConversationComesOnceTheChatIsBack) {
    UiManager::Instance->ShowPopup<ChatPopup>({.data = ChatPopupData{.friendId = "cem"}});
    Wait();
    TellProfiles();
    ReceiveRefusal(NetworkKey::ChatHistory, R"({"EC":5})");
    Wait();
    EXPECT_EQ(TextOf("ChatPopup/Status"), LocalizeSystem::GetText(StringKey::Chat_unavailable));
    // Ten frames of 0.5 make 5. The player does nothing in that time, so the chat itself must ask
    // for the history again, and the answer below then clears the notice.
    RunFrames(10, 0.5f);
    Receive(NetworkKey::ChatHistory, "{}");
    Wait();
    EXPECT_EQ(TextOf("ChatPopup/Status"), "");
    TakeLoggedErrors();  // of the service for friends, which nobody has answered
}

}  // namespace
