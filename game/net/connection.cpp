/*
 * Opens and closes the socket to the login or game server and passes on what it brings. Connect
 * replaces the current socket and keeps a handler, which is answered when the new one opens or
 * fails. Messages are deciphered by the socket's own function, then read as frames and dispatched
 * by key. The events compare their socket with the current one, so that a replaced one changes
 * nothing.
 */
#include "engine/data/text.h"
#include "engine/log/log.h"
#include "engine/net/web_socket.h"
#include "engine/time/time.h"
#include "game/common/cipher_utility.h"
#include "game/common/message_frame.h"
#include "game/core/app_state.h"
#include "game/core/firebase_manager.h"
#include "game/net/network_manager.h"
#include "game/net/session_host.h"

void NetworkManager::SetServerUris(const std::string& loginKey, const std::string& gameKey) {
    const auto address = [](const std::string& key) {
        const auto host = hostTable.find(key);
        if (host == hostTable.end()) {
            LogError("the table of hosts has no server " + key);
            // An unknown key leaves the address empty and goes on; only the log tells of it.
            return std::string();
        }
        return Join(FirebaseManager::Config.WebsocketType, host->second, "/", AppState::GetDeviceId());
    };
    loginUri = address(loginKey);
    gameUri = address(gameKey);
}

void NetworkManager::Connect(bool toLoginServer, NetworkMessageHandler handler) {
    Disconnect();
    connectingToLoginServer = toLoginServer;
    isLoggingOut = false;
    leavesUnderWay = 0;
    SessionHost::Instance->OnConnecting();
    // TellOfLoss stays silent while this is set, so a failed attempt is told through the handler
    // alone.
    isConnecting = true;
    connectHandler = std::move(handler);
    // The largest messages take longer to decipher than a frame may last.
    webSocket = WebSocket::Open(toLoginServer ? loginUri : gameUri,
                                [](const std::string& bytes) { return CipherUtility::Decrypt(bytes); });
    webSocket->opened.Add({this, &NetworkManager::OnSocketOpened});
    webSocket->received.Add({this, &NetworkManager::OnSocketMessage});
    webSocket->closed.Add({this, &NetworkManager::OnSocketClosed});
}

void NetworkManager::Disconnect() {
    if (webSocket) webSocket->Close();
    // Late events of the old socket no longer match after this.
    webSocket = nullptr;
}

void NetworkManager::DisconnectAndReset() {
    Disconnect();
    sessionId.clear();  // the start screen has no connection to lose
    ResetSessionData();
}

ConnectionState NetworkManager::GetConnectionState() const {
    // The cast relies on both enums numbering their states alike.
    return webSocket ? static_cast<ConnectionState>(webSocket->State()) : ConnectionState::None;
}

void NetworkManager::OnSocketOpened(const Shared<WebSocket>& socket) {
    if (socket != webSocket) return;
    isConnecting = false;
    AnswerConnect(0);
}

void NetworkManager::OnSocketMessage(const Shared<WebSocket>& socket, const std::string& bytes) {
    if (socket != webSocket) return;
    // Noted before reading, so a message that turns out unreadable still counts as traffic.
    lastTrafficTime = Time::RealNow();
    MessageFrame frame;
    try {
        frame = MessageFrame::Read(bytes);
    } catch (...) {
        // Only this message is lost; the connection stays open.
        return LogException("a message of the server was dropped");
    }
    Log(LogSource::Received, frame.key, frame.text);
    NoteLateness(frame.key);
    DispatchMessage(frame.key, frame.text);
}

void NetworkManager::OnSocketClosed(const Shared<WebSocket>& socket, int status) {
    if (isLoggingOut) return;  // its request ends
    status == WebSocket::normalClosure ? OnWebSocketClosed(socket) : OnWebSocketError(socket);
    // The calls above may have dropped the socket, so none at all is accepted too. If a newer one
    // has taken its place, the stored handler belongs to that one.
    if (!webSocket || socket == webSocket) AnswerConnect(ConnectionFailedCode);
}

void NetworkManager::AnswerConnect(int resultCode) {
    // Emptied before the call, because the handler may call Connect and store a new one. It also
    // keeps a close after a successful opening from answering the same handler twice.
    const auto handler = std::exchange(connectHandler, {});
    // The key tells which server was meant: 0 for login, 1 for the game.
    handler(connectingToLoginServer ? 0 : 1, resultCode, "");
}
