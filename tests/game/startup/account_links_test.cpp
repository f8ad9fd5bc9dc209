/*
 * Checks how a player's links to social networks are kept in the saved data, told to the game
 * server and refreshed. The fixture signs in an anonymous guest and puts an
 * AuthenticationServiceManager on an object. The tests set the static state of the sign-in classes
 * and of SaveLoadData, then compare what the calls answer, send or save. Calls that answer later
 * are awaited by running frames until a callback or an echoed message has arrived.
 */
#include "game/data/account_records.h"
#include "game/data/character_records.h"
#include "game/data/sign_in_records.h"
#include "game/startup/authentication_service.h"
#include "game/startup/authentication_service_manager.h"
#include "tests/game/net/session_test.h"

/// A guest on a phone, who has linked his account with others. The server sends each request back.
class AccountLinksTest : public SessionTest {
protected:
    AccountLinksTest()
        : SessionTest([](SessionServer::Stream& stream, const MessageFrame& message) {
              // The echo makes the client's own requests readable on the receiving side, so a test
              // can check what was sent.
              SessionServer::Send(stream, message);
          }) {
        AuthenticationService::SwitchProfile("Sign_Up_Guest");
        AuthenticationService::SignInAnonymously();
    }
    // These fields are static and outlive the fixture, so links or a name left here would change
    // the outcome of the next test.
    ~AccountLinksTest() override {
        AuthenticationService::SignOut();
        AuthenticationService::links.clear();
        AuthenticationServiceManager::PlayerName.clear();
        AuthenticationService::hasStandIns = false;
    }

    /// "FID FBN", the fields that are filled.
    static std::string Filled(const LinkAccountRequest& request) {
        std::string names;
        // The order of this table is the order of the names in the result, and the expected
        // strings depend on it.
        const std::pair<const char*, const std::string&> fields[] = {
            {"FID", request.FID},   {"FBN", request.FBN}, {"GGID", request.GGID}, {"GGN", request.GGN},
            {"GCID", request.GCID}, {"GCN", request.GCN}, {"AID", request.AID},   {"AN", request.AN}};
        for (const auto& [name, value] : fields) {
            if (!value.empty()) names += std::string(names.empty() ? "" : " ") + name;
        }
        return names;
    }

    // Members are initialised before the constructor's body runs, so the manager exists before the
    // guest signs in.
    const Ref<AuthenticationServiceManager> manager =
        Object::Create("accounts")->Add<AuthenticationServiceManager>();
};

TEST_F(AccountLinksTest, TheDeviceRemembersItsGuestUntilHeIsDeleted) {
    const auto guest = AuthenticationService::PlayerId();
    const auto signIn = [] {
        AuthenticationService::SignOut();
        AuthenticationService::SignInAnonymously();
        return AuthenticationService::PlayerId();
    };
    EXPECT_EQ(signIn(), guest);
    // The saved id counts only when the service remembers no guest, so it changes nothing until
    // the account is deleted.
    SaveLoadData::Data.LastPlayerId = "of an older build";
    EXPECT_EQ(signIn(), guest);
    AuthenticationService::DeleteAccount();
    EXPECT_EQ(signIn(), "of an older build");
    // With the saved data emptied and the account deleted again, no earlier id is left to return
    // to, and the guest gets another one.
    SaveLoadData::Data = {};
    AuthenticationService::DeleteAccount();
    EXPECT_NE(signIn(), guest);
}

