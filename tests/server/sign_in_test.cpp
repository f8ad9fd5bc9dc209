/*
 * Plays whole sessions against a server that really listens, over its messages and its web pages.
 * Most tests make a folder, a RunningServer on it and then clients for the port the listener was
 * given; being declared in that order, the clients go first, then the server's thread is joined,
 * and the folder goes last. The rest need no listener and call the account store, HomeOf or
 * WebSite directly. A reply says in EC how it went: 0 is success, a refusal carries the number of
 * its Reason.
 */
#include "engine/crypto/crypto.h"
#include "game/common/cipher_utility.h"
#include "game/data/account_records.h"
#include "game/data/character_records.h"
#include "game/data/inventory_records.h"
#include "game/data/match_records.h"
#include "game/data/shop_records.h"
#include "game/data/sign_in_records.h"
#include "server/account_store.h"
#include "server/refusal.h"
#include "server/tables.h"
#include "tests/client.h"
#include "tests/server/running_server.h"

namespace {

// EC is a plain int, so a Reason is compared as its number.
int CodeOf(Reason reason) { return static_cast<int>(reason); }

TEST(SignIn, ANewPlayerComesIntoTheLobbyAndFindsEverythingAgain) {
    const TemporaryFolder folder;
    // Outlives the first server and its client, to carry the name and password over the restart.
    Credentials known;
    {
        // The inner block ends this server before another opens the same folder, so the second one
        // can know only what was stored.
        RunningServer running(folder.path);
        Client client(running.listener.Address());
        EXPECT_TRUE(client.SignIn().P.empty());
        const auto hero = client.CreateCharacter("Hero1", 2).P;
        EXPECT_EQ(hero->WE.size(), 4u);
        EXPECT_GT(hero->WE[0]->DM, 0);
        EXPECT_EQ(client.Ask(NetworkKey::SelectCharacter, SelectCharacterRequest{"Hero1"}).EC, 0);
        // These are requests without a body that a selected character must get answered; a failure
        // prints the key.
        for (const int key : {11, 47, 71, 74, 75, 33, 35, 42, 20, 64, 19})
            EXPECT_EQ(client.Ask(key).EC, 0) << key;
        // The expected count comes from the class table, so that a change of the start items does
        // not break the test.
        const auto& given = *Tables().classes.at(ClassType::Gunner);
        EXPECT_EQ(client.Ask<InventoryReply>(NetworkKey::Inventory).Items.size(),
                  given.StartItems.size() + given.SpareItems.size());
        known = {client.credentials.Un, client.credentials.Pw};
    }
    RunningServer restarted(folder.path);
    Client client(restarted.listener.Address());
    client.credentials.Un = known.user;
    client.credentials.Pw = known.password;
    const auto account = client.SignInAgain();
    // Stops here when the character is missing, as P[0] below would read past the end.
    ASSERT_EQ(account.P.size(), 1u);
    EXPECT_EQ(account.P[0]->N, "Hero1");
    EXPECT_EQ(account.P[0]->WE.size(), 4u);
}

// Loading data of version 0 swaps the kinds 93 and 114: item 1 goes from 93 to 114, and item 2
// from 114 to 93 with its 5 units.
TEST(SignIn, AccountsOfTheFirstVersionKeepTheirThings) {
    const TemporaryFolder folder;
    Database database(Join(folder.path, "/accounts.db"));
    Account account = AccountStore(database).SignIn(AccountStore(database).SignUpGuest("guest", "phone"));
    account.Characters = {{.Items = {{.Id = 1, .Kind = 93}, {.Id = 2, .Kind = 114, .Units = 5}}}};
    AccountStore(database).Save(account);
    // SQLite keeps this number in the database file; setting it back to 0 makes the next
    // AccountStore take the data for old.
    database.Run("PRAGMA user_version = 0");
    // The second round shows that the change happens once. Done again, it would swap the kinds
    // back to 93 and 114.
    for (int start = 0; start < 2; ++start) {
        const auto items = AccountStore(database).Load(account.Id).Characters.at(0).Items;
        EXPECT_EQ(items.at(0).Kind, 114);
        EXPECT_EQ(items.at(1).Kind, 93);
        EXPECT_EQ(items.at(1).Units, 5);
    }
}

// BEGIN IMMEDIATE takes SQLite's write lock at once, so the sign-up has to wait for the COMMIT
// instead of failing because the database is busy.
TEST(SignIn, AccountsThatAnotherProgramHoldsForAMomentAreAwaited) {
    const TemporaryFolder folder;
    // Two connections are needed, because a connection does not lock itself out.
    Database other(folder.path + "/accounts.db"), own(folder.path + "/accounts.db");
    other.Run("BEGIN IMMEDIATE");
    std::thread moment([&] {
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        other.Run("COMMIT");
    });
    EXPECT_NO_THROW(AccountStore(own).SignUpGuest("guest", "phone"));
    // Must come before the thread object and the database it uses are destroyed; destroying a
    // thread that was not joined ends the program.
    moment.join();
}

TEST(SignIn, TheNewerSessionOfAnAccountEndsTheOlderOne) {
    const TemporaryFolder folder;
    RunningServer running(folder.path);
    Client older(running.listener.Address()), newer(running.listener.Address());
    older.SignIn();
    // With the same name and password both clients mean the same account.
    newer.credentials = older.credentials;
    EXPECT_EQ(newer.SignInAgain().EC, 0);
    // The order counts: the older client is first told why, and then its connection ends, which
    // Receive reports as key -1.
    EXPECT_EQ(older.Receive().key, NetworkKey::SessionTakenOver);
    EXPECT_EQ(older.Receive().key, -1);
    EXPECT_EQ(newer.Ask(NetworkKey::ServerTime).EC, 0);
}

// Who cannot hear everything would else hear of it later and later.
TEST(SignIn, AClientThatIsSlowHearsTheLatestNewsSoon) {
    const TemporaryFolder folder;
    // With 200 characters in each, the moves come to at least 4 MB, pushed in one go.
    constexpr int moves = 20'000;
    // Declared before the server, so that it still exists whenever the server's thread calls it,
    // and outside the lambda, so that it can hand itself to After.
    std::function<void()> tell;  // as soon as somebody is there
    RunningServer running(folder.path, [&](GameServer& server) {
        tell = [&] {
            // Relies on the first account of a fresh folder having the id 1.
            const auto session = server.FindOnline(1);
            // As long as that account is not online, it tries again 0.05 seconds later instead of
            // blocking the thread that has to let the client in.
            if (!session) return server.After(0.05, tell);
            const std::string way(200, 'x');
            for (int i = 0; i < moves; ++i)
                server.Push(std::vector{session}, NetworkKey::OtherPlayerMoved,
                            OtherPlayerMovedNews{.SP = way}, true);
            // Pushed without the final true that the moves have. It must arrive, since its
            // different key is what ends the counting below.
            server.Push(std::vector{session}, NetworkKey::PlayerHit, PlayerHitNews());
        };
        // Runs before the listener serves anybody, so this first call finds no session and just
        // sets up the next try.
        tell();
    });
    Client client(running.listener.Address());
    client.SignIn();
    int heard = 0;
    while (client.Receive().key == NetworkKey::OtherPlayerMoved) ++heard;
    EXPECT_GT(heard, 0);
    // Fewer than 10,000 of the 20,000 moves may arrive; the others have to be left out on the way.
    EXPECT_LT(heard, moves / 2);
}

TEST(SignIn, NobodyGetsIntoTheAccountOfAnother) {
    const TemporaryFolder folder;
    RunningServer running(folder.path);
    Client owner(running.listener.Address()), thief(running.listener.Address(), "other device");
    owner.SignIn();
    // A name without a space, since it also stands in the path and the form at the end of this
    // test. It has to be set before the handshake.
    thief.device = "other";
    // SignIn would do these steps in one go; here they are taken singly so that each request can
    // be one that is refused.
    thief.ShakeHands();
    thief.Connect("login");
    thief.Ask(NetworkKey::DeviceSession, DeviceSessionRequest{});
    // Knowing the id of a guest is not enough from another device.
    EXPECT_EQ(thief.Ask(NetworkKey::LoginGuest, SignInRequest{.PID = "guest of device"}).EC,
              CodeOf(Reason::LinkedElsewhere));
    // The same id under the name of a provider is refused for another reason: nobody has vouched
    // for it.
    EXPECT_EQ(thief.Ask(NetworkKey::LoginGoogle, SignInRequest{.PID = "guest of device"}).EC,
              CodeOf(Reason::UnverifiedProvider));

    thief.Connect("game");
    // A game connection has no session until a Login on it has succeeded.
    EXPECT_EQ(thief.Ask(NetworkKey::Inventory).EC, CodeOf(Reason::NoSession));
    thief.Ask(NetworkKey::DeviceSession, DeviceSessionRequest{});
    const auto& user = owner.credentials.Un;
    // The user name is right, so the answer depends on the password alone; quotes and SQL in it
    // must count as plain characters.
    for (const std::string password : {"", "' OR '1'='1", "\" OR 1=1 --"})
        EXPECT_EQ(thief.Ask(NetworkKey::Login, LoginRequest{.Un = user, .Pw = password}).EC,
                  CodeOf(Reason::WrongPassword));
    // If this text became part of a query, the condition would match an account; as a value it
    // matches none.
    EXPECT_EQ(thief.Ask(NetworkKey::Login, LoginRequest{.Un = "player1 OR 1=1"}).EC,
              CodeOf(Reason::UnknownAccount));
    // The failed logins must not have left a session behind.
    EXPECT_EQ(thief.Ask(NetworkKey::Inventory).EC, CodeOf(Reason::NoSession));
    // One handshake has served a login and a game connection; a second game connection with it is
    // refused.
    EXPECT_ANY_THROW(thief.Connect("game")) << "what was overheard could be sent again";

    // Whoever asks often enough whether a secret was padded rightly can read it.
    thief.Get("/config/get_config/other/token");
    // 256 times x is no properly enciphered secret, yet the answer must be the same EC 0 that a
    // good one gets.
    const auto noSecret = "device=other&ps=" + ToBase64(std::string(256, 'x'));
    EXPECT_EQ(FromJson<Respond>(thief.Post("/config/connect", noSecret).body).EC, 0);
}

TEST(SignIn, AHomeCountsAsOneHoweverManyAddressesItHas) {
    // The first four groups, 64 bits, make the home: both begin with 2001:db8:1:2, whatever
    // follows.
    EXPECT_EQ(HomeOf("2001:db8:1:2::5"), HomeOf("2001:db8:1:2:aaaa:bbbb:cccc:dddd"));
    // Here the fourth group differs, 2 against 3.
    EXPECT_NE(HomeOf("2001:db8:1:2::5"), HomeOf("2001:db8:1:3::5"));
    // An IPv4 address written as IPv6 is brought back to its short form, so that both spellings
    // count together.
    EXPECT_EQ(HomeOf("::ffff:10.0.0.1"), "10.0.0.1");
    EXPECT_NE(HomeOf("10.0.0.1"), HomeOf("10.0.0.2"));
}

TEST(SignIn, WhoIsSignedInMustSignOutToBecomeAnother) {
    const TemporaryFolder folder;
    RunningServer running(folder.path);
    Client client(running.listener.Address()), other(running.listener.Address(), "other");
    client.SignIn();
    other.SignIn();
    const LoginRequest credentials{.Un = other.credentials.Un, .Pw = other.credentials.Pw};
    // The credentials are right; it is the running session that stands in the way.
    EXPECT_EQ(client.Ask(NetworkKey::Login, credentials).EC, CodeOf(Reason::SignedIn));
    EXPECT_EQ(client.Ask(NetworkKey::Logout).EC, 0);
    // The same connection may sign in again after Logout, even to an account that is online
    // elsewhere.
    EXPECT_EQ(client.Ask(NetworkKey::Login, credentials).EC, 0);
}

TEST(SignIn, ALinkStaysWhenAnotherIsMade) {
    const TemporaryFolder folder;
    RunningServer running(folder.path);
    Client client(running.listener.Address());
    client.SignIn();
    EXPECT_EQ(client.Ask(NetworkKey::LinkAccount, LinkAccountRequest{.FID = "guest", .FBN = "Lan"}).EC, 0);
    // Names only the second provider. What the request leaves out must not wipe the first link.
    EXPECT_EQ(client.Ask(NetworkKey::LinkAccount, LinkAccountRequest{.GGID = "guest", .GGN = "Lan"}).EC, 0);
    const auto account = client.SignInAgain();
    // Compared as one text, so that a failure shows all four fields.
    EXPECT_EQ(Join(account.FId, " ", account.FN, " ", account.GId, " ", account.GN), "guest Lan guest Lan");
}

TEST(SignIn, ADeletedAccountIsGoneAndTheGuestBeginsAnew) {
    const TemporaryFolder folder;
    RunningServer running(folder.path);
    Client client(running.listener.Address());
    const auto first = client.SignIn().UId;
    client.CreateCharacter("Hero1");
    EXPECT_EQ(client.Ask(NetworkKey::DeleteAccount).EC, 0);
    // Deleting also ends the session on the connection that asked for it.
    EXPECT_EQ(client.Ask(NetworkKey::Inventory).EC, CodeOf(Reason::NoSession));
    EXPECT_EQ(client.SignInAgain().EC, CodeOf(Reason::UnknownAccount));
    const auto again = client.SignIn();
    EXPECT_TRUE(again.P.empty());
    // The same device gets a new id, so nothing kept under the old one can come back to it.
    EXPECT_NE(again.UId, first);
    // The name of the deleted character is free again.
    EXPECT_EQ(client.CreateCharacter("Hero1").EC, 0);
}

TEST(SignIn, WhatIsNoFrameEndsTheConnectionAndNothingElse) {
    const TemporaryFolder folder;
    RunningServer running(folder.path);
    Client client(running.listener.Address());
    client.SignIn();
    const auto frame = MessageFrame{NetworkKey::Inventory, "{}"}.Encipher(client.key);
    // The second four bytes, read as little-endian, announce 2,147,483,647 bytes of text where two
    // follow. The length 10 is given because the zeros would otherwise end the string.
    const std::string lying("\x0b\0\0\0\xff\xff\xff\x7f{}", 10);
    // In turn: nothing, plain text, a frame cut short, one without its beginning, one with a byte
    // too many, one enciphered well with a false length, and a very long one.
    for (const auto& bytes :
         {std::string(), std::string("no frame"), frame.substr(0, 7), frame.substr(8), frame + "x",
          CipherUtility::Encrypt(lying, client.key), std::string(100'000, 'x')}) {
        client.SendBytes(bytes);
        EXPECT_EQ(client.Receive().key, -1);
        // Signing in again shows that the server and the account are unharmed, and gives the next
        // round a connection.
        EXPECT_EQ(client.SignInAgain().EC, 0);
    }
    // These come in proper frames, so a bad text is answered with an error and the connection
    // stays for the next.
    for (const std::string text : {"", "{", "[]", "{\"N\": 5}", "{\"N\": {}}", "null", "\"\""})
        EXPECT_NE(client.Ask(NetworkKey::CreateCharacter, text).EC, 0) << text;
    EXPECT_NE(client.Ask(99'999).EC, 0);
}

TEST(Characters, NamesAreCheckedAndBelongToOne) {
    const TemporaryFolder folder;
    RunningServer running(folder.path);
    Client client(running.listener.Address()), other(running.listener.Address(), "other");
    client.SignIn();
    // Three letters are too few and fifteen characters too many; a space, a letter outside ASCII
    // and punctuation are refused as well.
    for (const std::string name :
         {"", "abc", "fifteenletters1", "with space", "Zoë12", "a'; DROP TABLE accounts;--"})
        EXPECT_EQ(client.CreateCharacter(name).EC, CodeOf(Reason::BadName)) << name;
    EXPECT_EQ(client.CreateCharacter("Hero1").EC, 0);
    other.SignIn();
    // The first differs from the taken Hero1 in case alone. Reserved and rude words get the same
    // answer as a name that somebody has.
    for (const auto* name : {"hERO1", "GameSupport", "MaxFUCKER", "BigAss"})
        EXPECT_EQ(other.CreateCharacter(name).EC, CodeOf(Reason::NameTaken)) << name;
    // The name would do; what is refused is this AID for the class.
    EXPECT_NE(
        other.Ask(NetworkKey::CreateCharacter, CreateCharacterRequest{.CID = 1, .N = "Hero2", .AID = 100009})
            .EC,
        0);
    // A character of another account is treated as one that does not exist.
    for (const int key : std::vector<int>{NetworkKey::SelectCharacter, NetworkKey::DeleteCharacter})
        EXPECT_EQ(other.Ask(key, SelectCharacterRequest{"Hero1"}).EC, CodeOf(Reason::UnknownCharacter));

    EXPECT_EQ(client.Ask(NetworkKey::DeleteCharacter, DeleteCharacterRequest{"Hero1"}).EC, 0);
    EXPECT_EQ(other.CreateCharacter("Hero1").EC, 0);
}

TEST(Site, ServesWhatAClientReadsAtItsStart) {
    const TemporaryFolder folder;
    RunningServer running(folder.path);
    Client client(running.listener.Address());
    EXPECT_NE(client.Get("/service/config").body.find("\"ServerAsset\":\"http://127.0.0.1:"),
              std::string::npos);
    // These files are sent as Base64 of enciphered text; the keys are those RunningServer puts
    // into its Deployment.
    const auto read = [&](const std::string& file, const std::string& key) {
        return CipherUtility::Decrypt(FromBase64(client.Get("/assets/1/" + file).body), key);
    };
    EXPECT_NE(read("remote_config.txt", "config").find(running.listener.Address()), std::string::npos);
    EXPECT_NE(read("tables/skills.csv", "skills").find("Cooldown="), std::string::npos);
    // A PNG file begins with a byte that is no letter, and then these three.
    EXPECT_EQ(client.Get("/assets/IconQuest/7/icon.png").body.substr(1, 3), "PNG");
    const auto sheets = client.Get("/assets/1/Localized/catalog.txt").body;
    EXPECT_TRUE(sheets.starts_with("Localized/start.txt?")) << sheets;
    // Asks for the first line of the catalog as it stands, with what follows the question mark.
    const auto sheet = client.Get("/assets/1/" + sheets.substr(0, sheets.find('\n')));
    EXPECT_TRUE(sheet.body.starts_with("StringKey\t"));
    // Neither a way out of the folder nor a folder itself is served, nor a table that is not meant
    // for clients, though tables/skills.csv is.
    for (const std::string path : {"Localized/../server/items.csv", "server/items.csv", "tables/items.csv",
                                   "Localized/", "/etc/passwd"})
        EXPECT_EQ(client.Get("/assets/1/" + path).status, 404) << path;

    for (const std::string path : {"privacy.html", "terms.html"}) {
        const auto page = client.Get("/assets/" + path).body;
        for (const auto* language : {"English", "Vietnamese", "Thailand", "Indonesia"})
            EXPECT_NE(page.find(Join("id=\"", language, "\"")), std::string::npos) << path << language;
        EXPECT_NE(page.find("href=\"pages.css\""), std::string::npos) << path;
    }
    EXPECT_NE(client.Get("/assets/pages.css").body.find("section"), std::string::npos)
        << "all languages would be seen at once";

    // Decoded, the list is 1, 1000000, 77, x and an empty entry. Two come back; the others are
    // passed over without spoiling the answer.
    const auto items =
        FromJson<ItemKindsReply>(client.Post("/config/item_Info", "SI=1%2C1000000%2C77%2Cx%2C").body);
    ASSERT_EQ(items.LI.size(), 2u);
    EXPECT_GT(items.LI[0]->FS, 0);
    // A number of 100,000 digits fits no integer and must lead to an error, not to the end of the
    // server.
    EXPECT_NE(FromJson<Respond>(client.Post("/config/item_Info", "SI=" + std::string(100'000, '1')).body).EC,
              0);
}

TEST(Site, NamesThePublicAddress) {
    // An https address has to turn into wss for the game. One part has escaped quotes because it
    // stands in JSON that is itself a string in JSON.
    const auto config = WebSite::ServiceConfig("https://play.example.org");
    for (const std::string part : {R"("wss://")", R"("https://play.example.org/assets")",
                                   R"(\"play.example.org/game\")", R"("https://play.example.org")"})
        EXPECT_NE(config.find(part), std::string::npos) << part << " is not in " << config;
}

TEST(Site, KeepsTheSettingsOfCharacters) {
    const TemporaryFolder folder;
    RunningServer running(folder.path);
    Client client(running.listener.Address());
    client.SignIn();
    const auto number = client.CreateCharacter("Hero1").P->Id;
    const auto id = std::to_string(number);
    EXPECT_EQ(FromJson<Respond>(client.Get("/config/setting/" + id).body).EM, "");
    // The form is decoded before it is kept: the plus becomes a space and %7B a brace, which gives
    // {"a b":1}.
    client.Post("/config/save_setting", "PID=" + id + "&ST=%7B%22a+b%22%3A1%7D");
    EXPECT_EQ(FromJson<Respond>(client.Get("/config/setting/" + id).body).EM, "{\"a b\":1}");

    // Only of those who are there
    std::string gone;
    {
        Client other(running.listener.Address(), "another");
        other.SignIn();
        const auto next = other.CreateCharacter("Hero2").P->Id;
        EXPECT_GT(next - number, 1'000'000) << "a neighbour could guess it";
        gone = std::to_string(next);
        client.Post("/config/save_setting", "PID=" + gone + "&ST=mine");
        EXPECT_EQ(FromJson<Respond>(client.Get("/config/setting/" + gone).body).EM, "mine");
    }
    // The server notices on its own thread that the other client has gone, so this asks up to 100
    // times, 10 ms apart, for about a second.
    for (int i = 0; i < 100 && client.Get("/config/setting/" + gone).body.find("mine") != std::string::npos;
         ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_EQ(client.Get("/config/setting/" + gone).body.find("mine"), std::string::npos);
}

}  // namespace
