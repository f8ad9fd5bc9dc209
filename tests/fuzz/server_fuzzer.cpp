/*
 * Feeds one text to a game server and its web site in this process. The first character chooses
 * the way in: a slash asks for a page, an exclamation mark makes a frame, and anything else is
 * played as lines of requests. The servers are set up once and kept, so what one text changes in
 * them is still there for the next.
 */
#include "game/common/cipher_utility.h"
#include "game/common/message_frame.h"
#include "game/data/sign_in_records.h"
#include "server/game_server.h"
#include "server/handshakes.h"
#include "server/tables.h"
#include "server/web_site.h"
#include "tests/fuzz/fuzzer.h"
#include "tests/temporary_folder.h"

// What comes over the network: a page that somebody asks for, bytes that should be a frame, or the requests
// of a player who is signed in, one a line: "11 {}".
namespace {

class Servers {
public:
    // The order counts: the guest must exist before request 6 can sign in with its credentials,
    // and the account is noted last, when the requests before it have changed the session.
    Servers() {
        session->send = [](const auto&) {};
        session->close = [] {};
        Send("1 {}");
        session->server = ServerKind::Login;
        const auto credentials = server.accounts.SignUpGuest("guest", "device");
        session->server = ServerKind::Game;
        Send("6 " + ToJson(LoginRequest{.Un = credentials.user, .Pw = credentials.password}));
        Send(R"(9 {"CID":1,"N":"Fuzzy1","AID":100001})");
        signedIn_ = session->account;
    }

    /// One line.
    void Send(const std::string& line) {
        // For "11 {}" the blank is at 2 and the text is "{}". Without a blank the last character
        // stands in for it, so "11" gives key 11 and an empty text.
        const auto blank = std::min(line.find(' '), line.size() - 1);
        const int key = std::atoi(line.c_str());
        server.Receive(session, {key, line.substr(blank + 1)});
    }

    void Play(const std::string& lines) {
        // An earlier text may have changed the account of the session, so each one begins with the
        // one noted at the start.
        session->account = signedIn_;
        std::istringstream stream(lines);
        for (std::string line; std::getline(stream, line);) {
            if (!line.empty()) Send(line);
        }
    }

    TemporaryFolder folder;
    // The comma loads the tables before the server is made and then passes on the path alone.
    // Members are made in the order they are declared, so the folder has to stay above.
    GameServer server{(LoadTables(), folder.path)};
    Deployment deployment{.Keys = {{"remoteConfigEncryptKey", "key"}}};
    Handshakes handshakes;
    WebSite site{folder.path, "http://127.0.0.1:1", deployment, handshakes, server};
    std::shared_ptr<Session> session = std::make_shared<Session>(
        Session{.server = ServerKind::Game, .device = "device", .cipherKey = "key"});

private:
    Account signedIn_;
};

}  // namespace

void Fuzz(const std::string& text) {
    static Servers servers;
    if (text.empty()) return;
    const auto rest = text.substr(1);
    try {
        if (text[0] == '/') {
            // A line break makes it a post: "/a\nb" asks for "/a", and the body is the rest from
            // the line break on.
            const auto end = std::min(text.find('\n'), text.size());
            servers.site.Answer(
                {.isPost = end < text.size(), .path = text.substr(0, end), .body = text.substr(end)});
        } else if (text[0] == '!') {
            // Encrypted with the same key first, so that deciphering gives back the text and the
            // reader of frames gets to see it.
            servers.server.Receive(servers.session,
                                   MessageFrame::Decipher(CipherUtility::Encrypt(rest, "key"), "key"));
        } else {
            servers.Play(text);
        }
    } catch (const std::exception&) {  // the connection would end
    }
}
