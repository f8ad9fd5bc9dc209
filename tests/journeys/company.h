/*
 * Adds a second player, Bob, who speaks to the server as a bare client while the game itself plays
 * Ada. Bob's requests go out with Ask and are answered at once; what the server tells him unasked
 * gathers in bob.pushes, where BobHears looks for it while the game runs on. Ada acts through her
 * screens or her session. A test has to call EnterLobby before BobWrites without a channel or
 * Befriend, because her id is known only from then on.
 */
#pragma once

#include "game/chat/chat_message.h"
#include "game/core/save_load_data.h"
#include "game/data/room_records.h"
#include "game/data/social_records.h"
#include "game/startup/authentication_service_manager.h"
#include "tests/client.h"
#include "tests/journeys/journey.h"

/// The player is Ada; Bob talks to the server beside her.
class Company : public Journey {
protected:
    Company() {
        bob.SignIn();
        bob.CreateCharacter("BobWolf", 2);
        EXPECT_EQ(bob.Ask(NetworkKey::FriendService, FriendServiceRequest{.FI = bobsId, .FN = "BobWolf"}).EC,
                  0);
    }

    void EnterLobby() {
        Journey::EnterLobby();
        // The id exists only once she has signed in, which entering the lobby includes.
        adasId = AuthenticationServiceManager::GetPlayerId();
    }

    /// As somebody who has linked an account.
    void OpenFriends() {
        Tap("LobbyPanel/Places/Friends");
        Tap("FriendPanel/Google");
        WaitFor("FriendPanel/Side/Requests");
    }

    /// In a room that he opens, he in the first team and the player in the other.
    void FightBob() {
        // The order matters: the room's id comes with the news of the room, and Ada can change her
        // team only when she is in.
        bob.Ask(NetworkKey::CreateRoom, CreateRoomRequest{"TEAM_DEATH_PRACTICE"});
        const auto room = BobHears<RoomRecord>(NetworkKey::Room).TId;
        bob.Ask(NetworkKey::ChangeTeam, ChangeTeamRequest{1});
        auto& session = *NetworkManager::Instance;
        session.SendDataToServer(NetworkKey::JoinRoom, JoinRoomRequest{.RID = room}, {}, 5, 1);
        // The reply to joining is awaited, since sending returns before the server has answered.
        ASSERT_TRUE(WaitUntil([&] { return bool(session.RoomInfoRespondData); }));
        session.ChangeTeam(2, {});
        session.SendDataToServer(NetworkKey::Ready, nullptr, {}, 5, 1);
        // Nothing tells when Ada's Ready has arrived, so Bob asks to start until the server
        // agrees.
        ASSERT_TRUE(WaitUntil([&] { return bob.Ask(NetworkKey::StartMatch, StartMatchRequest{}).EC == 0; }));
    }

    void Type(const std::string& field, const std::string& text) {
        Tap(field);
        player.Type(text);
    }

    static std::string TextOf(const std::string& control) {
        const auto object = Player::Find(control);
        // A control that is missing or has no text reads as empty, so ExpectText can wait for one
        // that is still to appear.
        return object && object->Get<Text>() ? object->Get<Text>()->text : "";
    }
    static void ExpectText(const std::string& control, const std::string& text) {
        EXPECT_TRUE(WaitUntil([&] { return TextOf(control) == text; }))
            << control << " says '" << TextOf(control) << "'";
    }

    /// What Bob is told next with this key, while the game goes on.
    template <class News>
    News BobHears(int key) {
        for (;;) {
            // The oldest news with the key is taken. News with other keys stays for later calls,
            // so a test may ask in another order than they came.
            for (auto push = bob.pushes.begin(); push != bob.pushes.end(); ++push) {
                if (push->key != key) continue;
                const auto news = FromJson<News>(push->text);
                bob.pushes.erase(push);
                return news;
            }
            // Waiting this way keeps the game running. If nothing comes there is no news to
            // return, so the test is ended by throwing.
            if (!WaitUntil([this] { return bob.HasMessage(); }))
                throw std::runtime_error("Bob hears nothing of " + std::to_string(key));
            bob.pushes.push_back(bob.Receive());
            // A negative key marks the end of the connection.
            if (bob.pushes.back().key < 0) throw std::runtime_error("Bob has lost the server");
        }
    }
    void BobWrites(const std::string& text, const std::string& channel = "") {
        const ChatMessage message{.CharacterName = "BobWolf", .ClassId = 2, .Message = text};
        const ServiceMessage sent{.ChannelName = channel,
                                  .RecipientId = channel.empty() ? adasId : "",
                                  .Text = ToJson(message, JsonForm::Full)};
        EXPECT_EQ(bob.Ask(NetworkKey::SendMessage, sent).EC, 0);
    }
    std::string BobReads() {
        return FromJson<ChatMessage>(BobHears<ServiceMessage>(NetworkKey::MessageReceived).Text).Message;
    }
    void Befriend() {
        // Needs the friend panel open, as OpenFriends leaves it.
        bob.Ask(NetworkKey::AddFriend, Relationship{.MemberId = adasId});
        // Each list shows what is known when it is opened.
        EXPECT_TRUE(WaitUntil([] { return SaveLoadData::Data.IsShowIndicatorNewFriendRequest; }));
        Tap("FriendPanel/Side/Requests");
        Tap("FriendPanel/FriendItem/Accept");
        EXPECT_TRUE(WaitUntil([] { return !Player::Find("FriendPanel/FriendItem/Accept"); }));
        EXPECT_EQ(BobHears<Relationship>(NetworkKey::RelationshipAdded).Type, FriendRelationType::Friend);
    }

    Client bob{server.Address(), "bob"};
    const std::string bobsId = "guest of bob";
    std::string adasId;
};
