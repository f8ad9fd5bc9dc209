/*
 * Takes one client through a whole login and reports the result and its duration to
 * TestLoginServer. It agrees on a session key over HTTP, registers the device and a guest at the
 * register server, then registers the device again at the game server and logs in there with the
 * guest's account. Each reply handler starts the next step, and isRegisterServer tells the shared
 * handlers which half they are in. Success in OnLogin or the first failure in AddLog sets
 * isFinished, which keeps a second result from being reported.
 */
#include "game/devtools/test_client.h"

#include <regex>

#include "engine/data/json.h"
#include "engine/data/random.h"
#include "engine/data/text.h"
#include "engine/net/http.h"
#include "engine/time/delayed_call.h"
#include "engine/time/time.h"
#include "game/common/cipher_utility.h"
#include "game/common/common_utils.h"
#include "game/common/message_frame.h"
#include "game/data/account_records.h"
#include "game/devtools/test_login_server.h"

COMPONENT(TestClient, totalLog)

namespace {

constexpr double httpPatience = 30;  // seconds
// The EC of a login reply that OnLogin answers with a logout and another try.
constexpr int loggedInElsewhere = 100;

std::string RandomText() { return CipherUtility::RandomString(Random::Between(10, 21)); }

/// Passwords and sessions stay out of the log.
std::string Masked(const std::string& json) {
    // {"Pw":"abc"} becomes {"Pw":"***"}; the field's name stays readable. Static, as building a
    // regex is costly.
    static const std::regex secret(R"re("(Pw|Ss)":"[^"]*")re");
    return std::regex_replace(json, secret, R"("$1":"***")");
}

// Tells sockets apart in the log by a hash of their address.
std::string IdentityOf(const Shared<WebSocket>& socket) {
    return socket ? std::to_string(std::hash<WebSocket*>()(socket.get())) : "null";
}

/// The answer of the config server; one that cannot be read has no EC.
struct ConfigReply {
    int EC = -1;
};

}  // namespace

RECORD(ConfigReply, EC)

TestClient& TestClient::Init(int clientNumber, std::string config, const std::string& registerServer,
                             const std::string& gameServer) {
    const auto number = std::to_string(clientNumber);
    object->name = Join("TestClient (", number, ")");
    // Appended to what is there, so Init may run only once for a client. Both addresses end with
    // this id and must be built after it.
    deviceId += number;
    configAddress = std::move(config);
    registerUri = Join(registerServer, "/", deviceId);
    gameUri = Join(gameServer, "/", deviceId);
    // Starts at once, so everything it reads has to be set above.
    GetSecurityKey();
    return *this;
}

// The key of the session is made of what both sides draw; the server's public key hides the client's second
// part.
Routine TestClient::GetSecurityKey() {
    // The zero point for the times in the log and for the reported duration.
    startTime = Time::Now();
    const auto token = RandomText();
    const auto address = Join(configAddress, "/config/get_config/", deviceId, "/", token);
    AddLog("Public Key Uri: " + address);
    const auto asking = Http::Get(address, httpPatience);
    const auto answer = co_await asking;
    if (!answer.Succeeded()) {
        OnGetSecurityKey(-1, answer.error);
        co_return;
    }
    AddLog("Get Public Key done: " + answer.body);
    HandshakeReply keys;
    keys.EC = -1;  // until it can be read
    try {
        FromJson(answer.body, keys);
    } catch (const std::exception&) {
    }
    // Without PK the secret could not be encrypted, and without SR the session key would lack a
    // part, so an empty one counts as a failure even if EC is 0.
    if (keys.EC != 0 || keys.PK.empty() || keys.SR.empty()) {
        OnGetSecurityKey(-4, answer.body);
        co_return;
    }

    const auto secret = RandomText();
    // The order of the parts matters: token went out in the address, SR came with the answer, and
    // secret follows encrypted in the field ps.
    sessionKey = Join(token, keys.SR, secret);
    const std::vector<HttpField> fields = {{"device", deviceId},
                                           {"ps", CipherUtility::RsaEncrypt(keys.PK, secret)}};
    const auto posting = Http::Post(configAddress + "/config/connect", fields, httpPatience);
    const auto reply = co_await posting;
    if (!reply.Succeeded()) {
        OnGetSecurityKey(-2, reply.error);
        co_return;
    }
    AddLog("Post PreMasterSecret: " + reply.body);
    ConfigReply result;
    try {
        FromJson(reply.body, result);
    } catch (const std::exception&) {
    }
    // An EC that was not read is still -1 and so ends as a refusal.
    result.EC == 0 ? OnGetSecurityKey(0, "") : OnGetSecurityKey(-3, reply.body);
}

// The codes tell how far it came: -1 the first request failed, -4 its answer was of no use, -2 the
// second request failed, -3 the server did not accept it. Only 0 goes on, to the register server.
void TestClient::OnGetSecurityKey(int code, const std::string& text) {
    if (code == 0) return Connect(true, {this, &TestClient::OnConnected});
    AddLog(Join("Get Security Key Failed: ", std::to_string(code), " - message: ", text), true);
}

void TestClient::Connect(bool toRegisterServer, Callback<int> callback) {
    CloseSocket();
    // Stored after the old socket is closed and before the new one is opened, so that it belongs
    // to the new one.
    connectCallback = std::move(callback);
    isRegisterServer = toRegisterServer;
    const auto& uri = toRegisterServer ? registerUri : gameUri;
    AddLog("Connect To Server: " + uri);
    currentWebSocket = WebSocket::Open(uri);
    currentWebSocket->opened.Add({this, &TestClient::OnWebSocketOpen});
    currentWebSocket->received.Add({this, &TestClient::OnMessageReceived});
    currentWebSocket->closed.Add({this, &TestClient::OnClosed});
    AddLog("currentWebSocket.GetHashCode: " + IdentityOf(currentWebSocket));
}

void TestClient::OnWebSocketOpen(const Shared<WebSocket>& socket) {
    // A socket that has been replaced meanwhile must not answer for the current one.
    if (socket != currentWebSocket) return;
    AddLog(Join("currentWebSocket.GetHashCode ", IdentityOf(currentWebSocket), " is now Open!"));
    AnswerConnect(0);
}

// The callback is taken out before it is called, so it may start another Connect without losing
// the one stored there. An empty connectCallback also tells OnSocketLost that the connection had
// been open.
void TestClient::AnswerConnect(int code) { std::exchange(connectCallback, {})(code); }

void TestClient::OnConnected(int code) {
    code == 0 ? SendDeviceRegistration() : AddLog("Connect_to_server_failed_5", true);
}

// The first message on both connections. The second reply overwrites the first, so Login sends the
// Ss that the game server gave.
void TestClient::SendDeviceRegistration() {
    SendDataToServer(NetworkKey::DeviceSession, ToJson(DeviceSessionRequest{.DID = deviceId, .Pf = "IOS"}));
}

void TestClient::SendDataToServer(int key, const std::string& text) {
    const auto number = std::to_string(key);
    AddLog(text.empty() ? Join("SendDataToServer: key: ", number)
                        : Join("SendDataToServer: key: ", number, " - data: ", Masked(text)));
    // The frame carries the real text; only the log gets the masked one.
    currentWebSocket->Send(MessageFrame{key, text}.Encipher(sessionKey));
    // One key is remembered at a time, and a further message replaces it and restarts the wait.
    pendingKey = key;
    lastSendTime = Time::Now();
}

void TestClient::Update() {
    // Below 1 nothing is awaited. With a limit of 10, a message sent at 12 fails from 22 on;
    // AddLog then sets the key to -1, so this is told once.
    if (pendingKey < 1 || Time::Now() - lastSendTime < TestLoginServer::Instance->connectTimeOut) return;
    AddLog(Join("Key: ", std::to_string(pendingKey), ". Error: Server not respond"), true);
}

void TestClient::OnMessageReceived(const Shared<WebSocket>& socket, const std::string& bytes) {
    if (socket != currentWebSocket) return;
    const auto [key, text] = MessageFrame::Decipher(bytes, sessionKey);
    AddLog(Join("On Message Received: key: ", std::to_string(key), " - message: ", Masked(text)));
    // Cleared before the handlers run, as they may send the next message and set it again; cleared
    // afterwards, that wait would be forgotten.
    pendingKey = -1;
    switch (key) {
        case NetworkKey::DeviceSession:
            deviceRegistrationReply = FromJson<DeviceSessionReply>(text);
            return OnDeviceRegistered(key, deviceRegistrationReply.EC, text);
        case NetworkKey::LoginGuest:
            signUpReply = FromJson<SignInReply>(text);
            return OnSignedUp(key, signUpReply.EC, text);
        case NetworkKey::Login:
            return OnLogin(key, FromJson<SignInReply>(text).EC, text);
        case NetworkKey::Logout:
            // Only EC is taken from the reply to a logout.
            return OnLoginSession(key, FromJson<SignInReply>(text).EC, text);
        default:
            return;
    }
}

// An error is logged as a failure, which ends the run. A good reply is refused as well once the
// client has finished, so no handler goes on after that.
bool TestClient::Accept(int key, int errorCode, const std::string& text) {
    if (errorCode != 0) AddLog(Join("Key: ", std::to_string(key), ". Error: ", Masked(text)), true);
    return errorCode == 0 && !isFinished;
}

void TestClient::OnDeviceRegistered(int key, int errorCode, const std::string& text) {
    if (!Accept(key, errorCode, text)) return;
    // The guest exists already when the game server answers, so signing up is skipped and its
    // handler is called as if it had succeeded. signUpReply keeps the account from the register
    // server.
    isRegisterServer ? SignUpGuest() : OnSignedUp(NetworkKey::LoginGuest, 0, "");
}

void TestClient::SignUpGuest() {
    AddLog(Join("Sign Up Guest - Id: ", deviceId, " - Name: ", object->name));
    SendDataToServer(NetworkKey::LoginGuest, ToJson(SignInRequest{.PID = deviceId, .N = object->name}));
}

void TestClient::OnSignedUp(int key, int errorCode, const std::string& text) {
    if (!Accept(key, errorCode, text)) return;
    // The new connection goes through OnConnected again and thus repeats the device registration,
    // now with isRegisterServer false.
    isRegisterServer ? Connect(false, {this, &TestClient::OnConnected}) : Login();
}

void TestClient::Login() {
    // Needed because OnLoginSession calls this a second later, when the client may have failed
    // already.
    if (isFinished) return;
    SendDataToServer(
        NetworkKey::Login,
        ToJson(LoginRequest{.Ss = deviceRegistrationReply.Ss, .Un = signUpReply.Un, .Pw = signUpReply.Pw}));
}

void TestClient::OnLogin(int key, int errorCode, const std::string& text) {
    // Must come before Accept, which would count the code as a failure. The reply to the logout
    // leads to OnLoginSession and from there to a new login.
    if (errorCode == loggedInElsewhere) return SendDataToServer(NetworkKey::Logout);
    if (!Accept(key, errorCode, text)) return;
    // Set before the socket is closed, so that OnClosed does not take this for a lost connection.
    isFinished = true;
    CloseSocket();
    TestLoginServer::Instance->ReportResult(true, Time::Now() - startTime);
    // Clients that succeed disappear, while failed ones stay with their log and a marked name.
    object->Destroy();
}

void TestClient::OnLoginSession(int key, int errorCode, const std::string& text) {
    if (Accept(key, errorCode, text)) CallAfter(1, {this, &TestClient::Login});
}

void TestClient::OnClosed(const Shared<WebSocket>& socket, int statusCode, const std::string& message) {
    if (isFinished) return;
    AddLog(Join("OnClosed: webSocketClosed: ", IdentityOf(socket),
                " - currentWebSocket: ", IdentityOf(currentWebSocket),
                " - WebSocketStatusCodes: ", std::to_string(statusCode), " - message: ", message));
    // Both names lead to the same handling; they differ only in the log.
    OnSocketLost(socket, statusCode == WebSocket::normalClosure ? "OnWebSocketClosed" : "OnWebSocketError");
    if (!currentWebSocket || currentWebSocket == socket) AnswerConnect(-1);
}

// Sorts out what a closed socket means. One that was replaced is only logged; one that never
// opened answers the waiting callback with -1, which OnConnected turns into a failure; one that
// was in use fails the client directly.
void TestClient::OnSocketLost(const Shared<WebSocket>& socket, const std::string& source) {
    if (!currentWebSocket) {
        AddLog(source + ": currentWebSocket is null");
    } else if (currentWebSocket != socket) {  // one that was replaced
        const auto name = source == "OnWebSocketClosed" ? "webSocketClosed" : "webSocketError";
        AddLog(Join(source, ": currentWebSocket.GetHashCode() != ", name, ".GetHashCode()"));
    } else if (connectCallback) {  // it has never opened
        AnswerConnect(-1);
    } else {
        AddLog(source, true);
    }
}

void TestClient::CloseSocket() {
    // The pointer is kept, so later events can still be compared with it.
    if (currentWebSocket) currentWebSocket->Close();
}

void TestClient::OnDestroyed() { CloseSocket(); }

void TestClient::AddLog(const std::string& message, bool failed) {
    // Only the first failure ends the run; later ones just add their line to the log.
    if (failed && !isFinished) {
        object->name += " (Failed)";
        pendingKey = -1;
        // Must precede CloseSocket, or the closing would be handled as another loss.
        isFinished = true;
        CloseSocket();
        // Ends GetSecurityKey if it is still waiting for an answer.
        StopRoutines(this);
        TestLoginServer::Instance->ReportResult(false, Time::Now() - startTime);
    }
    // Comes after the report, so totalLog does not hold the failing line yet when ReportResult is
    // called.
    totalLog += Join("--- [", CommonUtils::FormatDouble(Time::Now() - startTime), "] --- ", message, "\n");
}
