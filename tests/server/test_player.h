#pragma once

#include <gtest/gtest.h>

#include "game/data/character_records.h"
#include "game/data/sign_in_records.h"
#include "server/game_server.h"
#include "server/goods.h"
#include "server/tables.h"
#include "tests/temporary_folder.h"

/// A game server whose clock the test turns, and players who talk to it without a network.
class ServerTest : public testing::Test {
public:
    static void SetUpTestSuite() { LoadTables(); }

    ServerTest() {
        server.clock = [this] { return now; };
        SignIn("Hero1");
    }

    /// The only player of his account, with a new character at the first time.
    std::shared_ptr<Session> SignIn(const std::string& name, std::uint8_t classId = 1) {
        session = std::make_shared<Session>(
            Session{.server = ServerKind::Login, .host = "127.0.0.1", .device = name});
        session->send = [this](const auto& message) { heard.push_back(*message); };
        session->close = [] {};
        Ask<DeviceSessionReply>(NetworkKey::DeviceSession, DeviceSessionRequest{});
        const auto credentials = Ask<SignInReply>(NetworkKey::LoginGuest, SignInRequest{.PID = name});
        session->server = ServerKind::Game;
        entry = Ask<LoginReply>(NetworkKey::Login, LoginRequest{.Un = credentials.Un, .Pw = credentials.Pw});
        EXPECT_EQ(entry.EC, 0);
        players[name] = session;
        if (!entry.P.empty()) return session;
        const CreateCharacterRequest hero{.CID = classId, .N = name, .AID = FirstLookOf(classId, 0)};
        EXPECT_EQ(Ask<CreateCharacterReply>(NetworkKey::CreateCharacter, hero).EC, 0);
        return session;
    }

    /// From now on this one talks.
    void TalkAs(const std::string& name) { session = players.at(name); }

    /// The pushes are in heard.
    template <class Reply = Respond>
    Reply Ask(int key, const std::string& text = "") {
        heard.clear();
        server.Receive(session, {key, text});
        const auto reply = heard.at(0);
        EXPECT_EQ(reply.key, key);
        heard.erase(heard.begin());
        return FromJson<Reply>(reply.text);
    }
    template <class Reply = Respond, class Request>
    Reply Ask(int key, const Request& request) {
        return Ask<Reply>(key, ToJson(request, JsonForm::Full));
    }

    std::vector<int> HeardKeys() const {
        std::vector<int> keys;
        for (const auto& message : heard) keys.push_back(message.key);
        return keys;
    }
    /// The last push of this kind, whoever has got it.
    template <class Record>
    Record Heard(int key) const {
        const auto last = std::find_if(heard.rbegin(), heard.rend(),
                                       [=](const auto& message) { return message.key == key; });
        if (last != heard.rend()) return FromJson<Record>(last->text);
        ADD_FAILURE() << "nobody has heard " << key;
        return {};
    }

    void Pass(double seconds) {
        now += TimeSpan::FromSeconds(seconds);
        server.Advance();
    }

    /// The one who talks.
    Account& Player() { return session->account; }
    Character& Hero() { return *session->account.Current(); }
    /// Of this kind; fails when there is none.
    std::int64_t ItemId(int kind) {
        const auto found = std::ranges::find(Hero().Items, kind, &Item::Kind);
        return found == Hero().Items.end() ? 0 : found->Id;
    }
    void Own(int kind, int units = 1) {
        server.Change(session, [&](Visit& visit) { Give(visit, {{kind, units}}); });
    }

    const TemporaryFolder folder;
    DateTime now{2030, 5, 6, 12};
    GameServer server{folder.path};
    std::map<std::string, std::shared_ptr<Session>> players;  // by name
    std::shared_ptr<Session> session;
    LoginReply entry;                 // of the last one who has come
    std::vector<MessageFrame> heard;  // by all of them
};