TEST_F(AccountLinksTest, TheGameServerHearsOfLinksThatItLacks) {
    Connect();
    session->AddResponseHandler(NetworkKey::LinkAccount, hear);
    const auto player = AuthenticationServiceManager::GetPlayerId();
    // Each case gives the player's name, whether the saved id is already his, the saved name, the
    // fields the server should be sent and the login type afterwards. A missing name sends the id
    // again too, while a missing id alone sends just "FID". The type starts at 2 and becomes 4
    // only for the player without a name.
    const struct {
        const char* playerName;
        bool knowsId;
        const char* knownName;
        std::string told;
        int loginType;
    } cases[] = {
        {"Lan", false, "", "FID FBN", 2}, {"Lan", true, "", "FID FBN", 2}, {"Lan", false, "Lan", "FID", 2},
        {"Lan", true, "Lan", "", 2},      {"", true, "", "", 4},
    };
    AuthenticationService::links = {NetworkKey::LoginFacebook};
    for (const auto& [playerName, knowsId, knownName, told, loginType] : cases) {
        AuthenticationServiceManager::PlayerName = playerName;
        auto& saved = SaveLoadData::Data;
        saved.LastLoginType = 2;
        saved.LastFacebookId = knowsId ? player : "";
        saved.LastFacebookName = knownName;
        manager->SyncLinkedAccounts();
        // This request marks the end. Its echo comes whether or not the sync sent anything, so the
        // wait ends even where nothing is told.
        session->SendDataToServer(502, SelectCharacterRequest{.N = "the last one"}, hear, 5, 1);
        RunUntil([this] { return !listener->heard.empty() && listener->heard.back().starts_with("502"); });
        const auto heard = std::exchange(listener->heard, {});
        // If the marker alone was heard, "{}" is parsed instead, which gives a request without
        // filled fields and so an empty string.
        const auto link = heard.size() > 1 ? heard[0].substr(heard[0].find('{')) : "{}";
        EXPECT_EQ(Filled(FromJson<LinkAccountRequest>(link)), told);
        EXPECT_EQ(saved.LastFacebookId, player);
        EXPECT_EQ(saved.LastLoginType, loginType);
    }
}

TEST_F(AccountLinksTest, OnlyALinkThatIsThereAlreadyCanBeMadeWithoutAPhone) {
    std::string told;
    const AuthenticationServiceManager::LinkCallback hear{
        manager, [&](int result, const Shared<LinkAccountRequest>& request) {
            // A null request and one without filled fields both leave a blank after the number, as
            // in "-4 , ".
            told += std::to_string(result) + " " + (request ? Filled(*request) : "") + ", ";
        }};
    manager->LinkGoogle(hear);
    manager->LinkApple(hear);
    AuthenticationService::links = {NetworkKey::LoginApple};
    manager->LinkApple(hear);
    // Once the saved Apple id is the player's own, the link that has just given 0 gives -1.
    SaveLoadData::Data.LastAppleId = AuthenticationServiceManager::GetPlayerId();
    manager->LinkApple(hear);
    // No frames are run before this check, so the manager has to answer each call before it
    // returns.
    EXPECT_EQ(told, "-4 , -1 , 0 AID, -1 , ");
}

TEST_F(AccountLinksTest, TheSocialNetworkTellsTheNameThatCounts) {
    std::vector<int> results;
    const Callback<int> hearResult{manager, [&](int result) { results.push_back(result); }};
    auto& name = AuthenticationServiceManager::PlayerName;
    name = "Lan";
    player->N = "RiverFox";
    manager->GetFacebookName(hearResult);
    RunUntil([&] { return results.size() == 1; });
    EXPECT_EQ(name, "Lan") << "nobody can be asked";
    EXPECT_TRUE(TakeLoggedErrors().find("Facebook GetName error: ") != std::string::npos);

    // The same call now succeeds: the result is 0 instead of -5, and the name is replaced by the
    // one in the player's record.
    AuthenticationService::hasStandIns = true;
    manager->GetFacebookName(hearResult);
    RunUntil([&] { return results.size() == 2; });
    EXPECT_EQ(name, "RiverFox");
    EXPECT_EQ(results, (std::vector{-5, 0}));
}

TEST_F(AccountLinksTest, FriendsOfTheSocialNetworkStayUntilItTellsOthers) {
    std::vector<bool> results;
    const Callback<bool> hearResult{manager, [&](bool isDone) { results.push_back(isDone); }};
    auto& saved = SaveLoadData::Data;
    saved.FacebookFriendIds = {"one", "two"};
    manager->GetFacebookFriends(hearResult);
    RunUntil([&] { return results.size() == 1; });
    EXPECT_EQ(saved.FacebookFriendIds.size(), 2);
    EXPECT_FALSE(saved.GetFacebookFriendDone);
    EXPECT_TRUE(TakeLoggedErrors().find("Facebook GetFriends error: ") != std::string::npos);

    AuthenticationService::hasStandIns = true;
    manager->GetFacebookFriends(hearResult);
    RunUntil([&] { return results.size() == 2; });
    // An empty list that was really received replaces the old friends, whereas the failed call
    // above kept both and left the done flag unset.
    EXPECT_TRUE(saved.FacebookFriendIds.empty());
    EXPECT_TRUE(saved.GetFacebookFriendDone);
    EXPECT_EQ(results, (std::vector{false, true}));
}
