/*
 * Tests the network layer by its requests and pushes, mostly without panels: what the client holds
 * after the server falls, what a found match contains, and how a player returns to a running one.
 * ResultOf turns an answer that comes by handler into a plain return value, and Ask builds on it
 * for single requests. Pushes have no request to wait for, so the tests register handlers for them
 * before asking for a match. The client's state lives in NetworkManager, where the tests read it.
 */
#include "game/data/character_records.h"
#include "game/data/match_records.h"
#include "game/data/remote_config_manager.h"
#include "game/data/reward_records.h"
#include "game/data/room_records.h"
#include "game/match/gameplay.h"
#include "game/net/login_request_builder.h"
#include "game/net/network_manager.h"
#include "game/startup/game_manager.h"
#include "game/startup/reconnect_popup.h"
#include "tests/journeys/journey.h"

class SessionJourney : public Journey {
protected:
    /// The result of whatever takes a handler.
    template <class Start>
    int ResultOf(const Start& start) {
        // The handler writes the code here while WaitUntil waits. If no answer comes in time the
        // result is -1000, which fails the comparison with 0 instead of blocking the test.
        std::optional<int> result;
        const auto hear = [&](int, int code) { result = code; };
        const NetworkMessageHandler handler{NetworkManager::Instance, hear};
        start(handler);
        WaitUntil([&] { return result.has_value(); });
        // The handler refers to the local result, so it must be gone before this returns: a late
        // answer would write into a dead variable. The key is known only to start, hence the sweep
        // over 0 to 199.
        for (int key = 0; key < 200; ++key) Network().RemoveResponseHandler(key, handler);
        return result.value_or(-1000);
    }
    template <class Record>
    int Ask(int key, const Record& record) {
        return ResultOf([&](auto handler) { Network().SendDataToServer(key, record, handler, 5, 1); });
    }
    static NetworkManager& Network() { return *NetworkManager::Instance; }
};

TEST_F(SessionJourney, KeepsWhatTheServerConfirmedWhenTheServerFalls) {
    SignIn();
    EXPECT_EQ(
        Ask(NetworkKey::CreateCharacter, CreateCharacterRequest{.CID = 1, .N = "Phoenix", .AID = 100001}), 0);
    EXPECT_EQ(ResultOf([](auto handler) { Network().LoadPlayerData(handler); }), 0);
    EXPECT_FALSE(NetworkManager::PlayerData->InventoryItemDatas[InventoryTab::Weapons]->empty());
    const auto gold = NetworkManager::PlayerData->G;

    bool isFound = false;  // told by a push
    // Registered before the request, since the push may follow the answer at once. It is cleared
    // again below while isFound still exists.
    Network().AddResponseHandler(NetworkKey::MatchFound, {NetworkManager::Instance, [&] { isFound = true; }});
    EXPECT_EQ(Ask(NetworkKey::AutoMatch, AutoMatchRequest{"TEAM_DEATH"}), 0);
    EXPECT_TRUE(WaitUntil([&] { return isFound; }));
    Network().ClearResponseHandlers(NetworkKey::MatchFound);

    server.Kill();
    // The client has to notice the loss first; only then does a request end with
    // SocketNotOpenCode.
    EXPECT_TRUE(WaitUntil([] { return !Network().IsConnected(); }));
    EXPECT_EQ(Ask(NetworkKey::MailList, nullptr), NetworkManager::SocketNotOpenCode);

    server.Start();
    // Emptied so that the wait below can end only with freshly loaded data. Otherwise the old
    // record would satisfy it and the comparisons would prove nothing.
    NetworkManager::PlayerData = nullptr;
    EXPECT_TRUE(WaitUntil([] { return NetworkManager::PlayerData && !ReconnectPopup::IsReconnecting; }));
    EXPECT_EQ(NetworkManager::PlayerData->N, "Phoenix");
    EXPECT_EQ(NetworkManager::PlayerData->G, gold);
}

TEST_F(SessionJourney, FindsAMatchWithNineBots) {
    SignIn();
    EXPECT_EQ(
        Ask(NetworkKey::CreateCharacter, CreateCharacterRequest{.CID = 2, .N = "Phoenix", .AID = 100003}), 0);
    int players = 0, bots = 0, hosts = 0;  // as the room's handlers find them
    Network().AddResponseHandler(NetworkKey::Room,
                                 {NetworkManager::Instance, [&] {
                                      bots = Network().BotCount;
                                      for (const auto& [name, player] : Network().PlayersInRoom) {
                                          // Adds 1 for each player whose WE is not empty, so 10
                                          // means the player and nine bots all have theirs. The
                                          // counts are summed, not set: a second Room push would
                                          // double them.
                                          players += !player->WE.empty();
                                          hosts += player->IsHost;
                                      }
                                  }});
    EXPECT_EQ(Ask(NetworkKey::AutoMatch, AutoMatchRequest{"TEAM_DEATH"}), 0);
    EXPECT_TRUE(WaitUntil([] { return Network().SpawnPositions.size() == 10; }));
    EXPECT_EQ(players, 10);
    EXPECT_EQ(bots, 9);
    EXPECT_EQ(hosts, 1);
}

TEST_F(SessionJourney, OffersTheWayBackIntoAMatch) {
    SignIn();
    EXPECT_EQ(
        Ask(NetworkKey::CreateCharacter, CreateCharacterRequest{.CID = 2, .N = "Phoenix", .AID = 100003}), 0);
    Network().ClearResponseHandlers(NetworkKey::MatchCountdown);  // the lobby would go there
    EXPECT_EQ(Ask(NetworkKey::AutoMatch, AutoMatchRequest{"TEAM_DEATH"}), 0);
    EXPECT_TRUE(WaitUntil([] { return Network().SpawnPositions.size() == 10; }));

    Begin();  // the program has ended meanwhile
    Tap("ConfirmPopup/Confirm");
    // Reaching Playing after the confirmation shows that the running match was joined again.
    EXPECT_TRUE(WaitUntil([] { return Gameplay::Current->State == GameplayState::Playing; }));
}
