#pragma once

#include "engine/net/web_socket.h"
#include "engine/time/routine.h"
#include "game/data/sign_in_records.h"

/// A player without a screen who signs in to a real server and reports whether he got through. Each has a
/// socket and a key of his own, so that many run side by side.
class TestClient : public Component {
public:
    TestClient& Init(int clientNumber, std::string config, const std::string& registerServer,
                     const std::string& gameServer);

    std::string totalLog;

private:
    void Update() override;
    void OnDestroyed() override;

    Routine GetSecurityKey();
    void OnGetSecurityKey(int code, const std::string& text);

    void Connect(bool toRegisterServer, Callback<int> callback);
    void OnConnected(int code);
    void OnWebSocketOpen(const Shared<WebSocket>& socket);
    void OnMessageReceived(const Shared<WebSocket>& socket, const std::string& bytes);
    void OnClosed(const Shared<WebSocket>& socket, int statusCode, const std::string& message);
    void OnSocketLost(const Shared<WebSocket>& socket, const std::string& source);
    void AnswerConnect(int code);
    void CloseSocket();

    void SendDeviceRegistration();
    void OnDeviceRegistered(int key, int errorCode, const std::string& text);
    void SignUpGuest();
    void OnSignedUp(int key, int errorCode, const std::string& text);
    void Login();
    void OnLogin(int key, int errorCode, const std::string& text);
    void OnLoginSession(int key, int errorCode, const std::string& text);
    /// Fails the client when the code says so; true: go on.
    bool Accept(int key, int errorCode, const std::string& text);

    void SendDataToServer(int key, const std::string& text = "");
    void AddLog(const std::string& message, bool failed = false);

    std::string configAddress;
    std::string deviceId = "ClientTest_";
    std::string registerUri;
    std::string gameUri;
    Shared<WebSocket> currentWebSocket;
    std::string sessionKey;
    int pendingKey = -1;  // of the request that waits for its reply; -1: none
    double lastSendTime = 0;
    bool isRegisterServer = false;
    Callback<int> connectCallback;
    double startTime = 0;
    bool isFinished = false;
    DeviceSessionReply deviceRegistrationReply;
    SignInReply signUpReply;
};
