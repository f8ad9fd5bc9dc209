#include "game/social/friend_manager.h"

#include "engine/data/text.h"
#include "game/core/game_event_hub.h"
#include "game/core/localize_system.h"
#include "game/data/social_records.h"
#include "game/startup/authentication_service_manager.h"
#include "tests/game/net/session_test.h"

using enum FriendRelationType;
using Strings = std::vector<std::string>;

/// Does what it is told, and fails when it is told to.
class FakeFriends : public Component, public IFriendsService {
public:
    // The throw happens inside a coroutine body, so it goes to the task's promise and is not
    // thrown like in an ordinary function.
    Task<> Initialize() override {
        if (fails) throw std::runtime_error("no");
        co_return;
    }
    const std::vector<Relationship>& Relationships() const override { return relationships; }
    // The reply has the asked id and whatever type the test has put in `answer`: Friend plays a
    // player who had asked already, None one who has withdrawn.
    Task<Relationship> AddFriend(std::string id) override {
        Note("add " + id);
        co_return Relationship{answer, id};
    }
    Task<Relationship> AcceptRequest(std::string id) override {
        Note("accept " + id);
        co_return Relationship{answer, id};
    }
    Task<> DeleteIncomingRequest(std::string id) override {
        Note("decline " + id);
        co_return;
    }
    Task<> DeleteOutgoingRequest(std::string id) override {
        Note("cancel " + id);
        co_return;
    }
    Task<> DeleteFriend(std::string id) override {
        Note("remove " + id);
        co_return;
    }
    // Goes around Note, so a change of presence neither fails nor shows up in `asked`. Tests that
    // expect `asked` to be empty do not depend on when presence is sent.
    Task<> SetPresence(Availability, FriendActivity activity) override {
        presence = ToJson(activity, JsonForm::Full);
        co_return;
    }
    // The throw comes before the entry is made, so a failed call leaves no trace in `asked`.
    void Note(const std::string& what) {
        if (fails) throw std::runtime_error("no");
        asked.push_back(what);
    }

    std::vector<Relationship> relationships;
    // By default a new request simply stays open until the other player reacts.
    FriendRelationType answer = Outgoing_Request;
    Strings asked;
    std::string presence;
    bool fails = false;
};

COMPONENT(FakeFriends)

namespace {

/// Its game server knows everybody whose id does not begin with x.
class FriendManagerTest : public SessionTest {
protected:
    // Each message is answered under its own key, which is how the reply finds its question. The
    // lambda is handed to the base constructor, before the members below exist, so it must not use
    // them.
    FriendManagerTest()
        : SessionTest([](SessionServer::Stream& stream, const MessageFrame& message) {
              FriendListReply profiles;
              FriendSearchReply found;
              const auto profile = [](const std::string& id, const std::string& name) {
                  const auto person = Share<FriendRecord>();
                  person->UID = 1;
                  person->FI = id;
                  person->FN = person->PN = name;
                  return person;
              };
              if (message.key == NetworkKey::FriendList) {
                  for (const auto& id : FromJson<FriendListRequest>(message.text).LFI) {
                      // Ids with an x, such as xen, are left out of the reply. That gives the
                      // tests a friend whose profile is missing.
                      if (!id.starts_with('x')) profiles.FRS.push_back(profile(id, "Name of " + id));
                  }
                  // Holds an empty part and somebody who is no friend, so that the favourites test
                  // can show both being dropped: with ann, xen and bob as friends it expects "ann
                  // bob .".
                  profiles.CR = "ann,,bob,stranger";
                  SessionServer::Send(stream, {message.key, ToJson(profiles)});
              } else if (message.key == NetworkKey::FriendSearch) {
                  // The same two players come back whatever was searched for, and the longer name
                  // comes first. Code that took the first result would add zoe2 instead of zoe.
                  found.FRS = {profile("zoe2", "Zoe2"), profile("zoe", "Zoe")};
                  SessionServer::Send(stream, {message.key, ToJson(found)});
              } else {
                  SessionServer::Send(stream, {message.key, "{}"});
              }
          }) {
        // `manager` has its initializer and is complete before this body runs, so the fake can be
        // fetched from the object they share.
        service = manager->object->Get<FakeFriends>();
        // Names are recorded in the order in which the events fire, and the tests compare that
        // order as well. Have_Friend_Online is not in this list; the test that needs it registers
        // its own handler.
        for (const auto event :
             {GameEvent::Have_New_Friend, GameEvent::Have_Friend_Deleted_Relationship,
              GameEvent::Have_New_Incoming_Friend_Request, GameEvent::Have_Friend_Deleted_Request,
              GameEvent::Signed_Up_Friend_Service_Done}) {
            GameEventHub::Register(
                event, {listener, [this, event] { events.push_back(std::string(NameOf(event))); }});
        }
        Connect();
        RunFrames(1);
    }
    // The handlers hold `this` and the hub is static, so they must go before the fixture does.
    // PlayerName is static too, and a name left behind would let the next sign-up test finish
    // without waiting.
    ~FriendManagerTest() override {
        GameEventHub::ClearAll();
        AuthenticationServiceManager::PlayerName.clear();
    }

