/*
 * Sends a pile of friend answers, reads only part of the replies, kills the server and checks
 * after its restart that everything confirmed so far is still in the friend list.
 */
#include "game/data/friend_records.h"
#include "tests/client.h"
#include "tests/journeys/local_server.h"
#include "tests/temporary_folder.h"

/// It is killed while it answers, several times.
TEST(KilledServer, HasAllThatItHadConfirmed) {
    // The rounds read 0, 13, 26 and 39 of 40 replies, so the kill comes at a different point each
    // time and at least one reply is always unread.
    constexpr int rounds = 4, sent = 40, answered = 13;
    const TemporaryFolder folder;
    LocalServer server(folder.path);
    Client client(server.Address());
    client.SignIn();
    client.CreateCharacter("Hero1");
    std::vector<std::string> confirmed;
    for (int round = 0; round < rounds; ++round) {
        // Names never repeat between rounds: number 5 of round 2 is friend85.
        const auto name = [&](int number) { return "friend" + std::to_string(round * sent + number); };
        for (int i = 0; i < sent; ++i)
            client.Send(NetworkKey::AnswerFriend, ToJson(AnswerFriendRequest{name(i), 1}));
        for (int i = 0; i < answered * round; ++i) {
            // Replies are matched to names by their order, so the first one read confirms name(0).
            EXPECT_EQ(FromJson<Respond>(client.Receive().text).EC, 0);
            confirmed.push_back(name(i));
        }
        server.Kill();
        server.Start();
        EXPECT_EQ(client.SignInAgain().P.at(0)->N, "Hero1");
        // The comma at the end closes the last name as well. Searching with it keeps friend1 from
        // being found in friend10.
        const auto kept = client.Ask<FriendListReply>(NetworkKey::FriendList, FriendListRequest()).CR + ",";
        for (const auto& each : confirmed) EXPECT_NE(kept.find(each + ","), std::string::npos) << each;
    }
}