    // Static because it runs as a member initializer. The service is added before FriendManager,
    // so it is on the object when the manager is made.
    static Ref<FriendManager> MakeManager() {
        const auto object = Object::Create("friends");
        object->Add<FakeFriends>();
        return object->Add<FriendManager>();
    }
    // May be called several times in one test to play later starts of the game: the list is
    // replaced and Init runs again, while the saved data stays as the previous start left it.
    void Begin(std::vector<Relationship> relationships) {
        service->relationships = std::move(relationships);
        FriendManager::Init();
        RunFrames(1);
    }
    /// Writes the ids of a list, or "none".
    FriendManager::ListCallback Write(std::string& text) {
        // The closing dot marks an empty list as answered: "." is a list without people, "none" is
        // no list, and "" means that no answer has come. The string is captured by reference and
        // must outlive the callback.
        return {manager, [&text](const FriendList& list) {
                    text = list ? "" : "none";
                    if (!list) return;
                    for (const auto& person : *list) text += person->FI + " ";
                    text += ".";
                }};
    }
    // An int instead of a bool leaves room for -1 as "not answered yet"; the callback turns it
    // into 0 or 1.
    Callback<bool> Write(int& result) {
        return {manager, [&result](bool isDone) { result = isDone; }};
    }

    Ref<FriendManager> manager = MakeManager();
    Ref<FakeFriends> service;
    Strings events;
};

TEST_F(FriendManagerTest, NewFriendsAndRequestsAreToldOnce) {
    std::string list;
    // Asked before Init, the manager answers at once with no list instead of holding the question
    // back; no frame runs in between.
    manager->GetFriends(Write(list));
    EXPECT_EQ(list, "none");
    const std::vector<Relationship> all = {{Friend, "ann"}, {Friend, "bob"}, {Incoming_Request, "cem"}};
    Begin(all);
    // Two friends are new, yet one event tells of both: events are counted for each kind of news
    // and not for each person.
    EXPECT_EQ(std::exchange(events, {}), (Strings{"Have_New_Friend", "Have_New_Incoming_Friend_Request"}));
    EXPECT_TRUE(SaveLoadData::Data.IsShowIndicatorNewFriend);
    EXPECT_TRUE(SaveLoadData::Data.IsShowIndicatorNewFriendRequest);
    // The same people again, now known from the saved data, so neither event may fire.
    Begin(all);
    EXPECT_EQ(events, Strings());
}

TEST_F(FriendManagerTest, OnlyWhoComesIsAnnounced) {
    int announced = 0;
    GameEventHub::Register(GameEvent::Have_Friend_Online, {listener, [&] { ++announced; }});
    const auto ann = [](Availability availability) {
        return Relationship{Friend, "ann", Share(FriendPresence{availability})};
    };
    Begin({ann(Availability::Online)});
    service->presenceChanged(ann(Availability::Online));  // she enters a room
    EXPECT_EQ(announced, 0) << "she has been there all the time";
    // Only the step from Offline to Online counts. Of the three changes sent here, Online, Offline
    // and Online, just the last one is announced.
    service->presenceChanged(ann(Availability::Offline));
    service->presenceChanged(ann(Availability::Online));
    EXPECT_EQ(announced, 1);
}

TEST_F(FriendManagerTest, AServiceThatDoesNotAnswerIsAskedAgain) {
    service->fails = true;
    Begin({{Friend, "ann"}});
    EXPECT_FALSE(manager->IsReady());
    service->fails = false;
    // Init is not called a second time, so the manager itself has to try again within these
    // frames.
    RunFrames(50);
    EXPECT_TRUE(manager->IsReady());
}

TEST_F(FriendManagerTest, EveryQuestionGetsItsOwnAnswer) {
    Begin({{Friend, "ann"},
           {Friend, "xen"},
           {Friend, "bob"},
           {Incoming_Request, "cem"},
           {Outgoing_Request, "dan"}});
    std::string friends, requests, favourites;
    // The three questions are asked one after the other, each waiting for its answer, and each
    // must get its own list although the profiles travel under one key.
    manager->GetFriends(Write(friends));
    RunUntil([&] { return !friends.empty(); });
    manager->GetFriendRequests(Write(requests));
    RunUntil([&] { return !requests.empty(); });
    manager->GetFavoriteFriends(Write(favourites));
    RunUntil([&] { return !favourites.empty(); });
    EXPECT_EQ(friends, "ann bob .");  // xen has no profile yet, and stays a friend
    // Outgoing requests come before incoming ones: dan stands first although cem was earlier in
    // the list given to Begin.
    EXPECT_EQ(requests, "dan cem .");
    EXPECT_EQ(favourites, "ann bob .");
    EXPECT_EQ(service->asked, Strings());

    int added = -1, removed = -1;
    manager->AddFavoriteFriend("stranger", Write(added));
    // Somebody who is no friend is refused on the spot, without a question to the server, so no
    // frame is needed before this check.
    EXPECT_EQ(added, 0);
    manager->RemoveFavoriteFriend("ann", Write(removed));
    // The assignment yields `added` itself, so it is reset to -1 and passed by reference in one
    // go. xen has no profile but is a friend, and that is enough to become a favourite.
    manager->AddFavoriteFriend("xen", Write(added = -1));
    RunUntil([&] { return added == 1 && removed == 1; });
    favourites.clear();
    manager->GetFavoriteFriends(Write(favourites));
    RunUntil([&] { return !favourites.empty(); });
}

TEST_F(FriendManagerTest, WhatOthersDoIsSeenAtOnce) {
    Begin({{Friend, "ann"}});
    events.clear();
    service->relationshipAdded({Incoming_Request, "bob"});
    EXPECT_EQ(std::exchange(events, {}), Strings{"Have_New_Incoming_Friend_Request"});
    // The friendship takes the place of bob's request. He was the only one asking, so the
    // indicator for requests goes out, and the event for requests fires to tell of that.
    service->relationshipAdded({Friend, "bob"});
    EXPECT_EQ(std::exchange(events, {}), (Strings{"Have_New_Friend", "Have_New_Incoming_Friend_Request"}));
    EXPECT_FALSE(SaveLoadData::Data.IsShowIndicatorNewFriendRequest);
    service->relationshipDeleted({Friend, "bob"});
    EXPECT_EQ(std::exchange(events, {}), Strings{"Have_Friend_Deleted_Relationship"});
    // While ann was still new, bob's leaving did not touch the indicator. With her goes the last
    // new friend, so Have_New_Friend fires too, this time because the indicator goes out.
    service->relationshipDeleted({Friend, "ann"});
    EXPECT_EQ(std::exchange(events, {}), (Strings{"Have_New_Friend", "Have_Friend_Deleted_Relationship"}));
    EXPECT_FALSE(SaveLoadData::Data.IsShowIndicatorNewFriend);
}

TEST_F(FriendManagerTest, RequestsLeadToFriendshipsOrNot) {
    Begin({{Incoming_Request, "ann"}, {Incoming_Request, "bob"}, {Outgoing_Request, "cem"}, {Friend, "dan"}});
    int result = -1;
    service->answer = Friend;
    events.clear();
    manager->SendFriendRequest("ann", Write(result), false);  // who has asked already
    RunFrames(1);
    EXPECT_EQ(result, 1);
    EXPECT_EQ(events, Strings{"Have_New_Friend"});
    manager->AcceptFriendRequest("bob", {});
    manager->CancelFriendRequest("cem", Write(result = -1));
    RunFrames(1);
    EXPECT_EQ(result, 1);
    // Accepting eve's request is answered with None, so she becomes neither a friend nor stays in
    // the list of requests. Only fay is left in it below.
    service->answer = None;
    service->relationshipAdded({Incoming_Request, "eve"});
    manager->AcceptFriendRequest("eve", {});  // who has taken it back
    RunFrames(1);
    service->relationshipAdded({Outgoing_Request, "fay"});  // the reply to that was lost
    std::string requests;
    manager->GetFriendRequests(Write(requests));
    RunUntil([&] { return !requests.empty(); });
    EXPECT_EQ(requests, "fay .");
    SaveLoadData::Data.IsShowIndicatorNewFriend = false;
    Begin({{Friend, "ann"}, {Friend, "bob"}, {Friend, "dan"}});
    EXPECT_FALSE(SaveLoadData::Data.IsShowIndicatorNewFriend) << "who was accepted is known the next time";

    service->fails = true;
    // Every failing action must do two things: call back with false and log a report with the id
    // and the reason. The reason "no" is the text that the fake throws.
    const std::pair<std::string, std::function<void()>> failures[] = {
        {"AddFriendAsync: Failed to Add friend: zoe - Message: no.",
         [&] { manager->SendFriendRequest("zoe", Write(result), false); }},
        {"DeclineFriendRequest: Decline Friend Request from: zoe - error: no",
         [&] { manager->DeclineFriendRequest("zoe", Write(result)); }},
        {"CancelFriendRequest: Cancel Friend Request: zoe - error: no",
         [&] { manager->CancelFriendRequest("zoe", Write(result)); }},
        {"RemoveFriend: Remove Friend: dan - error: no",
         [&] { manager->RemoveFriend("dan", Write(result)); }},
    };
    for (const auto& [report, attempt] : failures) {
        // Back to -1 each time, since a 0 left from the previous attempt would hide a callback
        // that is never called.
        result = -1;
        attempt();
        RunFrames(1);
        EXPECT_EQ(result, 0) << report;
        EXPECT_NE(TakeLoggedErrors().find(report), std::string::npos) << report;
    }
}

TEST_F(FriendManagerTest, WhoWasTurnedAwayIsNewWhenHeComesBack) {
    Begin({{Incoming_Request, "ann"}, {Friend, "bob"}});
    auto& saved = SaveLoadData::Data;
    saved.IsShowIndicatorNewFriendRequest = saved.IsShowIndicatorNewFriend = false;  // he has looked
    manager->DeclineFriendRequest("ann", {});
    manager->RemoveFriend("bob", {});
    RunFrames(1);
    // Both had been seen before. Declining and removing must also take them off the saved lists of
    // known people, or their return would light no indicator.
    service->relationshipAdded({Friend, "bob"});
    service->relationshipAdded({Incoming_Request, "ann"});
    EXPECT_TRUE(saved.IsShowIndicatorNewFriend);
    EXPECT_TRUE(saved.IsShowIndicatorNewFriendRequest);
}

TEST_F(FriendManagerTest, WhoHasGoneMeanwhileIsNotNewButIsWhenHeComesAgain) {
    // Pointers to members let one loop check both indicators with the same three starts: ann is
    // there, is gone, and is there again.
    const std::pair<FriendRelationType, bool SaveLoadData::*> cases[] = {
        {Incoming_Request, &SaveLoadData::IsShowIndicatorNewFriendRequest},
        {Friend, &SaveLoadData::IsShowIndicatorNewFriend}};
    for (const auto& [type, isShown] : cases) {
        Begin({{type, "ann"}});
        EXPECT_TRUE(SaveLoadData::Data.*isShown);
        // Nobody is left who could be new, so the indicator goes out, and ann is forgotten, which
        // makes her new once more at the next start.
        Begin({});
        EXPECT_FALSE(SaveLoadData::Data.*isShown);
        Begin({{type, "ann"}});
        EXPECT_TRUE(SaveLoadData::Data.*isShown);
    }
}

TEST_F(FriendManagerTest, ANameFindsOnlyItsPlayer) {
    SaveLoadData::Data.IsSignedUpFriendService = true;
    // Begin has not run yet, so the manager is not ready and the name must lead to no request,
    // neither now nor later.
    manager->AddFriendByName("Zoe");
    RunFrames(2);
    EXPECT_EQ(service->asked, Strings());
    Begin({});
    manager->AddFriendByName("Zoe");
    RunUntil([&] { return !service->asked.empty(); });
    // Neither Zoe2 nor Zoe is exactly "Zo", so nobody is added. The search that follows gives the
    // manager time to deal with the reply before `asked` is checked.
    manager->AddFriendByName("Zo");
    std::string found;
    manager->SearchPlayers("Zo", FriendSearchRequest::ByCharacterName, 0, Write(found));
    RunUntil([&] { return !found.empty(); });
    EXPECT_EQ(found, "zoe2 zoe .");
    EXPECT_EQ(service->asked, Strings{"add zoe"});

    // Her id is among the friends but her name is not loaded, so the manager can recognise her
    // only by the id in the search result.
    Begin({{Friend, "zoe"}});  // whose name is not known yet
    manager->AddFriendByName("Zoe");
    found.clear();
    manager->SearchPlayers("Zo", FriendSearchRequest::ByCharacterName, 0, Write(found));
    RunUntil([&] { return !found.empty(); });
    EXPECT_EQ(service->asked, Strings{"add zoe"}) << "no friend is asked again";

    Begin({{Incoming_Request, "zoe"}});
    TakeLoggedErrors();  // there is no place for toasts
    service->answer = Friend;
    // The toast is compared as English text, which needs the sheets to be read first.
    LocalizeSystem::ReadContentSheets();
    manager->AddFriendByName("Zoe");
    RunUntil([&] { return service->asked.size() > 1; });
    RunFrames(2);
    const auto toasts = TakeLoggedErrors();
    EXPECT_TRUE(Trim(toasts).ends_with("You have a new friend.")) << toasts;
}

TEST_F(FriendManagerTest, ItIsToldWhoLacksTheAccountThatFriendsNeed) {
    LocalizeSystem::ReadContentSheets();
    Begin({});
    // Empties the log, asks, and waits until something is logged, so the text returned belongs to
    // this name.
    const auto answerTo = [&](const std::string& name) {
        TakeLoggedErrors();  // there is no place for toasts
        manager->AddFriendByName(name);
        std::string toast;
        RunUntil([&] { return !(toast = Trim(TakeLoggedErrors())).empty(); });
        return toast;
    };
    const auto own = answerTo("Zoe");
    EXPECT_TRUE(own.ends_with("Link an account to find your friends.")) << own;
    SaveLoadData::Data.IsSignedUpFriendService = true;
    // The server does return players, but none is called exactly "Zo"; the player is told so, and
    // no request goes out.
    const auto others = answerTo("Zo");
    EXPECT_TRUE(others.ends_with("Zo has not linked an account yet.")) << others;
    EXPECT_EQ(service->asked, Strings());
}

TEST_F(FriendManagerTest, SignsUpOnceAndDoesNotWaitForGood) {
    FriendManager::SignUpFriendService();
    // The second call comes while the first still waits for a player name. It must not start a
    // second sign-up, so a single event is expected below.
    FriendManager::SignUpFriendService();
    RunFrames(3);
    EXPECT_TRUE(manager->IsSigningUp());
    AuthenticationServiceManager::PlayerName = "Lan.Tran";
    RunUntil([&] { return !manager->IsSigningUp(); });
    EXPECT_TRUE(SaveLoadData::Data.IsSignedUpFriendService);
    EXPECT_EQ(events, Strings{"Signed_Up_Friend_Service_Done"});

    // Without a connection the sign-up has to end by itself. The event fires again, making two,
    // but the saved flag stays false: the event tells that the attempt is over, and the flag tells
    // whether it worked.
    session->Disconnect();
    SaveLoadData::Data.IsSignedUpFriendService = false;
    FriendManager::SignUpFriendService();
    RunFrames(3);
    EXPECT_FALSE(manager->IsSigningUp()) << "the next sign-in could not begin anew";
    EXPECT_EQ(events.size(), 2u);
    EXPECT_FALSE(SaveLoadData::Data.IsSignedUpFriendService);
}

}  // namespace
